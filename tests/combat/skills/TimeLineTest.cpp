/*
 * Runs skill time lines, whose table rows become steps on the caster, and checks when a step
 * triggers and ends and what the different kinds do. A test adds its rows, starts the game, calls
 * Trigger() and then looks at the entities, bullets, cameras or signals after some fixed steps of
 * 0.02 s. Many cases stop a line early or despawn its caster, because a step has to undo its own
 * effect and nothing else. Calls adds the rows for summoned actors, which arrive some time after
 * their step.
 */
#include "battle/entities/SubHeroEntity.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameNode.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/bullets/BulletManager.h"
#include "engine/core/Random.h"
#include "engine/effects/Volume.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "presentation/field/HealthViewBase.h"
#include "tests/combat/skills/SkillArena.h"

#include <set>

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int Line = 900001;

class TimeLines : public SkillArena {
protected:
    static BulletManager& Bullets() { return InjectorFactory::Get<BulletManager>(); }
    static int StepsOf(const Entity& entity) { return entity.GetSkillTimeLineSystem()->StepCount(); }
    static void Stop(Entity& entity, int timeLine) { entity.GetSkillTimeLineSystem()->StopTimeLine(timeLine); }
};

// Both times count from the start of the line, not from the trigger: a step with the time 300 and
// the duration 200 ends in step 11 without having triggered. When both fall into one step, the
// trigger comes first. A duration of 0 never ends. The rate 1000 halves the times to 250 and 350,
// which are 12.5 and 17.5 steps and so show in steps 14 and 19.
TEST_F(TimeLines, AStepTriggersAndEndsByItsRow) {
    const struct {
        const char* Cells;
        int TriggersIn, EndsIn; // the number of the fixed step; 0 for never
    } cases[] = {
        {"Time=0 Duration=0", 1, 0},
        {"Time=100 Duration=100", 6, 6},
        {"Time=300 Duration=200", 0, 11},
        {"Time=500 Duration=700 OrAffectedBySpeed=1", 14, 19},
    };
    for (int i = 0; i < std::ssize(cases); ++i)
        AddStep(Line + i, Kind::LimitRotateSpeed, 2500, cases[i].Cells);
    Start();
    for (int i = 0; i < std::ssize(cases); ++i) {
        Entity& caster = AddEnemy(Middle);
        caster.AttributeData.AtkSpeedRate = 1000;
        Trigger(caster, Line + i);
        int triggered = 0, ended = 0;
        for (int step = 1; step <= 30; ++step) {
            Steps();
            // The row's 2500 arrives as a speed of 2.5, which marks the trigger.
            if (!triggered && caster.RotateRotSpeed() == 2.5f)
                triggered = step;
            if (!ended && StepsOf(caster) == 0)
                ended = step;
        }
        EXPECT_EQ(triggered, cases[i].TriggersIn) << cases[i].Cells;
        EXPECT_EQ(ended, cases[i].EndsIn) << cases[i].Cells;
    }
}

TEST_F(TimeLines, EveryRowDrawsItsChance) {
    for (const char* cells : {"Rate=1000", "Rate=0", "Rate=500"})
        AddStep(Line, static_cast<Kind>(99), 0, cells);
    Start();
    Entity& caster = AddEnemy(Middle);
    // Each row takes one draw, even with a rate of 1000 or 0, and passes if the draw is below its
    // rate. The first cast keeps 999 < 1000 and 499 < 500 and drops 0 < 0; the second keeps only
    // its first row, because 500 is not below 500.
    Random::Script({999, 0, 499, 0, 0, 500});
    Trigger(caster, Line);
    // A step of an unknown kind is still kept and counted, so the chance can be tested without any
    // effect.
    EXPECT_EQ(StepsOf(caster), 2);
    Trigger(caster, Line);
    EXPECT_EQ(StepsOf(caster), 3);
    Trigger(caster, 1234567);
    EXPECT_TRUE(m_Log.Has("技能时间轴表缺少对应的id："));
}

