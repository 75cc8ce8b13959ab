/*
 * Drives a clip player from a component's life: `Play` only resets the clock and joins the
 * animated list, and `Animate` then starts the player, poses it and ends a clip that doesn't loop.
 */
#include "engine/animation/Animation.h"

#include "engine/core/Describe.h"

namespace Engine {

void Animation::Describe(TypeBuilder<Animation>& type) {
    type.Base<Component>()
        .Field("Clip", &Animation::m_Clip, &Animation::SetClip)
        .Field("PlayOnEnable", &Animation::m_PlayOnEnable)
        .Property("IsPlaying", &Animation::IsPlaying)
        .Method("Play", &Animation::Play)
        .Method("Rewind", &Animation::Rewind)
        .Method("Stop", &Animation::Stop);
}

void Animation::SetClip(std::shared_ptr<AnimationClip> clip) {
    // `Animate` uses the clip without a null check. That holds because `Play` refuses a null clip
    // and a new one first stops what runs.
    Stop();
    m_Clip = std::move(clip);
}

void Animation::Play() {
    if (m_Playing || !m_Clip || !IsActiveAndEnabled())
        return;
    m_Playing = true;
    m_Time = 0;
    m_Started = false;
    SetAnimated(true);
}

void Animation::Stop() {
    m_Playing = false;
    SetAnimated(false);
}

void Animation::OnEnable() {
    if (m_PlayOnEnable)
        Play();
}

void Animation::OnDisable() {
    Stop();
    m_Player.Restore();
}

void Animation::Animate(float deltaTime) {
    // True only in the first frame after `Play`, so the player starts once for each.
    if (!std::exchange(m_Started, true))
        m_Player.Start(m_Clip, GetTransform());
    m_Time += deltaTime;
    m_Player.Pose(m_Time);
    // Tested after the pose, so the end of the clip is still shown before it stops.
    if (!m_Clip->Loops() && m_Time >= m_Clip->Length())
        Stop();
}

} // namespace Engine
