/*
 * Tests the behaviour-tree tasks that move or turn a combat entity. A task is built from its type
 * name and a fragment of JSON fields, ticked for a given time, and judged by its outcome and by
 * what it did to its owner: position, move flag, collider, layer or yaw. The owner starts at
 * Middle, and Offset and PlaceHero both measure from there. The board keeps its values between
 * tasks, so Destination or Target is set before the task that reads it. A tick lasts 0.02 s, so
 * half a second is 25 ticks.
 */
#include "battle/state/BattleManager.h"
#include "battle/world/LayerManager.h"
#include "battle/world/PathFindingManager.h"
#include "engine/core/Random.h"
#include "engine/paths/PathAgent.h"
#include "engine/physics/Collider.h"
#include "tests/combat/ai/TaskArena.h"
#include "tests/support/Allocations.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

class MoveTasks : public TaskArena {
protected:
    void SetUp() override {
        StartWithSkills();
        NewOwner();
    }

    /// Across the whole field, between the middle and the hero.
    void CutTheField() {
        AddWall(Middle + Vec3(0, 0, 2.5f), {30, 1});
        // The scan has to follow the wall, because paths are searched on the scanned graph and a
        // later wall would cut nothing off.
        PathFindingManager::ScanGraphs();
        PlaceHero({0, 0, 6});
    }
};

TEST_F(MoveTasks, EachEndsWhereItShould) {
    // With the hero at z 6, ChaseTarget stops about 1 short of it and ChaseHero 2.5 short. When
    // MaxTime runs out first, ChaseTarget still succeeds: 1 s at speed 2 ends at z 2. Flee refuses
    // at a distance of 6 by default, but with StartFleeDistance 7 it runs 2 away, to z -2. A
    // MoveDirection of 45 goes straight along +z, not diagonally.
    const struct {
        const char *Name, *Fields, *Outcome;
        Vec3 End;
        float Tolerance = 0.25f;
    } cases[] = {
        {"Action_ChaseTarget", R"("MaxTime": 9)", "success", {0, 0, 5}},
        {"Action_ChaseTarget", R"("MaxTime": 1, "MoveSpeed": 2)", "success", {0, 0, 2}},
        {"Action_ChaseTarget", R"("MaxTime": 1, "MoveSpeed": 2, "m_PathType": "Cross")", "success", {0, 0, 2}},
        {"Action_ChaseHero", "", "success", {0, 0, 3.5f}},
        {"Action_MoveToAttackRange", "", "success", {0, 0, 1.25f}, 0.06f},
        {"Action_MoveToAttackRange", R"("SkillType": "Initiative")", "success", {}},
        {"Action_MoveToAttackRange", R"("SkillType": "Skill")", "failure", {}},
        {"Action_MoveToPosition", R"("UseRandomPosition": true)", "success", {3, 0, -4}},
        {"Action_Patrol", "", "success", {}},
        {"Action_Flee", "", "failure", {}},
        {"Action_Flee", R"("StartFleeDistance": 7, "FleeDistance": 2)", "success", {0, 0, -2}},
        {"Action_MoveDirection", R"("MoveDirection": 270, "MoveSpeed": 1)", "running", {-5, 0, 0}, 0.01f},
        {"Action_MoveDirection", R"("MoveDirection": 45, "MoveSpeed": 1)", "running", {0, 0, 5}, 0.01f},
        {"Action_ReboundWallMove", R"("RandomAngle": " 90|90 ", "MoveSpeed": 2)", "running", {1.8f, 0, 0}},
        {"Action_BlinkToDestination", R"("AnimatorLength": 0.5)", "success", {3, 0, -4}, 1e-3f},
        {"Action_JumpToDestination", R"("JumpTimer": 0.5, "AnimatorLength": 1)", "success", {3, 0, -4}, 0.11f},
        {"Action_JumpToDestination", R"("JumpTimer": 0.5)", "success", {3, 0, -4}, 1e-3f},
    };
    PlaceHero({0, 0, 6});
    for (const auto& each : cases) {
        SCOPED_TRACE(Task(each.Name, each.Fields));
        // A new owner stands at Middle again, free of the previous row's effects, so End can be a
        // plain offset.
        NewOwner();
        Board().Set("Destination", Middle + Vec3(3, 0, -4));
        EXPECT_EQ(Do(each.Name, each.Fields), each.Outcome);
        EXPECT_LT(glm::distance(Offset(), each.End), each.Tolerance) << Offset().x << ", " << Offset().z;
        EXPECT_EQ(MoveFlag(), Outcome() == "running");
        // This holds for the rows still running too: MoveDirection and ReboundWallMove carry the
        // owner along without the path agent.
        EXPECT_FALSE(m_Owner->EntityAIPath->Moving || m_Owner->IsJumpping);
        m_Tree->Stop();
        EXPECT_FALSE(MoveFlag());
    }
}

