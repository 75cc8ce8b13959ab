/*
 * Runs enemies in an arena and checks their scaled attributes, touch damage, map limits, behaviour
 * tree, gold drops, slow motion and aim ring. Table rows go in before Start and enemies are added
 * after it, then steps must pass before timed or spawned effects can be seen. Despawned enemies
 * are reused, so the ring test also checks that a new life starts without the old one's state.
 */
#include "battle/world/GameLogic.h"
#include "combat/buffs/BuffSystem.h"
#include "engine/trees/TreeOwner.h"
#include "tests/battle/entities/EntityArena.h"

using EnemyTest = EntityArena;

TEST_F(EnemyTest, GrowsWithItsLevelAndTheStagesLevel) {
    AddEnemyRows(EnemyId, "ActorUpgradeAttrID=900001");
    AddRow("ActorAttr", "ID=900001 ActorUpgradeAttrID=900001 Level=1 AtkRate=2 HpRate=3");
    AddRow("StageLevel", "ID=900000 AtkRatio=1.5 HpRatio=0.5");
    Start();
    // The ratios multiply: 2 * 1.5 triples the attack and 3 * 0.5 gives 1.5 times the health, so
    // 300 and 1500 rest on bases of 100 and 1000.
    const EnemyEntity& enemy = AddEnemy(Middle);
    EXPECT_EQ(enemy.AttributeData.TotalAtk(), 300);
    EXPECT_EQ(enemy.GetEntityHealth()->CurHP(), 1500);
}

TEST_F(EnemyTest, HurtsByTouchAfterItsGrace) {
    AddRow("Global", "ID=225 ValueFloat=1");
    AddRow("SkillDamage", "ID=1 DmgType=3 Dmg=1000 isMustHit=1");
    AddHeroRows(900010);
    AddHeroRows(900011);
    AddRow("ActorCall", "ID=900011 OrBeAttacked=0");
    Start();
    const Entity& near = AddHero(At(1.38f, 0)); // the reach is 0.39 + 0.5 + 0.5
    const Entity& ally = AddAlly(At(0, 1));
    // At 1.4 this one is just outside the reach of 1.39, while the hero at 1.38 is just inside.
    // The ghost stands on the enemy itself, so only OrBeAttacked=0 can spare it.
    const Entity& far = AddAlly(At(0, -1.4f));
    const Entity& ghost = AddAlly(Middle, 900011);
    AddEnemy(Middle);
    Run(1);
    EXPECT_EQ(near.BeHitCount + ally.BeHitCount, 0);
    ASSERT_TRUE(RunUntil([&] { return near.BeHitCount > 0; }, 0.24f));
    Steps(9);
    EXPECT_LT(near.GetEntityHealth()->CurHP(), 1000);
    EXPECT_EQ(near.BeHitCount, 1);
    EXPECT_EQ(ally.BeHitCount, 1);
    EXPECT_EQ(far.BeHitCount + ghost.BeHitCount, 0);
}

TEST_F(EnemyTest, StaysOnTheMapAndShortOfWalls) {
    Start();
    EnemyEntity& enemy = AddEnemy({0, 1, 99});
    Steps();
    EXPECT_THAT(enemy.GetTransform().Position(), IsNear(Vec3(5.5f, 1, 22 * 1.23f - 0.5f)));

    enemy.GetTransform().SetPosition(Middle + Vec3(0, 1, 0));
    enemy.PushByPlayer(Middle + Vec3(-2, 1, 0));
    EXPECT_THAT(enemy.GetTransform().Position(), IsNear(At(0.1f, 0)));
    AddWall(At(2.1f, 0), {1, 4});
    // The wall is 1 wide, so its face is at 1.6, which is 1.5 from the enemy at 0.1. A move of 3
    // is cut to 0.9 and ends 0.6 short of that face.
    EXPECT_THAT(enemy.GetMovePosition({3, 0, 0}), IsNear(Vec3(0.9f, 0, 0)));
}

TEST_F(EnemyTest, ItsTreeStartsLateAndRestsDuringAStun) {
    AddRow("Global", "ID=208 ValueFloat=0.5");
    AddRow("Buff", "ID=900001 AttriID=1 Duration=9000 Language=-1");
    Start();
    EnemyEntity& enemy = AddEnemy(Middle);
    const TreeOwner& tree = *enemy.GetTreeOwner();
    Run(0.46f);
    EXPECT_FALSE(tree.IsRunning());
    EnemyEntity& stunned = AddEnemy(Middle + Vec3(2, 0, 0));
    stunned.EnterStun(StunType::Frozen);
    Run(0.1f);
    EXPECT_TRUE(tree.IsRunning());
    Run(0.5f);
    // It is 0.6 s old here, past the start delay of 0.5, but the stun holds the start back until
    // ExitStun.
    EXPECT_FALSE(stunned.GetTreeOwner()->IsRunning());
    stunned.ExitStun(StunType::Frozen);
    EXPECT_TRUE(stunned.GetTreeOwner()->IsRunning());

    enemy.EnterStun(StunType::Dizzy);
    EXPECT_TRUE(tree.IsPaused());
    enemy.ExitStun(StunType::Dizzy);
    EXPECT_TRUE(tree.IsRunning());

    enemy.GetBuffSystem()->AttachBuff(900001, &enemy);
    ASSERT_TRUE(enemy.IsStunning);
    // No time passes after the buff is attached, so it is the despawn that has to end the stun.
    enemy.Despawn();
    EXPECT_FALSE(enemy.IsStunning);
    EXPECT_FALSE(tree.IsRunning());
}