TEST_F(TimeLines, EachPatternKindFiresItsOwnersOneController) {
    const std::pair<Kind, int> patterns[] = {{Kind::BulletLinear, 211},    {Kind::BulletHole, 2006},
                                             {Kind::BulletNways, 711},     {Kind::BulletRandom, 721},
                                             {Kind::BulletSin, 2005},      {Kind::BulletSpiral, 4012},
                                             {Kind::BulletParabola, 2004}, {Kind::BulletSpiralNway, 221}};
    for (const auto& [kind, row] : patterns)
        AddStep(Line + row, kind, row);
    Start();
    Entity& target = AddHero(Middle + Vec3(0, 0, 6));
    for (const auto& [kind, row] : patterns) {
        Entity& caster = AddEnemy(Middle);
        Trigger(caster, Line + row, &target);
        EXPECT_TRUE(caster.ShotCtrlIsContainId(row)) << row;
        EXPECT_TRUE(RunUntil([] { return Bullets().ZorBulletCount() > 0; }, 1)) << row;
        // The stop has to end the controller as well. Clearing the bullets alone would let it fire
        // again within the half second that follows.
        Stop(caster, Line + row);
        Bullets().RemoveAllBullets();
        Run(0.5f);
        EXPECT_EQ(Bullets().ZorBulletCount(), 0) << row;
        caster.Despawn();
    }
}

// A step may hold on to a bullet that has since been removed and handed to another caster.
// Stopping the first line must then leave the second caster's bullet alone, although it is the
// same object.
TEST_F(TimeLines, AStopEndsOnlyTheStepsOwnBullet) {
    AddRow("SkillBulletCommon", "ID=111 OrBreak=1");
    AddStep(Line, Kind::CreateBullet, 111);
    Start();
    Entity& first = AddEnemy(Middle);
    Entity& second = AddEnemy(Middle + Vec3(3, 0, 0));
    Trigger(first, Line);
    Steps();
    ASSERT_EQ(Bullets().SkillBulletCount(), 1);
    Bullets().RemoveAllBullets();
    Trigger(second, Line); // gets the same object
    Steps();
    Stop(first, Line);
    EXPECT_EQ(Bullets().SkillBulletCount(), 1);
    Stop(second, Line);
    EXPECT_EQ(Bullets().SkillBulletCount(), 0);
}

// The beam lasts until it is stopped, so the second cast finds it running and adds only its reset
// step. That makes two steps from the first cast and one from the second.
TEST_F(TimeLines, ARunningBeamIsNotMadeAgain) {
    AddStep(Line, Kind::CreateLinkBullet, 131, "Duration=0");
    AddStep(Line, Kind::ResetRotateSpeed, 0);
    Start();
    Entity& caster = AddEnemy(Middle);
    Entity& target = AddHero(Middle + Vec3(0, 0, 4));
    // Starting from 1, the speed can reach 60 only if the line's other step is carried out.
    caster.SetRotateSpeed(1);
    for (int cast = 0; cast < 2; ++cast) {
        Trigger(caster, Line, &target);
        Steps();
    }
    EXPECT_EQ(StepsOf(caster), 3);
    EXPECT_EQ(Bullets().SkillBulletCount(), 1);
    EXPECT_EQ(caster.RotateRotSpeed(), 60);
}

// The cases build on each other: RemoveBuff takes away what AddBuff gave the owner, so the owner
// is without the buff when TeammateAddBuff reaches only the mate. The enemy must stay without it
// throughout.
TEST_F(TimeLines, BuffStepsReachTheirReceivers) {
    constexpr int Buff = 103;
    const struct {
        Kind Step;
        bool Owner, Mate;
    } cases[] = {{Kind::AddBuff, true, false},
                 {Kind::RemoveBuff, false, false},
                 {Kind::TeammateAddBuff, false, true},
                 {Kind::AllTeamAddBuff, true, true}};
    for (int i = 0; i < std::ssize(cases); ++i)
        AddStep(Line + i, cases[i].Step, Buff);
    Start();
    Entity& owner = AddHero(Middle);
    Entity& mate = AddHero(Middle + Vec3(2, 0, 0));
    Entity& enemy = AddEnemy(Middle + Vec3(0, 0, 4));
    for (int i = 0; i < std::ssize(cases); ++i) {
        Trigger(owner, Line + i);
        Steps(3);
        EXPECT_EQ(owner.GetBuffSystem()->GetBuff(Buff) != nullptr, cases[i].Owner) << i;
        EXPECT_EQ(mate.GetBuffSystem()->GetBuff(Buff) != nullptr, cases[i].Mate) << i;
        EXPECT_EQ(enemy.GetBuffSystem()->GetBuff(Buff), nullptr) << i;
    }
}