TEST_F(MoveTasks, AChaseEndsAtOnceBesideItsTargetAndTheHeroIsChasedToWhereItStood) {
    PlaceHero({0, 0, 0.1f});
    EXPECT_EQ(Do("Action_ChaseTarget"), "success");
    // At 0.1 the hero is already nearer than the stopping distance of about 1, so the first tick
    // succeeds.
    EXPECT_EQ(m_Ticks, 1);

    NewOwner();
    PlaceHero({0, 0, 6});
    EXPECT_EQ(Do("Action_ChaseHero", "", 0.1f), "running");
    // The goal was fixed when the chase began: z 3.5 is 2.5 short of the hero's old place at z 6.
    PlaceHero({5, 0, -5});
    EXPECT_EQ(Finish(), "success");
    EXPECT_LT(glm::distance(Offset(), Vec3(0, 0, 3.5f)), 0.25f);
}

TEST_F(MoveTasks, CellsCountFromTheMapsCornerAndStayInside) {
    EXPECT_EQ(Do("Action_MoveToPosition", R"("Position": {"x": 2, "y": 8})"), "success");
    EXPECT_NEAR(m_Owner->GetTransform().Position().x, 7.5f, 0.21f);
    // Column 99 is outside the map. It is pulled back to the edge, near x 17.5, and the task
    // succeeds instead of failing.
    EXPECT_EQ(Do("Action_MoveToPosition", R"("Position": {"x": 99, "y": 8})"), "success");
    EXPECT_NEAR(m_Owner->GetTransform().Position().x, 17.5f, 0.5f);
}

TEST_F(MoveTasks, RandomPointsLieInTheirRing) {
    EXPECT_EQ(Do("Action_RandomPosition", R"("TargetPos": true, "Max": 1)"), "success");
    // The draws aren't scripted, so only bounds are checked: 0.2 to 2.6 from the hero here, and
    // 0.9 to 3.9 from Middle for the patrol.
    EXPECT_NEAR(GroundDistance(Board().Get<Vec3>("Destination"), m_Hero->GetTransform().Position()), 1.4f, 1.2f);
    EXPECT_EQ(Do("Action_Patrol", R"("Min": 1, "Max": 2)"), "success");
    EXPECT_NEAR(glm::length(Offset()), 2.4f, 1.5f);
}

TEST_F(MoveTasks, NoneWalksBeforeTheScan) {
    Battle().ScanAStarFinished = false;
    // At a distance of 2 the hero is near enough to flee from, so Flee fails for want of the scan
    // and not because nobody is close.
    PlaceHero({0, 0, 2});
    for (const char* name : {"Action_ChaseTarget", "Action_ChaseHero", "Action_MoveToAttackRange",
                             "Action_MoveToPosition", "Action_Patrol", "Action_Flee"})
        EXPECT_EQ(Do(name), "failure") << name;
}

TEST_F(MoveTasks, AWalkToAPointThatIsCutOffFails) {
    CutTheField();
    Board().Set("Destination", Middle + Vec3(0, 0, 6));
    EXPECT_EQ(Do("Action_MoveToAttackRange"), "failure");
    EXPECT_EQ(Do("Action_ChaseHero"), "failure");
    EXPECT_GT(Offset().z, 0.5f);
    EXPECT_EQ(Do("Action_MoveToPosition", R"("UseRandomPosition": true)"), "failure");
    // With the hero 2 behind the owner, fleeing leads towards the wall, and 4 units don't fit in
    // front of it.
    PlaceHero(Offset() - Vec3(0, 0, 2));
    EXPECT_EQ(Do("Action_Flee", R"("FleeDistance": 4)"), "failure");
    // More than one tick shows that Flee set out and gave up, rather than refusing at the start.
    EXPECT_GT(m_Ticks, 1);
}

