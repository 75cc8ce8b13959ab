/*
 * Fires skill bullets of the kinds 0 to 10 in an arena and checks where they start, whom they hit,
 * which children they bring and when they end. A test writes its rows before Begin(), then places
 * entities relative to the middle of the field, fires, and lets steps or seconds pass before it
 * reads the outcome. A step is 20 ms, so a speed of 10 covers 0.2 units in it. Bullets are held by
 * life handles that turn false when their view ends, and hits are read from lost health, 100 for
 * each.
 */
#include "combat/bullets/SkillBullets.h"

#include "battle/entities/SubHeroEntity.h"
#include "battle/state/EntitySignals.h"
#include "battle/world/GameLogic.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/bullets/SkillBulletBaseView.h"
#include "combat/patterns/ZorPatterns.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/effects/LineRenderer.h"
#include "engine/effects/TrailRenderer.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"
#include "tests/combat/bullets/BulletRange.h"

#include <set>

using namespace Engine;
using namespace LumoFramework;

namespace {

using Bullet = LifeHandle<SkillBulletBaseView>;

// Its helpers write a bullet's two rows under one id, fire it through the real entry point and
// read back instances, hits and lines.
class SkillBullet : public BulletRange {
protected:
    // The first move is level at 10 units a second. The second falls: from a height of 2 it needs
    // one second, as 4 / 2 * 1² = 2, and gets 5 units far.
    SkillBullet() {
        AddRow("SkillMove", "ID=900001 Direction=1 OrHorizontal=1 EndType=2 StartSpeed=10");
        AddRow("SkillMove", "ID=900002 Direction=1 EndType=2 StartSpeed=5 AYspeed=-4 YSpeedLimit=-100");
    }

    /// A bullet that starts 0.5 above its caster, along +z.
    void AddBullet(int id, int kind, std::string_view kindCells, std::string_view commonCells = {}) {
        AddRow("SkillBulletCommon",
               fmt::format("ID={0} BulletRes=prefab_TestBullet Type={1} PosOffset=0|0.5|0", id, kind));
        // A second call with the same id adds to the row written above, and this is how a test
        // replaces the default PosOffset.
        if (!commonCells.empty())
            AddRow("SkillBulletCommon", fmt::format("ID={0} {1}", id, commonCells));
        // Kinds 0, 3, 8 and 10 get no damage cells, so they can't change what HitsOn() reads.
        const bool hurts = kind != 0 && kind != 3 && kind != 8 && kind != 10;
        AddRow(fmt::format("SkillBulletType{0}", kind),
               fmt::format("ID={0}{1}{2}{3}", id, hurts ? " DmgID=900001 HitMoveID=-1" : "",
                           kindCells.empty() ? "" : " ", kindCells));
    }

    // The hero is the caster unless another one is given. The row is dereferenced without a check,
    // so the id must have been added before. A row that can't be used gives an empty handle.
    Bullet Fire(int id, Entity* target = nullptr, Entity* caster = nullptr) {
        Entity& owner = caster ? *caster : *m_Hero;
        return SkillBullets::Fire(1, *Tables::Get<SkillBulletCommonBusinessDataList>().Get(id), &owner,
                                  owner.AttributeData, target);
    }

