/*
 * Runs short Lua snippets against a started bridge and checks what `Util` and `LuaHelper` return,
 * log, post or throw. Each test calls Start, then goes through ExpectValues, ExpectErrors, Eval or
 * Run, while scripts report back with Note, whose texts gather in m_Notes in call order. Content
 * files and extra types are put in place before Start. Loads, timers, tweens and component removal
 * take effect over later frames, so those tests advance Loop::Frames before they look.
 */
#include "shell/script/LuaHelper.h"
#include "engine/core/Files.h"
#include "engine/core/System.h"
#include "engine/core/Time.h"
#include "engine/physics/Layers.h"
#include "engine/render/Camera.h"
#include "engine/scene/Template.h"
#include "engine/ui/PhysicsRaycaster.h"
#include "framework/commands/CommonSignals.h"
#include "framework/resources/SceneLoadManager.h"
#include "framework/sound/SoundSignals.h"
#include "framework/timers/TimersManager.h"
#include "framework/ui/UIManager.h"
#include "shell/game/IItemTips.h"
#include "shell/game/ShellSignals.h"
#include "tests/shell/script/BridgeFixture.h"
#include "tests/support/NoBattle.h"

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;

namespace {

// Puts one scene object within reach of both sides: the test holds the reference, the script holds
// the global. Tests call Start before Make, because the global is set on the running Lua state.
struct Helper : BridgeFixture {
    /// An instance of the template, as the scripts' global `object`.
    SceneObject& Make(std::string_view json) {
        SceneObject& object = Template::FromText("T", json)->Instantiate();
        // The state gets the object's address, so components that a script adds can be seen
        // through the returned reference.
        m_Lua.State().SetGlobal("object", &object);
        return object;
    }
};

TEST_F(Helper, UtilConvertsAndFinds) {
    Start();
    Make(R"({"children": [{"name": "A", "children": [{"name": "B"}]}, {"name": "C"}]})");
    // Halves round to the even neighbour: 2.5 gives 2 and 3.5 gives 4, then 7, 1 and 0 complete
    // "24710". 0.125 and 0.375 are exact in binary and show the same rule at two decimals, while
    // 2.675 is stored slightly below itself and gives 2.67. 9007199254740993 is 2^53 + 1, which a
    // double can't hold, so Long must parse the string as an integer. Random leaves out the upper
    // whole number. Child follows a path from its start and doesn't search deeper, and Peer yields
    // nil for a root.
    ExpectValues({{"Util.Int(2.5) .. Util.Int(3.5) .. Util.Int(' 7 ') .. Util.Int(true) .. Util.Int(nil)", "24710"},
                  {"Util.Long('9007199254740993')", "9007199254740993"},
                  {"Util.Float(0.125)", "0.12"},
                  {"Util.Float(0.375)", "0.38"},
                  {"Util.Float('3.14159')", "3.14"},
                  {"Util.Float(2.675)", "2.67"},
                  {"Util.Random(4, 5)", "4"},
                  {"Util.Random(0.5, 0.5)", "0.5"},
                  {"Util.Uid('a_b_c') .. Util.Uid('d')", "cd"},
                  {"Util.Child(object, 'A/B').Name", "B"},
                  {"Util.Child(object.Transform, 'B')", "nil"},
                  {"Util.Peer(Util.Child(object, 'A').Transform, 'C').Name", "C"},
                  {"Util.Peer(object.Transform, 'C')", "nil"}});
    // 2^31 is one more than a 32-bit int can hold. A string has to be a whole number for Int,
    // although the number 2.5 is rounded.
    ExpectErrors({"Util.Int(2^31)", "Util.Int('1.5')", "Util.Float('x')", "Util.Long({})"});
}

TEST_F(Helper, AnswersModulesTypesAndQuotients) {
    Start();
    // With the singleton as a global, the script can compare identities: GetNetManager must answer
    // with this very SceneLoadManager.
    m_Lua.State().SetGlobal("scenes", InjectorFactory::ToSingleton<SceneLoadManager>());
    // Two calls to GetAtlasManager give different objects, so scripts can't compare them. The
    // division takes strings or numbers and yields a fraction, 1 / 4 = 0.25, and infinity for a
    // zero divisor. Its result has single precision: 16777217 is 2^24 + 1 and comes back as
    // 16777216.
    ExpectValues({{"LuaHelper.GetNetManager() == scenes", "true"},
                  {"LuaHelper.GetResManager()", "LumoFramework.ResourcesManager"},
                  {"LuaHelper.GetAtlasManager() == LuaHelper.GetAtlasManager()", "false"},
                  {"LuaHelper.GetAtlasManager():GetAtlasSprite('None')", "nil"},
                  {"LuaHelper.GetBattleManager()", "nil"},
                  {"LuaHelper.GetType('LumoFramework.UIBase') == LumoFramework.UIBase", "true"},
                  {"LuaHelper.GetType('None')", "nil"},
                  {"LuaHelper.LuaInt64Division('16777217', '1')", "16777216"},
                  {"LuaHelper.LuaInt64Division(1, '4')", "0.25"},
                  {"LuaHelper.LuaInt64Division('1', '0')", "inf"}});
    ExpectErrors({"LuaHelper.LuaInt64Division('1.5', '1')", "LuaHelper.LuaInt64Division('1', '')"});
}

// The conversion must use the offset in force on the given date. 2 January 1970, 02:00 at two
// hours ahead is midnight UTC, so 86400 s and 5 ms make 86400005. With the three hours of the
// later year it would be 82800005.
TEST_F(Helper, TimeStampsAreUtcInAZoneThatHasMovedSince1970) {
    setenv("TZ", "AAA-2BBB,J30,J365/23", 1); // two hours ahead in January, three for the rest of the year
    // Makes the C library read TZ again; without it the old zone could stay in use.
    tzset();
    Start();
    EXPECT_NEAR(static_cast<double>(LuaHelper::GetCurTimeStamp()), static_cast<double>(Time::UtcNow().count()), 5000);
    // Missing minutes and seconds count as zero. os.date gives 90 s after the epoch as local
    // 02:01:30, and converting that table has to lead back to 90000 ms.
    ExpectValues(
        {{"LuaHelper.ConvertDateTime { year = 1970, month = 1, day = 2, hour = 2, millisecond = 5 }", "86400005"},
         {"LuaHelper.ConvertDateTime(os.date('*t', 90))", "90000"}});
    ExpectErrors({"LuaHelper.ConvertDateTime { year = 1970, month = 13, day = 1 }"});
}

TEST_F(Helper, CallsBackRoundItsWarnings) {
    Start();
    // Passing LogWarning as the callback puts both into one log, which reveals the order:
    // OnCallLuaFunc calls first and logs afterwards, OnJsonCallFunc logs first. The same two
    // characters count as 6 in the former, their UTF-8 bytes, and as 2 in the latter.
    Run("LuaHelper.OnCallLuaFunc('坦克', Util.LogWarning); LuaHelper.OnJsonCallFunc('坦克', Util.LogWarning)");
    // A nil function is skipped, yet the length is still logged.
    Run("LuaHelper.OnCallLuaFunc('', nil)");
    EXPECT_THAT(m_Log.Lines(LogLevel::Warning),
                ElementsAre("坦克", "OnCallLuaFunc length:>>6", "OnJsonCallback data:>>坦克 lenght:>>2", "坦克",
                            "OnCallLuaFunc length:>>0"));
}

TEST_F(Helper, EveryTimerIsItsOwnAndLetsGoOfItsFunction) {
    Start();
    // Two timers share one function and must still count separately, while the delay of 0 adds no
    // call: three timers, two notes. The weak table doesn't keep Fire alive, and the local name
    // ends with the chunk, so afterwards only the timers could still hold it.
    Run(R"(local fired = 0
        local function Fire() fired = fired + 1; Note(fired) end
        weak = setmetatable({ Fire }, { __mode = "v" })
        LuaHelper.SetTimer(0.5, Fire); LuaHelper.SetTimer(0.5, Fire); LuaHelper.SetTimer(0, Fire))");
    // Timers must run on unscaled time. The eight frames of 0.25 s add up to 2 s, far enough past
    // 0.5 s to show a repeated call as well.
    Time::SetTimeScale(0);
    for (int frame = 0; frame < 8; ++frame) {
        Loop::Frames(1, 0.25f);
        InjectorFactory::ToSingleton<TimersManager>()->Execute(0);
    }
    EXPECT_THAT(m_Notes, ElementsAre("1", "2"));
    // Weak entries vanish only in a collection, so it has to run before the table is measured.
    m_Lua.LuaGC();
    EXPECT_EQ(Eval("#weak"), "0");
}

TEST_F(Helper, LoadsAndUnloadsTemplates) {
    // Scripts name an asset by kind and file name, as in `prefab_Box`; the folder `things` becomes
    // the bundle `things.motor3d`.
    m_Content.Add("bundles/things/Box.prefab", "{}").Add("bundles/words/Word.txt", "hello");
    Start();
    // The callback gets the template's own transform, hence the name "Box" and not "Box(Clone)".
    Run("LuaHelper.LoadPrefab('prefab_Box', function(transform) Note(transform.Object.Name) end)");
    Loop::Frames(10);
    EXPECT_THAT(m_Notes, ElementsAre("Box"));
    Run("LuaHelper.UnLoadPrefab('prefab_Box')");
    EXPECT_FALSE(m_Resources->FindLoaded("things.motor3d"));

    // Loading works again after the unload. An asset of another kind gives nil, whereas an unknown
    // name throws and is logged.
    ExpectValues({{"LuaHelper.LoadPrefabSync('prefab_Box'):Instantiate().Name", "Box(Clone)"},
                  {"LuaHelper.LoadObjectSync('bytes_Word').Bytes", "hello"},
                  {"LuaHelper.LoadPrefabSync('bytes_Word')", "nil"}});
    ExpectErrors({"LuaHelper.LoadPrefabSync('prefab_None')"});
    EXPECT_TRUE(m_Log.Has("BundleNameMap not contains prefab_None"));
}

TEST_F(Helper, PostsTheSignals) {
    Start();
    Make("{}");
    NoteSignal<PlaySFXSignal>("sound");
    NoteSignal<PlayBGMSignal>("music");
    NoteSignal<StopBGMSignal>("stop");
    NoteSignal<EnterHookSignal>("idle");
    // Plays the pool and hands the parent back as the spawned object. The script passes
    // DeSpawnToPool as its callback, so one spawn leads straight to one despawn.
    InjectorFactory::ToSingleton<SpawnFromPoolSignal>()->AddListener(
        [](const std::string&, const LifeHandle<Transform>& parent, const Vec3&, const Quat&,
           const SpawnCallback& done) { done(parent.Get()); });
    InjectorFactory::ToSingleton<DespawnToPoolSignal>()->AddListener(
        [this](const Handle<Transform>&) { m_Notes.push_back("despawn"); });
    // Catches the shop's address as a note instead of opening it.
    System::SetUrlOpener([this](const std::string& url) { m_Notes.push_back(url); });
    // PlaySFX and PlaySound post the same signal. PlayBGM with false posts a stop, so "d" is not
    // noted. The second spawn leaves out parent and callback and must pass without a note.
    Run(R"(local H = LuaHelper
        H.PlaySFX("a"); H.PlaySound("b"); H.PlayBGM("c", true); H.PlayBGM("d", false); H.EnterHook()
        H.SpawnFromPool("prefab_X", object.Transform, H.DeSpawnToPool); H.SpawnFromPool("prefab_X"); H.OpenShop())");
    EXPECT_THAT(m_Notes, ElementsAre("sound a", "sound b", "music c", "stop", "idle", "despawn",
                                     "itms-apps://apps.apple.com/cn/app/idcom.orvanta.tarn?mt=8"));
}

TEST_F(Helper, ReachesTheBattleWhenThereIsOne) {
    // Overrides just the two calls that the helpers need and inherits the rest from NoBattle.
    struct Battle : Object, NoBattle {
        void AttachBuffToMainHero(int buffId) override { Buff = buffId; }
        std::optional<int> SkillRollAdNum() const override { return Ads; }
        int Buff = 0;
        std::optional<int> Ads;
    };
    Start();
    // Without a battle, adding a buff does nothing, but asking for the ad count is an error.
    Run("LuaHelper.AddBuffSelf(1)");
    ExpectErrors({"LuaHelper.GetBattleLeftAdTime()"});

    // Creating the singleton is enough for the helpers to find the battle. Its count is still
    // empty, which is an error too, until Ads is set; then 3 travels out through one helper and
    // back in through the other.
    Battle& battle = *InjectorFactory::ToSingleton<Battle>();
    ExpectErrors({"LuaHelper.GetBattleLeftAdTime()"});
    battle.Ads = 3;
    Run("LuaHelper.AddBuffSelf(LuaHelper.GetBattleLeftAdTime())");
    EXPECT_EQ(battle.Buff, 3);
}

// A panel that records each delivery as one batch, whether it comes as opening data through
// SetData or as an insertion, so the test can check grouping and order.
struct Tips : UIBase, IItemTips {
    void SetData(const ValueList& objs) override { Batches.push_back(ValueAs<std::vector<std::string>>(Value(objs))); }
    void InsertItemTips(const std::vector<std::string>& entries) override { Batches.push_back(entries); }
    std::vector<std::vector<std::string>> Batches;
};

TEST_F(Helper, ItemTipsGoIntoTheOpenPanel) {
    RegisterShellTypes();
    // The prefab below names its component "Tips", so the type must be registered before the panel
    // is built.
    Register<Tips>();
    m_Content.Add("bundles/tips/UIGetItemTips.prefab", R"({"components": {"RectTransform": {}, "Tips": {}}})");
    // Uses the real UI root, read by a relative path, so the test depends on its working
    // directory.
    m_Content.Add("bundles/uiroot/UIRoot.prefab", ReadFile("content/bundles/uiroot/UIRoot.prefab"));
    Start();
    UIManager::Init();
    // Entries are split at single bars, so "||" leaves an empty entry in the middle. The second
    // call comes before the panel exists and must be kept as a batch of its own.
    LuaHelper::ShowGetItemTips("1&5||2&7");
    LuaHelper::ShowGetItemTips("4&2"); // while it loads
    Loop::Frames(10);
    LuaHelper::ShowGetItemTips("3&1");
    const auto* tips = dynamic_cast<Tips*>(UIManager::GetUI("prefab_UIGetItemTips"));
    ASSERT_TRUE(tips);
    EXPECT_THAT(tips->Batches, ElementsAre(ElementsAre("1&5", "", "2&7"), ElementsAre("4&2"), ElementsAre("3&1")));
}

TEST_F(Helper, TweensStartFromTheValueOfTheirMaking) {
    Start();
    Make(R"({"components": {"RectTransform": {"SizeDelta": [40, 100]}, "Slider": {"Value": 0.2}, "ScrollView": {}},
        "children": [{"name": "Viewport", "components": {"RectTransform": {}}, "children": [
            {"name": "Content", "components": {"RectTransform": {"SizeDelta": [100, 500]}}}]}]})");
    // Setting the slider to 0 after the tween is made must not shift its start, which stays 0.2.
    Run(R"(slider, scroll = object:GetComponent("Slider"), object:GetComponent("ScrollView")
        LuaHelper.SliderDoTo(slider, 1, 1, function() Note("slid", slider.Value) end)
        LuaHelper.ScrollDoTo(scroll, 0.25, 1)
        slider.Value = 0)");
    Loop::Frames(1, 0.5f);
    // Halfway in time the eased tween has covered three quarters of the way: 0.2 + 0.8 × 0.75 =
    // 0.8. A start from 0 would show 0.75.
    EXPECT_EQ(Eval("Util.Float(slider.Value)"), "0.8");
    // Brings the total to 1.5 s, past the end, so the callback must have run once and seen the
    // final value.
    Loop::Frames(2, 0.5f);
    EXPECT_THAT(m_Notes, ElementsAre("slid 1"));
    Run("rect = LuaHelper.GetWorldRect(object.Transform)");
    // The rectangle starts at its lowest corner: a 40 by 100 rect centred on the origin begins at
    // -20, -50.
    ExpectValues({{"Util.Float(scroll.VerticalNormalizedPosition)", "0.25"},
                  {"table.concat({ rect.x, rect.y, rect.width, rect.height }, ' ')", "-20 -50 40 100"}});
}

