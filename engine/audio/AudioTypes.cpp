/*
 * Registers the audio classes that describe themselves, in one call.
 */
#include "engine/audio/AudioTypes.h"

#include "engine/audio/AudioSource.h"

namespace Engine {

void RegisterAudioTypes() {
    Register<AudioClip, AudioMixerGroup, AudioMixer, AudioSource>();
}

} // namespace Engine