// The row's number is the time in milliseconds that the effect takes, and Duration only says when
// the step is released. A number of 100 is 5 steps, and the first of the 6 has already passed when
// the count begins.
TEST_F(TimeLines, FacingAndUnlockLastTheirOwnTime) {
    AddStep(Line, Kind::FacingTarget, 100);
    AddStep(Line, Kind::UnlockRotateTarget, 100);
    AddStep(Line + 1, Kind::UnlockRotateTarget, 500, "Duration=100");
    Start();
    HeroEntity& hero = AddHero(Middle);
    Entity& target = AddHero(Middle + Vec3(3, 0, 0));
    Trigger(hero, Line, &target);
    Steps();
    EXPECT_FALSE(hero.LockTarget);
    // One step in, the body has not begun to show a turn; it faces the target once the 0.1 s are
    // over.
    EXPECT_NEAR(hero.BodyTransform()->Forward().x, 0, 1e-4);
    EXPECT_EQ(StepsUntil([&] { return hero.LockTarget; }), 5);
    EXPECT_NEAR(hero.BodyTransform()->Forward().x, 1, 1e-4);
    EXPECT_NEAR(hero.RotateTransform()->Forward().x, 1, 1e-4);

    // This step is released after 0.1 s, before its 0.5 s are up, and so it never locks the target
    // again.
    Trigger(hero, Line + 1);
    Run(1);
    EXPECT_FALSE(hero.LockTarget) << "a step that is released early leaves it";
}

TEST_F(TimeLines, DarknessFadesOrEndsAtOnce) {
    AddStep(Line, Kind::CameraBlack, 2000, "Duration=3000");
    Start();
    Entity& hero = AddHero(Middle);
    const SceneObject& black = *GameNode::BlackCamera();
    const Volume& volume = *black.GetComponent<Volume>();
    const Canvas& bars = *GameNode::UI3DRoot()->GetComponent<Canvas>();
    Trigger(hero, Line);
    Run(1.9f);
    EXPECT_EQ(volume.Weight(), 1);
    // While it is dark, the canvas has to be drawn by the black camera; it must return to the main
    // camera at the end, also after a stop.
    EXPECT_EQ(bars.GetCamera(), black.GetComponent<Camera>());
    Run(0.3f);
    EXPECT_TRUE(black.ActiveSelf() && volume.Weight() < 1);
    Run(0.2f);
    EXPECT_FALSE(black.ActiveSelf());

    Trigger(hero, Line);
    Steps(3);
    // A stop skips the fade: weight, object and canvas camera are all back within 3 steps.
    Stop(hero, Line);
    Steps(3);
    EXPECT_EQ(volume.Weight(), 0);
    EXPECT_FALSE(black.ActiveSelf());
    EXPECT_EQ(bars.GetCamera(), GameNode::MainCamera());
}

TEST_F(TimeLines, TheBodyGrowsAndAlwaysComesBack) {
    AddStep(Line, Kind::TankScale, 500);
    AddStep(Line + 1, Kind::TankScale, 5000, "Duration=100");
    Start();
    Entity& hero = AddHero(Middle);
    const auto scale = [&] { return hero.BaseRTrans->LocalScale().x; };
    Trigger(hero, Line);
    Run(0.4f);
    EXPECT_FLOAT_EQ(scale(), 1.5f);
    Run(0.5f);
    EXPECT_FLOAT_EQ(scale(), 1);
    Trigger(hero, Line + 1);
    // At 0.08 s the body is still growing. The release at 0.1 s has to end that growth as well as
    // reset the scale, or the body would go on growing.
    Run(0.08f);
    EXPECT_GT(scale(), 1);
    Run(0.1f);
    EXPECT_FLOAT_EQ(scale(), 1) << "released while it grew";
}

