/*
 * Checks the battle's shared state without playing a whole stage: the wave clock, the ends of
 * level and battle, time-outs by stage type, coins for wounds and the remembered chapter. The
 * fixture adds a stage row for each type, Begin starts the arena and opens a level, and Play picks
 * a type through its row. Intercepted signals leave letters instead of running their commands, so
 * a test can compare what was sent, and in which second, with a short string.
 */
#include "battle/state/BattleManager.h"

#include "battle/entities/EnemyEntity.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/BattleTopBar.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "combat/damage/EntityHealth.h"
#include "engine/scene/SceneObject.h"
#include "framework/commands/CommandChannel.h"
#include "framework/ui/UIManager.h"
#include "protocol/Stage.pb.h"
#include "tests/support/game/Arena.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;
using testing::ElementsAre;

namespace {

// Keeps the round times it is given and counts the hides. The other calls do nothing, so the bar
// needs no widgets behind it.
struct NotingTopBar : BattleTopBar {
    void SetRoundTime(int count) override { Shown.push_back(count); }
    void SetRoundTime(std::string_view) override {}
    void SetRoundCount(int, int) override {}
    void SetRoundObjView(bool) override {}
    void ShowSpecialTimeTop(Action) override {}
    void StartTopTimer() override {}
    void StopTimeDown() override {}
    void HideTimeDown() override { ++Hides; }

    std::vector<int> Shown;
    int Hides = 0;
};

class BattleState : public Arena {
protected:
    /// Followed by one stage of each type.
    static constexpr int Modes = 900100;

    void SetUp() override {
        // WorldId takes the same argument as Type, so stage 900103 has type 3 and lies in world 3.
        // The test of the worlds relies on this.
        for (int type = 0; type <= 10; ++type)
            AddRow("Stage", fmt::format("ID={0} Type={1} WorldId={1}", Modes + type, type));
    }
    void Begin() {
        Start();
        Battle().BeginLevel();
    }
    static void Play(StageType type) { Battle().SetCurrentChapter(Modes + static_cast<int>(type)); }
    static NotingTopBar& AddTopBar() {
        auto& bar = SceneObject::Create("Top").AddComponent<NotingTopBar>();
        GameNode::GameTop = &bar;
        return bar;
    }
    /// Notes `letter` in `m_Heard` in place of running the signal's commands.
    template <class S>
    void Intercept(char letter) {
        // Without this the signal would still run its own commands beside the note, and their
        // effects would disturb the test.
        SignalOf<S>().BaseListener.Clear();
        SignalOf<S>().AddListener([this, letter](auto...) { m_Heard += letter; });
    }
    /// One character for each of so many seconds: what was heard in it, or a dot.
    std::string Seconds(int count) {
        std::string line;
        // Moves the samples off the full seconds. The third one runs from 2.3 to 3.3, so a clock
        // of 3 ends well inside it, and small differences in frame time can't push the letter into
        // a neighbour.
        Run(0.3f);
        for (int i = 0; i < count; ++i) {
            Run(1);
            line += m_Heard.empty() ? "." : std::exchange(m_Heard, "");
        }
        return line;
    }

