/*
 * Drives the sound manager first directly and then through posted signals, and reads the result
 * mostly from the pool object that holds the sources in use. Run steps the loop, then the timers,
 * then the manager, by default in frames of 0.0625 seconds, so frame counts translate into exact
 * times. The signal tests add bundles, a table of rows and the command group to the same fixture.
 */
#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "engine/scene/Scene.h"
#include "framework/context/MVCSContext.h"
#include "framework/sound/ISoundTable.h"
#include "framework/sound/SoundCommandGroup.h"
#include "framework/sound/SoundManager.h"
#include "framework/sound/SoundSignals.h"
#include "framework/timers/TimersManager.h"
#include "tests/support/Allocations.h"
#include "tests/support/TestContent.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

struct Sounds : testing::Test {
    void Run(int frames, float seconds = 0.0625f) {
        for (int i = 0; i < frames; ++i) {
            Loop::Frames(1, seconds);
            Timers.Execute(Time::DeltaTime());
            Sound.Execute(Time::DeltaTime());
        }
    }
    AudioSource& Source(int index) { return *Used.GetChild(index).GetComponent<AudioSource>(); }

    TimersManager Timers;
    SoundManager& Sound = *InjectorFactory::ToSingleton<SoundManager>();
    // Members are made in this order, so the manager exists when its pool is looked up.
    Transform& Used = Scene::Find("POOL:AUDIO/USED")->GetTransform();
    const SoundManager::Clip Clip = AudioClip::Silence(1), Other = AudioClip::Silence(1);
};

TEST_F(Sounds, ABurstOfOneEffectIsThrottledUnlessItIsFree) {
    for (int i = 0; i < 4; ++i)
        Sound.PlaySFX("hit", Clip);
    Run(1);
    Sound.PlaySFXByVolume("hit", Clip, 1);
    Sound.PlaySFXAtPoint("hit", Clip, {});
    // Of six calls within 0.0625 seconds three pass, whichever method they use. After 0.125
    // seconds one more passes, and the free one makes 5.
    EXPECT_EQ(Used.ChildCount(), 3);
    Run(1);
    Sound.PlaySFX("hit", Clip);
    Sound.PlaySFXFree("hit", Clip);
    EXPECT_EQ(Used.ChildCount(), 5);

    Sound.SetSfxEnable(false);
    Sound.PlaySFXFree("hit", Clip);
    Sound.PlayLoopSFX("motor", Clip);
    EXPECT_EQ(Used.ChildCount(), 5);
}

TEST_F(Sounds, TheThrottleEndsAfterATenthOfASecondHoweverTheFramesFall) {
    for (const int frames : {1, 5, 10}) {
        const std::string name = "hit" + std::to_string(frames);
        for (int i = 0; i < 3; ++i)
            Sound.PlaySFX(name, Clip);
        // Earlier clips still play, as the rounds take 0.3 seconds in all, so only the difference
        // is compared. Each round has its own name, because the limit is kept by name and not by
        // clip.
        const int playing = Used.ChildCount();
        Run(frames, 0.1f / static_cast<float>(frames));
        Sound.PlaySFX(name, Clip);
        EXPECT_EQ(Used.ChildCount(), playing + 1) << frames;
    }
}

TEST_F(Sounds, AFinishedSourceIsReusedButAPausedOneStays) {
    Sound.PlaySFX("hit", Clip);
    AudioSource& source = Source(0);
    Sound.PauseSFX();
    // Twenty frames are 1.25 seconds, longer than the clip, so only the pause keeps the source
    // here.
    Run(20);
    EXPECT_EQ(Used.ChildCount(), 1);
    Sound.UnPauseSFX();
    Run(20);
    EXPECT_EQ(source.GetObject().Path(), "POOL:AUDIO/UNUSED/hit");
    EXPECT_FALSE(source.GetObject().ActiveSelf());

    // The reference still holds, because the source was moved to the unused part and not
    // destroyed; the same one plays again.
    Sound.PlaySFX("hit", Clip);
    EXPECT_TRUE(source.IsPlaying());
    Sound.PlayBGM("BGM_a", Other);
    Sound.StopSFX();
    Run(1);
    EXPECT_EQ(Used.ChildCount(), 1);
    EXPECT_TRUE(Sound.IsPlayingMusic());
}