TEST_F(EnemyTest, AGoldMonsterPaysOneThresholdForEachHit) {
    AddEnemyRows(2057);
    AddRow("Event", "ID=1 GoldProportion=20");
    AddHeroRows(900020);
    AddAsset("Rune_900020.prefab", "{}");
    Start();
    EnemyEntity& enemy = AddEnemy(Middle, 2057);
    Battle().RuneEnemyDict[enemy.EntityId] = 900020;
    const auto runesAfterHit = [&](int health) {
        enemy.GetEntityHealth()->SetCurHP(health);
        enemy.BeHit(0, true);
        Steps(3);
        return Registry().GetSelfGroupCount(EntityType::Rune);
    };
    // With 1000 health, steps of 20 percent lie at 800 and 600. 815 crosses none; 550 crosses
    // both, but a hit pays for only one, so the second hit at 550 pays the other and the third
    // finds nothing left. Dying pays once more.
    EXPECT_EQ(runesAfterHit(815), 0);
    EXPECT_EQ(runesAfterHit(550), 1);
    EXPECT_EQ(runesAfterHit(550), 2);
    EXPECT_EQ(runesAfterHit(550), 2);
    enemy.Die(nullptr);
    Steps(3);
    ASSERT_EQ(Registry().GetSelfGroupCount(EntityType::Rune), 3);
    EXPECT_FALSE(Registry().GetEntityGroup(EntityType::Rune).front()->CanBeAttack());
}

TEST_F(EnemyTest, TheLevelSaysWhoseDeathIsSlow) {
    constexpr int BossId = 900010;
    AddEnemyRows(BossId, "ActorType=4");
    Start();
    SceneLevelData& level = OwnLevelRow();
    // For each rule: a boss among others, a boss alone, another enemy alone.
    for (const auto& [rule, expected] : {std::pair{0, "---"}, {1, "ss-"}, {2, "-s-"}, {3, "-ss"}}) {
        level.BossSlowMotion = rule;
        std::string slow;
        for (const auto& [actorId, isAlone] : {std::pair{BossId, false}, {BossId, true}, {EnemyId, true}}) {
            Registry().ClearEntity();
            GameLogic::TimeScale = 1;
            if (!isAlone)
                AddEnemy(At(3, 0));
            AddEnemy(Middle, actorId).Die(nullptr);
            slow += GameLogic::TimeScale < 1 ? 's' : '-';
        }
        EXPECT_EQ(slow, expected) << "rule " << rule;
    }
}

TEST_F(EnemyTest, TheRingFollowsTheAimAndANewLifeForgetsIt) {
    Start();
    EnemyEntity& first = AddEnemy(Middle);
    EnemyEntity& second = AddEnemy(At(2, 0));
    const auto ringsAfterAiming = [&](Entity* target) {
        Post<GameEnemyBeAimedSignal>(target);
        Steps(3);
        return std::pair(first.BottomTransform()->ChildCount(), second.BottomTransform()->ChildCount());
    };
    EXPECT_EQ(ringsAfterAiming(&first), std::pair(1, 0));
    EXPECT_EQ(ringsAfterAiming(&first), std::pair(1, 0));
    EXPECT_EQ(ringsAfterAiming(&second), std::pair(0, 1));
    second.Despawn();
    // The next check needs the same object back: a ring remembered from the old life could keep
    // the same target from getting a new one.
    ASSERT_EQ(&AddEnemy(At(2, 0)), &second);
    EXPECT_EQ(ringsAfterAiming(&second), std::pair(0, 1));
}

TEST(EnemyTips, SegmentsCross) {
    const std::tuple<Vec2, int, Vec2> cases[] = {
        {{4, 2}, 1, {2, 1}}, {{2, 3}, 1, {2, 3}}, {{1, 1}, -1, {2, 2}}, {{0, 5}, 0, {9, 9}}, {{0, 0}, 0, {9, 9}}};
    // The other segment is the vertical x = 2. (4, 2) crosses it at (2, 1), and an end that just
    // touches it counts too. (1, 1) stops short and gives -1, yet still reports where the lines
    // would meet. A parallel or zero-length segment gives 0 and leaves the preset (9, 9) alone.
    for (const auto& [end, result, point] : cases) {
        Vec2 crossing{9, 9};
        EXPECT_EQ(EnemyEntity::CheckGetIntersection({0, 0}, end, {2, -3}, {2, 3}, crossing), result);
        EXPECT_NEAR(glm::length(crossing - point), 0, 1e-5);
    }
}
