/*
 * Checks the battle's top panel: the coin counter, the countdown with its stars, and the level-up
 * sequence that opens one skill pick after another. Each group sets up the battle's values and
 * opens the panel, then posts signals and lets time run. The countdown tests work out the time
 * left from the seconds actually played. The level-up tests watch the pause count, which must
 * return to zero once the last pick is closed.
 */
#include "battle/world/BattleVisit.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Template.h"
#include "engine/ui/Slider.h"
#include "framework/resources/ResourcesManager.h"
#include "presentation/hud/ExperienceShown.h"
#include "presentation/hud/UIGameTop.h"
#include "tests/presentation/hud/Hud.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

using GameTop = Hud;

TEST_F(GameTop, CountsCoinsUpFromWhatItOpenedWith) {
    Start();
    Battle().SetCurGold(100);
    UIGameTop& top = Open<UIGameTop>("prefab_UIGameTop");
    Battle().SetCurGold(200);
    GameLogic::SetPause(true);
    Post<PlayerUpdateDropCoinSignal>();
    Run(0.1f);
    // The counter starts from the 100 present at opening and runs on in a pause. The value fits a
    // quadratic ease-out over half a second: after 0.1 s it is 1 - 0.8 * 0.8 = 0.36 of the way, so
    // 136.
    EXPECT_NEAR(std::stoi(TextOf("Content/But-Coins/Text (TMP)")), 136, 1);
    Run(0.42f);
    top.SetRoundObjView(true);
    top.SetRoundCount(2, 5);
    top.SetRoundTime(7);
    for (const char* text : {"200", "Round : 2/5", "Time : 00:07"})
        EXPECT_TRUE(UIProbe::Shows(text)) << text;
}

TEST_F(GameTop, ShowsOnlyTheBossBarInTheFirstBattle) {
    Start();
    UPlayerPrefs::SetBool(PrefsConst::Newbie_Battle, false);
    Open<UIGameTop>("prefab_UIGameTop");
    for (const Transform* block : Part("Content").Children())
        EXPECT_EQ(block->GetObject().ActiveSelf(), block->GetObject().Name() == "BossHpParent");
}

class Clock : public Hud {
protected:
    void SetUp() override {
        AddRow("Stage", "ID=900000 Type=2 StageCountdown=60 StarThreshold=15|30");
        Start();
        Open<UIGameTop>("prefab_UIGameTop");
        Post<CopyShowTimeSignal>([this] { ++m_TimeOuts; }, true);
    }
    static void Revive() { SignalOf<BattleHeroRebornSignal>().Listener(); } // without the commands
    static float Left() { return static_cast<float>(Battle().TrialTimeLeftMs) / 1000; }
    std::string_view StateOf(const std::string& part) { return Part<Animator>("Content/But-Time/" + part).StateName(); }

    int m_TimeOuts = 0;
};

TEST_F(Clock, RunsDownLosesItsStarsHurriesAndCallsBackOnce) {
    // The seconds come first in this display, so a full minute reads 60:00.
    EXPECT_EQ(TextOf("Content/But-Time/TimeNode/Time"), "60:00");
    EXPECT_FALSE(IsShown("Content/But-Pause") || IsShown("Content/But-Coins"));
    EXPECT_EQ(Part<RectTransform>("Content/But-Time/Star/Star1").AnchoredPosition(), Vec2(70, 0));
    Post<TrialStartTimerSignal>();
    EXPECT_TRUE(IsShown("Content/But-Pause"));
    // The time left after each run is 31, 29, 14, 9 and 0. Passing 30 takes the third star,
    // passing 15 the second, and the end takes the first. The hurry state begins somewhere between
    // 14 and 9. The last run goes 3 s past the end, and the callback must still come just once.
    for (const auto& [seconds, states] : {std::pair{29.f, "appear appear appear idle"},
                                          {2.f, "appear appear disappear idle"},
                                          {15.f, "appear disappear disappear idle"},
                                          {5.f, "appear disappear disappear hurry"},
                                          {12.f, "disappear disappear disappear hurry"}}) {
        Run(seconds);
        EXPECT_EQ(fmt::format("{} {} {} {}", StateOf("Star/Star0"), StateOf("Star/Star1"), StateOf("Star/Star2"),
                              StateOf("TimeNode")),
                  states)
            << Left();
    }
    EXPECT_EQ(TextOf("Content/But-Time/TimeNode/Time"), "00:00");
    EXPECT_EQ(m_TimeOuts, 1);
}

