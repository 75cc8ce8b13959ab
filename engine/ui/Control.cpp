/*
 * Keeps a pressed flag and shows it, together with the control's own switch, as a tint on the
 * target graphic. Changes to that state end in ShowState, except in OnDisable, which resets the
 * tint itself.
 */
#include "engine/ui/Control.h"

#include "engine/core/Describe.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"

namespace Engine {

void Control::Describe(TypeBuilder<Control>& type) {
    type.Base<UIComponent>()
        .Field("Interactable", &Control::m_Interactable, &Control::SetInteractable)
        .Field("TargetGraphic", &Control::m_TargetGraphic, &Control::ShowState)
        .Field("PressedTint", &Control::m_PressedTint, &Control::ShowState)
        .Field("DisabledTint", &Control::m_DisabledTint, &Control::ShowState)
        .Property("IsPressed", &Control::IsPressed)
        .Method("IsInteractable", &Control::IsInteractable);
}

void Control::SetInteractable(bool interactable) {
    m_Interactable = interactable;
    ShowState();
}

bool Control::IsInteractable() const {
    return m_Interactable && IsActiveAndEnabled() && CanvasGroup::Above(GetTransform()).Interactable;
}

Graphic* Control::TargetGraphic() const {
    return m_TargetGraphic ? m_TargetGraphic.Get() : GetComponent<Graphic>();
}

void Control::OnPointerDown(const PointerEvent& event) {
    if (!Accepts(event))
        return;
    m_Pressed = true;
    ShowState();
}

// Does not ask IsInteractable, so a control that was switched off while held still lets go of its
// press.
void Control::OnPointerUp(const PointerEvent& event) {
    if (event.Button != PointerButton::Left)
        return;
    m_Pressed = false;
    ShowState();
}

void Control::OnEnable() {
    UIComponent::OnEnable();
    ShowState();
}

void Control::OnDisable() {
    m_Pressed = false;
    // ShowState leaves the graphic of an inactive control alone, so the tint is cleared directly.
    if (Graphic* graphic = TargetGraphic())
        graphic->SetTint({});
    UIComponent::OnDisable();
}

void Control::ShowState() {
    // The disabled tint wins over the pressed one when both apply.
    if (Graphic* graphic = IsActiveAndEnabled() ? TargetGraphic() : nullptr)
        graphic->SetTint(!m_Interactable ? m_DisabledTint : m_Pressed ? m_PressedTint : Color{});
}

} // namespace Engine
