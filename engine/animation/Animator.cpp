/*
 * Runs the state machine of a controller: a frame moves the clock, takes a transition if one
 * holds, and poses the state's clip. The state is an index and the parameters are bits, and both
 * have a meaning only together with the current controller. `Play`, `TakeTransition` and `Reset`
 * all change the state through `Enter`, which just notes it; the player turns to the new clip in
 * `Animate`.
 */
#include "engine/animation/Animator.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"

namespace Engine {

void Animator::Describe(TypeBuilder<Animator>& type) {
    type.Base<Component>()
        .Field("Controller", &Animator::m_Controller, &Animator::SetController)
        .Property("Speed", &Animator::Speed, &Animator::SetSpeed)
        .Property("StateName", &Animator::StateName)
        .Property("StateLength", &Animator::StateLength)
        .Property("NormalizedTime", &Animator::NormalizedTime)
        .Method("SetBool", &Animator::SetBool)
        .Method("GetBool", &Animator::GetBool)
        .Method("SetTrigger", &Animator::SetTrigger)
        .Method("ResetTrigger", &Animator::ResetTrigger)
        .Method("Play", [](Animator& self, std::string_view state, std::optional<float> time) {
            // Without a time the state starts at its beginning.
            return self.Play(state, time.value_or(0));
        });
}

void Animator::SetController(std::shared_ptr<AnimatorController> controller) {
    // The old state and bits mean nothing to another controller. State 0 exists in each, as a
    // controller has at least one.
    Reset();
    m_Controller = std::move(controller);
}

void Animator::SetBool(std::string_view name, bool on) {
    // An unknown name gives 0, and then neither branch below changes a bit.
    const AnimatorController::Bits bit = m_Controller ? m_Controller->FindParameter(name) : 0;
    m_Parameters = on ? m_Parameters | bit : m_Parameters & ~bit;
}

bool Animator::GetBool(std::string_view name) const {
    return m_Controller && (m_Parameters & m_Controller->FindParameter(name)) != 0;
}

bool Animator::Play(std::string_view state, float normalizedTime) {
    const std::optional<std::size_t> found = m_Controller ? m_Controller->FindState(state) : std::nullopt;
    if (!found)
        return false;
    Enter(*found, 0);
    // Must follow `Enter`, which sets the time to 0 and makes `StateLength` that of the new state.
    // A share of 0.5 in a clip of 2 seconds starts at 1.
    m_Time = normalizedTime * StateLength();
    return true;
}

std::string_view Animator::StateName() const {
    return m_Controller ? m_Controller->States()[m_State].Name : std::string_view();
}

float Animator::StateLength() const {
    const AnimationClip* clip = m_Controller ? m_Controller->States()[m_State].Clip.get() : nullptr;
    return clip ? clip->Length() : 0;
}

float Animator::NormalizedTime() const {
    const float length = StateLength();
    return length > 0 ? static_cast<float>(m_Time / length) : 1;
}

void Animator::OnDisable() {
    SetAnimated(false);
    Reset();
}

void Animator::Animate(float deltaTime) {
    if (!m_Controller)
        return;
    const float step = deltaTime * m_Speed;
    m_Time += step;
    // The clock moves first, so a clip that ends in this frame can be left in it. The new state
    // then begins at 0, whatever the old one ran over.
    TakeTransition();
    // Asks whether a fade is set, not how long it is: a fade of 0 starts the new clip too.
    if (m_PendingFade)
        m_Player.Start(m_Controller->States()[m_State].Clip, GetTransform(),
                       *std::exchange(m_PendingFade, std::nullopt));
    m_Player.Pose(m_Time, step);
}

void Animator::TakeTransition() {
    for (const AnimatorController::Transition& transition : m_Controller->Transitions()) {
        // The shift brings the bit of the current state to the lowest place: states 0 and 2 are 5,
        // and 5 >> 2 & 1 is 1. All bits of `On` must be set, and none of `Off`.
        const bool holds = (transition.From >> m_State & 1) && (m_Parameters & transition.On) == transition.On &&
                           (m_Parameters & transition.Off) == 0;
        if (holds && (!transition.AtEnd || NormalizedTime() >= 1)) {
            // Only the transition that is taken uses up its trigger. Other triggers stay set for
            // later frames.
            m_Parameters &= ~transition.Trigger;
            return Enter(transition.To, transition.Fade);
        }
    }
}

void Animator::Enter(std::size_t state, float fade) {
    TARN_ASSERT(!m_Controller || state < m_Controller->States().size(), state, this);
    m_State = state;
    m_Time = 0;
    m_PendingFade = fade;
}

// Restores the objects before it forgets the state. `Enter` also leaves a fade pending, so the
// next frame starts the first state's clip anew.
void Animator::Reset() {
    m_Player.Restore();
    m_Parameters = 0;
    m_Speed = 1;
    Enter(0, 0);
}

} // namespace Engine
