/*
 * Plays timed stages from entry to battle report: trials, a defence, an up-shoot, a talent chapter
 * and the box copy. The fixtures set up stage, level and placement rows; a test then enters, gets
 * past the tips and the skill choice, and ends the fight by kills or lets the clock run out.
 * TheReport yields the result that was sent, and GoHome makes room for another round. Several
 * tests play more than one round in a launch, to see that nothing is carried over, such as coins,
 * opened boxes or a win.
 */
#include "battle/entities/Entity.h"
#include "battle/modes/OpenBoxCopyManager.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/damage/EntityHealth.h"
#include "engine/core/Random.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "tests/support/game/StagePlay.h"

using namespace Engine;
using namespace LumoFramework;
using namespace testing;

namespace {

/// Level 1 is one wave of two enemies, beside an ally.
class TimedMode : public StagePlay {
protected:
    TimedMode() {
        SetLevel(1, "LevelType=6 WaveCD=0");
        SetPlacements(R"({"Id": 0}, {"Id": 1, "EntityList": [[@, 7, 15], [@, 9, 15],
                         {"id": 900003, "x": 6, "y": 8, "entityType": "Teammate"}]})");
    }

    // Adds the reward to the gate at index 1 of the record, so the record needs two gates or more
    // and the call belongs before Enter. Reward id 1 is the one that counts as coins.
    void PayCoins(int entityId, int coins) {
        Protocol::StageGateMonster& monster = *m_Record.mutable_gatelist(1)->add_monsterlist();
        monster.set_id(entityId);
        monster.add_rewardlist()->set_rewardid(1);
        monster.mutable_rewardlist(0)->set_rewardnum(coins);
    }
};

TEST_F(TimedMode, ATrialIsWonWithStarsAfterItsTipsAndSkillChoice) {
    SetStage("Type=3 StarThreshold=2|5");
    Enter();
    EXPECT_EQ(Battle().CurrentLevel(), 1);
    Run(3);
    EXPECT_THAT(Shown, ElementsAre("GameTipsDialog 51003", "GameTipsDialog 50048", "InGameTrialSkillSelect 77"));
    EXPECT_EQ(GameLogic::bPause, 1);
    PickSkill();
    Kill(EntityType::Enemy);
    for (int times = 0; times < 3; ++times)
        AskToLeave(); // but the win is on its way
    const Protocol::BattleReport report = TheReport();
    EXPECT_EQ(Shown.back(), "GameTipsDialog 52005");
    EXPECT_EQ(report.result(), 1);
    EXPECT_EQ(report.star(), 3);
    AskToLeave(); // as if no result had shown
    EXPECT_TRUE(IsOpen("Home"));
    GoHome();
}

TEST_F(TimedMode, StarsCountWholeSecondsAgainstTheThresholdsThatThereAre) {
    AddRow("Stage", "ID=900101 Type=2 StarThreshold=30|60|90");
    AddRow("Stage", "ID=900102 Type=4 StarThreshold=30");
    AddRow("Stage", "ID=900103 Type=7 StarThreshold=30|60");
    Launch();
    // Stage, milliseconds left and stars. 29999 ms count as 29 whole seconds and miss the 30,
    // which leaves the one star of a plain win. Each threshold met adds a star up to three in all,
    // so the 90 of the first stage adds none. With a single threshold two is the most, and type 7
    // gets no stars.
    const int cases[][3] = {{900101, 29999, 1}, {900101, 30000, 2}, {900101, 59999, 2}, {900101, 60000, 3},
                            {900101, 99000, 3}, {900102, 99000, 2}, {900103, 99000, 0}};
    for (const auto& [stage, milliseconds, stars] : cases) {
        Battle().SetCurrentChapter(stage);
        Battle().TrialTimeLeftMs = milliseconds;
        Post<BattleWinSignal>();
        EXPECT_EQ(TheReport().star(), stars) << stage << " with " << milliseconds;
    }
}