TEST_F(Clock, StandsUntilBothThePauseAndTheBackgroundAreOver) {
    Post<TrialStartTimerSignal>();
    Run(10);
    GameLogic::SetPause(true);
    Run(5);
    Scene::NotifyBackground(true);
    Run(5);
    // Coming back from the background must not start the clock, as the pause still holds. Only 10
    // + 1 s count as played, which leaves 49.
    Scene::NotifyBackground(false);
    Run(20);
    GameLogic::SetPause(false);
    Run(1);
    EXPECT_NEAR(Left(), 49, 0.1f);
}

TEST_F(Clock, ARevivesTimeNeverExceedsTheTotal) {
    Post<TrialStartTimerSignal>();
    Run(3);
    GameLogic::SetPause(true);
    Run(10);
    // A revival adds 20 s. 57 + 20 would be 77, but the total caps it at 60, so 55 s later 5 are
    // left. The second revival stays below the cap: 5 + 20 - 0.1 = 24.9.
    Revive();
    GameLogic::SetPause(false);
    Run(55);
    EXPECT_NEAR(Left(), 5, 0.1f);
    Revive();
    Run(0.1f);
    EXPECT_NEAR(Left(), 24.9f, 0.1f);
}

TEST_F(Clock, GainsNothingFromAPauseWhoseEndWasNeverReported) {
    // This pause begins before the clock does, and its end is not reported. Its 5 s must not be
    // credited when the later pause ends.
    Post<GamePauseClickSignal>(false);
    Run(5);
    Post<TrialStartTimerSignal>();
    Run(10);
    GameLogic::SetPause(true);
    Run(5);
    GameLogic::SetPause(false);
    Run(1);
    EXPECT_NEAR(Left(), 49, 0.1f);
}

TEST_F(Clock, EndsWithTheBattle) {
    Post<TrialStartTimerSignal>();
    Run(10);
    // The clock stops with 50 s left, and the long run after it must not bring the time-out
    // callback.
    Battle().EndBattle();
    Run(60);
    EXPECT_NEAR(Left(), 50, 0.1f);
    EXPECT_EQ(m_TimeOuts, 0);
}

class LevelUp : public Hud {
protected:
    static constexpr char Pick[] = "prefab_UIInGameRandomSkillDialog";

    void Begin() {
        for (const int level : {1, 2, 3, 4})
            AddRow("StageLevelUp", fmt::format("ID={0} StageExp=100", level));
        AddBlankPanel("UIInGameRandomSkillDialog");
        Start();
        Battle().SetExpLevel(1);
        Open<UIGameTop>("prefab_UIGameTop");
        SignalOf<PlayerUpdataEcceftSignal>().AddListener([this] { ++m_Effects; });
    }
    static void Gain(int toLevel) {
        // Level and experience are stored before the signal goes out. 25 of the 100 in the level's
        // row is where the bar must end, at 0.25.
        Battle().SetExpLevel(toLevel);
        Battle().SetCurExperience(25);
        Post<PlayerAddExpSignal>(1, 50);
    }
    static bool AwaitPick() {
        // A false result is used as well: it means that no pick opened within the limit.
        return RunUntil([] { return UIManager::GetUI(Pick); }, 3);
    }

    int m_Effects = 0;
};