// A dynamic selector tries its higher children again while a lower one runs. Flee and
// MoveToAttackRange therefore fail beside the running walk, and their cleanup must neither halt
// the path agent nor lower the move flag that the walk relies on.
TEST_F(MoveTasks, AStopLeavesAloneWhatAnotherTaskHolds) {
    CutTheField();
    Board().Set("Destination", Middle + Vec3(0, 0, -5));
    // Both higher tasks fail in every tick, until the hero comes near enough to flee from.
    Begin(Node("Selector",
               {Task("Action_Flee", R"("FleeDistance": 3)"), Task("Action_MoveToAttackRange"),
                Task("Action_MoveToPosition", R"("UseRandomPosition": true)")},
               /*dynamic=*/true));
    Run(0.5f);
    EXPECT_NEAR(Offset().z, -2, 0.2f);
    EXPECT_TRUE(MoveFlag());
    PlaceHero(Offset() + Vec3(-2, 0, 0));
    // Flee now replaces the walk. This time the walk's own cleanup must not lower the flag that
    // Flee needs.
    Steps(3);
    EXPECT_TRUE(MoveFlag());
    EXPECT_EQ(Finish(), "success");
    EXPECT_NEAR(Offset().x, 3, 0.25f);
}

TEST_F(MoveTasks, APauseHaltsTheWalk) {
    EXPECT_EQ(Do("Action_ChaseTarget", "", 0.2f), "running");
    m_Tree->Pause();
    // Positions are compared exactly, since a paused owner may not creep at all; Start then
    // resumes the walk.
    const Vec3 paused = Offset();
    Run(0.5f);
    EXPECT_EQ(Offset(), paused);
    EXPECT_FALSE(MoveFlag());
    m_Tree->Start();
    Run(0.2f);
    EXPECT_GT(Offset().z, paused.z + 0.3f);
}

TEST_F(MoveTasks, ADespawnedTargetIsGoneThoughItsObjectIsUsedAgain) {
    for (const char* name : {"Action_ChaseTarget", "Action_MoveToAttackRange", "Action_KeepLookAtTarget"}) {
        NewOwner();
        Entity& target = AddEnemy(Middle + Vec3(0, 0, -7));
        Board().Set("Target", &target.GetTransform());
        EXPECT_EQ(Do(name, "", 0.1f), "running") << name;
        target.Despawn();
        // The test depends on this reuse. The transform on the board is still a valid pointer, but
        // it now belongs to a new enemy, so comparing pointers can't reveal that the old target is
        // gone.
        ASSERT_EQ(&AddEnemy(Middle + Vec3(0, 0, -7)), &target);
        // One tick has to be enough to notice the loss, and AddBuff, started afterwards, must
        // refuse the same stale target.
        EXPECT_EQ(Finish(0.02f), "failure") << name;
        EXPECT_EQ(Do("Action_AddBuff", R"("m_BuffID": 103)"), "failure");
    }
}

TEST_F(MoveTasks, AnInterruptedBlinkOrJumpLeavesItsOwnerWhole) {
    int searchable = 0;
    Events().AddListener("HeroAddSearchEntity", EmptyCallback([&] { ++searchable; }));
    // The living owner goes first: its stop raises the event once, and the dead one's stop must
    // add nothing, so the count is 1 in both rounds. Collider and layer come back in both.
    for (const bool dead : {false, true}) {
        EXPECT_EQ(Do("Action_BlinkToDestination", R"("AnimatorLength": 1)", 0.1f), "running");
        EXPECT_FALSE(m_Owner->GetCapsuleCollider()->Enabled());
        EXPECT_EQ(m_Owner->GetObject().Layer(), LayerManager::DefaultLayerId);
        m_Owner->Dead = dead;
        m_Tree->Stop();
        EXPECT_TRUE(m_Owner->GetCapsuleCollider()->Enabled());
        EXPECT_EQ(m_Owner->GetObject().Layer(), LayerManager::EntityLayerId);
        EXPECT_EQ(Offset(), Vec3());
        EXPECT_EQ(searchable, 1);
    }
    NewOwner();
    EXPECT_EQ(Do("Action_JumpToDestination", R"("AnimatorLength": 9)", 0.1f), "running");
    EXPECT_TRUE(m_Owner->IsJumpping);
    m_Tree->Stop();
    EXPECT_FALSE(m_Owner->IsJumpping);
}

