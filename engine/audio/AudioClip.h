#pragma once

#include "engine/core/Asset.h"

namespace Engine {

class AudioBuffer;

/// A sound, stored as an Ogg Vorbis file of one or two channels.
class AudioClip : public Asset {
public:
    static void Describe(TypeBuilder<AudioClip>& type);
    static std::shared_ptr<AudioClip> Decode(const AssetSource& source);
    /// A silent clip of that length.
    static std::shared_ptr<AudioClip> Silence(float seconds);

    /// In seconds.
    float Length() const { return m_Length; }
    int Channels() const { return m_Channels; }
    /// Frames per second.
    int SampleRate() const { return m_SampleRate; }
    /// Decodes the whole sound, channels interleaved.
    std::vector<std::int16_t> Samples() const;

private:
    friend class AudioOutput;

    std::string m_File;
    float m_Length = 0;
    int m_Channels = 1;
    int m_SampleRate = 44100;
    /// The samples on the sound card, from the first time that it is really heard.
    std::shared_ptr<AudioBuffer> m_Buffer;
};

} // namespace Engine
