/*
 * Keeps an on or off state and shows one of two marks to match. Clicks and submits flip it through
 * SetIsOn, which ignores an unchanged state and raises the event last, when state and marks
 * already agree.
 */
#include "engine/ui/Toggle.h"

#include "engine/core/Describe.h"

namespace Engine {

void Toggle::Describe(TypeBuilder<Toggle>& type) {
    type.Base<Control>()
        .Field("IsOn", &Toggle::m_IsOn, // a template's own value is no change
               [](Toggle& toggle, bool on) { toggle.IsAwake() ? toggle.SetIsOn(on) : toggle.SetIsOnSilently(on); })
        .Field("OnMark", &Toggle::m_OnMark)
        .Field("OffMark", &Toggle::m_OffMark)
        .Method("SetIsOnSilently", &Toggle::SetIsOnSilently);
    DescribeEvent(type, "OnValueChanged", &Toggle::OnValueChanged);
}

void Toggle::SetIsOn(bool on) {
    if (on == m_IsOn)
        return;
    SetIsOnSilently(on);
    OnValueChanged(on);
}

void Toggle::SetIsOnSilently(bool on) {
    m_IsOn = on;
    if (m_OnMark)
        m_OnMark->SetActive(on);
    if (m_OffMark)
        m_OffMark->SetActive(!on);
}

void Toggle::SetMarks(SceneObject* onMark, SceneObject* offMark) {
    m_OnMark = onMark;
    m_OffMark = offMark;
    // Applies the present state to the new marks at once; the old ones are left as they were.
    SetIsOnSilently(m_IsOn);
}

void Toggle::OnPointerClick(const PointerEvent& event) {
    if (Accepts(event))
        SetIsOn(!m_IsOn);
}

void Toggle::OnSubmit() {
    if (IsInteractable())
        SetIsOn(!m_IsOn);
}

void Toggle::OnEnable() {
    Control::OnEnable();
    // Marks may have been assigned since the state was last shown, so it is shown again, without
    // an event.
    SetIsOnSilently(m_IsOn);
}

} // namespace Engine
