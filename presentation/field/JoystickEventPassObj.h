#pragma once

#include "engine/ui/PointerEvents.h"

/// For an element that lies over the battle joystick: a touch that begins on it and slides off becomes the stick's.
class JoystickEventPassObj : public Engine::Component,
                             public Engine::PointerDownHandler,
                             public Engine::PointerExitHandler,
                             public Engine::DragHandler,
                             public Engine::PointerUpHandler,
                             public Engine::PointerClickHandler {
public:
    void OnPointerDown(const Engine::PointerEvent& event) override;
    void OnPointerExit(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;
    void OnPointerUp(const Engine::PointerEvent& event) override;
    void OnPointerClick(const Engine::PointerEvent& event) override;

private:
    bool m_IsPointDown = false;
    /// The touch has been handed over.
    bool m_IsPointPass = false;
};
