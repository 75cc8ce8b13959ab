/*
 * Walks through the game's screens in one long test, from the home screen into a battle and back,
 * using pointer and keys. Small helpers click, drag and wait; larger steps, one for each group of
 * screens, build on them and run in a fixed order. Later steps rely on what earlier ones leave
 * behind, such as the gold, health and skill counts in the battle. Dialogs that a battle opens by
 * chance are opened through Lua instead. The walk ends by checking that no pause, dialog or logged
 * error is left.
 */
#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/state/BattleManager.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "combat/damage/EntityHealth.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/platform/SignIn.h"
#include "engine/platform/SupportService.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/UIProbe.h"
#include "engine/window/Screen.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/sound/SoundManager.h"
#include "framework/ui/UIManager.h"
#include "framework/ui/UIStackManager.h"
#include "shell/script/LuaManager.h"
#include "tests/support/game/RunningGame.h"
#include "tests/support/game/TryClick.h"

using namespace Engine;
using namespace LumoFramework;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;

namespace {

/// The scripts' screens and the widgets on them, worked by the pointer. Only what a battle opens by chance is opened
/// for the test.
struct ScreenWalk : RunningGame {
    static Value Run(const std::string& source) { return InjectorFactory::Get<LuaManager>().State().DoString(source); }
    // Adds up how many times each skill was learned, not how many different skills there are: one
    // learned twice and another once give 3.
    static std::size_t LearnedSkills() {
        return ValueAs<std::size_t>(Run("local n = 0; for _, times in pairs(Battle.Skills():GetLearnedSkill()) do "
                                        "n = n + times end; return n"));
    }

    // The count is compared before it is lowered, so Wait(2) sees 2, 1 and 0 and ends at the third
    // look. It must not start below zero, as it would then count away from its goal.
    void Wait(int frames) {
        Await([&] { return frames-- == 0; }, "some frames");
    }
    void See(std::string_view text) {
        Await([text] { return UIProbe::Shows(text); }, text);
    }
    void Open(std::string_view button, const std::string& panel) {
        Click(button);
        AwaitAtRest(panel);
    }
    // A panel can exist before its widgets take clicks, as the skill dialog below shows, so 25
    // more frames pass after it appears.
    void AwaitAtRest(const std::string& panel) {
        AwaitPanel("prefab_" + panel);
        Wait(25);
    }
    void AwaitClosed(const std::string& panel) {
        Await([&] { return !UIManager::GetUI("prefab_" + panel); }, panel + " to close");
    }
    // Both points are looked up before the pointer goes down; a widget that moves during the drag
    // is not followed.
    static void Drag(std::string_view from, std::string_view to) {
        UIProbe::Drag(UIProbe::PointOf(from), UIProbe::PointOf(to));
    }
    // Taps the middle of the screen's edge, 4 units in, which is (500, 4) on a screen 1000 wide.
    // The callers use it to close a panel without touching its window.
    static void TapTheEdge() { UIProbe::ClickAt({Screen::Size().x / 2, 4}); }
    // Waits in three steps: until hero and skill panel exist, until the loading cover is hidden,
    // and then 120 frames more so that the battle is under way before anything is measured.
    void AwaitBattle() {
        Await([] { return GameNode::MainHero() && UIManager::GetUI("prefab_UIGameSkill"); }, "the battle");
        Await([] { return !GameNode::GetUILoadingDialog()->GetObject().ActiveSelf(); }, "the cover to go");
        Wait(120);
    }
    // A real battle asks for confirmation before it goes home; a test drive does not, so it has a
    // way out of its own below.
    void LeaveBattle() {
        UIProbe::PressKey(Key::Escape);
        Click("UIGamePauseDialog/Window/Home");
        Click("EnsureRetureHome/Window/Ok");
        AwaitPanel("prefab_UIHome");
    }
    // Opens the dialog of an NPC with the data that a meeting would hand it. A battle must be
    // running, since the dialog is expected to pause it.
    void Meet(int npcId, const std::string& panel) {
        Run(fmt::format("local store = StageGateStoreLuaData.New(); store.npcId, store.interactId = {0}, 2; "
                        "Panel.Show('prefab_{1}', store)",
                        npcId, panel));
        AwaitAtRest(panel);
        EXPECT_TRUE(GameLogic::Paused()) << panel;
    }