TEST_F(Sounds, ALoopPlaysOnceGlidesToItsVolumeAndStopsAlsoWithEffectsOff) {
    Sound.PlayBGM("BGM_a", Other);
    Sound.PlayLoopSFX("motor", Clip);
    Sound.PlayLoopSFX("motor", Clip);
    // 2.5 seconds outlast the clip, so both sources loop; the second request for motor added none.
    Run(40);
    ASSERT_EQ(Used.ChildCount(), 2);

    Sound.SetLoopSFXVolume(0.975f);
    // Each FixedUpdate moves 0.01 although it is given no time, and the third step is cut to 0.005
    // to land on 0.975.
    for (const float volume : {0.99f, 0.98f, 0.975f, 0.975f}) {
        Sound.FixedUpdate(0);
        EXPECT_FLOAT_EQ(Source(1).Volume(), volume);
    }
    EXPECT_FLOAT_EQ(Source(0).Volume(), 0.7f);
    Sound.SetLoopSFXVolume(0.475f);
    for (int i = 0; i < 50; ++i)
        Sound.FixedUpdate(0);
    EXPECT_EQ(Source(1).Volume(), 0.475f);

    Sound.SetSfxEnable(false);
    Sound.StopLoopSFX("motor");
    EXPECT_EQ(Used.ChildCount(), 1);
}

TEST_F(Sounds, TheSameMusicFadesInAgainWithoutStartingAgainUnlessItWasStopped) {
    Time::SetTimeScale(0);
    Sound.PlayBGM("BGM_a", Clip);
    Run(30);
    EXPECT_FLOAT_EQ(Source(0).Volume(), 0.7f);
    const float playTime = Source(0).PlayTime();
    Sound.PlayBGM("BGM_a", Clip);
    Run(1);
    // The play time runs on while the volume climbs from silence: the fade began again, the music
    // did not.
    EXPECT_GT(Source(0).PlayTime(), playTime);
    EXPECT_LT(Source(0).Volume(), 0.1f);

    Sound.SetBgmVolume(1.5f);
    Run(30);
    EXPECT_EQ(Source(0).Volume(), 1);

    Sound.StopBGM();
    EXPECT_EQ(Sound.GetPlayingMusicName(), std::nullopt);
    Sound.PlayBGM("BGM_a", Clip);
    EXPECT_EQ(Sound.GetPlayingMusicName(), "BGM_a");
}

TEST_F(Sounds, EachChangeOfMusicPlaysTwoRealSecondsLater) {
    Time::SetTimeScale(0);
    Sound.PlayBGM("BGM_a", Clip);
    Sound.ChangeBGM("BGM_a", Clip);
    Run(16);
    Sound.ChangeBGM("BGM_b", Other);
    // A timer ignores the first frame after its setting and must exceed 2 seconds: frame 33 stands
    // at exactly 2, and frame 34 fires. The second change was made at frame 16 and so plays at
    // frame 50; it does not cancel the first.
    Run(17);
    EXPECT_FALSE(Sound.IsPlayingMusic());
    Run(1);
    EXPECT_EQ(Sound.GetPlayingMusicName(), "BGM_a");
    Run(16);
    EXPECT_EQ(Sound.GetPlayingMusicName(), "BGM_b");
}

TEST_F(Sounds, WithMusicOffItWaitsPaused) {
    Sound.SetBgmEnable(false);
    Sound.PlayBGM("BGM_a", Clip);
    Sound.BgmUnPause();
    // BgmUnPause cannot start the music while it is off, but the piece is kept for the same call
    // after switching on.
    EXPECT_TRUE(Sound.IsPuase() && !Sound.IsPlayingMusic());
    Sound.SetBgmEnable(true);
    Sound.BgmUnPause();
    EXPECT_TRUE(!Sound.IsPuase() && Sound.IsPlayingMusic());

    Sound.Shut();
    Run(1);
    EXPECT_EQ(Scene::Find("POOL:AUDIO"), nullptr);
}

struct SoundTable : BaseBusinessObject, ISoundTable {
    std::optional<Row> FindSound(std::string_view name) const override {
        return name == "ogg_sfx_listed_sound" ? std::optional(Row{"ui", 0.5f}) : std::nullopt;
    }
};

struct SoundSignals : Sounds {
    SoundSignals() {
        const std::string sample = ReadFile("content/bundles/music/BGM_Main.ogg");
        for (const std::string name : {"sfx_listed_sound", "sfx_plain", "BGM_a"})
            Content.Add("bundles/sound/" + name + ".ogg", sample);
        // The files must be in place before Launch, and the bundle is loaded before the manager
        // gets the resources. Sounds are stored as name.ogg but asked for as ogg_name.
        ResourcesManager& resources =
            Content.Add("bundles/sound/master.mixer", R"({"Groups": {"music": 1, "ui": 1}})").Launch();
        resources.LoadBundleSync("sound.motor3d", true);
        Sound.SetResourceManager(&resources);
        Sound.Init();
        Models.DataMgr().SetBusinessData<SoundTable>(ISoundTable::DataId);
        Channel.RegCommandGroup(SoundCommandGroup(Channel, Modules, Models, Views));
        Run(2);
    }