    // Sees only instances directly under the pool's root. A bullet that hangs on its caster is
    // missing here, though SkillBulletCount() includes it.
    static std::vector<Transform*> Flying() { return Spawned("TestBullet"); }
    static bool AwaitFlying(std::size_t count) {
        return RunUntil([=] { return Flying().size() == count; }, 2);
    }
    static std::vector<int> Hits(const std::vector<Entity*>& entities) {
        std::vector<int> hits;
        for (const Entity* entity : entities)
            hits.push_back(HitsOn(*entity));
        return hits;
    }
    // The handle is dereferenced, so the bullet must still be alive.
    static std::vector<LineRenderer*> LinesOf(const Bullet& bullet) {
        std::vector<LineRenderer*> lines;
        bullet->GetObject().GetComponentsInChildren(lines);
        return lines;
    }
};

// Each case has a parent and a child row, because some rules start from the parent and need it
// turned away from the caster. The child's offset of 1 along z and its yaw of 10 show whose axes
// apply: CreateTarget=6 follows the parent, which gives x = -1 and 270 + 10 = 280 degrees, while
// CreateTarget=0 keeps z = 1 and 10 degrees.
TEST_F(SkillBullet, IsPlacedByItsRule) {
    // The target stands at (3, 0, 0) and looks along +x; the parent is at (0, 0.5, 2) and looks along -x.
    const struct {
        const char* Cells;
        // Counted from the middle, so -Middle in the case of the missing bone stands for the
        // origin of the world.
        Vec3 Position;
        // For CreateTarget=9 the child aims from the parent at (0, 2) to the target at (3, 0),
        // which is 123.69 degrees, and adds its own 10.
        float Yaw;
    } cases[] = {
        {"CreateTarget=0", {0, 0, 1}, 10},
        {"CreateTarget=1", {3, 0, 1}, 10},
        {"CreateTarget=1 CreateBone=FirePoint", {4.5f, 0.5f, 0}, 100},
        {"CreateTarget=2", {0, 0.5f, 3}, 10},
        {"CreateTarget=3", {0, 0.1f, 2}, 10},
        {"CreateTarget=5", {0, 0, 1}, 10},
        {"CreateTarget=5 CreateBone=Center", {0, 0.5f, 1}, 10},
        {"CreateTarget=6", {-1, 0.5f, 2}, 280},
        {"CreateTarget=8", {0, 0, 1}, 10},
        {"CreateTarget=8 CreateBone=Bone", {-1, 0.5f, 2}, 280},
        {"CreateTarget=9", {0, 0.5f, 3}, 133.69f},
        {"CreateTarget=10", {-0.985f, 0.5f, 2.174f}, 280},
        {"CreateTarget=11", {4, 0, 0}, 100},
        {"CreateTarget=1 CreateBone=Missing", -Middle, 0},
    };
    // The parent's first child comes at once, and the interval of 99 seconds keeps a second one
    // out of the count.
    for (int i = 0; i < std::ssize(cases); ++i) {
        AddBullet(900100 + i, 0, "", fmt::format("PosOffset=0|0|1 RotOffset=0|10|0 {0}", cases[i].Cells));
        AddBullet(900200 + i, 0, "",
                  fmt::format("PosOffset=0|0.5|2 RotOffset=0|270|0 NewBulletType=3 "
                              "NewBulletInterval=99000 NewBullet={0}&0",
                              900100 + i));
    }
    Begin();
    Entity& target = EnemyAt(3, 0);
    target.GetTransform().SetEulerAngles({0, 90, 0});
    for (int i = 0; i < std::ssize(cases); ++i) {
        SCOPED_TRACE(cases[i].Cells);
        Fire(900200 + i, &target);
        ASSERT_TRUE(RunUntil([] { return Bullets().SkillBulletCount() == 2; }));
        // A child may hang under the hero instead of the pool's root. Both trees are therefore
        // searched, and the row's id tells the child from its parent.
        std::vector<SkillBulletBaseView*> views;
        for (Transform* root : {&Flying()[0]->Root(), &m_Hero->GetTransform()})
            root->GetObject().GetComponentsInChildren(views);
        const auto child = std::ranges::find(views, 900100 + i, [](auto* view) { return view->CommonData()->ID; });
        ASSERT_NE(child, views.end());
        EXPECT_TRUE(IsAt((*child)->GetTransform().Position(), cases[i].Position));
        EXPECT_NEAR((*child)->GetTransform().EulerAngles().y, cases[i].Yaw, 0.05f);
        // Without this the next case would wait for a count of two that has already been passed.
        Bullets().RemoveAllBullets();
    }
}

TEST_F(SkillBullet, ChildrenOutliveParentAndCasterButNotTheBattle) {
    // Of the three entries only the last has both an id and a delay that can be read, and it alone
    // brings a child, as the count of 1 at the end shows. The child is ordered when the parent
    // ends and comes 200 ms later.
    AddBullet(900001, 0, "",
              "Duration=10 OrBreak=1 NewBulletType=2 NewBulletRate=1000 NewBullet=x&0|900002|900002&200");
    AddBullet(900002, 0, "");
    Begin();
    // An end by interruption orders no child, even after more than its delay.
    Fire(900001)->StopByInterrupt();
    Run(0.5f);
    EXPECT_TRUE(Flying().empty());

    // Two steps outlast the parent's 10 ms, so the child is already on its way when everything is
    // removed, and the order must go too.
    Fire(900001);
    Steps(2);
    Bullets().RemoveAllBullets();
    Run(0.5f);
    EXPECT_TRUE(Flying().empty());

    // Here the order survives the caster. The child's place must come from what was kept of the
    // caster at (2, 2), not from the stranger at (-4, -4).
    Entity& caster = EnemyAt(2, 2);
    Fire(900001, nullptr, &caster);
    Steps(2);
    caster.Withdraw();
    EnemyAt(-4, -4); // a stranger in the caster's object
    ASSERT_TRUE(AwaitFlying(1));
    EXPECT_TRUE(IsAt(Flying()[0]->Position(), {2, 0.5f, 2}));
    EXPECT_EQ(Bullets().SkillBulletCount(), 1);
}

// Each hit of a lightning orders another lightning at the same enemy. If a child came within its
// parent's own hit, this would never return.
TEST_F(SkillBullet, ALightningMayBeItsOwnChild) {
    constexpr std::int64_t Plenty = 1'000'000'000;
    AddBullet(900001, 5, "MaxLength=9", "NewBulletType=1 NewBulletRate=1000 NewBullet=900001&0");
    AddBullet(900002, 5, "MaxLength=9", "NewBulletType=1 NewBulletRate=1000 NewBullet=900002&0|900002&0");
    Begin();
    Entity& enemy = EnemyAt(0, 3);
    // The maximum is raised along with the current health, so that the enemy outlives all the
    // hits.
    enemy.AttributeData.Hp = Plenty;
    enemy.GetEntityHealth()->SetCurHP(Plenty);
    Fire(900001);
    Steps(20);
    EXPECT_GT(Bullets().SkillBulletCount(), 5);
    // The bound of 22 is the first lightning, one for each of the 20 steps and one to spare.
    EXPECT_LE(Bullets().SkillBulletCount(), 22) << "a child comes in each frame at most";
    Bullets().RemoveAllBullets();
    EXPECT_EQ(m_Log.Errors(), std::vector<std::string>());

    Fire(900002); // twice as many in each generation
    Run(1.5f);
    // Doubling passes 1,000 after ten generations, well within 1.5 seconds. The count stops there,
    // and the many refused children leave a single error in the log.
    EXPECT_EQ(Bullets().SkillBulletCount(), 1000);
    EXPECT_EQ(m_Log.Errors().size(), 1u);
}

// During a pause frames go on but steps don't, so the trail must be switched on by a frame.
TEST_F(SkillBullet, ItsTrailIsDrawnAlsoWhenItStartsDuringAPause) {
    AddBullet(900001, 0, "");
    Begin();
    GameLogic::SetPause(true);
    Loop::Frames();
    // The object is made by hand and given to Start() directly, because the template in the pool
    // has no trail.
    Transform& instance = SceneObject::Create("Bullet").GetTransform();
    const auto& trail = instance.GetObject().AddComponent<TrailRenderer>();
    SkillBullets::Start(instance, 0, *Tables::Get<SkillBulletCommonBusinessDataList>().Get(900001),
                        SkillBulletBaseView::OriginOf(1, m_Hero, m_Hero->AttributeData, nullptr));
    EXPECT_FALSE(trail.Enabled());
    Loop::Frames(3);
    EXPECT_TRUE(trail.Enabled());
}

// The four faults are an unknown kind, a kind without its own row, a move that doesn't exist and a
// sector with an angle but no radius. Each must give an empty handle, exactly one error and no
// instance left in the air.
TEST_F(SkillBullet, BadRowsAreLoggedAndLeaveNothing) {
    AddRow("SkillBulletCommon", "ID=900001 BulletRes=prefab_TestBullet Type=11");
    AddRow("SkillBulletCommon", "ID=900002 BulletRes=prefab_TestBullet Type=2");
    AddBullet(900003, 7, "MoveID=999999");
    AddBullet(900004, 1, "RangeType=2 SectorNum=90");
    Begin();
    for (int id = 900001; id <= 900004; ++id) {
        // Cleared for each row, so that the count of one belongs to this row alone.
        m_Log.Clear();
        EXPECT_FALSE(Fire(id)) << id;
        EXPECT_EQ(m_Log.Errors().size(), 1u) << id;
        EXPECT_TRUE(Flying().empty()) << id;
    }
}

// OrRemoved=1 is the mark. The unmarked bullet stays until it is removed by its row's id.
TEST_F(SkillBullet, ALevelChangeEndsOnlyThoseThatAreMarked) {
    AddBullet(900001, 0, "", "OrRemoved=1");
    AddBullet(900002, 0, "");
    Begin();
    const Bullet marked = Fire(900001), kept = Fire(900002);
    Bullets().OnEnterNextLevel();
    EXPECT_FALSE(marked);
    EXPECT_TRUE(kept);
    Bullets().RemoveSkillBullet(900002);
    EXPECT_FALSE(kept);
}

// The parent lasts one step and orders both children with a delay of 200 ms, so the level changes
// while neither has appeared.
TEST_F(SkillBullet, ALevelChangeAlsoDropsTheMarkedOnesThatAreOnTheirWay) {
    AddBullet(900001, 0, "", "Duration=20 NewBulletType=5 NewBulletRate=1000 NewBullet=900002&200|900003&200");
    AddBullet(900002, 0, "", "OrRemoved=1");
    AddBullet(900003, 0, "");
    Begin();
    Fire(900001);
    Steps(2);
    Bullets().OnEnterNextLevel();
    Run(0.5f);
    EXPECT_EQ(Flying().size(), 1u);
    // Removal by id also tells which child came: had it been the marked one, it would still be
    // flying.
    Bullets().RemoveSkillBullet(900003);
    EXPECT_TRUE(Flying().empty());
}

// Five steps at speed 10 take the linked bullet to z = 1, and its line runs from there to the
// target's centre. When the target goes, the bullet on its bone ends with it, while the linked one
// flies on.
TEST_F(SkillBullet, ACarrierDrawsItsLinkAndEndsWithTheBoneItIsOn) {
    AddBullet(900001, 0, "MoveID=900001 OrLink=1");
    AddBullet(900002, 0, "", "CreateTarget=11 CreateBone=FirePoint");
    Begin();
    Entity& target = EnemyAt(3, 0);
    const Bullet linked = Fire(900001, &target), stuck = Fire(900002, &target);
    Steps(5);
    EXPECT_TRUE(IsAt(LinesOf(linked)[0]->Points()[0], {0, 0.5f, 1}));
    EXPECT_TRUE(IsAt(LinesOf(linked)[0]->Points()[1], {3, 0.5f, 0}));
    target.Withdraw();
    EXPECT_FALSE(stuck);
    EXPECT_TRUE(linked);
}

// A victim's width counts as well as its centre: the circle of radius 2 takes the enemy at a
// distance of 2.4, but not the one at 3.4. The sector of 90 degrees leaves out the enemy at the
// side, and the box 2 wide and 4 long still takes the one at (0.9, 3.9).
TEST_F(SkillBullet, AnAreaHitsWhatIsInsideItsShape) {
    const struct {
        const char* Cells;
        std::vector<int> Expected;
    } cases[] = {
        {"RangeType=1 SectorNum=2 HitActorCount=9", {1, 0, 0, 1}},
        {"RangeType=2 SectorNum=90|3 HitActorCount=9", {1, 1, 0, 0}},
        {"RangeType=3 SectorNum=2|4 HitActorCount=9", {1, 1, 1, 0}},
        {"RangeType=1 SectorNum=9 HitTargetOrder=9", {1, 0, 0, 0}},
    };
    // With ClearHitTimes=1 an area ends after its first volley. The last case has no HitActorCount
    // and so takes one victim, although all four are in reach.
    for (int i = 0; i < std::ssize(cases); ++i)
        AddBullet(900001 + i, 1, fmt::format("HitTargetKind=3 ClearHitTimes=1 {0}", cases[i].Cells));
    Begin();
    const std::vector<Entity*> enemies = {&EnemyAt(0, 1.5f), &EnemyAt(0, 3.4f), &EnemyAt(0.9f, 3.9f),
                                          &EnemyAt(-2.4f, 0)};
    for (int i = 0; i < std::ssize(cases); ++i) {
        const Bullet area = Fire(900001 + i);
        Steps();
        EXPECT_EQ(Hits(enemies), cases[i].Expected) << cases[i].Cells;
        EXPECT_FALSE(area);
        // The cases share their enemies, so each must start at full health.
        for (Entity* enemy : enemies)
            enemy->GetEntityHealth()->SetCurHP(1000);
    }
}

// The first enemy is hit at once and again after 500 ms. The second arrives at 0.3 s, is hit right
// then and isn't due again before 0.8 s. A single clock for the whole area would give other
// counts.
TEST_F(SkillBullet, AnAreaKeepsADelayForEachVictim) {
    AddBullet(900001, 1, "HitTargetKind=3 RangeType=1 SectorNum=5 HitActorCount=9 OrDetectTarget=1 HitInterval=500");
    Begin();
    Entity& first = EnemyAt(0, 2);
    Fire(900001);
    Run(0.3f);
    Entity& second = EnemyAt(2, 0);
    Run(0.3f);
    EXPECT_EQ(Hits({&first, &second}), std::vector({2, 1}));
}

TEST_F(SkillBullet, AProjectilePassesFriendsAndJumpsFromFoeToFoe) {
    AddBullet(900001, 2, "MoveID=900001 ClearHitTimes=3 CatapultNum=2|4.2");
    Begin();
    AddHero(Middle + Vec3(0, 0, 1.5f));
    const std::vector<Entity*> enemies = {&EnemyAt(0, 3), &EnemyAt(3, 2.5f), &EnemyAt(4, 0), &EnemyAt(-5, 3)};
    const Bullet bullet = Fire(900001);
    Run(1.5f);
    EXPECT_EQ(Hits(enemies), std::vector({1, 1, 1, 0}));
    EXPECT_FALSE(bullet);
}

// The bullet starts along +z, so it can reach the enemy at the side only by turning.
TEST_F(SkillBullet, AProjectileTracksItsTargetAndRebounds) {
    AddBullet(900001, 2, "MoveID=900001 ClearHitTimes=1 TrackingNum=720|0|720|2");
    AddBullet(900002, 2, "MoveID=900001 ReboundNum=1");
    Begin();
    Entity& aside = EnemyAt(-4, 0);
    Fire(900001, &aside);
    Run(1);
    EXPECT_EQ(HitsOn(aside), 1);

    // The walls' faces are at z = 3.5 and -1.5. The bullet passes the enemy, rebounds, passes it
    // again and ends at the rear wall with no rebound left: 8.5 units, or 0.85 s of the 1.2.
    AddWall(Middle + Vec3(0, 0, 4), {2, 1});
    AddWall(Middle + Vec3(0, 0, -2), {2, 1});
    Entity& between = EnemyAt(0, 2);
    const Bullet bullet = Fire(900002);
    Run(1.2f);
    EXPECT_EQ(HitsOn(between), 2);
    EXPECT_FALSE(bullet);
}

// After the rebound, tracking turns the bullet back to the same wall. That second contact must
// count although the wall was the last thing touched, or the bullet would pass through and hit the
// enemy behind it.
TEST_F(SkillBullet, AProjectileMeetsAWallAgainWhenItTurnsBack) {
    AddBullet(900001, 2, "MoveID=900001 ReboundNum=1 TrackingNum=360|0|360|9");
    Begin();
    AddWall(Middle + Vec3(0, 0, 4), {9, 1});
    Entity& behind = EnemyAt(0, 6);
    const Bullet bullet = Fire(900001, &behind);
    Run(2);
    EXPECT_EQ(HitsOn(behind), 0);
    EXPECT_FALSE(bullet);
}

// It reaches the ground after one second. The ground ends it at once and takes none of the three
// rebounds.
TEST_F(SkillBullet, AProjectileThatMayReboundLandsAllTheSame) {
    AddBullet(900001, 2, "MoveID=900002 ReboundNum=3", "PosOffset=0|2|0");
    Begin();
    const Bullet bullet = Fire(900001);
    Run(1.1f);
    EXPECT_FALSE(bullet);
}

// Both areas begin inside the wall. The one at rest ignores it and hits at 0 and 0.2 s; the moving
// one hits once and ends, which makes three.
TEST_F(SkillBullet, AnAreaThatLiesStillMayTouchAWall) {
    AddBullet(900001, 1, "RangeType=1 SectorNum=2 HitTargetKind=3 HitInterval=200");
    AddBullet(900002, 1, "RangeType=1 SectorNum=2 HitTargetKind=3 HitInterval=200 MoveID=900001");
    Begin();
    AddWall(Middle, {1, 1});
    const Entity& enemy = EnemyAt(0, 1.5f);
    const Bullet still = Fire(900001), moving = Fire(900002);
    Run(0.3f);
    EXPECT_TRUE(still);
    EXPECT_FALSE(moving);
    EXPECT_EQ(HitsOn(enemy), 3);
}

// The strike falls for one second at 5 units a second, so its marker belongs at z = 5.
TEST_F(SkillBullet, AFallingStrikeMarksWhereItLands) {
    AddBullet(900001, 3, "MoveID=900002 AlertResource=prefab_TestMarker AlertScale=1", "PosOffset=0|2|0");
    Begin();
    // The early end must also cancel the marker that is still being fetched, or two would be found
    // below.
    Fire(900001)->Despawn(/*interrupt=*/true); // before its marker has come
    const Bullet strike = Fire(900001);
    Run(0.8f);
    ASSERT_EQ(Spawned("TestMarker").size(), 1u);
    EXPECT_TRUE(IsAt(Spawned("TestMarker")[0]->Position(), {0, 0.1f, 5}));
    EXPECT_TRUE(strike);
    Run(0.3f);
    EXPECT_FALSE(strike);
    // The marker goes with its strike at the landing.
    EXPECT_TRUE(Spawned("TestMarker").empty());
}

// It falls 0.2 in a step from 2.1, so ten steps leave it 0.1 above the ground and the eleventh
// brings it down. There is no forward speed to rely on.
TEST_F(SkillBullet, AStrikeThatDropsStraightDownEndsOnTheGround) {
    AddRow("SkillMove", "ID=900003 Direction=1 EndType=2 StartYspeed=-10 YSpeedLimit=-40");
    AddBullet(900001, 3, "MoveID=900003", "PosOffset=0|2.1|0");
    Begin();
    const Bullet strike = Fire(900001);
    Steps(10);
    EXPECT_TRUE(strike);
    Steps();
    EXPECT_FALSE(strike);
}

// Three bullets stand 120 degrees apart, which puts the second at (1.732, -1). When it goes, the
// other two spread again at 180 degrees, and the third moves to z = -2.
TEST_F(SkillBullet, ARingSpreadsTurnsHitsAndEndsWithItsCaster) {
    AddBullet(900001, 4, "Rad=90 Radius=2", "CreateTarget=5 CreateBone=Center");
    Begin();
    const Bullet first = Fire(900001), second = Fire(900001), third = Fire(900001);
    EXPECT_TRUE(IsAt(second->GetTransform().Position(), {1.732f, 0.5f, -1}));
    second->Despawn(/*interrupt=*/true);
    EXPECT_TRUE(IsAt(third->GetTransform().Position(), {0, 0.5f, -2}));
    Entity& enemy = EnemyAt(2, 0);
    // The first bullet turns through half a circle in the 50 steps, twice what Rad=90 gives alone.
    // It passes the enemy at x = 2 on its way, while the third goes round the other side; hence
    // one hit.
    m_Hero->AddEncircleBulletSpeed(2, 1000);
    m_Hero->AddEncircleBulletSpeed(3, 1000);
    Steps(50);
    EXPECT_TRUE(IsAt(first->GetTransform().Position(), {0, 0.5f, -2}));
    EXPECT_EQ(HitsOn(enemy), 1);
    // A ring can't outlive its caster.
    m_Hero->Withdraw();
    EXPECT_EQ(Bullets().SkillBulletCount(), 0);
}

// At 0.15 s the delay of 200 ms still holds back the first jump. The last enemy is only 2.06 units
// from the third, well in reach, but both jumps are spent.
TEST_F(SkillBullet, LightningJumpsTwiceAfterItsDelay) {
    AddBullet(900001, 5, "MaxLength=5 CatapultNum=2|3.5|200 Width=1 OrChange=0.1");
    Begin();
    const std::vector<Entity*> enemies = {&EnemyAt(0, 3), &EnemyAt(2.5f, 3), &EnemyAt(4.5f, 4), &EnemyAt(5, 6)};
    Fire(900001);
    Run(0.15f);
    EXPECT_EQ(Hits(enemies), std::vector({1, 0, 0, 0}));
    Run(1);
    EXPECT_EQ(Hits(enemies), std::vector({1, 1, 1, 0}));
}

// The four segments together measure 18.5 units, so MaxLength=9 limits each one by itself. Every
// segment crosses the enemy, and all four hits fall within Fire(), before a step has run.
TEST_F(SkillBullet, PiercingLightningReboundsWithOneLineForEachSegment) {
    AddBullet(900001, 5, "MaxLength=9 HitEnemyResult=1 ReboundNum=3");
    Begin();
    AddWall(Middle + Vec3(0, 0, 4), {2, 1});
    AddWall(Middle + Vec3(0, 0, -2), {2, 1});
    Entity& between = EnemyAt(0, 2);
    const auto lines = LinesOf(Fire(900001));
    EXPECT_EQ(HitsOn(between), 4);
    ASSERT_EQ(lines.size(), 4u);
    EXPECT_TRUE(IsAt(lines[3]->Points()[0], {0, 0.5f, 3.5f}));
    EXPECT_TRUE(IsAt(lines[3]->Points()[1], {0, 0.5f, -1.5f}));
}

// One link of at most 4 units reaches the second enemy; the third is 2.5 from it, but no link is
// left. The second hit comes between 0.9 and 1.1 seconds, for both victims alike.
TEST_F(SkillBullet, ABeamHurtsItsChainAtTheAttackInterval) {
    AddBullet(900001, 6, "LinkTarget=1 HitTargetKind=3 Length=9 CatapultNum=1|4");
    Begin();
    const std::vector<Entity*> enemies = {&EnemyAt(3, 0), &EnemyAt(3, 3), &EnemyAt(3, 5.5f)};
    const Bullet beam = Fire(900001, enemies[0], &AddAlly(Middle + Vec3(1, 0, 0)));
    Run(0.9f);
    EXPECT_EQ(Hits(enemies), std::vector({1, 1, 0}));
    ASSERT_EQ(LinesOf(beam).size(), 2u);
    EXPECT_TRUE(IsAt(LinesOf(beam)[1]->Points()[1], {3, 0.5f, 3}));
    Run(0.2f);
    EXPECT_EQ(Hits(enemies), std::vector({2, 2, 0}));
}

// It flies 4 units out in 400 ms and passes the enemy at z = 2 on both ways.
TEST_F(SkillBullet, AReturningBulletHitsBothWaysAndReportsOnlyToALivingCaster) {
    AddBullet(900001, 7, "MoveID=900001 ReboundTime=400");
    Begin();
    int caught = 0;
    Events().AddListener("GetBackBullet", Action([&] { ++caught; }));
    Entity& enemy = EnemyAt(0, 2);
    Fire(900001);
    Run(1);
    EXPECT_EQ(HitsOn(enemy), 2);
    EXPECT_EQ(caught, 1);

    // With its caster gone the bullet still returns and hits twice more, but the event isn't
    // raised and `caught` stays at 1.
    const Bullet orphan = Fire(900001);
    m_Hero->Withdraw();
    Run(1);
    EXPECT_EQ(HitsOn(enemy), 4);
    EXPECT_FALSE(orphan);
    EXPECT_EQ(caught, 1);
}

// A speed of 60 makes 1.2 units in a step, so a check of the distance at the end of each step
// could miss the caster every time. The other move starts slowly and gains 200 a second, so its
// steps keep growing.
TEST_F(SkillBullet, AReturningBulletComesHomeHoweverFastItIs) {
    AddRow("SkillMove", "ID=900003 Direction=1 OrHorizontal=1 EndType=2 StartSpeed=60");
    AddRow("SkillMove", "ID=900004 Direction=1 OrHorizontal=1 EndType=2 StartSpeed=5 Aspeed=200");
    for (const int move : {3, 4}) // half a step's way off, so that it would pass its caster by as far on both sides
        AddBullet(900000 + move, 7,
                  fmt::format("MoveID={0} ReboundTime=400 HitWallResult=1 HitBarrierResult=1", 900000 + move),
                  "PosOffset=0|0.5|0.6");
    Begin();
    const Bullet accelerated = Fire(900004);
    Run(3);
    EXPECT_FALSE(accelerated);
    // The same again with no caster left, where the bullets have just a place to come home to.
    const Bullet fast = Fire(900003), faster = Fire(900004);
    m_Hero->Withdraw();
    Run(3);
    EXPECT_FALSE(fast || faster);
}

// The line runs 3.5 units to the wall and 5 back to the other, which makes three points. After the
// turn to +x nothing is in the way: the point of the rebound must vanish and the line takes its
// full 6 units.
TEST_F(SkillBullet, ASightLineFollowsWhatIsInItsWay) {
    AddBullet(900001, 8, "MaxLength=6 ReboundNum=1 HitEnemyResult=1");
    Begin();
    AddWall(Middle + Vec3(0, 0, 4), {2, 1});
    AddWall(Middle + Vec3(0, 0, -2), {2, 1});
    const Bullet sight = Fire(900001);
    const LineRenderer& line = *LinesOf(sight)[0];
    Steps();
    ASSERT_EQ(line.PointCount(), 3);
    EXPECT_TRUE(IsAt(line.Points()[2], {0, 0.5f, -1.5f}));
    sight->GetTransform().SetEulerAngles({0, 90, 0});
    Steps();
    ASSERT_EQ(line.PointCount(), 2);
    EXPECT_TRUE(IsAt(line.Points()[1], {6, 0.5f, 0}));
}

// An interval of 60 ms is three steps, so the hits fall in steps 1, 4 and 7. The third is the last
// that ClearHitTimes allows, and the digit stays at 3.
TEST_F(SkillBullet, DamageOverTimeEndsWithItsLastAttack) {
    AddBullet(900001, 9, "HitInterval=60 ClearHitTimes=3");
    Begin();
    Entity& enemy = EnemyAt(5, 5);
    const Bullet bullet = Fire(900001, &enemy);
    std::string hits;
    for (int step = 0; step < 12; ++step) {
        Steps();
        hits += std::to_string(HitsOn(enemy));
    }
    EXPECT_EQ(hits, "111222333333");
    EXPECT_FALSE(bullet);
}

// All these bullets lie at one place in front of the hero. `own` has the mark but is friendly,
// `solid` is hostile but lacks the mark, and neither may use up one of the eraser's two.
TEST_F(SkillBullet, ErasersTakeOnlyHostileBulletsThatAllowIt) {
    AddBullet(900001, 10, "ClearHitTimes=2", "PosOffset=0|0.5|2");
    AddBullet(900002, 0, "", "OrBeRemoved=1 CreateTarget=1 PosOffset=0|0.5|2");
    AddBullet(900003, 0, "", "CreateTarget=1 PosOffset=0|0.5|2");
    AddBullet(900004, 2, "MoveID=900001 OrRemoveBullet=1");
    Begin();
    Entity& enemy = EnemyAt(5, 5);
    const Bullet own = Fire(900002, m_Hero), solid = Fire(900003, m_Hero, &enemy);
    const std::array hostile = {Fire(900002, m_Hero, &enemy), Fire(900002, m_Hero, &enemy),
                                Fire(900002, m_Hero, &enemy)};
    const Bullet eraser = Fire(900001);
    Steps(2);
    // The two oldest of the three hostile ones go, and the eraser ends with its second.
    EXPECT_TRUE(own && solid && !hostile[0] && !hostile[1] && hostile[2] && !eraser);

    own->Despawn(/*interrupt=*/true);
    solid->Despawn(/*interrupt=*/true);
    // A projectile with OrRemoveBullet=1 clears the bullet in its path and flies on.
    const Bullet projectile = Fire(900004);
    Run(0.4f);
    EXPECT_TRUE(projectile && !hostile[2]);
}

// Covers each kind that deals damage. The bullet is removed in the middle of its own hit, and a
// new one of its kind is fired at once, which may get the object that was just given back. The old
// hit must then stop, touching neither the second enemy nor the new bullet.
TEST_F(SkillBullet, AHitMayClearAllBulletsAndStartTheSameObjectAgain) {
    const std::pair<int, const char*> kinds[] = {
        {1, "HitTargetKind=3 RangeType=1 SectorNum=5 HitActorCount=9 HitTargetOrder=9 ClearHitTimes=1"},
        {2, "MoveID=900001 ClearHitTimes=1"},
        {4, "Radius=2 ClearHitTimes=1"},
        {5, "MaxLength=9 HitEnemyResult=1"},
        {6, "HitTargetKind=3 Length=9 CatapultNum=1|4"},
        {7, "MoveID=900001"},
        {9, "ClearHitTimes=1"},
    };
    // The second row's bullet must hurt nobody, or its own hit would call the listener again.
    for (const auto& [kind, cells] : kinds) {
        AddBullet(900010 + kind, kind, cells);
        // Of the same kind, but out of everybody's reach.
        AddBullet(900020 + kind, kind,
                  kind == 9   ? "ClearHitTimes=-1"
                  : kind == 4 ? "Radius=1"
                              : cells,
                  "PosOffset=100|0.5|0");
    }
    Begin();
    Entity& ally = AddAlly(Middle + Vec3(0, 0, 0.01f));
    const std::vector<Entity*> enemies = {&EnemyAt(0, 2), &EnemyAt(0, 4)};
    for (const auto& [kind, cells] : kinds) {
        Bullet next;
        // Health is restored before the listener is set. The listener is replaced in each round
        // because it refers to that round's `next`.
        enemies[0]->GetEntityHealth()->SetCurHP(1000);
        enemies[0]->GetEntityHealth()->lostHPListener = [&, id = 900020 + kind](int, std::int64_t) {
            Bullets().RemoveAllBullets();
            next = Fire(id, nullptr, &ally);
        };
        Fire(900010 + kind, enemies[0], &ally);
        Run(0.5f);
        // The second enemy was in reach as well, so a zero there shows that the old bullet went no
        // further.
        EXPECT_EQ(Hits(enemies), std::vector({1, 0})) << "kind " << kind;
        EXPECT_TRUE(next) << "kind " << kind;
        EXPECT_EQ(Bullets().SkillBulletCount(), 1) << "kind " << kind;
        Bullets().RemoveAllBullets();
    }
    EXPECT_EQ(m_Log.Errors(), std::vector<std::string>());
}

// The listener clears the field as soon as a child is taken from the pool, so the parent ends
// while it is still making that child. The four rules cover a hit, the parent's end, and the
// repeated births with and without a first one at the start.
TEST_F(SkillBullet, WhoeverHearsOfAChildMayEndItsParent) {
    const char* rules[] = {"NewBulletType=1", "NewBulletType=2 Duration=10", "NewBulletType=3", "NewBulletType=4"};
    for (int id = 900001; const char* rule : rules)
        AddBullet(id++, 9, "ClearHitTimes=5", fmt::format("NewBulletRate=1000 NewBullet=900009&0 {0}", rule));
    AddBullet(900009, 0, "");
    Begin();
    Entity& enemy = EnemyAt(5, 5);
    SignalOf<SpawnFromPoolSignal>().AddListener([](const std::string& name, auto&&...) {
        if (name == "prefab_TestBullet")
            Bullets().RemoveAllBullets();
    });
    for (int id = 900001; const char* rule : rules) {
        const Bullet parent = Fire(id++, &enemy);
        Steps(5);
        EXPECT_TRUE(!parent && Flying().empty()) << rule;
        // Health isn't restored between the rules. A total of 1 after each therefore also says
        // that the last three parents ended without a hit.
        EXPECT_EQ(HitsOn(enemy), 1) << "only the hit that made the first child counts";
    }
    EXPECT_EQ(m_Log.Errors(), std::vector<std::string>());
}

// An interval is rounded up to whole steps: 55 ms become three. Type 3 orders at once and then in
// each interval, type 4 waits for the first interval, and type 5 orders when its 50 ms are over,
// again in the third step. Without NewBulletRate that last one brings nothing.
TEST_F(SkillBullet, ChildrenComeByTheirRuleWhereTheParentWas) {
    const struct {
        const char* Cells;
        /// How many are ordered in each step.
        const char* Picture;
    } cases[] = {{"NewBulletType=3", "1111111"},
                 {"NewBulletType=4", "1111111"},
                 {"NewBulletType=3 NewBulletInterval=55", "1001001"},
                 {"NewBulletType=4 NewBulletInterval=55", "0001001"},
                 {"NewBulletType=5 Duration=50 NewBulletRate=1000", "0010000"},
                 {"NewBulletType=5 Duration=50", "0000000"}};
    for (int id = 900001; const auto& each : cases)
        AddBullet(id++, 0, "", fmt::format("NewBullet=900020&0 {0}", each.Cells));
    // The interval of 90 ms becomes five steps, so the child is ordered when the parent is at z =
    // 1. The next would be due at 0.2 s, after the parent's end.
    AddBullet(900019, 0, "MoveID=900001", "NewBulletType=4 NewBulletInterval=90 Duration=150 NewBullet=900020&500");
    AddBullet(900020, 0, "", "CreateTarget=2 PosOffset=0|0|0");
    Begin();
    int ordered = 0;
    SignalOf<SpawnFromPoolSignal>().AddListener(
        [&](const std::string& name, auto&&...) { ordered += name == "prefab_TestBullet"; });
    for (int id = 900001; const auto& each : cases) {
        Fire(id++)->StopByInterrupt(); // its row doesn't allow that
        std::string picture;
        for (int step = 0; step < 7; ++step) {
            Steps();
            // Taken and set back to zero in one go, so that each digit stands for its own step.
            picture += std::to_string(std::exchange(ordered, 0));
        }
        EXPECT_EQ(picture, each.Picture) << each.Cells;
        Bullets().RemoveAllBullets();
    }
    Fire(900019);
    // The child is due at 0.6 s, its delay of 500 ms counted from the order. It then appears where
    // the parent was at 0.1 s and not where it ended.
    Run(0.55f);
    EXPECT_TRUE(Flying().empty());
    ASSERT_TRUE(AwaitFlying(1));
    EXPECT_TRUE(IsAt(Flying()[0]->Position(), {0, 0.5f, 1}));
}

// The births fall in steps 1 and 26, as 500 ms are 25 steps. A third would be due in step 51, when
// the parent has ended.
TEST_F(SkillBullet, ASecondIsFiftySteps) {
    AddBullet(900001, 0, "", "Duration=1000 NewBulletType=3 NewBulletInterval=500 NewBullet=900002&0");
    AddBullet(900002, 0, "", "Duration=20");
    Begin();
    std::vector<int> births;
    int step = 0;
    SignalOf<SpawnFromPoolSignal>().AddListener([&](const std::string& name, auto&&...) {
        if (name == "prefab_TestBullet")
            births.push_back(step);
    });
    const Bullet parent = Fire(900001);
    // Drops whatever Fire() itself has reported, so that only children are listed.
    births.clear();
    for (step = 1; parent; ++step)
        Steps();
    // The loop counts once more after the step that ended the parent.
    EXPECT_EQ(step - 1, 50);
    EXPECT_EQ(births, std::vector({1, 26}));
}

// A single 30 is the width of the whole range, 15 degrees to either side. A hundred shots should
// come within 2 degrees of both ends, while two values leave the direction as it was.
TEST_F(SkillBullet, OneValueOfRotationIsARandomYawAndTwoAreNone) {
    AddBullet(900001, 0, "", "RotOffset=30");
    AddBullet(900002, 0, "", "RotOffset=30|30");
    Begin();
    std::set<float> yaws;
    // DeltaAngle turns yaws such as 350 into -10, and the set keeps them sorted, so its ends are
    // the extremes.
    for (int i = 0; i < 100; ++i)
        yaws.insert(DeltaAngle(0, Fire(900001)->GetTransform().EulerAngles().y));
    EXPECT_NEAR(*yaws.begin(), -14, 1);
    EXPECT_NEAR(*yaws.rbegin(), 14, 1);
    EXPECT_EQ(Fire(900002)->GetTransform().Forward(), AxisForward);
}

// A picture has one place for each entity of `all`, and the ally is the caster. By order 1 the
// least health wins, 500; by order 2 the smallest share of the maximum, 600 of 3,000. Order 4
// takes the largest shares, 90 and 50 percent. HitTargetKind=4 passes over the target, so the 600
// comes next.
TEST_F(SkillBullet, AnAreaChoosesItsVictimByKindAndOrder) {
    // The enemies have 500 of 1,000, 600 of 3,000 and 900 of 1,000; the first is the target.
    const std::pair<const char*, const char*> cases[] = {
        {"HitTargetKind=0", "x...."},
        {"HitTargetKind=1", ".x..."},
        {"HitTargetKind=2 HitActorCount=9", "xx..."},
        {"HitTargetKind=3 HitTargetOrder=1", "..x.."},
        {"HitTargetKind=3 HitTargetOrder=2", "...x."},
        {"HitTargetKind=3 HitTargetOrder=3", "....x"},
        {"HitTargetKind=3 HitTargetOrder=4 HitActorCount=2", "..x.x"},
        {"HitTargetKind=4 HitTargetOrder=1", "...x."},
        {"HitTargetKind=5", "....."},
    };
    for (int id = 900001; const auto& [cells, picture] : cases)
        AddBullet(id++, 1, fmt::format("RangeType=1 SectorNum=9 ClearHitTimes=1 {0}", cells));
    Begin();
    Entity* const all[] = {m_Hero, &AddAlly(Middle + Vec3(1, 0, 0)), &EnemyAt(0, 3), &EnemyAt(2, 3), &EnemyAt(4, 3)};
    all[3]->AttributeData.Hp = 3000;
    std::string hit;
    SignalOf<EntityPerformDamageSignal>().AddListener(
        [&](Entity* victim, Entity*) { hit[std::ranges::find(all, victim) - all] = 'x'; });
    for (int id = 900001; const auto& [cells, picture] : cases) {
        // Set anew for each case, since the hits of the last one would change the order.
        for (const auto& [enemy, health] : {std::pair(2, 500), {3, 600}, {4, 900}})
            all[enemy]->GetEntityHealth()->SetCurHP(health);
        // Must have its five places before the shot, because the listener writes to them by index.
        hit = ".....";
        const Bullet area = Fire(id++, all[2], all[1]);
        Steps();
        EXPECT_EQ(hit, picture) << cells;
        EXPECT_EQ(static_cast<bool>(area), hit == ".....") << "only a volley with a victim counts";
    }
}

// Without ClearHitTimes the bullet goes through both enemies. The knock of speed 10 lasts a single
// step and moves the first from z = 2 to 2.2.
TEST_F(SkillBullet, AProjectilePiercesKnocksBackAndEndsOnAWallWithItsEffect) {
    AddRow("SkillMove", "ID=900003 Direction=3 StartSpeed=10 Duration=0");
    AddBullet(900001, 2, "MoveID=900001 HitMoveID=900003 TrackingNum=720|0|720|2", "WallHitRes=prefab_TestMarker");
    AddBullet(900002, 2, "MoveID=900001", "WallHitRes=prefab_TestMarker PosOffset=0|0.5|5.8");
    Begin();
    AddWall(Middle + Vec3(0, 0, 6), {2, 1});
    const std::vector<Entity*> enemies = {&EnemyAt(0, 2), &EnemyAt(0, 4)};
    Entity& fallen = EnemyAt(-4, 0);
    fallen.Dead = true; // and so isn't tracked
    const Bullet bullet = Fire(900001, &fallen);
    Run(0.7f);
    EXPECT_EQ(Hits(enemies), std::vector({1, 1}));
    EXPECT_TRUE(IsAt(enemies[0]->GetTransform().Position(), {0, 0, 2.2f}));
    EXPECT_FALSE(bullet);
    EXPECT_TRUE(IsAt(Spawned("TestMarker").at(0)->Position(), {0, 0.5f, 5.5f}, 0.15f));

    // It has no way to the wall's face behind it, so the effect appears at the bullet's own place.
    Fire(900002); // inside the wall
    Steps(3);
    EXPECT_TRUE(IsAt(Spawned("TestMarker").at(1)->Position(), {0, 0.5f, 5.8f}));
}

// One bullet has no move and the other a move without speed. With no way to sweep, the hit must
// come from the overlap at the place itself, and already in the first step.
TEST_F(SkillBullet, AProjectileThatLiesStillHitsWhoStandsInIt) {
    AddRow("SkillMove", "ID=900003 Direction=1 EndType=2");
    AddBullet(900001, 2, "ClearHitTimes=1");
    AddBullet(900002, 2, "ClearHitTimes=1 MoveID=900003");
    Begin();
    const Entity& enemy = EnemyAt(0, 0.3f);
    const Bullet withoutMove = Fire(900001), withoutSpeed = Fire(900002);
    Steps();
    EXPECT_EQ(HitsOn(enemy), 2);
    EXPECT_FALSE(withoutMove || withoutSpeed);
}

// With two enemies the second jump can only return to the first, hence 2 and 1. The third enemy
// stands 3 units from the second, so the next shot takes it instead and adds one to each.
TEST_F(SkillBullet, AJumpGoesBackToTheLastVictimOnlyWhenThereIsNoOther) {
    AddBullet(900001, 2, "MoveID=900001 ClearHitTimes=3 CatapultNum=2|4.2");
    Begin();
    std::vector<Entity*> enemies = {&EnemyAt(0, 3), &EnemyAt(2, 2.5f)};
    Fire(900001);
    Run(1.5f);
    EXPECT_EQ(Hits(enemies), std::vector({2, 1}));
    enemies.push_back(&EnemyAt(5, 2.5f));
    Fire(900001);
    Run(1.5f);
    EXPECT_EQ(Hits(enemies), std::vector({3, 2, 1}));
}

// The scripted draws of 0 and 0.5 put the point straight along +z at half of TargetOffset, so the
// strike aims at (3, 3) instead of (3, 2), which is 45 degrees.
TEST_F(SkillBullet, AnAimedStrikeScattersRoundItsTarget) {
    AddBullet(900001, 3, "MoveID=900002 FindTarget=1 TargetOffset=2 AlertResource=prefab_TestMarker AlertScale=1",
              "PosOffset=0|2|0");
    Begin();
    Entity& target = EnemyAt(3, 2);
    Random::Script({0, 0.5});
    const Bullet strike = Fire(900001, &target);
    EXPECT_NEAR(strike->GetTransform().EulerAngles().y, 45, 0.01);
    Steps(3);
    EXPECT_TRUE(IsAt(Spawned("TestMarker").at(0)->Position(), {3, 0.1f, 3}));
}

// One layer is there before the shot and two are added in flight. Each adds a tenth of Rad=100, so
// three give 130 degrees in a second, and removing the buff takes all of them off at once.
TEST_F(SkillBullet, ARingIsAsFastAsItsBuffsLayersSayWhileThatLasts) {
    AddBullet(900001, 4, "Rad=100 Radius=2", "CreateTarget=5 CreateBone=Center");
    AddRow("Buff", "ID=900001 KindID=900001 Language=-1 AttriID=9 AttriNum=2000|100 AddMethod=1 AddMaxLayer=9");
    Begin();
    const auto degreesInASecond = [](const Bullet& bullet) {
        const float before = bullet->GetTransform().EulerAngles().y;
        Run(1);
        return DeltaAngle(before, bullet->GetTransform().EulerAngles().y);
    };
    BuffSystem& buffs = *m_Hero->GetBuffSystem();
    buffs.AttachBuff(900001, m_Hero);
    const Bullet bullet = Fire(900001);
    buffs.AttachBuff(900001, m_Hero), buffs.AttachBuff(900001, m_Hero);
    EXPECT_NEAR(degreesInASecond(bullet), 130, 0.1);
    buffs.RemoveBuff(900001);
    EXPECT_NEAR(degreesInASecond(bullet), 100, 0.1);
}

// With nobody ahead the line runs its full 5 units, and the enemy behind isn't taken instead.
TEST_F(SkillBullet, LightningRunsItsLengthAndJumpsThroughNoWall) {
    AddBullet(900001, 5, "MaxLength=5 CatapultNum=2|3.5|100");
    Begin();
    const Entity& behind = EnemyAt(0, -1.5f);
    EXPECT_TRUE(IsAt(LinesOf(Fire(900001)).at(0)->Points()[1], {0, 0.5f, 5}));
    EXPECT_EQ(HitsOn(behind), 0);

    const std::vector<Entity*> enemies = {&EnemyAt(0, 3), &EnemyAt(2, 3), &EnemyAt(-3, 3)};
    // The thin wall stands between the first victim and the enemy 2 units away, so the jump goes
    // to the other side, 3 units far.
    AddWall(Middle + Vec3(1, 0, 3), {0.2f, 2});
    Fire(900001);
    Run(0.15f);
    EXPECT_EQ(Hits(enemies), std::vector({1, 0, 1}));
}

// The wall's near face is at x = 1.5 and its middle far from the line, so a test of distances to
// the middle would fail. The second row of each kind starts inside the wall, and its line must
// still end at the face, on the caster's side.
TEST_F(SkillBullet, LinesEndOnALongWallWhereverItsMiddleLies) {
    const std::pair<int, const char*> kinds[] = {{5, "MaxLength=9 HitEnemyResult=1"}, {6, "HitTargetKind=3 Length=12"}};
    for (const auto& [kind, cells] : kinds) {
        AddBullet(900000 + kind, kind, cells, "RotOffset=0|45|0");
        AddBullet(900010 + kind, kind, cells, "RotOffset=0|45|0 PosOffset=1.8|0.5|1.8"); // in the wall
    }
    Begin();
    AddWall(Middle + Vec3(2, 0, -4), {1, 14});
    const Entity& behind = EnemyAt(4, 4);
    Entity& ally = AddAlly(Middle);
    for (const int id : {900005, 900015, 900006, 900016}) {
        const Bullet line = Fire(id, nullptr, &ally);
        Steps();
        EXPECT_EQ(HitsOn(behind), 0) << id;
        EXPECT_TRUE(IsAt(LinesOf(line)[0]->Points()[1], {1.5f, 0.5f, 1.5f})) << id;
        Bullets().RemoveAllBullets();
    }
}

// The beam belongs to the hero's attack, so the test waits until he is attacking and then turns
// him back to +z, where the wall is.
TEST_F(SkillBullet, TheBeamOfAHeroGoesOutWithItsTarget) {
    AddBullet(900001, 6, "HitTargetKind=3 Length=9 BarrierHitRes=prefab_TestMarker");
    Begin();
    AddWall(Middle + Vec3(0, 0, 4), {2, 1});
    Entity& aside = EnemyAt(3, 0);
    ASSERT_TRUE(RunUntil([&] { return m_Hero->AttackingEnemy(); }));
    m_Hero->GetTransform().SetEulerAngles({});
    const Bullet beam = Fire(900001, &aside);
    Steps(3);
    EXPECT_EQ(LinesOf(beam)[0]->PointCount(), 2);
    EXPECT_EQ(Spawned("TestMarker").size(), 1u);
    // The target's removal clears both the line and the marker at the wall, while the beam's
    // object stays.
    Events().Dispatch("HeroRemoveSearchEntity", &aside);
    Steps();
    EXPECT_EQ(LinesOf(beam)[0]->PointCount(), 0);
    EXPECT_TRUE(Spawned("TestMarker").empty());

    Entity& ahead = EnemyAt(0, 2);
    // The new enemy stands right in the beam's line, but a beam that is out hurts nobody.
    Events().Dispatch("HeroRemoveSearchEntity", &ahead);
    Run(0.5f);
    EXPECT_EQ(HitsOn(ahead), 0);
}

// It turns at the wall's face at 5.5 and needs 11 units for both ways. So it is alive at 0.9 s and
// home before 1.2 s, with a hit on each way.
TEST_F(SkillBullet, AReturningBulletWithoutATimeTurnsAtTheWallThatItMayNotReboundFrom) {
    AddBullet(900001, 7, "MoveID=900001");
    Begin();
    AddWall(Middle + Vec3(0, 0, 6), {2, 1});
    const Entity& enemy = EnemyAt(0, 4);
    const Bullet bullet = Fire(900001);
    Run(0.9f);
    EXPECT_TRUE(bullet);
    Run(0.3f);
    EXPECT_FALSE(bullet);
    EXPECT_EQ(HitsOn(enemy), 2);
}

// The ally fires first: its three bullets must all pass and leave the eraser's count of two
// untouched. The enemy's three then lose two, and one is left.
TEST_F(SkillBullet, AnEraserTakesHostilePatternBulletsToo) {
    AddBullet(900001, 10, "ClearHitTimes=2", "PosOffset=0|0.5|2");
    AddRow("SkillBulletLinear", "ID=900001 Bullet=prefab_TestBullet FirePoint=Center Bulletdamage=900001 BulletSize=1 "
                                "BulletSpeed=5 BulletNum=3 BetweenDelay=0.1");
    Begin();
    const Bullet eraser = Fire(900001);
    Entity& enemy = EnemyAt(0, 1);
    // The enemy stands in the ally's line of fire and would otherwise stop those bullets.
    enemy.SetCanBeAttack(false);
    for (const auto& [caster, left] : {std::pair<Entity*, int>(&AddAlly(Middle + Vec3(0, 0, 1.6f)), 3), {&enemy, 1}}) {
        ZorPatterns::Prepare(ZorPattern::Linear, 900001, *caster);
        Steps(3);
        caster->ShotCtrlFire(900001, nullptr);
        Run(0.6f);
        EXPECT_EQ(Bullets().ZorBulletCount(), left);
        // Clears the pattern bullets between the two casters. The eraser's row isn't marked with
        // OrRemoved, so it stays for the second round.
        Bullets().OnEnterNextLevel();
        caster->Withdraw();
    }
    EXPECT_FALSE(eraser);
}

} // namespace