    void PursesAndMap() {
        Click("UIHome/Revives");
        Await([] { return Scene::Find("Content/Desc") != nullptr; }, "the purse's tip");
        Open("UIHome/Chapter", "UIChapterMap");
        // Opening the map must have taken the purse's tip away.
        EXPECT_FALSE(Scene::Find("Content/Desc"));
        // The drag runs from 0.3 of the screen's width right of the middle to 0.3 left of it, so
        // 600 units on a screen 1000 wide, enough to turn one page.
        const Vec2 middle = UIProbe::PointOf("Window/Pages"), reach(Screen::Size().x * 0.3f, 0);
        UIProbe::Drag(middle + reach, middle - reach);
        Wait(90);
        // Asking that "1-1" is gone as well proves that the page has fully turned, not merely that
        // the next one has come into view.
        EXPECT_THAT(UIProbe::Texts("Window/Pages"),
                    testing::AllOf(IsSupersetOf({"Red Dunes", "2-1"}), testing::Not(Contains("1-1"))));
        Click("Chapter10201"); // locked
        AwaitPanel("prefab_UICommonTips");
        Click("Window/Previous");
        See("Tap a chapter to play it.");
        Click("Window/Ok");

        // The flag is set by hand because no stage was won. Closing the panel must clear it again,
        // or the news could be shown twice.
        Run("PlayerModel.IsUnlockNewWorld = true; Panel.Show('prefab_UIWorldPass', 1, 2)");
        See("Proving Grounds is yours. On to Red Dunes!");
        TapTheEdge();
        AwaitClosed("UIWorldPass");
        EXPECT_EQ(Run("return PlayerModel.IsUnlockNewWorld"), Value(false));
        // No challenge may have gone out: neither the locked chapter nor the closing taps start a
        // battle.
        EXPECT_THAT(m_Server->Requests("1110"), testing::IsEmpty());
    }

    void ModeList() {
        Open("UIHome/Modes", "UIDungeonTianFu");
        Click("Content/3/Info");
        EXPECT_THAT(UIProbe::Texts("Window/Bubble"), Contains("Open boxes"));
        const Transform& items = Scene::Find("List/Viewport/Content")->GetTransform();
        // The list builds fewer cells than it has modes, which is why Mode8 doesn't exist yet.
        // Scrolling must reuse the cells, so the number of children has to be the same after the
        // drag.
        const int made = items.ChildCount();
        EXPECT_FALSE(Scene::Find("Mode8"));
        Drag("Mode5", "Mode1");
        See("Test drive");
        EXPECT_EQ(items.ChildCount(), made);
        // Scrolling must also close the info bubble, whose item has moved from under it.
        EXPECT_FALSE(Scene::Find("Window/Bubble"));
        TapTheEdge();
        AwaitClosed("UIDungeonTianFu");
    }

    void Settings() {
        // Set before the panel opens, so that the number is there when the panel first shows its
        // badge.
        SupportService::Get().SetUnreadCount(3);
        Open("Bar/Settings", "UISettings");
        EXPECT_THAT(UIProbe::Texts("Support/Unread"), ElementsAre("3"));
        Click("Support/Button");
        EXPECT_THAT(SupportService::Get().Calls(), Contains(HasSubstr("ShowFAQs")));
        Click("Account/Button");
        See("Linked");
        Click("UISettings/Window/Close");
    }

    void TanksAndTestDrives() {
        Open("Bar/Tanks", "UITanks");
        // Dropped next to the leader's place, the tank must not take it, and Badger stays. The
        // wait gives the cell time to return before it is dragged again.
        Drag("Cell 2/Picture", "Window/Owned"); // beside the leader's place
        EXPECT_THAT(UIProbe::Texts("Window/Leader"), Contains("Badger"));
        Wait(20);
        Drag("Cell 2/Picture", "Window/Leader");
        EXPECT_THAT(UIProbe::Texts("Window/Leader"), Contains("Swift"));

        Click("Cell 4/Try");
        AwaitTestDriveAndLeave();
        // After the drive the screen it was started from must open again, here and for both offers
        // below.
        AwaitAtRest("UITankEquipment");
        Click("UITankEquipment/Window/Close");
        for (const auto& [button, offer] : {std::pair("Package", "UITankPackage"), {"FirstPay", "UIFirstPayPackage"}}) {
            Open(std::string("UIHome/") + button, offer);
            Click("Offer/Try");
            AwaitTestDriveAndLeave();
            AwaitAtRest(offer);
            Click(offer + std::string("/Window/Close"));
        }
    }
    void AwaitTestDriveAndLeave() {
        AwaitBattle();
        UIProbe::PressKey(Key::Escape);
        Click("UIGamePauseDialog/Window/Home"); // a test drive asks nothing
        AwaitPanel("prefab_UIHome");
    }

