/*
 * Hands a press over to the joystick once its pointer leaves the element it began on. The press
 * arms it, the exit passes it on as a new press, and later drags are forwarded only after that.
 */
#include "presentation/field/JoystickEventPassObj.h"

#include "battle/world/GameNode.h"
#include "presentation/field/VariableJoystick.h"

using namespace Engine;

void JoystickEventPassObj::OnPointerDown(const PointerEvent&) {
    m_IsPointDown = true;
    m_IsPointPass = false;
}

void JoystickEventPassObj::OnPointerExit(const PointerEvent& event) {
    if (!m_IsPointDown || m_IsPointPass)
        return;
    // A disabled stick takes no touches, also not this way.
    if (VariableJoystick* stick = GameNode::JoyStick(); stick && stick->IsActiveAndEnabled()) {
        // Set so that leaving again during the same press does not start the stick twice.
        m_IsPointPass = true;
        stick->OnPointerDown(event);
    }
}

void JoystickEventPassObj::OnDrag(const PointerEvent& event) {
    if (VariableJoystick* stick = m_IsPointPass ? GameNode::JoyStick() : nullptr)
        stick->OnDrag(event);
}

void JoystickEventPassObj::OnPointerUp(const PointerEvent& event) {
    if (VariableJoystick* stick = GameNode::JoyStick()) {
        m_IsPointDown = m_IsPointPass = false;
        // Sent even if nothing was passed on; `Joystick::OnPointerUp` ignores a pointer that does
        // not hold it.
        stick->OnPointerUp(event);
    }
}

void JoystickEventPassObj::OnPointerClick(const PointerEvent& event) {
    m_IsPointDown = m_IsPointPass = false;
    OnPointerUp(event);
}
