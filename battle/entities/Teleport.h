#pragma once

#include "framework/ui/View.h"

/// The exit of a level, on its door. When the main hero drives through after the clear, it leads on to the next level
/// or ends the chapter.
class Teleport : public LumoFramework::View {
public:
    static void Describe(Engine::TypeBuilder<Teleport>& type);

    /// Whether it is armed. The hero's first arrival disarms it, cleared level or not.
    bool Enable = false;

private:
    void OnFrame(float deltaTime) override;

    void SetNextStep();
};
