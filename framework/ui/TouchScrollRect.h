#pragma once

#include "engine/ui/ScrollView.h"

namespace LumoFramework {

/// A scroll view whose content two fingers zoom.
class TouchScrollRect : public Engine::ScrollView {
public:
    static void Describe(Engine::TypeBuilder<TouchScrollRect>& type);

    void OnBeginDrag(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;

    /// The content's scale, which a pinch keeps between 0.4 and 1.5. A negative value turns zooming off.
    float curScale = 1;

private:
    void OnFrame(float deltaTime) override;

    /// The number of fingers that the drag last noted.
    int touchNum = 0;
    /// Between the two fingers in the frame before, in pixels; negative for none.
    float lastDis = -1;
};

} // namespace LumoFramework
