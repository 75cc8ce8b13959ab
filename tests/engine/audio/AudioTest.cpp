/*
 * Decodes sounds and plays them on sources in a scene, with no sound card needed, because playing
 * is counted by the frames of the loop.
 */
#include "engine/audio/AudioSource.h"
#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// The clip lasts one second, which is four frames of 0.25.
AudioSource& NewSource() {
    AudioSource& source = SceneObject::Create("speaker").AddComponent<AudioSource>();
    source.SetClip(AudioClip::Silence(1));
    return source;
}

TEST(AudioClip, KnowsItsLengthAndSamplesAndRefusesADamagedFile) {
    const std::string file = ReadFile("tests/engine/audio/HalfSecond.ogg");
    const auto clip = AudioClip::Decode({"beep", file, {}});
    EXPECT_FLOAT_EQ(clip->Length(), 0.5f);
    // Half a second at 8000 samples per second.
    EXPECT_EQ(clip->Samples().size(), 4000u);
    EXPECT_THROW(AudioClip::Decode({"beep", file.substr(0, 100), {}}), ContentError);
}

TEST(AudioSource, PlaysForTheClipsLengthInRealTimeWithoutASoundCard) {
    AudioSource &once = NewSource(), &looping = NewSource();
    looping.SetLoop(true);
    once.Play();
    looping.Play();
    // Sound runs in real time, so a time scale of 0 must not hold it up.
    Time::SetTimeScale(0);
    Loop::Frames(3, 0.25f);
    once.Pause();
    // The paused frames, far longer than the clip, use up none of its time; otherwise it couldn't
    // still be playing after Resume.
    Loop::Frames(10, 0.25f);
    EXPECT_FALSE(once.IsPlaying());
    once.Resume();
    Loop::Frames(2, 0.25f);
    EXPECT_TRUE(once.IsPlaying());
    Loop::Frames(1, 0.25f);
    EXPECT_FALSE(once.IsPlaying());
    EXPECT_TRUE(looping.IsPlaying());
    looping.GetObject().SetActive(false);
    EXPECT_FALSE(looping.IsPlaying());
}

TEST(AudioSource, GainFollowsVolumeGroupAndDistance) {
    SceneObject::Create("ears").SetTag("MainCamera");
    AudioSource& source = NewSource();
    source.SetVolume(0.5f);
    source.SetGroup(AudioMixer::Decode({"master", R"({"Groups": {"sfx": 0.8}})", {}})->FindGroup("sfx"));
    source.SetMaxDistance(11);
    // Volume 0.5 times group 0.8 gives 0.4. Distance fades it evenly from 1 to 11, so 6 leaves
    // half. The blend mixes that in: 0 ignores distance, and 0.5 at 20 gives half of 0.4.
    const float cases[][3] = {{0, 100, 0.4f}, {1, 1, 0.4f}, {1, 6, 0.2f}, {1, 20, 0}, {0.5f, 20, 0.2f}};
    for (const auto& [blend, distance, gain] : cases) {
        source.SetSpatialBlend(blend);
        source.GetTransform().SetPosition({distance, 0, 0});
        EXPECT_FLOAT_EQ(source.Gain(), gain) << blend << " at " << distance;
    }

    Scene::Find("ears")->SetActive(false);
    // With the first listener switched off, the one at the source itself takes over.
    SceneObject::Create("near", &source.GetTransform()).SetTag("MainCamera");
    Loop::Frames();
    EXPECT_FLOAT_EQ(source.Gain(), 0.4f);
}

} // namespace
