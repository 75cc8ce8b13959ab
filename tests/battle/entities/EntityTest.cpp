/*
 * Tests what enemies, heroes and allies have in common: dying, despawning, energy, the hit flash,
 * failed set-up and reuse. Objects are pooled, so several tests end one life, add another entity
 * and assert that the same object came back; only then does the next check prove that the old life
 * left nothing behind. Trails, flashes and teleports finish later than the call that starts them,
 * so steps must pass before they are judged.
 */
#include "combat/buffs/BuffSystem.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/trees/TreeOwner.h"
#include "tests/battle/entities/EntityArena.h"

using EntityTest = EntityArena;

TEST_F(EntityTest, DiesOnce) {
    Start();
    EnemyEntity& enemy = AddEnemy(Middle);
    Heard<EntityDeadSignal> deaths;
    enemy.Die(nullptr);
    enemy.Die(nullptr);
    enemy.EnterStun(StunType::Dizzy);
    EXPECT_EQ(deaths.Count, 1);
    EXPECT_FALSE(enemy.IsStunning);
    EXPECT_THAT(Battle().KilledEnemyList, testing::ElementsAre(enemy.EntityId));
}

TEST_F(EntityTest, ADespawnInsideItsOwnDeathLeavesTheSystemsMemory) {
    Start();
    EnemyEntity& enemy = AddEnemy(Middle);
    const Handle<BuffSystem> buffs = enemy.GetBuffSystem();
    const LifeHandle<Entity> life = &enemy;
    // The listener runs while Die is still at work on the entity, so its systems must stay in
    // memory although the despawn has already detached them. The second Despawn must do nothing.
    SignalOf<EntityDeadSignal>().AddOnce([](Entity* dead, Entity*) {
        dead->Despawn();
        dead->Despawn();
    });
    enemy.Die(nullptr);
    EXPECT_FALSE(life);
    EXPECT_EQ(enemy.GetBuffSystem(), nullptr);
    EXPECT_EQ(Registry().EntityCount(), 0);

    // Even a new life in the same frame doesn't free them.
    EXPECT_EQ(&AddEnemy(Middle), &enemy);
    enemy.Despawn();
    EXPECT_TRUE(buffs);
}

TEST_F(EntityTest, EnergyFillsOnlyWhereItMay) {
    AddHeroRows(HeroId, "BaseAttri=1&1000|4&1000|44&10|45&50");
    Start();
    HeroEntity& hero = AddHero(Middle);
    SceneLevelData& level = OwnLevelRow();
    EXPECT_EQ(hero.CurEnergy, 10);

    // The changes add up from row to row. An NPC level and a first level stop the gain of 1 a
    // step, IsPVPCombat lifts that, and later rows switch a condition off and on again. The
    // missing skill comes last because no row restores it.
    const std::tuple<const char*, std::function<void()>, float> changes[] = {
        {"a fight", [] {}, 1},
        {"an NPC level", [&] { level.LevelType = 3; }, 0},
        {"a first level", [&] { level.LevelType = 2; }, 0},
        {"the arena there", [] { Battle().IsPVPCombat = true; }, 1},
        {"finished", [] { Battle().SetLevelFinish(true); }, 0},
        {"not finished", [] { Battle().SetLevelFinish(false); }, 1},
        {"not scanned", [] { Battle().ScanAStarFinished = false; }, 0},
        {"scanned", [] { Battle().ScanAStarFinished = true; }, 1},
        {"the tutorial's level 0", [] { Battle().SetCurrentChapter(10100); }, 0},
        {"its level 1", [] { Battle().SetCurrentLevel(1); }, 1},
        {"no initiative skill", [&] { hero.InitiativeSkillLevel = 0; }, 0},
    };
    for (const auto& [name, change, gain] : changes) {
        change();
        const float before = hero.CurEnergy;
        Steps();
        EXPECT_NEAR(hero.CurEnergy - before, gain, 1e-4) << name;
    }

    Battle().SetLevelFinish(true);
    // A forced gain works even in a finished level without the skill, and stops at 100. A forced
    // loss has no floor at 0: 100 - 130 = -30.
    hero.AddSkillEnergy(500, /*forceAdd=*/true, /*isBuff=*/true);
    EXPECT_EQ(hero.CurEnergy, 100);
    hero.AddSkillEnergy(-130, /*forceAdd=*/true, /*isBuff=*/true);
    EXPECT_EQ(hero.CurEnergy, -30);
}

