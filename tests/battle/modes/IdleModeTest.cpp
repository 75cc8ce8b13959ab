/*
 * Plays the idle field through its signals. The fixture adds monsters, heroes, a map and Global
 * rows, Prepare launches the game and points the scripts at them, and posted signals then enter
 * the mode, change the team or leave. That order matters, so a test adds the rows it wants changed
 * before it calls Prepare. The tests move game time with Run and RunUntil, then read the entity
 * groups and HookManager's counters. The last test needs none of this and asks a bare HookManager
 * for positions.
 */
#include "battle/entities/Entity.h"
#include "battle/modes/HookManager.h"
#include "battle/world/GameDropItemManager.h"
#include "battle/world/GameNode.h"
#include "engine/core/Random.h"
#include "engine/trees/TreeOwner.h"
#include "framework/util/AppConst.h"
#include "tables/lookups/ActorLookups.h"
#include "tests/support/game/StagePlay.h"

using namespace Engine;
using namespace LumoFramework;
using namespace testing;

namespace {

/// The chapter's monsters, in order: the arena's enemy, which stays away, then these.
constexpr int Ordinary = 900031, Elite = 900032, Boss = 900033, Other = 900034;
constexpr int SecondTank = 900011;

class IdleMode : public StagePlay {
protected:
    IdleMode() {
        // The first pair spells out its type, from which the list's element type is deduced, so
        // the rest can be plain braces.
        for (const auto& [id, type] : {std::pair(Ordinary, 2), {Elite, 3}, {Boss, 4}, {Other, 2}})
            AddEnemyRows(id, fmt::format("ActorType={0} HangUpActor=1", type));
        AddHeroRows(SecondTank);
        AddAsset("TestIdleMap.prefab", R"({"template": "prefab_TestGate"})");
        AddAsset("HangUp_BT.asset", R"({"class": "BehaviourTree", "root": {"task": "Condition_CheckDead"}})");
        for (const char* row : {"ID=109 ValueInt=5", "ID=110 ValueInt=2", "ID=111 ValueInt=4", "ID=112 ValueString=2",
                                "ID=114 ValueString=30|20"})
            AddRow("Global", row);
    }

    // The script function is replaced so that the answer is the constructor's small map, whatever
    // world is asked for.
    void Prepare() {
        Launch({HeroId, SecondTank});
        Script(R"(PlayerModel.mainStageId, HookModel.tankList = 900000, { 900001 }
                  function HookDataList.GetByWorldId() return { HangUpMap = "TestIdleMap" } end)");
    }
    // A failed ASSERT leaves just this helper, since GoogleTest's fatal checks return from the
    // function they stand in; the test itself goes on.
    static void EnterAndWaitForWave() {
        Post<EnterHookSignal>();
        ASSERT_TRUE(RunUntil([] { return !EnemyIds().empty(); }, 2));
    }
    static void SetTeam(std::string_view ids) {
        Script(fmt::format("HookModel.tankList = {{ {0} }}", ids));
        Post<HookCreateHeroSignal>();
    }