    void IdleTeam() {
        Click("Bar/Idle");
        Open("BottomBox/Team", "UIHookMultiTank");
        // Empties the patrol first, so that sending it is refused with the message about 1 to 3
        // tanks.
        for (const char* card : {"Cards/Tank1001", "Cards/Tank1002", "Cards/Tank1003"})
            Drag(card, "Window/Bench");
        EXPECT_FALSE(Scene::Find("Window/Help"));
        Click("Window/Send");
        See("A patrol takes 1 to 3 tanks.");
        Click("Window/Fill");
        See("3 of 3 seats taken");
        // The tanks move into their new places over some frames, so the next drag waits for them
        // to arrive.
        Drag("Cards/Tank1003", "Window/Seat3"); // they change places
        Wait(40);
        Drag("Cards/Tank1002", "Window/Bench");
        Click("Window/Send");
        AwaitClosed("UIHookMultiTank");
        // The order counts too: with 1002 on the bench, 1001 must stand before 1003.
        EXPECT_EQ(Run("return table.concat(HookModel.tankList, ' ')"), Value("1001 1003"));

        Click("BottomBox/Quick");
        Click("Window/Watch");
        See("Received Experience x720");
        Click("Content/Back");
        AwaitPanel("prefab_UIHome");
    }

    void Npcs() {
        // The reference is kept through all the meetings, so each check reads the hero's present
        // health.
        const EntityHealth& health = *GameNode::MainHero()->GetComponent<Entity>()->GetEntityHealth();
        Meet(3, "UIInGameDevilFactoryDialog");
        Click("Cards/Card2");
        Wait(30);
        // Kept as measured, because the repair below is checked against it: about 0.7 after the
        // toll, about 0.9 once 20% is bought.
        const float afterToll = health.HPRatio();
        EXPECT_NEAR(afterToll, 0.7f, 0.01f);

        Battle().SetCurGold(12);
        Meet(6, "UIInGameSkillShop");
        Click("Cards/Card1");
        See("Not enough battle coins");
        // Holding the button down keeps raising the amount. It may pass 40% before the pointer
        // lets go, so the loop below steps down until it reads 20% instead of counting clicks.
        UIProbe::Press(UIProbe::PointOf("Repairs/More"));
        See("Repair kits: +40% health");
        UIProbe::LetGo();
        while (!UIProbe::Shows("Repair kits: +20% health"))
            Click("Repairs/Less");
        Click("Repairs/Buy");
        See("Repair kits: +10% health"); // the purse may hold enough for more
        Click("Window/Close");
        Wait(60);
        EXPECT_NEAR(health.HPRatio(), afterToll + 0.2f, 0.01f);
        // The repair must reach the whole team, not just the hero in front, with some room for
        // small differences.
        for (const Entity* tank : InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero))
            EXPECT_NEAR(tank->GetEntityHealth()->HPRatio(), health.HPRatio(), 0.05f);
        // Of the 12 coins, 10 paid for the 20% repair.
        EXPECT_EQ(Battle().CurGold(), 2);

        Meet(2, "UIInGameTrainFactoryDialog");
        Click("Window/Action");
        Wait(30);
        EXPECT_EQ(health.HPRatio(), 1);

        Meet(5, "UIInGameSkillShop");
        Click("Cards/Card1");
        AwaitClosed("UIInGameSkillShop");
        EXPECT_EQ(Battle().CurMasterWatchAdTime(), 1);
        EXPECT_EQ(LearnedSkills(), 2u);

        // The dialog must open and close even when it is shown with no store to read from.
        Run("Panel.Show('prefab_UIInGameAladDialog')"); // without data
        See("Old lamp");
        UIProbe::PressKey(Key::Escape);
        AwaitClosed("UIInGameAladDialog");

        Meet(4, "UIInGameTurntableDialog");
        Click("Window/Spin");
        // Escape while the wheel turns must not close the dialog, because its Ok button is still
        // needed afterwards.
        UIProbe::PressKey(Key::Escape);
        Click("Window/Ok");
        EXPECT_FALSE(GameLogic::Paused());
    }

