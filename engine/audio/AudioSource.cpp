/*
 * Runs a source as a small state machine with a clock of its own. `Play` and `Resume` only mark a
 * start; the late frame then asks the output for a voice, moves the clock on, ends or wraps the
 * clip, and sends gain and pan to the voice. Without an output the voice stays 0, but the clock
 * and the states go on just the same.
 */
#include "engine/audio/AudioSource.h"

#include "engine/audio/AudioOutput.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"

#include <algorithm>
#include <cmath>

namespace Engine {

namespace {

const SceneObject* Listener() {
    static Handle<SceneObject> listener;
    static std::int64_t searchedInFrame = -1;
    if (listener && !listener->ActiveInHierarchy())
        listener = nullptr;
    // Limits a vain search to one per frame, however many sources ask: in frame 7 the first call
    // swaps -1 for 7 and searches, the second finds 7 and doesn't.
    if (!listener && std::exchange(searchedInFrame, Time::FrameCount()) != Time::FrameCount())
        listener = Scene::FindWithTag("MainCamera");
    return listener.Get();
}

} // namespace

void AudioSource::Describe(TypeBuilder<AudioSource>& type) {
    type.Base<Component>()
        .Field("Clip", &AudioSource::m_Clip, &AudioSource::SetClip)
        .Field("Loop", &AudioSource::m_Loop)
        .Field("Volume", &AudioSource::m_Volume, &AudioSource::SetVolume)
        .Field("SpatialBlend", &AudioSource::m_SpatialBlend, &AudioSource::SetSpatialBlend)
        .Field("MaxDistance", &AudioSource::m_MaxDistance)
        .Field("Group", &AudioSource::m_Group)
        .Property("IsPlaying", &AudioSource::IsPlaying)
        .Method("Play", &AudioSource::Play)
        .Method("Stop", &AudioSource::Stop)
        .Method("Pause", &AudioSource::Pause)
        .Method("Resume", &AudioSource::Resume);
}

void AudioSource::SetClip(std::shared_ptr<AudioClip> clip) {
    // The voice still plays the old clip's buffer, so it must end before the clip is replaced.
    // Setting the same clip again doesn't interrupt it.
    if (clip != m_Clip)
        Stop();
    m_Clip = std::move(clip);
}

void AudioSource::SetVolume(float volume) {
    m_Volume = std::clamp(volume, 0.0f, 1.0f);
}

void AudioSource::SetSpatialBlend(float blend) {
    m_SpatialBlend = std::clamp(blend, 0.0f, 1.0f);
}

void AudioSource::Play() {
    Stop();
    if (!m_Clip || !IsActiveAndEnabled())
        return;
    m_State = State::Playing;
    m_IsStarting = true;
}

void AudioSource::Stop() {
    m_State = State::Stopped;
    m_PlayTime = 0;
    AudioOutput::EndVoice(std::exchange(m_Voice, 0));
}

void AudioSource::Pause() {
    if (m_State != State::Playing)
        return;
    // Only the voice goes. `m_PlayTime` stays, and after `Resume` a new voice starts from there.
    m_State = State::Paused;
    AudioOutput::EndVoice(std::exchange(m_Voice, 0));
}

void AudioSource::Resume() {
    if (m_State != State::Paused)
        return;
    m_State = State::Playing;
    m_IsStarting = true;
}

// Zero for a flat source or without a listener, which `Gain` takes as near and so as full volume.
Vec3 AudioSource::Offset() const {
    const SceneObject* listener = m_SpatialBlend > 0 ? Listener() : nullptr;
    if (!listener)
        return {};
    const Transform& ears = listener->GetTransform();
    return ears.InverseTransformDirection(GetTransform().Position() - ears.Position());
}

float AudioSource::Gain() const {
    // With a maximum of 501, a source 251 away gives 1 - 250 / 500 = 0.5, and a blend of 0.5 makes
    // that 0.75. Closer than 1 the clamp holds it at 1. The `max` avoids a division by zero when
    // the maximum is 1 or less.
    const float placed = std::clamp(1 - (glm::length(Offset()) - 1) / std::max(m_MaxDistance - 1, 1e-3f), 0.0f, 1.0f);
    return m_Volume * (m_Group ? m_Group->Volume : 1) * std::lerp(1.0f, placed, m_SpatialBlend);
}

void AudioSource::OnLateFrame(float) {
    if (m_State != State::Playing)
        return;
    // The frame in which it starts passed before it was heard.
    if (std::exchange(m_IsStarting, false))
        m_Voice = AudioOutput::NewVoice(*m_Clip, m_PlayTime);
    else
        m_PlayTime += Time::UnscaledDeltaTime();

    // The clip can't be null here: `Play` needs one, and `SetClip` stops the source before a
    // change.
    if (m_PlayTime >= m_Clip->Length()) {
        if (!m_Loop)
            return Stop();
        // Keeps the overshoot: 2.5 seconds into a clip of 2 become 0.5. With a length of zero
        // `fmod` would give NaN.
        m_PlayTime = m_Clip->Length() > 0 ? std::fmod(m_PlayTime, m_Clip->Length()) : 0;
    }
    if (m_Voice)
        AudioOutput::UpdateVoice(m_Voice, Gain(), Normalized(Offset()).x * m_SpatialBlend, m_Loop);
}

} // namespace Engine
