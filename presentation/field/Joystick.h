#pragma once

#include "engine/core/Event.h"
#include "engine/ui/PointerEvents.h"

namespace Engine {
class Canvas;
class RectTransform;
} // namespace Engine

/// A stick on the screen: it turns one touch into a direction of length at most 1 (x right, y up), and moves its handle
/// and its arrow along.
class Joystick : public Engine::Component,
                 public Engine::PointerDownHandler,
                 public Engine::DragHandler,
                 public Engine::PointerUpHandler,
                 public Engine::PointerClickHandler,
                 public Engine::PointerExitHandler {
public:
    /// Hands an event to the handlers of one kind on an object; false when it has none.
    using EventFunction = Engine::Callback<bool(Engine::SceneObject& target, const Engine::PointerEvent& event)>;

    static void Describe(Engine::TypeBuilder<Joystick>& type);

    Engine::Event<> OnMoveStart;
    /// Only for inputs longer than 0.1: listeners keep the last direction until the release.
    Engine::Event<Engine::Vec2> OnMoveSpeed;
    Engine::Event<> OnMoveEnd;

    /// The handle's reach; 1 takes it to the background's rim.
    float HandleRange() const { return handleRange; }
    void SetHandleRange(float range) { handleRange = std::abs(range); }
    /// An input up to this length counts as zero.
    float DeadZone() const { return deadZone; }
    void SetDeadZone(float length) { deadZone = std::abs(length); }
    /// Only kept.
    bool SnapX = false;
    bool SnapY = false;

    void OnPointerDown(const Engine::PointerEvent& event) override;
    void OnDrag(const Engine::PointerEvent& event) override;
    void OnPointerUp(const Engine::PointerEvent& event) override;
    void OnPointerClick(const Engine::PointerEvent& event) override { OnPointerUp(event); }
    void OnPointerExit(const Engine::PointerEvent&) override {}
    bool WantsDragThreshold() const override { return false; }

    /// A screen point, from the lower left corner of the joystick's rectangle; zero when it misses its plane.
    Engine::Vec2 ScreenPointToAnchoredPosition(Engine::Vec2 screenPoint) const;
    /// Offers the event to the elements with a `JoystickEventPassObj` that lie behind the one that was hit, until one
    /// takes it.
    void Pass(const Engine::PointerEvent& event, const EventFunction& function);

protected:
    static constexpr int NoPointer = -999;

    void OnStart() override;
    /// Cuts `input` to the dead zone and to length 1.
    virtual void HandleInput(float magnitude, Engine::Vec2 normalised);
    bool IsHeldBy(const Engine::PointerEvent& event) const { return m_PointDown && event.PointerId == m_PointId; }
    /// Centres the stick, tells the listeners and frees it.
    void Release();

    Engine::Handle<Engine::RectTransform> background;
    /// The pointer that owns the stick.
    int m_PointId = NoPointer;
    bool m_PointDown = false;

private:
    void StartMove(Engine::Vec2 touch);
    Engine::Camera* EventCamera() const;

    float handleRange = 1;
    float deadZone = 0;
    Engine::Handle<Engine::RectTransform> handle;
    Engine::Handle<Engine::RectTransform> arrow;
    Engine::Handle<Engine::Canvas> canvas;
    Engine::Vec2 input{0};
    bool m_HasPassedEvent = false;
};

class FixedJoystick : public Joystick {};
