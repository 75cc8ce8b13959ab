/*
 * Checks the path of a skill move, which move may replace a running one, and what a wall does to
 * it. The first test steps a SkillMoveSystem on a bare object by hand; the others use the system
 * of a spawned enemy. Distances follow from the fixed step of 0.02 s: a speed of 10 makes 0.2 a
 * step.
 */
#include "combat/skills/SkillMoveSystem.h"
#include "tables/lookups/SkillLookups.h"
#include "tests/combat/skills/SkillArena.h"

using namespace Engine;

namespace {

using SkillMoves = SkillArena;
constexpr int Move = 900001;

// A duration of 500 ends in step 26, after 26 * 0.2 = 5.2, and a duration of 0 still makes one
// step. The divisor 4 halves the way, while 0 and -3 leave it whole. Slowing from 10 by 0.4 a step
// reaches 0 after 25 steps and 2.6. A flight over the distance 6 at speed 6 takes 1 s, so a
// vertical speed of 3 falls by 6 a second; without YSpeedLimit it stops falling at 0 and stays at
// the height 0.78.
TEST_F(SkillMoves, ABulletFliesByItsRow) {
    const struct {
        const char* Cells;
        float Distance, Divisor;
        int Steps; // until it ends, at most 50
        Vec3 Way;
    } cases[] = {
        {"Direction=1 StartSpeed=10 Duration=500", 0, 1, 26, {0, 0, 5.2f}},
        {"Direction=2 StartSpeed=10 Duration=0", 0, 4, 1, {0, 0, -0.1f}},
        {"Direction=3 StartSpeed=-10 Duration=0", 0, 0, 1, {0.2f, 0, 0}},
        {"Direction=4 StartSpeed=10 Duration=0", 0, -3, 1, {-0.12f, -0.16f, 0}},
        {"Direction=5 StartSpeed=10 Duration=0 OrHorizontal=1", 0, 1, 1, {0.12f, 0, 0}},
        {"StartSpeed=10", 0, -1, 0, {}},
        {"EndType=1 StartSpeed=10 Aspeed=-20", 0, 1, 25, {0, 0, 2.6f}},
        {"EndType=1 StartSpeed=2 Aspeed=-20 MinSpeed=2", 0, 1, 50, {0, 0, 2}},
        {"EndType=2 StartSpeed=2 Aspeed=20 MaxSpeed=2", 0, 1, 50, {0, 0, 2}},
        {"EndType=2 StartSpeed=6 StartYspeed=3 YSpeedLimit=-99", 6, 1, 50, {0, 0.06f, 6}},
        {"EndType=2 StartSpeed=6 StartYspeed=3", 6, 1, 50, {0, 0.78f, 6}},
        {"EndType=2 StartSpeed=2 Aspeed=-2 StartYspeed=3", 6, 1, 50, {0, 3, 1.02f}}, // stops short: no landing
    };
    for (int i = 0; i < std::ssize(cases); ++i)
        AddRow("SkillMove", fmt::format("ID={} {}", Move + i, cases[i].Cells));
    Start();
    Transform& passer = SceneObject::Create("Passer").GetTransform();
    // Seen from the bullet at the origin the passer is 5 away, so a step of 0.2 splits into 0.12
    // and 0.16. OrHorizontal drops the height without stretching the rest, which leaves 0.12.
    passer.SetPosition({3, 4, 0});
    SceneObject::Create("Rotate", &passer).GetTransform().SetForward(AxisRight);
    for (int i = 0; i < std::ssize(cases); ++i) {
        Transform& bullet = SceneObject::Create("Bullet").GetTransform();
        SkillMoveSystem moves(bullet, SkillMoveOwnerType::Bullet);
        moves.TriggerSkillMove(Move + i, &passer, cases[i].Distance, cases[i].Divisor);
        int steps = 0;
        // The limit of 50 steps ends the cases whose move would go on, so 50 in the table means
        // "still moving after 1 s".
        for (; moves.CurSkillMove() && steps < 50; ++steps)
            moves.Update();
        EXPECT_EQ(steps, cases[i].Steps) << cases[i].Cells;
        EXPECT_LT(glm::distance(bullet.Position(), cases[i].Way), 1e-3) << cases[i].Cells;
    }
}

// The order is the reverse of that of abilities: a running move of weight 5 gives way to 3 and
// refuses 6. The id for 4 has no row, which is logged and leaves the current move alone.
TEST_F(SkillMoves, AGreaterWeightIsRefused) {
    for (const int weight : {3, 5, 6})
        AddRow("SkillMove", fmt::format("ID={} EndType=2 Weight={}", Move + weight, weight));
    Start();
    SkillMoveSystem& moves = *AddEnemy(Middle).GetSkillMoveSystem();
    for (const auto& [tried, current] : {std::pair{5, 5}, {6, 5}, {4, 5}, {3, 3}}) {
        moves.TriggerSkillMove(Move + tried);
        EXPECT_EQ(moves.CurSkillMove()->Data->Weight, current) << tried;
    }
    EXPECT_TRUE(m_Log.Has("技能移动表缺少对应的id："));
}

TEST_F(SkillMoves, AWallStopsAnEntityUnlessTheRowPassesIt) {
    for (const int barrier : {0, 1})
        AddRow("SkillMove",
               fmt::format("ID={} StartSpeed=15 Duration=290 ChargeBarrierResult={}", Move + barrier, barrier));
    Start();
    AddWall(Middle + Vec3(0, 0, 2.5f), {10, 1});
    // In steps of 0.3 from 0.15 the enemy would stand at 1.35 or 1.65, so stopping at 1.4 shows
    // that the last step is cut short before the wall.
    Entity& blocked = AddEnemy(Middle + Vec3(-2, 0, 0.15f));
    Entity& passing = AddEnemy(Middle + Vec3(2, 0, 0));
    blocked.GetSkillMoveSystem()->TriggerSkillMove(Move);
    passing.GetSkillMoveSystem()->TriggerSkillMove(Move + 1);
    Run(0.5f);
    EXPECT_NEAR(blocked.GetTransform().Position().z, Middle.z + 2 - 0.5f - 0.1f, 0.01);
    // A duration of 290 ends in the 16th step, and 16 * 0.3 = 4.8.
    EXPECT_NEAR(passing.GetTransform().Position().z, Middle.z + 4.8f, 0.01);
}

} // namespace