// The first step ends at 0.2 s, while the second, triggered at 0.1 s, is still growing the body.
// Both work on the same scale, so the reset by the first is the last word, though the second step
// stays until 2 s.
TEST_F(TimeLines, OfTwoOverlappingScaleStepsTheLaterChangeHolds) {
    AddRow("Global", "ID=224 ValueFloat=0.5");
    AddStep(Line, Kind::TankScale, 5000, "Duration=200");
    AddStep(Line, Kind::TankScale, 5000, "Time=100 Duration=2000");
    AddStep(Line + 1, Kind::TankScale, 500, "Time=500");
    Start();
    Entity& hero = AddHero(Middle);
    Trigger(hero, Line);
    Run(0.4f);
    EXPECT_FLOAT_EQ(hero.BaseRTrans->LocalScale().x, 1) << "the first was released, which ends the second's growing";

    Trigger(hero, Line + 1);
    // Five steps are 0.1 s, long before the trigger at 0.5 s, so the stop has no change to undo
    // and must make none.
    Steps(5);
    Stop(hero, Line + 1);
    Run(1);
    EXPECT_FLOAT_EQ(hero.BaseRTrans->LocalScale().x, 1) << "stopped before its trigger";
}

// With EndType=2 the move would go on by itself. Ten steps of 5 * 0.02 = 0.1 make 1, and the ten
// steps after the stop add nothing.
TEST_F(TimeLines, AStopEndsTheMove) {
    AddRow("SkillMove", "ID=900001 Direction=1 EndType=2 StartSpeed=5");
    AddStep(Line, Kind::ForceMove, 900001);
    Start();
    Entity& caster = AddEnemy(Middle);
    Trigger(caster, Line);
    Steps(10);
    Stop(caster, Line);
    Steps(10);
    EXPECT_NEAR(caster.GetTransform().Position().z, Middle.z + 1, 1e-3);
}

class Calls : public TimeLines {
protected:
    // One id serves as the line, the call and the step's number. The step lasts only 20 ms, so it
    // is over long before the actor arrives. `cells` may name Monster again to replace the default
    // enemy.
    void AddCall(int id, std::string_view cells) {
        AddRow("SkillCall", fmt::format("CallID={} Monster={} {}", id, EnemyId, cells));
        AddStep(id, Kind::Call, id, "Duration=20");
    }
};

// Types 1 and 2 of the position use the caster, 3 and 4 the target; 2 and 4 add the named point,
// here 0.5 ahead. A point that the target lacks falls back to the caster's place, and type 5 calls
// nobody.
TEST_F(Calls, EachPlacesItsActors) {
    const Vec3 there = Middle + Vec3(3, 0, 0);
    const struct {
        const char* Cells;
        std::optional<Vec3> Place;
    } cases[] = {
        {"Type=1 PositionType=1 Parameter=many", Middle},
        {"Type=1 PositionType=2 Parameter=FirePoint", Middle + Vec3(0, 0, 0.5f)},
        {"Type=1 PositionType=3 Parameter=0", there},
        {"Type=2 PositionType=4 Parameter=FirePoint", there + Vec3(0, 0, 0.5f)},
        {"Type=2 PositionType=4 Parameter=Nowhere", Middle},
        {"Type=1 PositionType=5", std::nullopt},
    };
    for (int i = 0; i < std::ssize(cases); ++i)
        AddCall(Line + i, cases[i].Cells);
    Start();
    // Caster and target are allies, so the enemy group holds only the called actor. It is
    // despawned after each case to keep the index 0 right for the next.
    Entity& caster = AddAlly(Middle);
    Entity& target = AddAlly(there);
    for (int i = 0; i < std::ssize(cases); ++i) {
        Trigger(caster, Line + i, &target);
        Run(0.8f);
        ASSERT_EQ(Group(EntityType::Enemy).size(), cases[i].Place ? 1u : 0u) << cases[i].Cells;
        if (!cases[i].Place)
            continue;
        Entity& called = *Group(EntityType::Enemy)[0];
        const Vec3 off = called.GetTransform().Position() - *cases[i].Place;
        // Only the ground position is compared, so the height at which the actor stands doesn't
        // matter.
        EXPECT_LT(std::hypot(off.x, off.z), 1e-3) << cases[i].Cells;
        EXPECT_TRUE(called.healthView.WasSet());
        called.Despawn();
    }
}

