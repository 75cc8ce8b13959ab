/*
 * Turns the press state that Control keeps into events: the pointer handlers compare IsPressed
 * before and after the base call, so a refused press or a stray release raises nothing.
 */
#include "engine/ui/Button.h"

#include "engine/core/Describe.h"

namespace Engine {

void Button::Describe(TypeBuilder<Button>& type) {
    type.Base<Control>();
    DescribeEvent(type, "OnClick", &Button::OnClick);
    DescribeEvent(type, "OnPress", &Button::OnPress, "Press");
    DescribeEvent(type, "OnRelease", &Button::OnRelease, "Release");
}

void Button::OnPointerDown(const PointerEvent& event) {
    const bool wasPressed = IsPressed();
    Control::OnPointerDown(event);
    if (!wasPressed && IsPressed())
        OnPress();
}

void Button::OnPointerUp(const PointerEvent& event) {
    const bool wasPressed = IsPressed();
    Control::OnPointerUp(event);
    if (wasPressed && !IsPressed())
        OnRelease();
}

void Button::OnPointerClick(const PointerEvent& event) {
    if (Accepts(event))
        OnClick();
}

// A submit carries no pointer button, so only IsInteractable is asked, not Accepts.
void Button::OnSubmit() {
    if (IsInteractable())
        OnClick();
}

} // namespace Engine