TEST_F(MoveTasks, ARunnerLeavesAfterItsDistance) {
    EXPECT_EQ(Do("Action_MoveDirection", R"("MoveDirection": 90, "MoveToDespawn": true, "MoveDistance": 2)", 0.44f),
              "running");
    // The distance of 2 is covered after 0.44 s but before 0.54 s, which is five ticks later.
    EXPECT_FALSE(m_Owner->IsLeaving());
    Steps(5);
    EXPECT_TRUE(m_Owner->IsLeaving());
}

TEST_F(MoveTasks, AnAngleThatIsNoNumberKeepsTheDrawnOne) {
    // Script supplies the coming draws. The first, 180, is the angle; "east" can't be read as a
    // number, so 180 stays and leads to z -2.
    Random::Script({180, 1});
    Do("Action_ReboundWallMove", R"("RandomAngle": "90|east")", 0.5f);
    EXPECT_LT(glm::distance(Offset(), Vec3(0, 0, -2)), 0.01f);
}

TEST_F(MoveTasks, EachTurnsItsPartsAtItsSpeed) {
    const struct {
        const char *Name, *Fields, *Outcome;
        int Ticks;
        float TurretYaw, HullYaw;
    } cases[] = {
        {"Action_LookAtTarget", "", "success", 16, 90, 90},
        {"Action_LookAtTarget", R"("m_RotateType": "Body", "TargetType": "Destation")", "success", 16, 0, 270},
        {"Action_LookAtQuaternion", R"("RotateAngle": 92, "RotateSpeed": 500)", "success", 10, 92, 92},
        {"Action_KeepLookAtTarget", R"("m_RotateType": "Rotate", "RotateSpeed": 50)", "running", 25, 25, 0},
    };
    // Yaw 90 looks along +x, towards the hero. Speed 500 makes 10 degrees a tick, so 92 takes ten
    // ticks, with only 2 degrees left for the last. Speed 50 makes 1 degree a tick, hence 25 after
    // 25 ticks.
    PlaceHero({4, 0, 0});
    for (const auto& each : cases) {
        SCOPED_TRACE(Task(each.Name, each.Fields));
        NewOwner();
        Board().Set("Destination", Middle + Vec3(-4, 0, 0));
        EXPECT_EQ(Do(each.Name, each.Fields, 0.5f), each.Outcome);
        EXPECT_EQ(m_Ticks, each.Ticks);
        // DeltaAngle compares across the wrap, so 270 and -90 count as equal.
        EXPECT_NEAR(DeltaAngle(m_Owner->RotateTransform()->EulerAngles().y, each.TurretYaw), 0, 0.01);
        EXPECT_NEAR(DeltaAngle(m_Owner->BodyTransform()->EulerAngles().y, each.HullYaw), 0, 0.01);
    }
}

TEST_F(MoveTasks, ASteadyTreeAllocatesNothing) {
    m_Hero->Despawn(); // its aim and its wounds aren't the tree's
    AddEnemy(Middle + Vec3(-4, 0, 6));
    Begin(Node("Selector",
               {Task("Condition_CheckEvent", R"("m_EventName": "AnEventWithALongName")"),
                Node("Sequence",
                     {Task("Action_SearchTarget",
                           R"("m_ConditionType": "Nearest", "m_RangeType": "OutRange", "m_EntityTypeList": ["Enemy"])"),
                      Task("Condition_CheckBlockToTarget", R"("m_Distance": 9)"),
                      Task("Action_Patrol", R"("Max": 2, "MaxTime": 0.3)"),
                      Task("Action_ChaseTarget", R"("MaxTime": 0.1)"), Task("Action_LookAtTarget")})}),
          /*repeat=*/true);
    // The warm-up lets buffers reach their lasting size before allocations are counted.
    Run(10);
    EXPECT_EQ(AllocationsOf([] { Run(3); }), 0u);
    // Without this check, a sequence that failed early and did no work could pass as well.
    EXPECT_EQ(Outcome(), "success");
}

} // namespace