    void RerollAndPause() {
        Run("Panel.Show('prefab_UIInGameRandomSkillDialog')");
        AwaitPanel("prefab_UIInGameRandomSkillDialog");
        EXPECT_FALSE(TryClick("Window/Card1")) << "nobody can have read it yet";
        Wait(25);
        Run("Panel.Show('prefab_UIBossCloseUpDialog')");
        AwaitPanel("prefab_UIBossCloseUpDialog");
        EXPECT_FALSE(TryClick("Window/Card1")) << "a boss covers it";
        AwaitClosed("UIBossCloseUpDialog");
        Click("Window/Action");
        Click("Window/Action");
        Await([] { return !UIProbe::Shows("Roll again"); }, "the last roll");
        // Two rolls were made: one free and one for watching an ad, so the counters read 1, 1 and
        // 2 in all.
        EXPECT_THAT(
            (std::array{Battle().CurRollFreeTime(), Battle().CurGameWatchAdTime(), Battle().CurRollSkillTime()}),
            ElementsAre(1, 1, 2));
        Click("Window/Card1");

        UIProbe::PressKey(Key::Escape);
        AwaitAtRest("UIGamePauseDialog");
        Click("Window/Sound");
        Click("Window/Music");
        EXPECT_THAT(UIProbe::Texts("UIGamePauseDialog"), IsSupersetOf({"Sound off", "Music off"}));
        EXPECT_FALSE(UPlayerPrefs::GetBool(PrefsConst::User_Setting_Sound, true));
        const SoundManager& sounds = InjectorFactory::Get<SoundManager>();
        EXPECT_FALSE(sounds.SfxEnable() || sounds.BgmEnable() || sounds.IsPlayingMusic());
        Click("Window/Music");
        EXPECT_TRUE(sounds.IsPlayingMusic());
        // The skills are chance's choice, so the tip is recognised by the growing number of texts
        // and not by its words.
        const std::size_t texts = UIProbe::Texts().size();
        // The button's name is taken from the first child for the same reason.
        UIProbe::ClickAt(UIProbe::PointOf(
            "Skills/Content/" + Scene::Find("Skills/Content")->GetTransform().GetChild(0).GetObject().Name()));
        Await([&] { return UIProbe::Texts().size() > texts; }, "the skill's tip");
        // The choice arrives while the pause panel is open. Continue must still answer, and the
        // card must be clickable after it.
        Run("Panel.Show('prefab_UIInGameRandomSkillDialog')"); // a level that fills up late
        Wait(30);
        Click("Window/Continue");
        Click("Window/Card1");
    }

    // A press that starts on a skill button and slides off must steer the tank. The pointer goes
    // 15 units left in each of 20 steps, 300 in all, and stays there for 20 frames, after which
    // the hero must have moved left by more than 0.5.
    void SlideOffASkillButton() {
        const Vec3 before = GameNode::MainHero()->Position();
        const Vec2 button = UIProbe::PointOf("Group2/Skill1");
        UIProbe::Press(button);
        for (int step = 1; step <= 20; ++step)
            UIProbe::MoveTo(button - Vec2(15 * step, 0));
        Wait(20);
        UIProbe::LetGo();
        EXPECT_LT(GameNode::MainHero()->Position().x, before.x - 0.5f);
    }
};

TEST_F(ScreenWalk, EveryScreenAnswersAndLeavesNothingBehind) {
    // Seed and device user are set before the game starts, so the start itself already uses them.
    Random::MakeRepeatable(1);
    SignIn::Get().SetDeviceUser({.Id = "walker", .Name = "Walker"});
    StartAtHome();
    PursesAndMap();
    ModeList();
    Settings();
    TanksAndTestDrives();
    IdleTeam();

    Open("UIHome/Chapter", "UIChapterMap");
    Click("Chapter10101");
    AwaitBattle();
    Npcs();
    RerollAndPause();
    SlideOffASkillButton();
    LeaveBattle();
    // The battle was entered from the map, which is open again on the way back and has to be
    // closed before the dialog list can be empty.
    Click("UIChapterMap/Window/Ok");

    Wait(60);
    EXPECT_FALSE(GameLogic::Paused());
    EXPECT_THAT(UIManager::StackMgr().ListDialog(), testing::IsEmpty());
    EXPECT_THAT(m_Log.Errors(), testing::IsEmpty());
}

} // namespace