TEST_F(TimedMode, ACoinTrialThatRunsOutPaysForKillsAndWoundsAndCallsNoFurtherWave) {
    SetStage("Type=2");
    SetLevel(1, "LevelType=6 WaveCD=0|11");
    PayCoins(100001, 7);
    PayCoins(100002, 10);
    Enter();
    PickSkill();
    // Half of its health is gone, so it pays half of its 10 coins. With the full 7 of the enemy
    // killed next, that makes 12.
    Group(EntityType::Enemy)[1]->GetEntityHealth()->SetCurHP(500);
    Group(EntityType::Enemy)[0]->Die(nullptr);
    const Protocol::BattleReport report = TheReport();
    EXPECT_THAT(Shown, Contains("GameTipsDialog 52006"));
    EXPECT_EQ(report.result(), 0);
    EXPECT_EQ(report.failceil(), 1);
    EXPECT_EQ(report.dungeongold(), 12);
    EXPECT_EQ(Battle().BattleRound, 1);
    EXPECT_THAT(EnemyIds(), IsEmpty());

    GoHome();
    Enter();
    PickSkill();
    Kill(EntityType::Hero);
    EXPECT_EQ(TheReport().dungeongold(), 0) << "the wounds were dealt in the trial before";
}

TEST_F(TimedMode, LeavingDuringTheTipsOpensNoSkillChoiceAtHome) {
    SetStage("Type=4");
    // These moments fall at different points of the tips. The run of three seconds after leaving
    // is as long as an undisturbed trial takes to open its choice, so a late one would be caught.
    for (const float seconds : {0.5f, 1.1f, 1.6f}) {
        Enter();
        Run(seconds);
        GoHome();
        Run(3);
        EXPECT_FALSE(IsOpen("InGameTrialSkillSelect") || GameLogic::Paused()) << seconds;
    }
}

TEST_F(TimedMode, ATrialGoesOnWithoutItsPanels) {
    SetStage("Type=4");
    // Empty prefabs leave no panel to show. The stage must then neither stay paused for a tip nor
    // wait for a choice that can't be made.
    AddAsset("UIGameTipsDialog.prefab", "{}");
    AddAsset("UIInGameTrialSkillSelect.prefab", "{}");
    Enter();
    Run(1);
    EXPECT_FALSE(GameLogic::Paused());
    EXPECT_EQ(TheReport().result(), 0) << "the count-down runs";
}

TEST_F(TimedMode, ADefenceIsLostWithItsAllyAndWonByTheClock) {
    SetStage("Type=7");
    for (const bool isAllyKilled : {true, false}) {
        // Shown gathers names over both rounds, so it is emptied for ElementsAre to see one round
        // only.
        Shown.clear();
        Enter();
        PickSkill();
        // The enemies are left alone in both rounds: the ally's death loses the defence, and
        // reaching the end of the clock with the ally alive wins it.
        if (isAllyKilled)
            Kill(EntityType::SubHero);
        ASSERT_TRUE(RunUntil([] { return Battle().IsBattleOver(); }, 11));
        AskToLeave(); // too late
        EXPECT_EQ(TheReport().result(), isAllyKilled ? 0 : 1);
        EXPECT_THAT(Shown, ElementsAre("GameTipsDialog 51006", "GameTipsDialog 50048", "InGameTrialSkillSelect 77",
                                       "GameTipsTextDialog 50047"));
        EXPECT_THAT(EnemyIds(), IsEmpty());
        GoHome();
    }
}

