#pragma once

#include "engine/animation/Animated.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/ClipPlayer.h"

namespace Engine {

/// Runs a controller's state machine on its object's children, taking at most one transition a frame. Disabled, it puts
/// them back and forgets state, flags, triggers and speed, so that a pooled object starts clean. Field: "Controller".
///
/// Flags and triggers that the controller doesn't name are ignored and read as off: the game sets the same on all
/// models.
class Animator : public Component, private Animated {
public:
    static void Describe(TypeBuilder<Animator>& type);

    /// May be null; then nothing happens.
    const std::shared_ptr<AnimatorController>& Controller() const { return m_Controller; }
    /// Starts clean.
    void SetController(std::shared_ptr<AnimatorController> controller);

    void SetBool(std::string_view name, bool on);
    bool GetBool(std::string_view name) const;
    /// A trigger stays set until a transition uses it up.
    void SetTrigger(std::string_view name) { SetBool(name, true); }
    void ResetTrigger(std::string_view name) { SetBool(name, false); }

    /// Multiplies the scaled time; 0 freezes the pose. A negative speed counts as 0.
    float Speed() const { return m_Speed; }
    void SetSpeed(float speed) { m_Speed = speed > 0 ? speed : 0; }

    /// Enters a state at once, at that share of its clip. False when there is no such state.
    bool Play(std::string_view state, float normalizedTime = 0);
    /// Empty without a controller.
    std::string_view StateName() const;
    /// In seconds at speed 1; 0 for a state without a clip.
    float StateLength() const;
    /// How often the state's clip has played through; it counts on beyond 1, also without a loop. A state of no length
    /// is always at 1.
    float NormalizedTime() const;

protected:
    void OnEnable() override { SetAnimated(true); }
    void OnDisable() override;

private:
    void Animate(float deltaTime) override;
    void TakeTransition();
    void Enter(std::size_t state, float fade);
    void Reset();

    std::shared_ptr<AnimatorController> m_Controller;
    ClipPlayer m_Player;
    AnimatorController::Bits m_Parameters = 0;
    std::size_t m_State = 0;
    /// Seconds in the state.
    double m_Time = 0;
    float m_Speed = 1;
    /// Set while the player has yet to fade to the state's clip, over that many seconds.
    std::optional<float> m_PendingFade = 0.0f;
};

} // namespace Engine
