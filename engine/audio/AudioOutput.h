#pragma once

#include <memory>

namespace Engine {

class AudioClip;

/// The sound card: audio sources are heard for as long as this object lives. On a machine without one it logs that, and
/// everything goes on in silence. A program makes at most one.
class AudioOutput {
public:
    AudioOutput();
    ~AudioOutput();

private:
    friend class AudioSource;
    struct Device;

    /// 0 when there is no output, or no voice left. It sounds from its first update.
    static unsigned NewVoice(AudioClip& clip, float fromSeconds);
    /// `pan` goes from -1 (left) to 1.
    static void UpdateVoice(unsigned voice, float gain, float pan, bool loop);
    static void EndVoice(unsigned voice);

    std::unique_ptr<Device> m_Device;
};

} // namespace Engine