TEST_F(TimedMode, AnUpShootWinInTheLastSecondStaysAWin) {
    SetStage("Type=6 StageCountdown=3");
    SetLevel(0, "LevelType=6 WaveCD=0");
    SetPlacements(R"({"Id": 0, "EntityList": [[@, 7, 15]]})");
    Launch();
    // With this set, the stage starts without the guide that the next test waits for and that
    // would hold up the fight.
    UPlayerPrefs::SetInt("UpShootGuide", 2);
    // The won round comes first, so the lost one also shows that its win is not carried over.
    for (const bool isWon : {true, false}) {
        Enter();
        // Leaves half a second of the three, so the clock runs out while the win is still on its
        // way.
        Run(2.5f);
        if (isWon)
            ClearField();
        EXPECT_EQ(TheReport().result(), isWon ? 1 : 0);
        EXPECT_THAT(EnemyIds(), IsEmpty());
        GoHome();
    }
}

TEST_F(TimedMode, TheFirstUpShootWaitsForItsGuide) {
    SetStage("Type=6");
    Enter();
    Run(1);
    EXPECT_THAT(Shown, ElementsAre("InGameUpShootGuide"));
    EXPECT_TRUE(Battle().BattleFinish());
    Close("InGameUpShootGuide");
    EXPECT_FALSE(Battle().BattleFinish());
}

TEST_F(TimedMode, ATalentChapterIsIntroducedAndAlwaysEndsInAWin) {
    SetStage("Type=10");
    SetLevel(1, "LevelType=4");
    Enter();
    Run(3);
    EXPECT_THAT(Shown, ElementsAre("GameTipsDialog 51008", "GameTipsDialog 50048", "InGameTrialSkillSelect 77"));
    // The pause outlasts the choice by about two seconds: it is still on after 1.9 and off after
    // 2.1.
    Close("InGameTrialSkillSelect");
    Run(1.9f);
    EXPECT_TRUE(GameLogic::Paused());
    Run(0.2f);
    EXPECT_FALSE(GameLogic::Paused());
    ASSERT_TRUE(RunUntil([] { return Battle().IsBattleOver(); }, 11));
    // More than an unsigned 32-bit number can hold (4,294,967,295), so a narrower type on the way
    // to the report would show.
    Battle().CurBossStageAttackHP = 5'000'000'000;
    const Protocol::BattleReport report = TheReport();
    EXPECT_EQ(report.result(), 1);
    EXPECT_EQ(report.bossstagehurt(), 5'000'000'000);
    GoHome();
}

/// Five small boxes, a middle one and a big one.
class OpenBox : public TimedMode {
protected:
    OpenBox() {
        SetStage("Type=5 StageCountdown=30");
        SetLevel(1, "LevelType=6 WaveCD=25");
        AddRow("Event", "ID=4 Param1=9|3|5|1|3|3|12|1 Param2=2,3");
        for (const int id : {6011, 6012, 6013}) {
            AddHeroRows(id, fmt::format("ModelPath=prefab_TestBox{0}", id));
            AddRow("Monster", fmt::format("ID={0} Chapter={1} ActorId={2} Lv=1 Beahvior=asset_TestStand", 900000 + id,
                                          StageId, id));
            AddAsset(fmt::format("TestBox{0}.prefab", id),
                     fmt::format(R"({{"components": {{"TrapEntity": {{"TrapId": {0}}}}}}})", id));
        }
        // 6011 is the small box, 6012 the middle one and 6013 the big one. The 6001 in fifth place
        // is none of these but still uses up a number, so the boxes behind it are 6, 7 and 8.
        SetPlacements(R"({"Id": 0}, {"Id": 1, "NpcList": [{"id": 6011}, {"id": 6013}, {"id": 6011}, {"id": 6011},
                         {"id": 6001}, {"id": 6012}, {"id": 6011}, {"id": 6011}]})");
    }

    static OpenBoxCopyManager& Manager() { return InjectorFactory::Get<OpenBoxCopyManager>(); }
    /// The places of the boxes on the field among the level's placements, from 1.
    static std::string Boxes() {
        std::string places;
        // Entity ids are 100000 plus the place, so 100003 adds a 3.
        for (const Entity* box : Group(EntityType::Trap))
            places += std::to_string(box->EntityId - 100000);
        return places;
    }
    // Leaves what an opened box leaves: its id in the list, noted before the entity is given up,
    // and an empty place. The short run lets the manager notice the empty field.
    static void OpenAll() {
        for (Entity* box : EntityManager::Entities(Group(EntityType::Trap))) {
            Battle().KilledTrapList.push_back(box->EntityId);
            box->Despawn();
        }
        Run(0.1f);
    }
};

