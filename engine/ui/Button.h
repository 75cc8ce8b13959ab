#pragma once

#include "engine/ui/Control.h"

namespace Engine {

/// A control that is clicked. Scripts use `AddListener`, `AddPressListener`, `AddReleaseListener` and their opposites.
class Button : public Control, public PointerClickHandler, public SubmitHandler {
public:
    static void Describe(TypeBuilder<Button>& type);

    ControlEvent<> OnClick;
    ControlEvent<> OnPress;
    /// Follows each `OnPress`, unless the button is disabled meanwhile.
    ControlEvent<> OnRelease;

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnSubmit() override;
};

} // namespace Engine
