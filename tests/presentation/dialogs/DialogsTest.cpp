/*
 * Drives the battle's dialogs as a player would: a test opens a panel, calls its click handlers,
 * lets game time run and reads labels, preferences and the pause state. Opening and closing take
 * effect over several frames, so Steps, Run or RunUntil stands between an action and its check.
 * ReviveDialog adds prices and a discount for the revive tests, while the others use the plain Hud
 * fixture. Several tests end by checking that the game is no longer paused, since a pause left
 * behind would freeze the battle.
 */
#include "combat/effects/EffectManager.h"
#include "combat/roguelike/SkillManager.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/Button.h"
#include "framework/sound/SoundSignals.h"
#include "presentation/dialogs/PauseSkillItem.h"
#include "presentation/dialogs/UIGamePauseDialog.h"
#include "presentation/dialogs/UIJoyStickSettingDialog.h"
#include "presentation/dialogs/UIRebornPlayerDialog.h"
#include "protocol/Stage.pb.h"
#include "shell/script/LuaManager.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"
#include "tests/presentation/hud/Hud.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;

namespace {

class ReviveDialog : public Hud {
protected:
    void SetUp() override {
        // The lists hold the prices of successive revives, and the sale of 20 set below takes 20
        // percent off: 25 becomes 20, 50 becomes 40, and 33 becomes 26.4, rounded up to 27.
        AddRow("Stage", "ID=900000 LowReviveItem=25|33 HighReviveItem=50|100|500");
        AddBlankPanel("UIBuyIngotDialog");
        Start();
        auto record = std::make_shared<Protocol::StageRecord>();
        record->set_revivesale(20);
        Battle().SetCurStageReocrd(record);
    }
    // Writes the run's earlier revives as numbers joined by bars, and replaces the script function
    // that looks up bag items, so that it answers with a coin or with nil whatever it is asked
    // for.
    static void SetRun(const std::string& history, bool holdsCoin) {
        UPlayerPrefs::SetString("RebornTimesPrefKey1", history);
        InjectorFactory::Get<LuaManager>().State().DoString(std::string("function PlayerModel.GetBagItem() return ") +
                                                            (holdsCoin ? "{data = {Icon = 'Item_14003'}}" : "nil") +
                                                            " end");
    }
    UIRebornPlayerDialog& OpenDialog() { return Open<UIRebornPlayerDialog>("prefab_UIReBornPlayerDialog"); }
};

// A label shows the price of the next revive, while GetCurrentNeedCost adds what the run has
// already cost. With history "1" and no coin, 20 is spent, so the needs are 20 + 27 = 47 and 20 +
// 80 = 100. With a coin that first revive cost nothing, which leaves 27 and 80.
TEST_F(ReviveDialog, ShowsTheNextPriceAndAsksForTheWholeRuns) {
    const struct {
        const char* History;
        bool HoldsCoin;
        const char *Left, *Right;
        int LeftNeed, RightNeed;
        const char* Balance; // what the run hasn't spent yet
    } cases[] = {
        {"", false, "20", "40", 20, 40, "100"},       {"", true, "1", "40", 20, 40, "100"},
        {"1", false, "27", "80", 47, 100, "80"},      {"1", true, "27", "80", 27, 80, "100"},
        {"2|1", true, "x 27", "x 80", 94, 467, "33"},
    };
    // The ingots stay at 100 for every case; the balance is worked out from the history, as in 100
    // - 20 = 80.
    Session::Player().Ingot = 100;
    for (const auto& run : cases) {
        SCOPED_TRACE(testing::Message() << run.History << " with coin " << run.HoldsCoin);
        SetRun(run.History, run.HoldsCoin);
        UIRebornPlayerDialog& dialog = OpenDialog();
        EXPECT_EQ(TextOf("Window/Left/Label"), run.Left);
        EXPECT_EQ(TextOf("Window/Right/Label"), run.Right);
        EXPECT_EQ(dialog.GetCurrentNeedCost(1), run.LeftNeed);
        EXPECT_EQ(dialog.GetCurrentNeedCost(2), run.RightNeed);
        EXPECT_EQ(TextOf("Window/Balance"), run.Balance);
        dialog.Close(true);
        // Lets the closing finish before the next case opens the same panel.
        Steps();
    }
    EXPECT_FALSE(GameLogic::Paused());
}

TEST_F(ReviveDialog, StaysThroughItsCountDownAndTheShopUntilItIsPaid) {
    SetRun("1", false);
    // One short of the 100 that the dearer revive needs here, the 20 already spent plus 80.
    Session::Player().Ingot = 99;
    UIRebornPlayerDialog& dialog = OpenDialog();
    // The click at 1.9 seconds neither closes the panel nor ends the count: the clock is still up
    // at 4.9 seconds and gone by 5.2.
    Run(1.9f);
    dialog.CloseClick();
    Run(3);
    ASSERT_TRUE(m_Panel && IsShown("Window/Clock"));
    Run(0.3f);
    EXPECT_FALSE(IsShown("Window/Clock"));

    dialog.ClickProps();
    ASSERT_TRUE(RunUntil([] { return UIManager::GetUI("prefab_UIBuyIngotDialog"); }));
    // Leaving the shop without buying records no revive and keeps the battle paused, and the
    // dialog can be used again.
    UIManager::CloseUI("prefab_UIBuyIngotDialog", true);
    EXPECT_THAT(ReviveHistory::GetReborns(), ElementsAre(1));
    EXPECT_TRUE(GameLogic::Paused());

    // Exactly the needed sum is enough, and the purchase adds a 2 to the history.
    Session::Player().Ingot = 100;
    dialog.ClickProps();
    Steps();
    EXPECT_THAT(ReviveHistory::GetReborns(), ElementsAre(1, 2));
    EXPECT_FALSE(m_Panel);
    EXPECT_TRUE(RunUntil([] { return !GameLogic::Paused(); })); // the revive holds a short pause of its own
}

TEST_F(ReviveDialog, SellsNothingWhenTheBattleWasDecidedWhileItLoaded) {
    // ShowUI only starts the loading, which lets the battle end before the panel is there.
    UIManager::ShowUI("prefab_UIReBornPlayerDialog", UIOpenType::Replace);
    Battle().EndBattle();
    // Waits for the loading to end; otherwise the panel could be missing below merely because it
    // hadn't arrived yet.
    ASSERT_TRUE(RunUntil([] { return !UIManager::IsOpening("prefab_UIReBornPlayerDialog"); }));
    Steps();
    EXPECT_FALSE(UIManager::GetUI("prefab_UIReBornPlayerDialog") || GameLogic::Paused());
}

using Dialogs = Hud;

TEST_F(Dialogs, ThePauseListsTheRunsSkillsBestFirstAtEachOpening) {
    // Quality decides first and KindLv breaks the tie, both from high to low: 900004 (4, 2),
    // 900002 (4, 1), 900001 (2, 3). The skill with OrRLSkill=0 is left out despite its quality of
    // 6.
    for (const char* cells : {"ID=900001 OrRLSkill=1 Quality=2 KindLv=3", "ID=900002 OrRLSkill=1 Quality=4 KindLv=1",
                              "ID=900003 OrRLSkill=0 Quality=6 KindLv=1", "ID=900004 OrRLSkill=1 Quality=4 KindLv=2"})
        AddRow("PassiveSkill", std::string(cells) + " Name=1841 Des=1842 Icon=Item_14003");
    Start();
    for (const int id : {900001, 900002, 900003, 900004})
        InjectorFactory::Get<SkillManager>().LearnSkill(id);
    // Looks the toast up afresh at each call, so the same check serves for its appearance and its
    // removal.
    const auto tip = [] {
        return InjectorFactory::Get<EffectManager>().ToastLayer()->GetObject().GetComponentInChildren<Text>();
    };
    // The second round would show entries left over from the first as duplicates in the list.
    for (int opening = 0; opening < 2; ++opening) {
        auto& dialog = Open<UIGamePauseDialog>("prefab_UIGamePauseDialog");
        std::vector<int> shown;
        for (const Transform* item : Part("Window/Skills/Content").Children())
            shown.push_back(item->GetComponent<PauseSkillItem>()->data->ID);
        EXPECT_THAT(shown, ElementsAre(900004, 900002, 900001));
        dialog.InfoClick(); // there is no hero
        // A panel needs time to open, so its absence means something only after a wait.
        Run(0.5f);
        EXPECT_FALSE(UIManager::GetUI("prefab_UIAttribute"));
        Part("Window/Skills/Content").Children()[0]->GetComponent<PauseSkillItem>()->ClickFunction();
        EXPECT_TRUE(tip());
        dialog.Close(/*recoveryLast=*/true); // as the back key does
        Steps();
        // Closing the dialog has to take the skill's tip along.
        EXPECT_FALSE(tip());
        EXPECT_FALSE(GameLogic::Paused());
    }
}

TEST_F(Dialogs, TheirButtonsSound) {
    Start();
    std::string sounds;
    SignalOf<PlaySFXSignal>().AddListener([&](std::string_view name) { sounds += name; });
    // The first entry spells out std::pair because the list's type is deduced from it; the braced
    // ones then convert to that type.
    for (const auto& [panel, button] : {std::pair{"UIAttribute", "Close"},
                                        {"UIGameDefeatedDialog", "Home"},
                                        {"UIGameResultDialog", "Collect"},
                                        {"EnsureRetureHome", "Quit"}}) {
        Open<UIBase>(std::string("prefab_") + panel);
        // Drops whatever sounded during the opening, so that the string starts with the sound of
        // the click.
        sounds.clear();
        Part<Button>(std::string("Window/") + button).OnSubmit();
        EXPECT_TRUE(sounds.starts_with("ogg_sfx_ButtonClick")) << panel;
        Run(0.5f);
    }
}

TEST_F(Dialogs, TheJoysticksSettingsAreStoredOnlyWhenConfirmed) {
    Start();
    UPlayerPrefs::SetInt(PrefsConst::User_Setting_JS_Size, 10);
    UPlayerPrefs::SetInt(PrefsConst::User_Setting_JS_Alpha, 40);
    // Cancelling comes first and must leave 10 and 40 stored, so the confirming round starts from
    // the same values and the same preview.
    for (const bool confirms : {false, true}) {
        auto& dialog = Open<UIJoyStickSettingDialog>("prefab_UIJoyStickSettingDialog");
        // A size of 10 is shown at a scale of 0.25, not 0.1. Five presses of 20 each lead to 110,
        // shown as 1.1.
        EXPECT_EQ(Part("Window/Preview").LocalScale(), Vec3(0.25f, 0.25f, 1));
        for (int press = 0; press < 5; ++press)
            dialog.SliderSizeAdd();
        EXPECT_EQ(Part("Window/Preview").LocalScale(), Vec3(1.1f, 1.1f, 1));
        dialog.SliderTransparentAdd();
        dialog.ClickOffDamageDisPlay();
        confirms ? dialog.ClickSure() : dialog.ClickClose();
        Run(0.5f);
        EXPECT_EQ(UPlayerPrefs::GetInt(PrefsConst::User_Setting_JS_Size), confirms ? 110 : 10);
        EXPECT_EQ(UPlayerPrefs::GetInt(PrefsConst::User_Setting_JS_Alpha), confirms ? 60 : 40);
        // The default of true answers for the cancelled round, in which nothing was stored;
        // confirming stores false.
        EXPECT_EQ(UPlayerPrefs::GetBool("User_Setting_Show_Damage_Number", true), !confirms);
        EXPECT_FALSE(GameLogic::Paused());
    }
}

} // namespace