TEST_F(OpenBox, AnEmptyFieldBringsTheNearestBatchForwardUntilAllAreOpened) {
    AddHeroRows(900011);
    Launch({HeroId, 900011});
    Enter();
    EXPECT_EQ(Group(EntityType::Hero).size(), 1u);
    Run(2.1f);
    EXPECT_FALSE(GameLogic::Paused());
    EXPECT_EQ(Boxes(), "134");
    OpenAll();
    // The last two small boxes come at once, because the field was empty. The middle box (6) and
    // the big one (2) still wait for their own counters.
    EXPECT_EQ(Boxes(), "78");
    EXPECT_NEAR(Manager().middleBoxCounter, 4.8f, 0.1f);
    Run(5);
    EXPECT_EQ(Boxes(), "786");
    Run(7);
    EXPECT_EQ(Boxes(), "7862");

    // Three opened before, four now and this extra one make 8 for 7 boxes, so the win can't depend
    // on the exact number.
    Battle().KilledTrapList.push_back(1); // more than there are
    OpenAll();
    EXPECT_EQ(TheReport().result(), 1);
    // The runs now add up to more than 34 seconds, past the 25 of WaveCD, so a clock still going
    // would have called a wave.
    Run(20);
    EXPECT_EQ(Battle().BattleRound, 0) << "the wave clock has stopped";
    GoHome();
}

TEST_F(OpenBox, ATimeOutReportsTheOpenedBoxesAndTheNextCopyStartsAnew) {
    Enter();
    Run(2.1f);
    OpenAll();
    Run(20);
    const Protocol::BattleReport report = TheReport();
    EXPECT_EQ(report.result(), 0);
    // Just the first batch was opened; the small boxes that followed it stay out of the list.
    EXPECT_THAT(report.monsteridlist(), ElementsAre(100001, 100003, 100004));
    GoHome();
    Enter();
    Run(0.1f);
    EXPECT_EQ(Boxes(), "134");
}

TEST_F(OpenBox, BoxesStandOnAGridRoundTheirBaseCell) {
    Enter();
    // These draws lead to the base cell at x 6.5 and z 9.5 * 1.23, and from there two steps of 2/3
    // along x and one step of 2/3 back along z.
    Random::Script({0, 5});
    EXPECT_LT(glm::distance(Manager().GetOnePosition(), Vec3(6.5f + 4.0f / 3, 0, 9.5f * 1.23f - 2.0f / 3)), 0.001f);

    // On a tie just the big box is brought forward, to a hair above zero, and the middle one keeps
    // its 4 seconds.
    Manager().bigBoxCounter = Manager().middleBoxCounter = 4;
    Manager().smallBoxCounter = 0;
    Manager().GetOneSmallCd();
    EXPECT_EQ(std::pair(Manager().bigBoxCounter, Manager().middleBoxCounter), std::pair(0.001f, 4.0f));
}

TEST_F(OpenBox, IsNotEnteredWithTooShortARow) {
    // Two values where the fixture's row has eight. Entering gives up with an error and drops the
    // record, so neither the loading cover nor a half-opened stage stays behind.
    AddRow("Event", "ID=4 Param1=9|3");
    SendRecord();
    Run(1);
    EXPECT_THAT(m_Log.Errors(), Contains(HasSubstr("Event row 4")));
    EXPECT_FALSE(IsCovered() || IsOpen("GameTop") || Battle().CurStageReocrd());
}

} // namespace
