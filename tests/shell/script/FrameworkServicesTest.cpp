/*
 * Calls the framework's services from Lua and checks both the values that come back and the
 * effects on the C++ side. The lower-case globals are the fixture's own objects, while the
 * capitalized ones are the classes with their static functions. Time passes only through Frames,
 * which also drives the timers by hand. Each test therefore sets things up in a script, lets
 * frames pass if needed and reads the results through Eval.
 */
#include "engine/core/Files.h"
#include "engine/prefs/Preferences.h"
#include "engine/scene/Scene.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/sound/SoundManager.h"
#include "framework/timers/TimersManager.h"
#include "tests/shell/script/BridgeFixture.h"

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;

namespace {

/// Timers, pools, sound and preferences as scripts call them: overloads, left-out arguments and conversions.
struct FrameworkServices : BridgeFixture {
    FrameworkServices() {
        // Added before Start, which launches the content. The clip is a copy of real music, since
        // it has to be playable.
        m_Content.Add("bundles/yard/Box.prefab", "{}")
            .Add("bundles/yard/hum.ogg", ReadFile("content/bundles/music/BGM_Main.ogg"));
        Start();
        m_Lua.State().SetGlobal("timers", ToValue(m_Timers));
        m_Lua.State().SetGlobal("pools", ToValue(m_Pools));
        m_Lua.State().SetGlobal("sounds", ToValue(m_Sounds));
        Run("Timers, TIME, Prefs = LumoFramework.TimersManager, LumoFramework.TIME, LumoFramework.UPlayerPrefs");
    }

    // Each step lasts 0.5 s, longer than most intervals used here, and then executes the timers
    // once. A timer fires at most once in a step, and not yet in the first: an endless one of 0.1
    // s fires 4 times in 5 frames.
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            Loop::Frames(1, 0.5f);
            m_Timers.Execute(0);
        }
    }

    TimersManager m_Timers;
    ObjectPoolManager m_Pools;
    SoundManager m_Sounds;
};

TEST_F(FrameworkServices, EveryFormOfSettingATimerFiresItsCount) {
    m_Lua.State().SetGlobal("owner", ToValue(SceneObject::Create("Owner")));
    // Stops scaled time. A timer on DELTA_TIME then never fires, which tells apart the forms that
    // pass a clock from those that use the unscaled default.
    Time::SetTimeScale(0);
    // Each call with the number of times f must fire in 5 frames. A count of 1 is the default, and
    // an owner may come before the other arguments. A nil owner, a nil function or an interval of
    // 0 sets no timer, without an error.
    const std::pair<std::string, const char*> cases[] = {
        {"SetTimer(0.1, f)", "1"},
        {"SetTimer(0.1, f, TIME.DELTA_TIME)", "0"},
        {"SetTimer(0.1, 2, f)", "2"},
        {"SetTimer(0.1, 2, f, TIME.DELTA_TIME)", "0"},
        {"SetTimer(0.1, LumoFramework.Timer.INFINITE, f, TIME.UNSCALED_DELTA_TIME)", "4"},
        {"SetTimer(owner, 0.1, f)", "1"},
        {"SetTimer(owner, 0.1, 3, f)", "3"},
        {"SetTimer(owner, 0.1, 3, f, TIME.DELTA_TIME)", "0"},
        {"SetLoopableTimer(0.1, f)", "4"},
        {"SetLoopableTimer(owner, 0.1, f)", "4"},
        {"SetLoopableTimer(owner, 0.1, f, TIME.DELTA_TIME)", "0"},
        {"SetTimer(nil, 0.1, f)", "0"},
        {"SetTimer(0.1, 2, nil)", "0"},
        {"SetTimer(0, f)", "0"}};
    Run("function f() fired = fired + 1 end");
    for (const auto& [call, fired] : cases) {
        Run("fired = 0; Timers." + call);
        Frames(5);
        EXPECT_EQ(Eval("fired"), fired) << call;
        // Removes endless timers, which would otherwise go on counting in the next case.
        Run("Timers.ClearTimer(f)");
    }
}

TEST_F(FrameworkServices, ATimerIsKnownByItsFunction) {
    // The second call replaces the first timer of the same function: 4 frames make 2 s, too short
    // for 9 s but enough for 0.25 s. The collection checks that the link between timer and
    // function survives it.
    Run("function f() Note('f') end; Timers.SetTimer(9, f); Timers.SetTimer(0.25, f); collectgarbage()");
    Frames(4);
    // A timer that has run out can still be reset by its function, here with a new interval of
    // 0.75 s. It then has one loop left and fires once more, which makes the second "f".
    Run("Timers.ResetTimer(f); Timers.ResetTimer(f, 0.75); timer = Timers.GetTimerByName(f)");
    ExpectValues({{"timer:Interval()", "0.75"},
                  {"timer:RemainingLoopsCount()", "1"},
                  {"Timers.GetTimerByName(timer:Delegate()) == timer", "true"},
                  {"Timers.GetTimerByName(print)", "nil"},
                  {"timers.deltaTime", "0.5"},
                  {"timers.deltaTimeType == TIME.UNSCALED_DELTA_TIME", "true"}});
    Frames(4);
    EXPECT_THAT(m_Notes, ElementsAre("f", "f"));
}

