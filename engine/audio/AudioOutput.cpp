/*
 * Plays clips through OpenAL. The constructor opens the card and hooks a function into the loop
 * that pauses the card with the clock. A voice is an OpenAL source: it is created with its clip's
 * buffer and a start time, begins to sound at its first update and is deleted at its end. The
 * voice functions are static and share `isOpen`; while it is false they do nothing.
 */
#include "engine/audio/AudioOutput.h"

#include "engine/audio/AudioClip.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <cmath>
#include <utility>

namespace Engine {

namespace {

bool isOpen = false;

/// The card plays on by itself, so it is held while time stands still.
void FollowTheClock() {
    static bool isHeld = false;
    const bool stands = Time::StandsStill();
    // `isHeld` changes only while the output is open, and the card is called only when the state
    // differs from the last one seen.
    if (!isOpen || std::exchange(isHeld, stands) == stands)
        return;
    ALCdevice* card = alcGetContextsDevice(alcGetCurrentContext());
    // Both functions have the same signature, so one pointer type serves for either. A driver
    // without the extension gives null, and the card plays on.
    const char* name = stands ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    if (const auto call = reinterpret_cast<LPALCDEVICEPAUSESOFT>(alcGetProcAddress(card, name)))
        call(card);
}

} // namespace

/// A clip's samples on the sound card.
class AudioBuffer {
public:
    explicit AudioBuffer(const AudioClip& clip) {
        const std::vector<std::int16_t> samples = clip.Samples();
        alGenBuffers(1, &m_Id);
        // The size is in bytes: 44100 stereo frames are 88200 samples, so 176400 bytes.
        alBufferData(m_Id, clip.Channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                     static_cast<ALsizei>(samples.size() * sizeof(std::int16_t)), clip.SampleRate());
    }
    AudioBuffer(const AudioBuffer&) = delete;
    ~AudioBuffer() {
        if (isOpen) // else it went with the device
            alDeleteBuffers(1, &m_Id);
    }

    ALuint Id() const { return m_Id; }

private:
    ALuint m_Id = 0;
};

struct AudioOutput::Device {
    // `Card` must come before `Context`: the context is made from it, and members are destroyed in
    // reverse, so the context goes before its device closes.
    std::unique_ptr<ALCdevice, decltype(&alcCloseDevice)> Card{alcOpenDevice(nullptr), &alcCloseDevice};
    std::unique_ptr<ALCcontext, decltype(&alcDestroyContext)> Context{
        Card ? alcCreateContext(Card.get(), nullptr) : nullptr, &alcDestroyContext};
};

AudioOutput::AudioOutput() : m_Device(std::make_unique<Device>()) {
    isOpen = m_Device->Context && alcMakeContextCurrent(m_Device->Context.get());
    if (isOpen)
        alDistanceModel(AL_NONE); // sources work out their own fall-off
    else
        Log::Info("There is no sound card: the game is silent.");
    Loop::Add(Phase::Layout, &FollowTheClock);
}

AudioOutput::~AudioOutput() {
    // The flag falls first, so that buffers and voices released later leave OpenAL alone. The
    // context is released here because `m_Device` destroys it right after this body.
    isOpen = false;
    alcMakeContextCurrent(nullptr);
}

unsigned AudioOutput::NewVoice(AudioClip& clip, float fromSeconds) {
    if (!isOpen)
        return 0;
    if (!clip.m_Buffer)
        clip.m_Buffer = std::make_shared<AudioBuffer>(clip);
    // Stays 0 when OpenAL has no source left to give.
    ALuint voice = 0;
    alGenSources(1, &voice);
    if (!voice)
        return 0;
    alSourcei(voice, AL_BUFFER, static_cast<ALint>(clip.m_Buffer->Id()));
    alSourcef(voice, AL_SEC_OFFSET, fromSeconds);
    return voice;
}

void AudioOutput::UpdateVoice(unsigned voice, float gain, float pan, bool loop) {
    if (!isOpen)
        return;
    alSourcef(voice, AL_GAIN, gain);
    // A point on the unit half circle before the listener, who looks along -z by default: a pan of
    // 0.6 gives (0.6, 0, -0.8). The `max` keeps a pan rounded to just over 1 from a root of a
    // negative number.
    alSource3f(voice, AL_POSITION, pan, 0, -std::sqrt(std::max(1 - pan * pan, 0.0f)));
    alSourcei(voice, AL_LOOPING, loop);
    ALint state = 0;
    alGetSourcei(voice, AL_SOURCE_STATE, &state);
    // Only a voice that was never played is in this state, so one that has run out isn't started
    // again. Gain and place are set before, so that its first sound has them.
    if (state == AL_INITIAL)
        alSourcePlay(voice);
}

void AudioOutput::EndVoice(unsigned voice) {
    if (isOpen && voice)
        alDeleteSources(1, &voice);
}

} // namespace Engine