    static HookManager& Manager() { return InjectorFactory::Get<HookManager>(); }
    static std::vector<int> Actors(EntityType type) {
        std::vector<int> ids;
        for (const Entity* entity : Group(type))
            ids.push_back(entity->ActorData->ID);
        return ids;
    }
};

TEST_F(IdleMode, WavesTakeTheMonstersInTurnAndPassOverTheStrong) {
    Prepare();
    EnterAndWaitForWave();
    EXPECT_TRUE(AppConst::IsHooking && IsOpen("HookGameTop"));
    EXPECT_THAT(Actors(EntityType::Enemy), ElementsAre(Ordinary, Elite));
    Run(4.1f);
    // The second wave joins the first, which still stands. After Elite it would be Boss's turn,
    // but Boss is passed over for Other, and the turn then wraps round to Ordinary.
    EXPECT_THAT(Actors(EntityType::Enemy), ElementsAre(Ordinary, Elite, Other, Ordinary));
    Run(20);
    // Waves of two make the count 2, 4, 6: at 4 it is still below the 5 of row 109, so one more
    // whole wave comes.
    EXPECT_EQ(Manager().count, 6) << "the last wave overshoots";
    EXPECT_THAT(Manager().messageQueue, IsEmpty());

    ClearField();
    Run(1.4f);
    EXPECT_THAT(Actors(EntityType::Enemy), ElementsAre(Elite, Other));
    EXPECT_THAT(Battle().KilledEnemyList, IsEmpty());
}

TEST_F(IdleMode, ABossEndsItsWaveAndTheNextStartsAtTheHeadWithoutIt) {
    // With Elite out of the idle field, Boss follows Ordinary directly. Row 112 now allows waves
    // of three, yet the first has two, because Boss closes it.
    AddRow("Actor", "ID=900032 HangUpActor=0");
    AddRow("Global", "ID=112 ValueString=3");
    Prepare();
    EnterAndWaitForWave();
    Run(10);
    EXPECT_THAT(Actors(EntityType::Enemy), ElementsAre(Ordinary, Boss));
    ClearField();
    Run(1.4f);
    EXPECT_THAT(Actors(EntityType::Enemy), ElementsAre(Ordinary, Other, Ordinary));
}

TEST_F(IdleMode, AnOrdinaryEnemyDropsByItsDraw) {
    // One wave of four gives enough enemies for the draws, and type 2 puts the former Elite and
    // Boss under the rule for ordinary enemies.
    AddRow("Global", "ID=112 ValueString=4");
    AddRow("Actor", "ID=900032 ActorType=2");
    AddRow("Actor", "ID=900033 ActorType=2");
    Prepare();
    EnterAndWaitForWave();
    const auto& drops = InjectorFactory::Get<GameDropItemManager>().DropItems();
    const auto enemies = Group(EntityType::Enemy);
    // A draw, and the running total of drops after it. The 30|20 of row 114 add up to 50, so 51
    // drops nothing while 50 and 30 drop one item each.
    const int cases[][2] = {{51, 0}, {50, 1}, {30, 2}};
    for (int i = 0; const auto& [drawn, dropsAfter] : cases) {
        Random::Script({static_cast<double>(drawn)});
        enemies.at(i++)->Die(nullptr);
        Run(0.1f);
        EXPECT_EQ(std::ssize(drops), dropsAfter) << drawn;
        EXPECT_EQ(Manager().needRecycle, dropsAfter > 0) << drawn;
    }
    // The clock starts at 30 with the first drop, and two runs of 0.1 follow. Had the second drop
    // restarted it, 29.9 would be left, which the tolerance tells apart from 29.8.
    EXPECT_NEAR(Manager().recycleTime, 29.8f, 0.05f) << "the second drop doesn't extend it";
}

TEST_F(IdleMode, TheTeamFollowsTheScriptsListAlsoWhileTanksAreUnderWay) {
    Prepare();
    EnterAndWaitForWave();
    SetTeam("900001, '900011', 'x'");
    // Asks again before the first request is through; SecondTank must still come just once.
    Post<HookCreateHeroSignal>();
    Run(0.1f);
    ASSERT_THAT(Actors(EntityType::Hero), ElementsAre(HeroId, SecondTank));
    const Entity& second = *Group(EntityType::Hero)[1];
    // Places go by the length of the list, entries that give no tank included: three entries use
    // 6.5, 11.5 and 15.5, so the second stands at 11.5.
    EXPECT_LT(glm::distance(second.GetTransform().Position(), Vec3(11.5f, 0, 7.995f + 1.4f)), 0.01f);
    EXPECT_EQ(second.NormalSkillLevel, 2);

    SetTeam("900011");
    EXPECT_THAT(Actors(EntityType::Hero), ElementsAre(SecondTank));
    SetTeam("900001");
    // Follows without a run in between, so the tank asked for just before must not turn up later.
    // The 0 makes no tank but takes the first of two places, which leaves 14.5 to SecondTank.
    SetTeam("0, 900011");
    Run(0.1f);
    ASSERT_THAT(Actors(EntityType::Hero), ElementsAre(SecondTank));
    EXPECT_FLOAT_EQ(Group(EntityType::Hero)[0]->GetTransform().Position().x, 14.5f);
    EXPECT_TRUE(Group(EntityType::Hero)[0]->GetComponent<TreeOwner>()->IsRunning())
        << "a tank from the pool still has its tree";
}

TEST_F(IdleMode, LeavingDropsTheWaveAndUnloadsHalfASecondLater) {
    Prepare();
    Post<EnterHookSignal>();
    Run(0.8f);
    Post<HookFinishSignal>();
    Run(0.4f);
    EXPECT_TRUE(IsOpen("Home") && AppConst::IsHooking && GameNode::Astar());
    Run(2);
    EXPECT_FALSE(AppConst::IsHooking || GameNode::Astar() || IsOpen("HookGameTop"));
    EXPECT_EQ(InjectorFactory::Get<EntityManager>().EntityCount() + Manager().count, 0);
}

TEST_F(IdleMode, WhatIsEnteredRightAfterItKeepsItsPathObject) {
    Prepare();
    EnterAndWaitForWave();
    Post<HookFinishSignal>();
    Run(0.1f);
    // Falls inside the half second before the unload, so that pending step must not take the new
    // field's path object with it.
    EnterAndWaitForWave();
    EXPECT_TRUE(Manager().hooking && AppConst::IsHooking && GameNode::Astar());
    EXPECT_EQ(Manager().count, 2);

    Post<HookFinishSignal>();
    Run(0.1f);
    // The same overlap with a normal stage: IsHooking must fall while the path object, now the
    // stage's, stays.
    Enter();
    Run(2);
    EXPECT_TRUE(GameNode::Astar() && Battle().ScanAStarFinished);
    EXPECT_FALSE(AppConst::IsHooking);
}

TEST_F(IdleMode, NeedsAMapButNoMonsters) {
    AddRow("Stage", "ID=900100 Type=1 WorldId=1");
    Prepare();
    Script("PlayerModel.mainStageId = 424242");
    Post<EnterHookSignal>();
    Run(1);
    EXPECT_THAT(m_Log.Errors(), Contains(HasSubstr("424242")));
    EXPECT_FALSE(Manager().hooking || IsOpen("HookGameTop"));

    Script("PlayerModel.mainStageId = 900100");
    Post<EnterHookSignal>();
    Run(3);
    EXPECT_THAT(m_Log.Errors(), Contains(HasSubstr("no Monster rows")));
    EXPECT_TRUE(IsOpen("HookGameTop") && EnemyIds().empty());
}

TEST(IdleField, HeroesShareTheBandAndEnemiesTheQuarters) {
    const HookManager manager;
    const std::vector<float> bands[] = {{11.5},
                                        {8.5, 14.5},
                                        {6.5, 11.5, 15.5},
                                        {6.5, 9.5, 13.5, 16.5},
                                        {5.5, 8.5, 11.5, 14.5, 16.5},
                                        {5.5, 7.5, 10.5, 12.5, 14.5, 16.5}};
    for (const std::vector<float>& expected : bands) {
        std::vector<float> xs;
        for (const Vec3& point : manager.GetHeroPositions(static_cast<int>(expected.size())))
            xs.push_back(point.x);
        EXPECT_EQ(xs, expected);
    }

    // The quarter of each enemy in turn: 0 lower left, 1 upper left, 2 upper right, 3 lower right.
    // The enemies are split evenly and the remainder goes to the first quarters, so 7 gives 2, 2,
    // 2 and 1.
    for (const std::string_view expected : {"0", "01", "012", "0123", "00123", "001223", "0011223", "00112233"}) {
        std::string quarters;
        for (const Vec3& point : manager.GetRandomEnemyPositions(static_cast<int>(expected.size()))) {
            const bool isRight = point.x > 11, isUpper = point.z > 17 * 1.23f;
            quarters += isRight ? (isUpper ? '2' : '3') : (isUpper ? '1' : '0');
            EXPECT_TRUE(Rect(5, 13, 13, 9).Contains({point.x, point.z / 1.23f}));
        }
        EXPECT_EQ(quarters, expected);
    }
}

} // namespace