TEST_F(FrameworkServices, PoolsTakeATemplateOrItsTransform) {
    // Two boxes are preloaded and one is spawned, hence the (1,1) below. The name FX_Box puts the
    // second object into the effects' pool, with the first spawned object serving as both its
    // template and its parent.
    Run(R"(box = LuaHelper.LoadPrefabSync("prefab_Box")
        pools:PreloadInstances("prefab_Box", box, 2)
        first = pools:Spawn("prefab_Box", box)
        second = pools:Spawn("FX_Box", first, Engine.Vec3.New(1, 2, 3), nil, first, false))");
    // The checks run in order and change the pools. Once the effect is destroyed, spawning FX_Box
    // without a template finds nothing and gives nil.
    ExpectValues({{"second.LocalPosition.y", "2"},
                  {"second.Parent == first", "true"},
                  {"pools:GetDesInfo()", "ObjectPools:[prefab_Box(1,1)],FxPool:[FX_Box,]"},
                  {"pools.m_ObjectPools[1].PrefabName", "prefab_Box"},
                  {"pools:Destroy(second)", "true"},
                  {"pools:Despawn(first)", "true"},
                  {"pools:Despawn(nil)", "false"},
                  {"pools:Spawn('FX_Box')", "nil"}});
    // Lets the destruction take effect. A script still holding the object then gets false instead
    // of an error.
    Frames(1);
    ExpectValues({{"pools:Despawn(second)", "false"}, {"pools:Destroy(second)", "false"}});
}

TEST_F(FrameworkServices, SoundsPlayALoadedClip) {
    // The volume of 1.5 is limited to 1. The second "plain", whose last argument is 0, leaves no
    // playing source. For "placed" the nil arrives as volume 0 and the 0.5 as the spatial blend.
    Run(R"(clip = LuaHelper.LoadObjectSync("ogg_hum")
        LumoFramework.SoundManager.m_PlayingSFXCount = 1
        sounds.BgmVolume = 1.5
        sounds:PlayBGM("BGM_a", clip)
        sounds:PlaySFX("plain", clip)
        sounds:PlaySFX("plain", clip, nil, 0)
        sounds:PlaySFXByVolume("soft", clip, 0.25, "ui", 1)
        sounds:PlaySFXAtPoint("placed", clip, Engine.Vec3.New(1, 2, 3), nil, 0.5)
        sounds:PlayLoopSFX("loop", clip))");
    std::vector<std::tuple<std::string, float, float>> playing;
    // Sources in use hang under this object in the order they were started, so the list can be
    // compared as a whole.
    for (const Transform* child : Scene::Find("POOL:AUDIO/USED")->GetTransform().Children())
        if (const AudioSource* source = child->GetComponent<AudioSource>(); source->IsPlaying())
            playing.emplace_back(child->GetObject().Name(), source->Volume(), source->SpatialBlend());
    EXPECT_EQ(playing, (decltype(playing){
                           {"BGM_a", 1, 0}, {"plain", 1, 0}, {"soft", 0.25f, 1}, {"placed", 0, 0.5f}, {"loop", 1, 0}}));

    ExpectValues({{"sounds:GetPlayingMusicName()", "BGM_a"}});
    // A paused track no longer counts as playing, so its name is nil. Scripts may read the paused
    // state but not set it.
    Run("sounds:BgmPause()");
    ExpectValues({{"sounds:GetPlayingMusicName()", "nil"}, {"sounds.IsPuase", "true"}});
    ExpectErrors({"sounds.IsPuase = false"});
}

TEST_F(FrameworkServices, PreferencesKeepEveryKindWithoutLoss) {
    // 9007199254740993 is 2^53 + 1, which a double would round to ...992, so it is passed and
    // returned as a text.
    Run(R"(Prefs.SetLong("big", "9007199254740993"); Prefs.SetFloat("half", 0.5); Prefs.SetBool("on", true)
        Prefs.SetIntArray("ints", { 3, 15, 7 }); Prefs.SetStringArray("texts", { "a", "", "b|c" })
        Prefs.SetLongArray("longs", { -1, "9007199254740993" }); Prefs.SetIntArray("none", {}); Prefs.Save())");
    // Drops the values in memory, so the reads below see only what Save wrote.
    Preferences::Reload();
    // Each element is followed by a bar. A text that holds a bar therefore comes back as two, and
    // an empty one is left out: "a", "" and "b|c" are read as a, b and c.
    EXPECT_EQ(Preferences::GetString("ints"), "3|15|7|");
    // Lua counts the array from 1, so [2] is 15. The single letters were never set and give the
    // default, either the one passed or the kind's own. Asking with a default stores nothing, as
    // HasKey shows.
    ExpectValues({{"Prefs.GetLongString('big')", "9007199254740993"},
                  {"Prefs.GetLong('big')", "9007199254740993"},
                  {"Prefs.GetFloat('half')", "0.5"},
                  {"Prefs.GetBool('on')", "true"},
                  {"Prefs.GetIntArray('ints')[2]", "15"},
                  {"table.concat(Prefs.GetStringArray('texts'), ' ')", "a b c"},
                  {"table.concat(Prefs.GetLongArray('longs'), ' ')", "-1 9007199254740993"},
                  {"#Prefs.GetIntArray('none')", "0"},
                  {"Prefs.GetString('a')", ""},
                  {"Prefs.GetString('b', 'given')", "given"},
                  {"Prefs.GetLongString('c')", "0"},
                  {"Prefs.GetInt('d', 5)", "5"},
                  {"Prefs.GetFloat('e', 3)", "3"},
                  {"Prefs.GetBool('f', true)", "true"},
                  {"Prefs.HasKey('f')", "false"}});
}

} // namespace