TEST_F(LevelUp, OffersOnePickForEachLevelOneAfterTheOther) {
    Begin();
    Gain(4);
    for (int pick = 1; pick <= 3; ++pick) {
        // A pick follows only after the bar has had time to fill, so for these 1.2 s the game is
        // not paused.
        Run(1.2f);
        EXPECT_FALSE(GameLogic::Paused());
        ASSERT_TRUE(AwaitPick());
        // While a pick stays open the sequence stands still: one pause, one effect for each pick
        // so far, and the level shown rises by one.
        Run(3);
        EXPECT_EQ(GameLogic::bPause, 1);
        EXPECT_EQ(m_Effects, pick);
        EXPECT_EQ(ExperienceShown::expLevel, std::to_string(1 + pick));
        Battle().ScanAStarFinished = false; // as if the map had been built meanwhile
        UIManager::CloseUI(Pick, true);
        Steps(2);
        EXPECT_TRUE(Battle().ScanAStarFinished);
    }
    EXPECT_FALSE(AwaitPick());
    EXPECT_EQ(Part<Slider>("Content/But-Dengji/Slider").GetValue(), 0.25f);
    EXPECT_EQ(ExperienceShown::expValue, 0.25f);
}

TEST_F(LevelUp, LeavesNoPickOutWhenMoreExperienceComesMeanwhile) {
    Begin();
    Gain(3);
    ASSERT_TRUE(AwaitPick());
    // The first pick is open when the fourth level arrives. The total must be three picks, showing
    // levels 2, 3 and 4 without a gap or a repeat.
    Battle().SetExpLevel(4);
    Post<PlayerAddExpSignal>(3, 25);
    for (int pick = 1; pick <= 3; ++pick) {
        ASSERT_TRUE(AwaitPick()) << pick;
        EXPECT_EQ(ExperienceShown::expLevel, std::to_string(1 + pick));
        UIManager::CloseUI(Pick, true);
    }
    EXPECT_FALSE(AwaitPick());
}

TEST_F(LevelUp, WaitsForAPickThatIsOpenAlready) {
    Begin();
    // This pick was opened by hand and takes no pause. The level's own pick waits until it is
    // closed, then holds exactly one pause and gives it back.
    UIManager::ShowUI(Pick, UIOpenType::Stack);
    Gain(2);
    Run(3);
    UIManager::CloseUI(Pick, true);
    ASSERT_TRUE(AwaitPick());
    EXPECT_EQ(GameLogic::bPause, 1);
    UIManager::CloseUI(Pick, true);
    EXPECT_EQ(GameLogic::bPause, 0);
}

TEST_F(LevelUp, GoesOnWhenNoPanelCanBeMade) {
    Begin();
    Gain(3);
    const auto source = UIManager::ResMgr().LoadAssetSync<Template>(Pick);
    // Without its UIBase the template can no longer produce a panel. Both levels must still play
    // their effect, and no pause may be left behind.
    source->Root().GetComponent<UIBase>()->DestroyNow();
    Run(4);
    EXPECT_EQ(m_Effects, 2);
    EXPECT_EQ(GameLogic::bPause, 0);
}

TEST_F(LevelUp, EndsWhenThePlayerLeaves) {
    Begin();
    Gain(3);
    Run(0.8f);
    // The player leaves while the bar is still filling, before the first pick.
    Post<PlayerReturnHomeSignal>();
    EXPECT_FALSE(AwaitPick());

    Gain(3);
    ASSERT_TRUE(AwaitPick());
    // The visit ends with a pick open. Clearing it afterwards must not bring up the next one. Two
    // gains of two levels would make four effects, so the count of two shows that the rest were
    // dropped.
    BattleVisit::End();
    UIManager::ClearPopUI();
    EXPECT_FALSE(AwaitPick());
    EXPECT_EQ(GameLogic::bPause, 0);
    EXPECT_EQ(m_Effects, 2);
}

} // namespace
