/*
 * Plays whole chapters, from the stage record that starts a run to the battle report and the way
 * home. Rows, placements and the record are set up before the run is entered; what a resumed run
 * should find, such as orRC, saved health or a finished level, is written between Launch and
 * Enter. Time then moves with Run and RunUntil, and the checks read the battle state, the entity
 * groups, the panels shown and the messages sent. Where a game has to be killed, that part runs in
 * a child process under EXPECT_EXIT, and the saved prefs carry the run over to the next process.
 */
#include "battle/entities/HeroEntity.h"
#include "battle/entities/NPCEntity.h"
#include "battle/state/BattleCommandEvent.h"
#include "battle/state/ReviveHistory.h"
#include "battle/world/GameNode.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/damage/EntityHealth.h"
#include "combat/roguelike/SkillManager.h"
#include "engine/trees/TreeOwner.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/UIManager.h"
#include "presentation/dialogs/EndDialogs.h"
#include "shell/game/IGameBattle.h"
#include "tables/lookups/ActorLookups.h"
#include "tests/support/game/StagePlay.h"

using namespace Engine;
using namespace LumoFramework;
using namespace testing;

namespace {

class Chapter : public StagePlay {
protected:
    // The usual chapter has two enemies on level 0 and one on level 1, with @ where the enemy's id
    // goes. Entities get serial ids in the order of placement, from 100001 upward, and many checks
    // count on that.
    Chapter() {
        SetPlacements(R"({"Id": 0, "EntityList": [[@, 7, 15], [@, 9, 15]]}, {"Id": 1, "EntityList": [[@, 8, 16]]})");
    }

    void AddTeamRows() {
        AddHeroRows(900011);
        AddHeroRows(900012);
    }
    // Gives each NPC its own actor and a prefab whose tag is its id, by which Npcs() tells them
    // apart. The gate must already be in m_Record, and the call must come before the record is
    // sent.
    void AddNpcs(int gate, std::initializer_list<int> ids) {
        for (const int id : ids) {
            AddRow("Npc", fmt::format("NpcId={0} ActorId={1} PrefabName=prefab_UIInGameGuide", id, 900020 + id));
            AddHeroRows(900020 + id, fmt::format("ModelPath=prefab_TestNpc{0}", id));
            AddAsset(fmt::format("TestNpc{0}.prefab", id), fmt::format(R"({{"tag": "{0}"}})", id));
            m_Record.mutable_gatelist(gate)->add_npclist()->set_npcid(id);
        }
    }
    /// As the dialog's button does.
    static void Revive() {
        // A failed ASSERT in here ends only Revive and not the test that called it, so the callers
        // go on to their own checks.
        ReviveHistory::rebornSkill = 200;
        Close("ReBornPlayerDialog");
        Post<BattleHeroRebornSignal>();
        ASSERT_TRUE(RunUntil([] { return GameNode::MainHero() != nullptr; }, 1));
    }