TEST_F(Helper, AddsComponentsOnce) {
    Start();
    SceneObject& object = Make(R"({"tag": "MainCamera", "components": {"Camera": {}}})");
    // The raycaster helpers take no object and work on the camera tagged MainCamera. Adding twice
    // must not double a component, and adding right after a removal must leave one in place.
    Run(R"(local H = LuaHelper
        H.SetCameraColor(object.Transform, Engine.Color(1, 0, 0, 0.5))
        H.AddPhysicsRaycaster(); H.AddPhysicsRaycaster(); H.RemovePhysicsRaycaster(); H.AddPhysicsRaycaster()
        assert(H.AddComponent(object, "LuaBase") == H.AddComponent(object, "LuaBase"))
        caster = object:GetComponent("PhysicsRaycaster"))");
    // Lets pending removals finish before the count, which covers the transform, the camera, one
    // raycaster and one LuaBase.
    Loop::Frames();
    EXPECT_EQ(object.Components().size(), 4u);
    EXPECT_EQ(object.GetComponent<Camera>()->Background(), (Color{1, 0, 0, 0.5f}));
    EXPECT_EQ(object.GetComponent<PhysicsRaycaster>()->EventMask(), 1 << Layers::Find("Entity"));
    ExpectErrors({"LuaHelper.AddComponent(object, 'None')"});

    // The script keeps its reference to the raycaster throughout; IsNull must turn true once the
    // component is destroyed, though the Lua variable itself isn't nil.
    EXPECT_EQ(Eval("LuaHelper.IsNull(caster)"), "false");
    Run("LuaHelper.RemovePhysicsRaycaster()");
    Loop::Frames();
    ExpectValues({{"LuaHelper.IsNull(caster)", "true"}, {"LuaHelper.IsNull(nil)", "true"}});
}

} // namespace