    TestContent Content;
    // Later members take references to earlier ones, so this order has to stay.
    CommandChannel& Channel = CommandChannel::GetInstance();
    BaseModelCenter& Models = *InjectorFactory::ToSingleton<BaseModelCenter>(Channel);
    BaseViewCenter Views{Channel, nullptr};
    BaseControllerCenter Modules{Channel, Models, Views};
};

TEST_F(SoundSignals, EffectsPlayWithTheirArgumentsAndTheirRow) {
    Channel.PostCommand<PlaySFXAtPointSignal>("ogg_sfx_listed_sound", {1, 2, 3}, 0.25f);
    Channel.PostCommand<PlaySFXByVolumeSignal>("ogg_sfx_plain", 0.75f);
    Channel.PostCommand<PlaySFXSignal>("ogg_unknown");
    Run(2);
    // ogg_unknown gets no source. The listed sound takes group and blend from its row and the
    // volume from its signal; the plain one has no row, so no group and a blend of 0.
    ASSERT_EQ(Used.ChildCount(), 2);
    AudioSource& listed = *Used.Find("ogg_sfx_listed_sound")->GetComponent<AudioSource>();
    EXPECT_EQ(std::tuple(listed.Group()->Name, listed.SpatialBlend(), listed.Volume(), listed.MaxDistance()),
              std::tuple("ui", 0.5f, 0.25f, 1200));
    EXPECT_EQ(listed.GetTransform().Position(), Vec3(1, 2, 3));
    AudioSource& plain = *Used.Find("ogg_sfx_plain")->GetComponent<AudioSource>();
    EXPECT_EQ(std::tuple(plain.Group(), plain.SpatialBlend(), plain.Volume()), std::tuple(nullptr, 0, 0.75f));

    // Posted before the switch, the free effect still gets no source.
    Channel.PostCommand<PlaySFXFreeSignal>("ogg_sfx_plain");
    Channel.PostCommand<ToggleSFXSignal>(false);
    Run(2);
    EXPECT_EQ(Used.ChildCount(), 2);
}

TEST_F(SoundSignals, AStopDoesNotOvertakeTheStartOfItsLoop) {
    Channel.PostCommand<SetPlayLoopSFXVolumeSignal>(0.5);
    Channel.PostCommand<PlayLoopSFXSignal>("ogg_sfx_listed_sound");
    Channel.PostCommand<PlayLoopSFXSignal>("ogg_sfx_plain");
    // Carried out before the start of its loop, the stop would find nothing, and two loops would
    // be left.
    Channel.PostCommand<StopLoopSFXSignal>("ogg_sfx_plain");
    Run(2);
    ASSERT_EQ(Used.ChildCount(), 1);
    EXPECT_TRUE(Source(0).Loops() && Source(0).Volume() == 0.5f);
}

TEST_F(SoundSignals, MusicFollowsItsSignalsAndItsSwitch) {
    Channel.PostCommand<PlayBGMSignal>("ogg_BGM_a");
    // Without arguments Play and Change do nothing, while Pause below does pause.
    InjectorFactory::Get<PlayBGMSignal>().BaseSignal::Dispatch({});
    InjectorFactory::Get<ChangeBGMSignal>().BaseSignal::Dispatch({});
    Run(2);
    EXPECT_EQ(Source(0).Group()->Name, "music");
    Channel.PostCommand<ToggleBGMSignal>(false);
    // A change asked for while music is off leaves the current piece playing.
    Channel.PostCommand<ChangeBGMSignal>("ogg_sfx_plain");
    Run(2);
    EXPECT_TRUE(Sound.IsPlayingMusic());

    Channel.PostCommand<ToggleBGMSignal>(true);
    InjectorFactory::Get<PauseBGMSignal>().BaseSignal::Dispatch({});
    EXPECT_FALSE(Sound.IsPlayingMusic());
    Channel.PostCommand<PauseBGMSignal>(false);
    EXPECT_TRUE(Sound.IsPlayingMusic());
    Channel.PostCommand<StopBGMSignal>();
    EXPECT_FALSE(Sound.IsPlayingMusic());
}

TEST_F(SoundSignals, AWarmEffectAllocatesNothing) {
    const auto play = [&] {
        Channel.PostCommand<PlaySFXSignal>("ogg_sfx_listed_sound");
        // 40 seconds let the effect end, so its source is back in the pool for the next call.
        Run(4, 10);
    };
    for (int i = 0; i < 3; ++i)
        play();
    EXPECT_EQ(AllocationsOf(play), 0u);
}

} // namespace