    /// The id of each NPC, with how far it stands before the door.
    static std::vector<std::string> Npcs() {
        std::vector<std::string> npcs;
        for (const Transform* child : GameNode::EnemyRoot()->Children())
            if (child->GetComponent<NPCEntity>())
                npcs.push_back(fmt::format("{0} at {1:.1f}", child->GetObject().Tag(),
                                           GameNode::GetTeleport()->GetTransform().Position().z - child->Position().z));
        return npcs;
    }
};

TEST_F(Chapter, IsWonTwiceInOneProcess) {
    SetStage("NextStageID=10102");
    SetLevel(1, "LevelType=4");
    Launch();
    // The first win moves the unlocked chapter from this one to NextStageID, 10102. The second win
    // must neither push it further nor set it back.
    Battle().SetUnlockChapter(StageId);
    for (int run = 0; run < 2; ++run) {
        SCOPED_TRACE(run);
        Enter();
        EXPECT_EQ(GameLogic::BattleState, EBattleState::Fighting);
        EXPECT_FALSE(GameLogic::Paused() || IsDoorOpen() || IsOpen("Home") || Battle().BattleFinish());
        // Serial ids start again in each run and on each level, which is why the report below
        // lists only 100001.
        ASSERT_THAT(EnemyIds(), ElementsAre(100001, 100002));
        EXPECT_LT(glm::distance(Group(EntityType::Enemy)[0]->GetTransform().Position(), Vec3(7.5f, 0, 19.065f)), 0.01f);

        ClearField();
        // The door follows the finished level with a delay: it is still shut 0.4 seconds after the
        // field is cleared and open at 0.6.
        Run(0.4f);
        EXPECT_TRUE(Battle().LevelFinish());
        EXPECT_FALSE(IsDoorOpen());
        Run(0.2f);
        EXPECT_TRUE(IsDoorOpen());

        DriveThroughDoor();
        Run(0.1f);
        EXPECT_FALSE(GameLogic::Paused() || IsDoorOpen());
        EXPECT_TRUE(IsOpen("BossCloseUpDialog"));
        Battle().SetCurGameWatchAdTime(2);
        Battle().SetCurRollFreeTime(3);
        Battle().SetCurMasterWatchAdTime(4);
        ClearField();
        const Protocol::BattleReport report = TheReport();
        EXPECT_EQ(report.result(), 1);
        EXPECT_EQ(report.teamid(), 1);
        EXPECT_THAT((std::array{report.skillrolladnum(), report.skillrollfreenum(), report.zsadnum()}),
                    ElementsAre(2, 3, 4));
        EXPECT_THAT(report.monsteridlist(), ElementsAre(100001));
        ASSERT_EQ(report.damagelist_size(), 1);
        EXPECT_EQ(report.damagelist(0).attacktankid(), HeroId);
        EXPECT_EQ(GameLogic::bPause, 1);
        EXPECT_EQ(Battle().UnlockChapter(), 10102); // the replay leaves it there
        EXPECT_EQ(Battle().UnlockLevel(), 0);
        GoHome();
    }
    EXPECT_THAT(m_Log.Errors(), IsEmpty());
}

TEST_F(Chapter, TheLastHeroAndTheLastEnemyTogetherSendOneReport) {
    SetLevel(1, "Experience=1000");
    Enter();
    ClearField();
    DriveThroughDoor();
    // Both sides fall with no time in between, before the level counts as finished, so the loss
    // stands: result 0, on level 1. The level's experience must not bring up a skill choice for a
    // dead team either.
    Kill(EntityType::Enemy);
    Kill(EntityType::Hero);
    const Protocol::BattleReport report = TheReport();
    EXPECT_EQ(report.result(), 0);
    EXPECT_EQ(report.failceil(), 1);
    EXPECT_FALSE(IsOpen("InGameRandomSkillDialog"));
    GoHome();
}

TEST_F(Chapter, ExperienceRaisesLevelsUpToTheCap) {
    AddRow("Global", "ID=210 ValueInt=3");
    AddRow("StageLevelUp", "ID=1 StageExp=10");
    AddRow("StageLevelUp", "ID=2 StageExp=20");
    SetLevel(0, "Experience=10");
    Enter();
    std::string told;
    SignalOf<PlayerAddExpSignal>().Listener.Clear(); // the top bar's skill choice would pause
    SignalOf<PlayerAddExpSignal>().AddListener(
        [&](int level, int rest) { told = fmt::format("{0}/{1}", level, rest); });

    // Each case gains 10. 0 + 10 pays the 10 of level 1 and leaves 0; 9 + 10 is 19, short of 20;
    // 90 + 10 pays 10 and then 20, which leaves 70 at level 3, the cap from row 210. At the cap
    // nothing is added or told. Told holds the level and experience from before the gain.
    const struct {
        int Level, Experience, NewLevel, NewExperience;
        const char* Told;
    } cases[] = {{1, 0, 2, 0, "1/0"}, {2, 9, 2, 19, "2/9"}, {1, 90, 3, 70, "1/90"}, {3, 5, 3, 5, ""}};
    for (const auto& c : cases) {
        told.clear();
        Battle().SetExpLevel(c.Level);
        Battle().SetCurExperience(c.Experience);
        Post<BattleClearEnemySignal>();
        Run(0.1f);
        EXPECT_EQ(std::pair(Battle().ExpLevel(), Battle().CurExperience()), std::pair(c.NewLevel, c.NewExperience));
        EXPECT_EQ(told, c.Told);
    }
}

TEST_F(Chapter, ASpecialLevelThatRunsOutLeavesNothingToTheNextOne) {
    SetLevel(0, "LevelType=9 SpecialTime=2 Experience=1");
    AddRow("Global", "ID=226 ValueFloat=0.1");
    AddRow("StageLevelUp", "ID=1 StageExp=10");
    Enter();
    EXPECT_FLOAT_EQ(Battle().DropRLSkillRate, 10);
    // The 2 seconds of SpecialTime run out with both enemies alive. One is killed before the
    // change of level and the other is swept away by it. Neither may count on the next level,
    // which must start unfinished, with a shut door and its own enemy 100001.
    ASSERT_TRUE(RunUntil([] { return Battle().IsLevelOver(); }, 3));
    Group(EntityType::Enemy)[0]->Die(nullptr); // the other is still there when the level changes
    Run(3);
    EXPECT_THAT(Shown, IsSupersetOf({"GameTipsDialog 52009", "GameTipsDialog 52010"}));
    EXPECT_EQ(Battle().CurrentLevel(), 1);
    EXPECT_EQ(Battle().CurExperience(), 1);
    EXPECT_THAT(EnemyIds(), ElementsAre(100001));
    EXPECT_FALSE(IsDoorOpen() || Battle().LevelFinish() || GameLogic::Paused());
    ClearField();
    EXPECT_EQ(TheReport().result(), 1);
}

TEST_F(Chapter, ABattleThatIsLeftDoesNothingMore) {
    SetLevel(0, "LevelType=10 WaveCD=1");
    Launch();
    // These moments are spread over the opening of a level, when some step may still be waiting to
    // run. The 3 seconds after GoHome give a leftover step time to open a panel, pause the game or
    // place an enemy, which the checks would catch.
    for (const float seconds : {0.0f, 0.04f, 0.06f, 0.08f, 0.1f, 0.14f, 0.2f, 0.26f, 0.3f, 1.0f}) {
        SCOPED_TRACE(seconds);
        SendRecord();
        Battle().SetCurrentChapter(StageId);
        Run(seconds);
        GoHome();
        Run(3);
        EXPECT_FALSE(IsOpen("InGameTrialSkillSelect") || IsOpen("GameTop") || GameLogic::Paused());
        EXPECT_TRUE(Battle().BattleFinish());
        EXPECT_EQ(InjectorFactory::Get<EntityManager>().EntityCount(), 0);
    }
    Enter();
    Run(2);
    EXPECT_THAT(Shown.back(), "InGameTrialSkillSelect 77");
    EXPECT_EQ(GameLogic::bPause, 1);
    Close("InGameTrialSkillSelect");
    EXPECT_EQ(GameLogic::bPause, 0);
}

TEST_F(Chapter, TheTeamIsWholeAlthoughItsLastTankNeverComes) {
    AddTeamRows();
    // This comes after AddTeamRows, so that this model path is the one that stands for 900012. The
    // prefab does not exist, and the start must go on with two heroes instead of waiting for a
    // third.
    AddRow("Actor", "ID=900012 ModelPath=prefab_Missing");
    Launch({HeroId, 900011, 900012});
    Enter();
    const auto& heroes = Group(EntityType::Hero);
    ASSERT_EQ(heroes.size(), 2u);
    EXPECT_EQ(GameNode::HeroEntityScript(), heroes[0]);
    EXPECT_EQ(heroes[1]->NormalSkillLevel, 2);
}

TEST_F(Chapter, AResumedRunLacksItsFallenUntilARevive) {
    AddTeamRows();
    SetStage("ReviveNum=1");
    AddRow("Global", "ID=203 ValueInt=300");
    Launch({HeroId, 900011, 900012});
    // Only 900011 has health saved, so the other two count as fallen and it leads the team. orRC
    // marks the run as resumed, and the finished level has an open door and no enemies.
    UPlayerPrefs::SetLong("Hero_LastCurHP_900011", 400);
    Battle().orRC = 1;
    Battle().SetLevelFinish(true);
    Enter();
    ASSERT_EQ(Group(EntityType::Hero).size(), 1u);
    EXPECT_EQ(GameNode::HeroEntityScript()->ActorData->ID, 900011);
    EXPECT_TRUE(IsDoorOpen() && EnemyIds().empty());

    GameNode::MainHero()->SetPosition(Middle);
    Kill(EntityType::Hero);
    ASSERT_TRUE(RunUntil([] { return IsOpen("ReBornPlayerDialog"); }));
    ReviveHistory::rebornSkill = 200;
    Post<BattleHeroRebornSignal>();
    ASSERT_TRUE(RunUntil([] { return GameLogic::Paused(); }, 1));
    ASSERT_EQ(Group(EntityType::Hero).size(), 3u);
    for (const Entity* hero : Group(EntityType::Hero)) {
        EXPECT_EQ(hero->GetEntityHealth()->CurHP(), 1);
        EXPECT_LT(glm::distance(hero->GetTransform().Position(), Middle), 2);
    }
    // The single revive of ReviveNum=1 is used up, and the saved mark of a dead team is cleared.
    EXPECT_FALSE(ReviveHistory::CheckReborn() || UPlayerPrefs::GetBool("Hero_Dead"));
    // The pause after a revive ends by itself, between 0.26 and 0.36 seconds after it was first
    // seen.
    Run(0.26f);
    EXPECT_TRUE(GameLogic::Paused());
    Run(0.1f);
    EXPECT_FALSE(GameLogic::Paused());
}

TEST_F(Chapter, WithoutATeamOrAnEnemyTheLevelStillStarts) {
    // 900099 has no rows, so nobody can be placed. Level 0 must then count as cleared, since no
    // death will ever open its door.
    SetPlacements(R"({"Id": 0, "EntityList": [[900099, 7, 15]]}, {"Id": 1})");
    Launch({});
    Enter();
    EXPECT_TRUE(IsDoorOpen() && Battle().LevelFinish());
}

TEST_F(Chapter, NpcsLineUpByTheTeamsHealthAndTheDoorDoesNotWaitForNone) {
    // These levels choose between NPC 2 and NPC 3 by health: at 500, half of 1000, 3 still comes,
    // and at 499 it is 2. The chosen one stands 8 before the door and NPC 1 stands 4 before it;
    // NPC 5 does not appear.
    const std::pair<int, const char*> markets[] = {{1000, "3 at 8.0"}, {500, "3 at 8.0"}, {499, "2 at 8.0"}};
    constexpr int LastLevel = 4;
    SetStage(fmt::format("MaxLevel={0}", LastLevel));
    SetPlacements(R"({"Id": 0, "EntityList": [[@, 7, 15]]}, {"Id": 1}, {"Id": 2}, {"Id": 3}, {"Id": 4})");
    m_Record.mutable_gatelist(0)->add_npclist()->set_npcid(99);
    for (int level = 1; level <= LastLevel; ++level) {
        SetLevel(level, "LevelType=3");
        // add_gatelist runs before its argument is worked out, so the size already counts the new
        // gate and size - 1 is its index.
        while (m_Record.gatelist_size() <= level)
            m_Record.add_gatelist()->set_gateid(m_Record.gatelist_size() - 1);
        AddNpcs(level, level < LastLevel ? std::initializer_list{5, 2, 3, 1} : std::initializer_list{3});
    }
    Enter();
    ClearField();
    Run(0.1f);
    EXPECT_TRUE(IsDoorOpen()) << "its only NPC has no row";

    for (const auto& [health, first] : markets) {
        GameNode::HeroEntityScript()->GetEntityHealth()->SetCurHP(health);
        DriveThroughDoor();
        Run(0.1f);
        EXPECT_THAT(Npcs(), ElementsAre(first, "1 at 4.0")) << health;
        EXPECT_FALSE(IsDoorOpen());
        // Stands in for the talks with the NPCs, while whom the door stays shut.
        Battle().SetLevelFinish(true);
    }
    // Health is still 499, at which NPC 3 is left out, and the last level has no other. With
    // nobody to wait for, it is finished at once.
    DriveThroughDoor();
    EXPECT_THAT(Npcs(), IsEmpty());
    EXPECT_TRUE(IsDoorOpen() && Battle().LevelFinish());
}

TEST_F(Chapter, TheNpcsOfAFightComeAfterItAndKeepTheDoorShut) {
    AddNpcs(0, {1, 4});
    Enter();
    EXPECT_THAT(Npcs(), IsEmpty());
    ClearField();
    Run(1);
    // After a fight both stand 5 before the door, not in a line at 8 and 4 as on a level of
    // LevelType=3.
    EXPECT_THAT(Npcs(), ElementsAre("1 at 5.0", "4 at 5.0"));
    EXPECT_FALSE(IsDoorOpen());
}

TEST_F(Chapter, AResumedRunFindsTheNpcsWhoStillWaitedThere) {
    AddAsset("UIContinueGame.prefab",
             R"({"components": {"RectTransform": {}, "ContinueGameDialog": {"Layer": "Dialog"}}})");
    SetStage("MaxLevel=9");
    SetLevel(0, "LevelType=2");
    SetLevel(2, "LevelType=3");
    SetPlacements(R"({"Id": 0}, {"Id": 1, "EntityList": [[@, 7, 15]]}, {"Id": 2})");
    AddNpcs(0, {1, 4});
    AddNpcs(1, {6});
    AddNpcs(2, {2, 3});
    const auto meetTheFirst = [] {
        // One unit short of the NPC that stands 8 before the door, which is near enough to open
        // its panel.
        GameNode::MainHero()->SetPosition(GameNode::GetTeleport()->GetTransform().Position() - Vec3(0, 0, 9));
        return RunUntil([] { return IsOpen("InGameGuide"); }, 1);
    };

    // Each is one process, which continues the run of the one before, and is killed.
    const struct {
        const char* Found;
        std::function<bool()> Play;
    } lives[] = {
        {"1 at 8.0, 4 at 4.0", [] { return true; }},
        {"1 at 8.0, 4 at 4.0", meetTheFirst},
        {"1 at 8.0, 4 at 4.0",
         [&] {
             // The life before was killed with the panel still open, so NPC 1 is met again here.
             // Closing the panel is what sees it off: in the next life only NPC 4 is left, moved
             // up from 4.0 to 8.0.
             const bool isMet = meetTheFirst();
             Close("InGameGuide");
             return isMet;
         }},
        {"4 at 8.0",
         [] {
             DriveThroughDoor();
             ClearField();
             return RunUntil([] { return !Npcs().empty(); }, 1);
         }},
        {"6 at 5.0",
         [] {
             // Level 2 offers 2 and 3, of which good health brings 3. A run killed there resumes
             // on level 1 with the door open, so the last life finds nobody.
             DriveThroughDoor();
             return Npcs() == std::vector<std::string>{"3 at 8.0"};
         }},
        {"", [] { return Battle().CurrentLevel() == 1; }}, // the camp begins anew behind the door
    };
    for (const auto& life : lives) {
        const auto live = [&] {
            Launch();
            if (&life == lives) {
                Enter();
            } else {
                UIManager::ShowUISync("prefab_UIContinueGame", UIOpenType::Stack);
                dynamic_cast<ContinueGameDialog&>(*UIManager::GetUI("prefab_UIContinueGame")).ClickSure();
                // Waits for the cover to come and only then for it to go. The second wait alone
                // could end at once, before the loading has begun.
                RunUntil([] { return IsCovered(); });
                RunUntil([] { return !IsCovered(); });
            }
            Run(0.1f);
            fmt::print(stderr, "[{}]", fmt::join(Npcs(), ", "));
            const bool isResumed = Battle().orRC == 1 && IsDoorOpen();
            // The first life must start afresh and the later ones must resume, with the door open.
            // If that is wrong, Play is not run at all.
            const bool isAsPlanned = isResumed == (&life != lives) && life.Play();
            UPlayerPrefs::Save();
            // _Exit ends the process without destructors or exit handlers, much like a kill, so
            // the prefs have to be saved by hand first.
            std::_Exit(isAsPlanned ? 0 : 1);
        };
        EXPECT_EXIT(live(), ExitedWithCode(0), fmt::format("\\[{}\\]", life.Found)) << &life - lives;
    }
}

TEST_F(Chapter, RunesAndBloodBagsGoToDistinctPlacementsOfAllWaves) {
    SetLevel(0, "RuneNum=2 RunePool=7001|7002 RunePer=0|5 BloodBagNum=5");
    SetLevel(1, "RuneNum=2 RunePool=7001 RunePer=1");
    SetPlacements(R"({"Id": 0, "EntityList": [[@, 7, 15], {"id": 900003, "x": 6, "y": 8, "entityType": "Teammate"}]},
                     {"Id": 0, "group": 1, "EntityList": [[@, 7, 15], [@, 9, 15]]},
                     {"Id": 1, "EntityList": [[@, 8, 16]]})");
    Enter();
    // The placements of both waves are numbered 100001 to 100004 before the second wave appears,
    // and 100002 is the teammate. Five blood bags meet three enemies, so each enemy is listed
    // once. The two runes go to different enemies, and both are 7002 because 7001 has a share of
    // 0.
    EXPECT_THAT(Battle().BloodEnemyList, UnorderedElementsAre(100001, 100003, 100004));
    EXPECT_THAT(Battle().RuneEnemyDict, AllOf(SizeIs(2), Each(Pair(Ne(100002), 7002))));
    EXPECT_EQ(Group(EntityType::SubHero).size(), 1u);

    Battle().SetLevelFinish(true);
    DriveThroughDoor();
    // Two runes are asked for, but this level has one enemy, so one is given. The blood bags and
    // the teammate of the level before are gone.
    EXPECT_THAT(Battle().RuneEnemyDict, ElementsAre(Pair(100001, 7001)));
    EXPECT_THAT(Battle().BloodEnemyList, IsEmpty());
    EXPECT_THAT(Group(EntityType::SubHero), IsEmpty());
}

TEST_F(Chapter, AWaveComesByItsClockOrWhenTheFieldIsClear) {
    SetLevel(0, "LevelType=6 WaveCD=1|2|0|0");
    SetPlacements(R"({"Id": 0, "EntityList": [[@, 7, 15]]}, {"Id": 0, "group": 1, "EntityList": [[@, 8, 15]]},
                     {"Id": 0, "group": 2, "EntityList": [[900099, 9, 15]]},
                     {"Id": 0, "group": 3, "EntityList": [[@, 9, 15], [900099, 9, 15]]})");
    Enter();
    std::string enemies;
    for (int i = 0; i < 6; ++i) {
        enemies += std::to_string(EnemyIds().size());
        Run(1);
    }
    // The count is read once a second from the start. The first wave has a delay of 1 and is seen
    // at 2; the second has a delay of 2 more and is seen at 4. The waves with 0 do not come by the
    // clock and wait for a clear field.
    EXPECT_EQ(enemies, "001122");

    ClearField(); // the third wave has nobody who can be placed
    Run(1.3f);
    // An enemy that cannot be placed uses up a serial id too: 100003 went to the third wave, so
    // the fourth begins with 100004.
    EXPECT_THAT(EnemyIds(), ElementsAre(100004));
    EXPECT_EQ(Battle().CreateRoundEnemyFinshCont, 4);
    EXPECT_FALSE(Battle().LevelFinish());
    ClearField();
    Run(0.1f);
    EXPECT_TRUE(Battle().LevelFinish());
}

TEST_F(Chapter, ALastWaveThatIsUnderWayIsFought) {
    SetLevel(0, "LevelType=6 WaveCD=0|1|1");
    SetPlacements(R"({"Id": 0, "EntityList": [[@, 7, 15]]}, {"Id": 0, "group": 1, "EntityList": [[@, 8, 15]]},
                     {"Id": 0, "group": 2, "EntityList": [[@, 9, 15]]})");
    Enter();
    ASSERT_TRUE(RunUntil([] { return Battle().BattleRound == 2; }, 3));
    // The field is empty while the second wave is announced but not yet there, and this calls the
    // third wave early. Both must still arrive, one after the other, before the level is over.
    Group(EntityType::Enemy)[0]->Despawn(); // between the second wave's effect and its enemy
    ASSERT_EQ(Battle().BattleRound, 3);
    Run(0.2f);
    for (const int id : {100002, 100003}) {
        ASSERT_TRUE(RunUntil([] { return !EnemyIds().empty(); }, 1));
        EXPECT_THAT(EnemyIds(), ElementsAre(id));
        EXPECT_FALSE(Battle().IsLevelOver());
        Group(EntityType::Enemy)[0]->Despawn();
    }
    EXPECT_TRUE(Battle().IsLevelOver());
}

TEST_F(Chapter, AnEmptyOrMissingWaveCallsTheNext) {
    // Wave 0 is empty, group 1 is missing, group 2 has one enemy and group 3 is missing. Each gap
    // has to call the next wave itself, and the last gap has to end the level.
    SetLevel(0, "LevelType=6 WaveCD=0|-1|-1|-1");
    SetPlacements(R"({"Id": 0}, {"Id": 0, "group": 2, "EntityList": [[@, 8, 15]]})");
    Enter();
    ASSERT_TRUE(RunUntil([] { return !EnemyIds().empty(); }, 3));
    EXPECT_FALSE(Battle().IsLevelOver());
    ClearField();
    EXPECT_TRUE(RunUntil([] { return Battle().IsLevelOver(); }, 1));
}

TEST_F(Chapter, AnEmptyWaveThatRepeatsHangsNothing) {
    SetLevel(0, "LevelType=6 WaveCD=0 MonsterRepeat=1");
    SetPlacements(R"({"Id": 0})");
    Enter();
    // An empty wave is over as soon as it begins, so repeating it without a break would never
    // return from here.
    Run(2);
    EXPECT_FALSE(Battle().IsLevelOver());
}

TEST_F(Chapter, ALevelThatCannotBePreparedTellsHowFarItGotAndGoesHome) {
    // Level 0 has no placements. The log must list the steps that were reached, and the player
    // must end up at home and not under the cover.
    SetPlacements(R"({"Id": 5})");
    SendRecord();
    Run(1);
    EXPECT_TRUE(m_Log.Has("LevelType:eNormalLevel- eSpecialLevel- GameTop"));
    EXPECT_TRUE(IsOpen("Home") && !IsCovered());
}

TEST_F(Chapter, ARecordOfAnUnknownStageIsNoRun) {
    m_Record.set_stageid(424242);
    SendRecord();
    EXPECT_THAT(m_Log.Errors(), Contains(HasSubstr("424242")));
    // With no record kept and no cover up, the player is not left in front of a run that cannot
    // start.
    EXPECT_EQ(Battle().CurStageReocrd(), nullptr);
    EXPECT_FALSE(IsCovered());
}

TEST_F(Chapter, TheTutorialStartsOverOnlyFromAnotherChapter) {
    Launch();
    // From 10101 the level goes back to 0. From 10100, the tutorial's own chapter, level 3 is
    // kept. The unlocked chapter becomes 10100 either way.
    for (const auto& [chapter, levelAfter] : {std::pair(10101, 0), std::pair(10100, 3)}) {
        Battle().SetCurrentChapter(chapter);
        Battle().SetCurrentLevel(3);
        Battle().SetUnlockLevel(3);
        Battle().SetUnlockChapter(10102);
        InjectorFactory::Get<IGameBattle>().EnterTutorial();
        EXPECT_THAT((std::array{Battle().CurrentChapter(), Battle().UnlockChapter()}), Each(10100));
        EXPECT_THAT((std::array{Battle().CurrentLevel(), Battle().UnlockLevel()}), Each(levelAfter));
    }
}

TEST_F(Chapter, TheWayHomeDependsOnTheStagesType) {
    for (int type = 0; type <= 10; ++type)
        AddRow("Stage", fmt::format("ID={0} Type={1} WorldId=1", 900100 + type, type));
    AddRow("Stage", "ID=900200 Type=1 WorldId=2");
    Launch();
    Script("PlayerModel.mainStageId = 900200");

    // Type 1 opens the map of world 1, or the passage from world 1 to 2 when a new world is
    // unlocked; type 0 pays no heed to that flag. Type 9 keeps the page from before, which also
    // decides the panel: equipment for 1, the package for 2. Type 8 opens nothing, not even Home.
    const struct {
        int Type, TankId, PageBefore;
        bool IsNewWorld;
        int Page;
        std::vector<std::string> Panels;
        std::size_t StarRequests = 0;
    } cases[] = {{0, -1, -1, true, 2, {"Home"}},
                 {1, -1, -1, false, 2, {"Home", "ChapterMap 1"}},
                 {1, -1, -1, true, 2, {"Home", "WorldPass 1 2"}},
                 {8, -1, -1, false, -1, {}},
                 {9, 1011, 1, false, 1, {"Home", "TankEquipment 1011 false"}},
                 {9, 1011, 2, false, 2, {"Home", "FirstPayPackage"}},
                 {10, -1, -1, false, 4, {"Home", "DungeonTianFu"}},
                 {2, -1, -1, false, 4, {"Home"}, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.Type);
        Shown.clear();
        // Home is closed before each case, or a case that fails to open it would go unnoticed.
        Close("Home");
        Script(fmt::format("PlayerModel.IsUnlockNewWorld = {0}", c.IsNewWorld));
        UIManager::AutoSwitchPage = c.PageBefore;
        Battle().SetCurrentChapter(900100 + c.Type);
        Battle().TestTankID = c.TankId;
        Post<BattleFinishSignal>();
        Run(0.3f);
        UIManager::AutoPopPanel();
        Run(0.1f);
        EXPECT_EQ(Shown, c.Panels);
        EXPECT_EQ(UIManager::AutoSwitchPage, c.Page);
        EXPECT_EQ(Battle().TestTankID, -1);
        EXPECT_EQ(Sent(1314).size(), c.StarRequests);
    }
}

TEST_F(Chapter, AFirstWaveOfWhichNobodyCanBePlacedCallsTheNext) {
    SetLevel(0, "LevelType=6 WaveCD=1|-1");
    // No enemy ever stands on the field, so no death can call the second wave. The first has to do
    // it when it finds nobody to place.
    SetPlacements(R"({"Id": 0, "EntityList": [[900099, 7, 15]]}, {"Id": 0, "group": 1, "EntityList": [[@, 8, 15]]})");
    Enter();
    EXPECT_TRUE(RunUntil([] { return !EnemyIds().empty(); }, 5));
}

TEST_F(Chapter, AnEnemyWhoseTreeIsMissingDoesNotHoldTheLevelUp) {
    // The rows name a tree asset that does not exist. The enemy must still die and leave the
    // field, or the door would never open.
    AddEnemyRows(EnemyId, {}, "asset_Missing");
    Enter();
    ClearField();
    EXPECT_TRUE(RunUntil([] { return IsDoorOpen(); }, 1));
}

TEST_F(Chapter, NeitherADoorNorASpecialLevelLeadsOnUnderADialog) {
    SetStage("MaxLevel=2");
    SetLevel(1, "LevelType=9 SpecialTime=1");
    SetPlacements(R"({"Id": 0, "EntityList": [[@, 7, 15]]}, {"Id": 1, "EntityList": [[@, 7, 15]]},
                     {"Id": 2, "EntityList": [[@, 7, 15]]})");
    Enter();
    ClearField();
    ASSERT_TRUE(RunUntil([] { return IsDoorOpen(); }));
    GameLogic::SetPause(true);
    // The hero is put on the door only once, during the pause. The arrival must take effect when
    // the pause ends and not be lost.
    GameNode::MainHero()->SetPosition(GameNode::GetTeleport()->GetTransform().Position());
    Run(1);
    EXPECT_EQ(Battle().CurrentLevel(), 0);
    GameLogic::SetPause(false);
    ASSERT_TRUE(RunUntil([] { return Battle().CurrentLevel() == 1 && !IsCovered(); }));

    ASSERT_TRUE(RunUntil([] { return Battle().IsLevelOver(); }, 3));
    GameLogic::SetPause(true);
    Run(3);
    EXPECT_EQ(Battle().CurrentLevel(), 1);
    GameLogic::SetPause(false);
    ASSERT_TRUE(RunUntil([] { return Battle().CurrentLevel() == 2; }));
    GameLogic::SetPause(true); // under the cover, by the back key
    ASSERT_TRUE(RunUntil([] { return !IsCovered(); }));
    Run(1);
    // The start of a level must not undo a pause that somebody else made under the cover, so the
    // count is still 1.
    EXPECT_EQ(GameLogic::bPause, 1);
}

TEST_F(Chapter, AWonChapterIsNotLostInItsLastMoment) {
    for (const int revives : {0, 1}) {
        SetStage(fmt::format("MaxLevel=0 ReviveNum={0}", revives));
        const auto play = [this] {
            Launch();
            Battle().Clear(); // both processes have one profile
            Enter();
            ClearField();
            const bool isWon = RunUntil([] { return Battle().LevelFinish(); }, 1);
            // The hero falls after LevelFinish but before the report is read. The win stands, and
            // no revive is offered even when one is left.
            Kill(EntityType::Hero);
            Run(0.3f);
            std::_Exit(isWon && !IsOpen("ReBornPlayerDialog") && TheReport().result() == 1 ? 0 : 1);
        };
        EXPECT_EXIT(play(), ExitedWithCode(0), "") << revives;
    }
}

TEST_F(Chapter, WhoeverLeavesAfterTheLastEnemyHasWon) {
    SetStage("MaxLevel=0");
    for (const bool insists : {false, true}) {
        SCOPED_TRACE(insists);
        Enter();
        Kill(EntityType::Enemy); // they still lie there, and the win comes by itself
        // The first request does not lead home while the win is on its way, but a second one does.
        // The report is a win both times.
        AskToLeave();
        EXPECT_FALSE(IsOpen("Home"));
        if (insists)
            AskToLeave();
        EXPECT_EQ(IsOpen("Home"), insists);
        EXPECT_EQ(TheReport().result(), 1);
        GoHome();
    }

    for (const bool isHeldUp : {false, true}) {
        SCOPED_TRACE(isHeldUp);
        Enter();
        // This listener stays on, so the case that adds it has to come last.
        if (isHeldUp) // by the pause dialog, before the win is due
            Events().AddListener(BattleCommandEvent::ClearEnemy, EmptyCallback([] { GameLogic::SetPause(true); }));
        ClearField();
        ASSERT_TRUE(RunUntil([&] { return isHeldUp ? GameLogic::Paused() : Battle().IsBattleOver(); }, 1));
        AskToLeave();
        EXPECT_TRUE(IsOpen("Home"));
        EXPECT_EQ(TheReport().result(), 1);
        EXPECT_FALSE(GameLogic::Paused());
    }
}

TEST_F(Chapter, WhoeverLeavesBeforeABossHasSplitHasNotWon) {
    SetStage("MaxLevel=0");
    Enter();
    // With SkillCall on its board a dead enemy still has others to bring, so an empty field is no
    // win yet. Leaving then goes straight home.
    for (Entity* enemy : Group(EntityType::Enemy))
        enemy->GetComponent<TreeOwner>()->Board().Set("SkillCall", std::string("12"));
    Kill(EntityType::Enemy);
    AskToLeave();
    EXPECT_TRUE(IsOpen("Home"));
    EXPECT_THAT(Sent(1112), IsEmpty());
}

TEST_F(Chapter, ASpecialLevelWaitsForTheAnswerToARevive) {
    SetStage("ReviveNum=1");
    SetLevel(0, "LevelType=9 SpecialTime=99");
    Enter();
    Kill(EntityType::Enemy);
    Kill(EntityType::Hero);
    ASSERT_TRUE(RunUntil([] { return IsOpen("ReBornPlayerDialog"); }));
    // The level is over long before its 99 seconds, because its enemies are dead. It may not
    // change while the dialog waits, as there is no hero to take along.
    Run(5);
    EXPECT_TRUE(Battle().IsLevelOver());
    EXPECT_EQ(Battle().CurrentLevel(), 0);

    Revive();
    EXPECT_TRUE(RunUntil([] { return Battle().CurrentLevel() == 1 && !IsCovered(); }));
    EXPECT_EQ(Group(EntityType::Hero).size(), 1u);
}

TEST_F(Chapter, AnOwedPickIsOfferedAfterARestart) {
    AddRow("Global", "ID=210 ValueInt=9");
    for (const int level : {1, 2, 3})
        AddRow("StageLevelUp", fmt::format("ID={0} StageExp=10", level));
    // 25 pays for two levels at 10 each and leaves 5, so two picks are owed. The process is killed
    // with the first one on the screen; after the restart both must be offered, and no third.
    SetLevel(0, "Experience=25");
    const auto awaitPick = [] { return RunUntil([] { return IsOpen("InGameRandomSkillDialog"); }, 3); };
    const auto levelUpAndBeKilled = [&] {
        Enter();
        ClearField();
        const bool isOffered = awaitPick();
        UPlayerPrefs::Save();
        std::_Exit(isOffered ? 0 : 1);
    };
    EXPECT_EXIT(levelUpAndBeKilled(), ExitedWithCode(0), "");

    Launch();
    Battle().orRC = 1;
    Enter();
    EXPECT_EQ(Battle().ExpLevel(), 3);
    for (int pick = 0; pick < 2; ++pick) {
        ASSERT_TRUE(awaitPick()) << pick;
        Close("InGameRandomSkillDialog");
    }
    EXPECT_FALSE(awaitPick());
}

TEST_F(Chapter, ATeamThatFallsBeforeItsPickGetsItAfterTheRevive) {
    SetStage("ReviveNum=1");
    AddRow("Global", "ID=210 ValueInt=9");
    AddRow("StageLevelUp", "ID=1 StageExp=10");
    AddRow("StageLevelUp", "ID=2 StageExp=99");
    SetLevel(0, "Experience=10");
    const auto awaitPick = [] { return RunUntil([] { return IsOpen("InGameRandomSkillDialog"); }, 3); };
    Launch();
    bool isLevelShown = false;
    SignalOf<PlayerUpdataEcceftSignal>().AddListener([&] { isLevelShown = true; });
    for (const bool mayRevive : {true, false}) {
        SCOPED_TRACE(mayRevive);
        Enter();
        if (!mayRevive)
            ReviveHistory::SetReborns(ReviveHistory::LowRevive);
        isLevelShown = false;
        ClearField();
        // The kill has to fall between the new level being shown and the pick being offered, so
        // the test waits for the signal and not for a fixed time.
        ASSERT_TRUE(RunUntil([&] { return isLevelShown; }, 3));
        Kill(EntityType::Hero);
        EXPECT_FALSE(awaitPick()) << "there is nobody to learn it";
        if (mayRevive) {
            Revive();
            EXPECT_TRUE(awaitPick());
            Close("InGameRandomSkillDialog");
        }
        GoHome();
    }
}

TEST_F(Chapter, TheChoiceThatBeginsALevelIsMadeOnce) {
    for (const int level : {0, 1})
        SetLevel(level, "LevelType=10 WaveCD=60");
    const auto awaitChoice = [] { return RunUntil([] { return IsOpen("InGameTrialSkillSelect"); }, 2); };
    const auto chooseAndBeKilled = [&] {
        Enter();
        const bool isOffered = awaitChoice();
        Close("InGameTrialSkillSelect");
        UPlayerPrefs::Save();
        std::_Exit(isOffered ? 0 : 1);
    };
    EXPECT_EXIT(chooseAndBeKilled(), ExitedWithCode(0), "");

    Launch();
    Battle().orRC = 1;
    // The choice of level 0 was made in the killed process and must not come back. Marking the
    // level finished lets the hero through the door to level 1, which has a choice of its own.
    Battle().SetLevelFinish(true);
    Enter();
    EXPECT_FALSE(awaitChoice());
    DriveThroughDoor();
    EXPECT_TRUE(awaitChoice()) << "that of the next level";
}

TEST_F(Chapter, APickSurvivesARestartAndARevive) {
    SetStage("ReviveNum=1");
    AddRow("Buff", "ID=900001 KindID=900001 Language=-1 AttriID=3 AttriNum=2|50 AddMethod=1 AddMaxLayer=9");
    AddRow("PassiveSkill", "ID=900001 KindID=900001 Rate=1000 Target=1 MaxNum=1 Method=1|0 OrTriggerDirectly=1 "
                           "Result=2 ResultNum=900001");
    // 50 is one layer of the buff. The row lets it stack, so a pick applied twice by the restart
    // or the revive would show as 100, not 50.
    const auto attack = [] { return GameNode::HeroEntityScript()->AttributeData.TotalAtk(); };
    const auto pickAndBeKilled = [&] {
        Enter();
        InjectorFactory::Get<SkillManager>().LearnSkill(900001);
        UPlayerPrefs::Save();
        std::_Exit(attack() == 50 ? 0 : 1);
    };
    EXPECT_EXIT(pickAndBeKilled(), ExitedWithCode(0), "");

    Launch();
    Battle().orRC = 1;
    Enter();
    EXPECT_EQ(attack(), 50);

    Kill(EntityType::Hero);
    ASSERT_TRUE(RunUntil([] { return IsOpen("ReBornPlayerDialog"); }));
    Revive();
    Run(1);
    EXPECT_EQ(attack(), 50);
    EXPECT_EQ(InjectorFactory::Get<SkillManager>().GetLearnedSkillCount(900001), 1);
}

TEST_F(Chapter, ARestartLeavesTheTeamsHealthAsItWas) {
    // One adds 400 health and heals as much, one heals half of the whole, one adds attack.
    AddRow("SkillDamage", "ID=900002 DmgType=5 DmgRate=1000 DmgMaxHP=-500");
    AddRow("Buff", "ID=900001 KindID=900001 Language=-1 AttriID=3 AttriNum=1|400");
    AddRow("Buff", "ID=900002 KindID=900002 Language=-1 AttriID=6 AttriNum=900002|0|1000 Duration=100");
    AddRow("Buff", "ID=900003 KindID=900003 Language=-1 AttriID=3 AttriNum=2|50");
    for (const int id : {900001, 900002, 900003})
        AddRow("PassiveSkill", fmt::format("ID={0} KindID={0} Rate=1000 Target=1 MaxNum=1 Method=1|0 "
                                           "OrTriggerDirectly=1 Result=2 ResultNum={0}",
                                           id));
    Launch();
    UPlayerPrefs::SetLong("Hero_LastCurHP_900001", 50);
    // The three learned skills are applied again as the run resumes. In full, the first would heal
    // 400 and the second half of the maximum, so health that stays at 50 shows that the maximum is
    // raised without the healing.
    UPlayerPrefs::SetString("Skill_LearnedSkills", "900001,1;900002,1;900003,1;");
    Battle().orRC = 1;
    Battle().SetLevelFinish(true);
    Enter();
    Run(0.5f);
    const HeroEntity& hero = *GameNode::HeroEntityScript();
    EntityHealth& health = *hero.GetEntityHealth();
    EXPECT_EQ(health.CurHP(), 50);
    EXPECT_EQ(health.FullHP(), 1400);
    EXPECT_EQ(hero.AttributeData.TotalAtk(), 50);

    // Half of the full 1400 is 700, and 50 + 700 = 750.
    hero.GetBuffSystem()->AttachBuff(900002, nullptr);
    Run(0.1f);
    EXPECT_EQ(health.CurHP(), 750) << "from now on it heals";
}

} // namespace
