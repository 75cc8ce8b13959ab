#pragma once

#include "presentation/field/Joystick.h"

namespace Engine {
class CanvasGroup;
}

/// Whether the stick stays in its place, or comes to the finger; the last two behave alike.
enum class JoystickType { Fixed, Floating, Dynamic };

/// The joystick of battles. It takes its size and opacity from the player's settings, and in the first tutorial level
/// shows only while it is held.
class VariableJoystick : public Joystick {
public:
    static void Describe(Engine::TypeBuilder<VariableJoystick>& type);

    /// The defaults of the two settings, in percent.
    static inline int m_JoySize = 100;
    static inline int m_JoyAlpha = 60;

    /// Applies the settings again.
    void RefreshJoyStick();
    void SetMode(JoystickType type);

    void OnPointerDown(const Engine::PointerEvent& event) override;
    /// A finger that is down when the stick comes back has it: the one that it was taken from with its next move, and
    /// at once one that came down meanwhile, over nothing or over a veil that is gone. A finger that came second never
    /// has.
    void OnDrag(const Engine::PointerEvent& event) override;
    bool TakesHeldFingers() const override { return true; }
    void OnPointerUp(const Engine::PointerEvent& event) override;
    /// Lets go of the stick, whichever pointer holds it.
    void OnPointerUp();

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    void ReturnToRest();
    void PlaceBackground(Engine::Vec2 anchor, Engine::Vec2 position);
    void SetAlpha(float alpha);

    JoystickType joystickType = JoystickType::Fixed;
    /// Where the background rests, from the middle of the lower edge.
    Engine::Vec2 fixedPosition{0};
    /// The pointer that the stick has left last.
    int m_LastHolder = NoPointer;
    /// The child that the size setting scales.
    Engine::Handle<Engine::Transform> m_BackGround;
    Engine::Handle<Engine::CanvasGroup> m_CanvasGroup;
    /// How far the background sinks while the joystick is disabled, and whether it has.
    float m_BannerUpHeight = 0;
    bool m_IsLowered = false;
};