    std::string m_Heard;
};

TEST_F(BattleState, TheWaveClockCountsScaledSecondsAndCallsOneWave) {
    Begin();
    const NotingTopBar& bar = AddTopBar();
    Intercept<BattleRoundEnemySignal>('w');

    Battle().MakeRoundCDTime(1);
    // Replaces the clock of 1, which must then call no wave of its own: the only w comes in the
    // third second.
    Battle().MakeRoundCDTime(3);
    EXPECT_EQ(Seconds(5), "..w..");
    EXPECT_THAT(bar.Shown, ElementsAre(1, 3, 2, 1, 0));

    // Even a clock of 0 needs game time to pass, so the wave waits for the end of the pause.
    Battle().MakeRoundCDTime(0);
    GameLogic::SetPause(true);
    EXPECT_EQ(Seconds(2), "..");
    GameLogic::SetPause(false);
    EXPECT_EQ(Seconds(2), "w.");
}

TEST_F(BattleState, ATalentChaptersWaveClockWaitsForTheFightAndNeedsNoTopBar) {
    Begin();
    Intercept<BattleRoundEnemySignal>('w');
    Play(StageType::TalentChapter);
    // In this state a clock of 1 stays silent for more than two seconds; the wave comes only after
    // the change to Fighting.
    GameLogic::BattleState = EBattleState::Ready;
    Battle().MakeRoundCDTime(1);
    EXPECT_EQ(Seconds(2), "..");
    GameLogic::BattleState = EBattleState::Fighting;
    Run(1);
    EXPECT_EQ(m_Heard, "w");
}

TEST_F(BattleState, ALevelAndABattleEndOnceAndStopTheirClocks) {
    AddRow("StageLevel", "ID=900000 LevelType=9");
    Begin();
    const NotingTopBar& bar = AddTopBar();
    Intercept<BattleRoundEnemySignal>('w');

    Battle().MakeRoundCDTime(1);
    EXPECT_TRUE(Battle().EndLevel());
    EXPECT_FALSE(Battle().EndLevel());
    EXPECT_EQ(bar.Hides, 1);
    EXPECT_EQ(Seconds(2), "..");

    // A new level makes EndLevel answer true again. EndBattle then ends the level along with the
    // battle, which is why the EndLevel after it answers false.
    Battle().BeginLevel();
    Battle().MakeRoundCDTime(1);
    EXPECT_TRUE(Battle().EndBattle());
    EXPECT_FALSE(Battle().EndBattle());
    EXPECT_FALSE(Battle().EndLevel());
    EXPECT_EQ(Seconds(2), "..");

    Battle().Clear();
    EXPECT_FALSE(Battle().IsBattleOver());
}

TEST_F(BattleState, ATimeOutEndsEachModeInItsOwnWayAndOnlyOnce) {
    Begin();
    Intercept<TrialBattleTimeOutSignal>('t');
    Intercept<BattleUpShotWinSignal>('u');
    Intercept<DefenseBattleWinSignal>('d');
    Intercept<TrialStopTimeSignal>('!'); // a count-down that has run out needs no stop
    Action timeOut;
    SignalOf<CopyShowTimeSignal>().AddListener([&](const Action& callback, bool stars) {
        timeOut = callback;
        m_Heard += stars ? "*" : "";
    });

    // Indexed by stage type. A star means that the count-down was asked for with stars, and the
    // letter is the signal sent when it runs out: types 2 to 4 end as trials, while 6 and 7 have
    // signals of their own. Type 10 is left to a separate test, as its win waits for a tip.
    const char* expected[] = {"", "", "*t", "*t", "*t", "", "u", "d", "", ""};
    for (int type = 0; type < 10; ++type) {
        Battle().Clear();
        Play(static_cast<StageType>(type));
        Battle().MakeGameTimer();
        timeOut();
        timeOut();
        EXPECT_EQ(std::exchange(m_Heard, ""), expected[type]) << "type " << type;
        EXPECT_EQ(Battle().IsTrialTimeOut, type >= 2 && type <= 4) << "type " << type;
        // An empty string begins with its closing zero, so the battle is expected to be over just
        // for the types that send something.
        EXPECT_EQ(Battle().IsBattleOver(), *expected[type] != 0) << "type " << type;
    }
}

TEST_F(BattleState, AnUpShootWinInTheLastSecondStaysAWin) {
    Begin();
    Play(StageType::DungeonJeDiShoots);
    Battle().EndBattle();
    // The battle has already ended when the time-out arrives, so the time-out must leave this 1
    // alone.
    Battle().UpShootWinOrFail = 1;
    Battle().BattleTimeOut();
    EXPECT_EQ(Battle().UpShootWinOrFail, 1);
}

TEST_F(BattleState, ATalentChapterIsWonOnceItsTipIsGone) {
    Begin();
    Intercept<BattleWinSignal>('v');
    Play(StageType::TalentChapter);
    Battle().BattleTimeOut();
    Steps(10);
    // If the tip could not be shown there is nothing to wait for, and the win still has to come.
    // If it is shown, the win must hold back until the tip is closed.
    if (UIBase* tip = UIManager::GetUI("prefab_UIGameTipsDialog")) {
        EXPECT_EQ(m_Heard, "");
        tip->Close(/*recoveryLast=*/true);
    }
    Steps(10);
    EXPECT_EQ(m_Heard, "v");
}

TEST_F(BattleState, WoundsEarnTheirShareOfACoinTrialsCoinsRoundedUp) {
    Begin();
    Protocol::StageGateRecord& gate = *Battle().CurStageReocrd()->mutable_gatelist(0);
    const auto pay = [&](int entityId, int itemId, int count) {
        Protocol::StageGateMonster& monster = *gate.add_monsterlist();
        monster.set_id(entityId);
        Protocol::RewardInfo& reward = *monster.add_rewardlist();
        reward.set_rewardid(itemId);
        reward.set_rewardnum(count);
    };
    const auto enemyAt = [&](int health) {
        EnemyEntity& enemy = AddEnemy(Middle);
        enemy.GetEntityHealth()->SetCurHP(health);
        return enemy.EntityId;
    };
    // Full health is 1000. Half of it lost pays 5 of 10 coins and 20 of 40, while item 2 is no
    // coin. A loss of 50 earns 0.15 of 3 coins, rounded up to 1. The unhurt enemy pays nothing
    // however large its reward, and the last one has no reward to share.
    const int half = enemyAt(500);
    pay(half, 1, 10);
    pay(half, 1, 40);
    pay(half, 2, 1000);
    pay(enemyAt(950), 1, 3);
    pay(enemyAt(1000), 1, 1000);
    enemyAt(10);

    Intercept<TrialBattleTimeOutSignal>('t');
    Play(StageType::DungeonCoin);
    Battle().BattleTimeOut();
    EXPECT_EQ(Battle().DungeonCoins, 5 + 20 + 1);
}

TEST_F(BattleState, OnlyNormalStagesAreRememberedAndWorldsCountFromOne) {
    Begin();
    Play(StageType::Normal);
    Play(StageType::DungeonCoin);
    // No stage row has this id, so like the coin stage it leaves the remembered normal stage as it
    // was.
    Battle().SetCurrentChapter(123);
    EXPECT_EQ(Battle().CurrentNormalChapter(), Modes + 1);

    // World 0 of the first row is raised to 1, and a stage without a row, such as 123, gives 1 as
    // well.
    for (const auto& [stage, world] : {std::pair{Modes, 1}, {Modes + 1, 1}, {Modes + 3, 3}, {123, 1}}) {
        Battle().SetUnlockChapter(stage);
        EXPECT_EQ(Battle().GetCurrentWorld(), world) << stage;
    }
}

} // namespace
