#pragma once

#include "engine/ui/UIComponent.h"

namespace Engine {

/// Cuts the graphics below its object to its rectangle, for the eye and for touches: the viewport of a scroll view. A
/// nested canvas with its own sorting order is lifted out of it.
class RectClip : public UIComponent {
protected:
    void OnEnable() override {
        UIComponent::OnEnable();
        GetRectTransform().LiveParts().Clip = this;
    }
    void OnDisable() override {
        GiveUp(&RectTransform::Parts::Clip);
        UIComponent::OnDisable();
    }
};

} // namespace Engine