TEST_F(EntityTest, ASecondHitProlongsTheFlash) {
    Start();
    EnemyEntity& enemy = AddEnemy(Middle);
    auto& mesh = *enemy.GetObject().GetComponentInChildren<MeshRenderer>();
    enemy.BeHit(0, false);
    Run(0.1f);
    enemy.BeHit(0, false);
    Run(0.18f);
    // The flash is still on 0.18 s after the second hit and off after 0.26 s. It thus lasts no
    // longer than 0.26 s, and the first hit's flash alone, now 0.28 s old, would be over.
    EXPECT_EQ(mesh.Overrides().GetFloat("_Power"), 2);
    Run(0.08f);
    EXPECT_EQ(mesh.Overrides().GetFloat("_Power"), 0);
}

TEST_F(EntityTest, AFlashDoesNotReachIntoTheNextLife) {
    Start();
    EnemyEntity& enemy = AddEnemy(Middle);
    enemy.BeHit(0, false);
    enemy.Withdraw();
    Run(0.3f);
    ASSERT_EQ(&AddEnemy(Middle), &enemy);
    EXPECT_EQ(enemy.GetObject().GetComponentInChildren<MeshRenderer>()->Overrides().GetFloat("_Power"), 0);
}

TEST_F(EntityTest, WhatArrivesAfterItsLifeGoesBack) {
    AddAsset("TestTrail.prefab", "{}");
    AddHeroRows(HeroId, "WheelEffect=prefab_TestTrail");
    Start();
    HeroEntity& hero = AddHero(Middle);
    hero.Withdraw();
    ASSERT_EQ(&AddHero(Middle), &hero);
    Steps(5);
    // One child, not two: the trail asked for in the first life arrives after Withdraw and must
    // not join the new one.
    ASSERT_EQ(hero.BodyTransform()->ChildCount(), 1);
    EXPECT_EQ(hero.BodyTransform()->GetChild(0).LocalScale(), Vec3(8));

    // The teleport of one life doesn't end the next.
    EnemyEntity& enemy = AddEnemy(At(0, 5));
    enemy.AutoDespawn();
    EXPECT_TRUE(enemy.IsLeaving());
    enemy.Despawn();
    ASSERT_EQ(&AddEnemy(At(0, 5)), &enemy);
    // Five steps are enough for a teleport to end a life, as the last lines show, so the old one
    // would have struck by now.
    Steps(5);
    EXPECT_TRUE(enemy.IsInPlay());
    enemy.AutoDespawn();
    Steps(5);
    EXPECT_FALSE(enemy.IsInPlay());
}

TEST_F(EntityTest, WithoutItsRowsItIsNotMade) {
    AddHeroRows(900010); // an actor, but no monster
    Start();
    for (const int actorId : {900010, 900099}) {
        // Init is called by hand to see its result: without the rows it returns false, hides the
        // object, logs the id and registers nothing.
        auto& enemy = Entity::TakeOrAdd<EnemyEntity>(Spawn("prefab_Monster_900002", Middle));
        EXPECT_FALSE(enemy.Init(1, actorId, EntityType::Enemy));
        EXPECT_FALSE(enemy.GetObject().ActiveSelf());
        EXPECT_TRUE(m_Log.Has(std::to_string(actorId)));
    }
    EXPECT_TRUE(m_Log.Has("current 900000 unlock "));
    EXPECT_FALSE(Registry().HasEntityGroup(EntityType::Enemy));
}

TEST_F(EntityTest, AReusedObjectIsOfOneKind) {
    AddRow("ActorCall", "ID=900003 Beahvior=asset_TestStand");
    Start();
    SubHeroEntity& ally = AddAlly(Middle);
    SceneObject& object = ally.GetObject();
    EXPECT_TRUE(ally.GetTreeOwner()->IsRunning());
    ally.Despawn();

    HeroEntity& hero = AddHero(Middle);
    ASSERT_EQ(&hero.GetObject(), &object);
    // The ally's component must be gone, or a look-up from the shared collider could find it in
    // place of the hero.
    EXPECT_EQ(object.GetComponent<SubHeroEntity>(), nullptr);
    EXPECT_EQ(object.GetComponent<TreeOwner>(), nullptr);
    EXPECT_EQ(Entity::Of(object.GetComponent<CapsuleCollider>()), &hero);
}
