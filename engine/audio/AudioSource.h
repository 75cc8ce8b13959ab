#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Plays one clip at its object's place. It keeps its own time, which the time scale doesn't slow, and so behaves the
/// same with and without an `AudioOutput`. The listener is the object tagged "MainCamera". Disabling it stops it.
class AudioSource : public Component {
public:
    static void Describe(TypeBuilder<AudioSource>& type);

    const std::shared_ptr<AudioClip>& Clip() const { return m_Clip; }
    /// Another clip stops the source.
    void SetClip(std::shared_ptr<AudioClip> clip);

    /// From the beginning. Does nothing without a clip, or while it isn't active and enabled.
    void Play();
    void Stop();
    void Pause();
    /// Goes on after `Pause`.
    void Resume();
    /// False while paused.
    bool IsPlaying() const { return m_State == State::Playing; }
    /// Seconds into the clip.
    float PlayTime() const { return m_PlayTime; }

    bool Loops() const { return m_Loop; }
    void SetLoop(bool loop) { m_Loop = loop; }
    /// Clamped to 0 to 1.
    float Volume() const { return m_Volume; }
    void SetVolume(float volume);
    /// 0 is flat, 1 fully at its place in the world; clamped.
    float SpatialBlend() const { return m_SpatialBlend; }
    void SetSpatialBlend(float blend);
    /// The placed share of the sound falls off linearly from 1 unit away, and is silent from here on.
    float MaxDistance() const { return m_MaxDistance; }
    void SetMaxDistance(float distance) { m_MaxDistance = distance; }
    /// Null for the plain output.
    const std::shared_ptr<AudioMixerGroup>& Group() const { return m_Group; }
    void SetGroup(std::shared_ptr<AudioMixerGroup> group) { m_Group = std::move(group); }

    /// How loud it arrives at the listener: volume, group and distance together.
    float Gain() const;

protected:
    void OnDisable() override { Stop(); }

private:
    enum class State : std::uint8_t { Stopped, Playing, Paused };

    void OnLateFrame(float) override;
    /// From the listener, along its axes.
    Vec3 Offset() const;

    std::shared_ptr<AudioClip> m_Clip;
    std::shared_ptr<AudioMixerGroup> m_Group;
    float m_Volume = 1;
    float m_SpatialBlend = 0;
    float m_MaxDistance = 500;
    float m_PlayTime = 0;
    /// The voice of the output; 0 for none.
    unsigned m_Voice = 0;
    State m_State = State::Stopped;
    /// The output gets it at the end of the frame, with all that was set after `Play`.
    bool m_IsStarting = false;
    bool m_Loop = false;
};

} // namespace Engine