// The set keeps equal places once, so a size of 3 proves that the three allies stand apart. The
// call's 1500 ms become a life of 1.5 s, and OrRemoved becomes RemoveEnterNextLevel.
TEST_F(Calls, ARingGivesEachAllyACellOfItsOwn) {
    AddCall(Line, "Type=3 Duration=1500 OrRemoved=1 PositionType=1 Parameter=1 Monster=900003|900003|900003");
    Start();
    Trigger(AddHero(Middle), Line);
    Steps(5);
    std::set<std::pair<float, float>> places;
    for (Entity* ally : Group(EntityType::SubHero)) {
        const Vec3 place = ally->GetTransform().Position();
        places.emplace(place.x, place.z);
        EXPECT_LT(glm::distance(place, Middle), 2.5f);
        EXPECT_TRUE(ally->RemoveEnterNextLevel);
        EXPECT_FLOAT_EQ(static_cast<SubHeroEntity*>(ally)->LifeTime, 1.5f);
    }
    EXPECT_EQ(places.size(), 3u);
}

// Two summons are started 0.4 s apart. Clearing the bullets cancels the first while it is on its
// way; the despawn of the caster must not cancel the second.
TEST_F(Calls, ASummonOutlivesItsCasterButNotTheBattle) {
    AddEnemyRows(900020, "ActorType=4");
    AddCall(Line, "Type=1 PositionType=2 Monster=900020");
    Start();
    int bossBars = 0, arrivals = 0;
    SignalOf<CreateBossHPSignal>().AddListener([&] { ++bossBars; });
    SignalOf<CreateEnemyFromTimeLineSignal>().AddListener([&] { ++arrivals; });
    Entity& caster = AddEnemy(Middle);
    Trigger(caster, Line);
    Run(0.4f);
    Bullets().RemoveAllBullets();
    Trigger(caster, Line);
    Steps();
    caster.Despawn();
    // This is 0.86 s after the first trigger and 0.46 s after the second. The second arrives by
    // 0.66 s of its own time, so the first would have been here by now if it had survived.
    Run(0.44f);
    EXPECT_EQ(arrivals, 0);
    Run(0.2f);
    EXPECT_EQ(arrivals, 1);
    // The called actor, of ActorType 4, brings one boss bar, and the cancelled one brings none.
    EXPECT_EQ(bossBars, 1);
}

TEST_F(Calls, ActorsThatShareATemplateEachRunTheirOwnTree) {
    AddAsset("TestRun.asset", R"({"class": "BehaviourTree", "root": {"task": "Action_MoveDirection"}})");
    AddEnemyRows(900020, "ActorType=3", "asset_TestRun");
    AddCall(Line, "Type=1 PositionType=3 Parameter=0 Monster=900020");
    Start();
    Entity& first = AddEnemy(Middle);
    // The despawned enemy is what the call gets back, under another row. It therefore has to take
    // on that row's health bar and behaviour tree in place of its former ones.
    first.Despawn();
    Entity& caster = AddAlly(Middle);
    Trigger(caster, Line); // without a target, round the caster
    Steps();
    // Stopping the line after the call was made doesn't take the actor back; it still arrives.
    Stop(caster, Line);
    Run(0.6f);
    ASSERT_EQ(Group(EntityType::Enemy), EntityManager::Entities{&first});
    EXPECT_EQ(first.healthView->GetObject().Name(), "HPbar_EnemyElite");
    // The tree only moves the actor, so passing Middle.z + 1 shows that the tree from the new row
    // is running on the reused object.
    EXPECT_TRUE(RunUntil([&] { return first.GetTransform().Position().z > Middle.z + 1; }, 3));
}

} // namespace
