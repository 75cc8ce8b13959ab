/*
 * Tests the tasks that act on the game around their owner, and the conditions that answer
 * questions about it. A task is run by name, and the test then looks at its outcome and at what it
 * touched: buffs, effects, signals, boxes or entity groups. Do runs a task on the fixture's owner,
 * while Begin can take another object as host, with Finish or Steps ticking the tree afterwards.
 * Several tables of cases share one battle, so what a row leaves behind is still there for the
 * next.
 */
#include "battle/entities/TrapEntity.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/EntitySignals.h"
#include "battle/world/GameNode.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/bullets/BulletManager.h"
#include "combat/damage/EntityHealth.h"
#include "engine/core/Random.h"
#include "engine/physics/Layers.h"
#include "engine/scene/Scene.h"
#include "framework/ui/UIManager.h"
#include "presentation/field/HealthViewBase.h"
#include "tables/lookups/ActorLookups.h"
#include "tests/combat/ai/TaskArena.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

class SideEffectTasks : public TaskArena {
protected:
    // Called by the tests themselves and not from SetUp, because some of them first add table rows
    // that must be in place when the battle starts.
    void Prepare() {
        AddAsset("Puff.prefab", R"({"children": [{"name": "PuffMark"}]})");
        StartWithSkills();
        NewOwner();
    }
    // Looks for the prefab's child, since the spawned root has a name of its own, which a test
    // reads through Parent(). Null means that no effect is present.
    static SceneObject* Puff() { return Scene::Find("PuffMark"); }
    // Refers to the manager's own list, so it follows later spawns; the newest entity is at the
    // back.
    const EntityManager::Entities& Group(EntityType type) const { return m_Owner->EntityMgr().GetEntityGroup(type); }
};

TEST_F(SideEffectTasks, EachEndsAsItShould) {
    // One owner serves all rows, so those that strip it or take it out of play come last. Do gets
    // 1 s, which is 50 ticks, so "running" with 50 ticks means the task was still waiting at the
    // limit, as for an effect that doesn't exist. A wait of 0.1 s is five ticks, and the sixth
    // reports the success. Rows without a check of their own get a Holds that is true.
    const struct {
        const char *Name, *Fields, *Outcome;
        int Ticks;
        std::function<bool()> Holds = [] { return true; };
    } cases[] = {
        {"Action_WaitTime", R"("Min": 0.1, "Max": 0.1)", "success", 6},
        {"Action_TriggerAnimatorWaitEnd", R"("AnimatorTriggerName": "attack1")", "success", 16},
        {"Action_AnimatorSetTrigger", R"("AnimatorTriggerName": "attack2")", "success", 1},
        {"Action_AnimatorSetBool", R"("AnimatorBoolName": "move", "Play": true)", "success", 1},
        {"Action_AnimatorSetBool", R"("AnimatorBoolName": "move")", "success", 1, [&] { return MoveFlag(); }},
        {"Action_SetActive", R"("Gameobject": "Body")", "success", 1,
         [&] { return !m_Owner->BodyTransform()->GetObject().ActiveSelf(); }},
        {"Action_SetActive", R"("Gameobject": "Wing")", "failure", 1},
        {"Action_AddBuff", R"("m_BuffID": 103)", "success", 1, [&] { return m_Hero->GetBuffSystem()->GetBuff(103); }},
        {"Action_DeleteEffect", R"("EffectName": "Nothing")", "running", 50},
        {"Action_PlayEffectWaitTime", "", "success", 1},
        {"Action_PlayEffectWaitTime", R"("EffectName": "prefab_Nothing")", "running", 50},
        {"Action_SendBoxMessage", "", "failure", 1},
        {"Action_GuideCameraZoomOut", "", "success", 1},
        {"Action_Drop", "", "success", 1, [&] { return Battle().KilledTrapList == std::vector{m_Owner->EntityId}; }},
        {"Action_Dead", "", "success", 1, [&] { return !m_Owner->Dead && !m_Owner->healthView; }},
        {"Action_Despawn", "", "success", 1, [&] { return !m_Owner->IsInPlay(); }},
    };
    Prepare();
    for (const auto& each : cases) {
        SCOPED_TRACE(Task(each.Name, each.Fields));
        EXPECT_EQ(Do(each.Name, each.Fields, 1), each.Outcome);
        EXPECT_EQ(m_Ticks, each.Ticks);
        EXPECT_TRUE(each.Holds());
    }
    // The last row despawned the previous owner.
    NewOwner();
    Entity* killer = nullptr;
    SignalOf<EntityDeadSignal>().AddListener([&](Entity*, Entity* attacker) { killer = attacker; });
    EXPECT_EQ(Do("Action_SelfDestruction"), "success");
    // Self-destruction names the owner as its own attacker.
    EXPECT_EQ(killer, m_Owner);
}

TEST_F(SideEffectTasks, WithoutAnOwnerOnlyAFewSucceed) {
    Prepare();
    std::vector<std::string_view> succeed, run;
    int actions = 0, conditions = 0;
    for (const Type* type : Type::Registered()) {
        const std::string_view name = type->Name();
        if (!name.starts_with("Action_") && !name.starts_with("Condition_"))
            continue;
        ++(name.starts_with("Action_") ? actions : conditions);
        // The host is a bare object without an entity, new for each task so that none meets
        // another's remains.
        Begin(Task(name), /*repeat=*/false, &SceneObject::Create("Nobody"));
        // A target is supplied, so that a failure comes from the lack of an owner and not from the
        // lack of a target.
        m_Tree->Board().Set("Target", &m_Hero->GetTransform());
        if (Finish(0.2f) != "failure")
            (Outcome() == "success" ? succeed : run).push_back(name);
    }
    // The totals catch a task that is no longer registered, which the loop would silently skip.
    // They have to change whenever a task is added or removed.
    EXPECT_EQ(actions, 49);
    EXPECT_EQ(conditions, 13);
    EXPECT_THAT(succeed, testing::UnorderedElementsAre("Action_SearchTarget", "Action_SetSkillId", "Action_PlayEffect",
                                                       "Action_PlayEffectWaitTime", "Action_WaitTime", "Action_AddBuff",
                                                       "Action_GuideCameraZoomOut", "Condition_CheckBlockToTarget"));
    // Each also accepts an empty list, so this limits which tasks may still be running but doesn't
    // demand that they are.
    EXPECT_THAT(run, testing::Each(testing::AnyOf(testing::StartsWith("Action_Can"), "Action_DeleteEffect")));
}

TEST_F(SideEffectTasks, AnEffectComesAndGoes) {
    Prepare();
    const char* fields = R"("EffectName": "prefab_Puff", "isSelfPlay": true, "pos": [0, 1, 0])";
    EXPECT_EQ(Do("Action_PlayEffect", fields), "success");
    ASSERT_NE(Puff(), nullptr);
    EXPECT_EQ(Puff()->GetTransform().Position(), Middle + AxisUp);
    // DeleteEffect finds its effect by the name of the spawned root, so that name is read from the
    // live object.
    const std::string name = Puff()->GetTransform().Parent()->GetObject().Name();
    EXPECT_EQ(Do("Action_DeleteEffect", fmt::format(R"("EffectName": "{}")", name)), "success");
    EXPECT_EQ(Puff(), nullptr);

    // The effect lasts between 0.9 s and 1.2 s: the task still runs at the first mark and has
    // ended, with its effect removed, by the second.
    EXPECT_EQ(Do("Action_PlayEffectWaitTime", fields, 0.9f), "running");
    ASSERT_NE(Puff(), nullptr);
    EXPECT_EQ(Puff()->GetTransform().Position(), Middle + AxisUp);
    EXPECT_EQ(Finish(0.3f), "success");
    EXPECT_EQ(Puff(), nullptr);

    m_Tree->Start(); // the second run waits for an effect of its own
    // The board still holds the first run's "success", which Finish would take for the end of the
    // second.
    m_Tree->Board().Set("Outcome", std::string("running"));
    EXPECT_EQ(Finish(0.5f), "running");
    m_Tree->Stop();
    EXPECT_EQ(Puff(), nullptr);

    // The owner is alive, so CheckDead fails and the parallel node breaks off the effect task
    // beside it. The doubled braces are fmt's escape for the single ones JSON needs.
    Begin(fmt::format(R"({{"node": "Parallel", "children": [{}, {}]}})", Task("Action_PlayEffectWaitTime", fields),
                      Task("Condition_CheckDead")));
    EXPECT_EQ(Finish(), "failure");
    // A few more ticks give an effect that was already requested the time to turn up late.
    Steps(5);
    EXPECT_EQ(Puff(), nullptr) << "it came after the interruption";
}

TEST_F(SideEffectTasks, FlagsAndBoxesTellTheGame) {
    Prepare();
    std::string heard;
    Events().AddListener("HeroActionChanged",
                         EventCallback([&](IEvent& event) { heard += ValueAs<std::string>(event.data) + " "; }));
    for (const char* verb : {"Destroy", "Hook", "Idel", "Jump", "PickUp", "Push", "Talk", "Throw"})
        EXPECT_EQ(Do(std::string("Action_Can") + verb, "", 0.1f), "running");
    // The names arrive in the order of the loop, and "Idel" is announced as "Normal".
    EXPECT_EQ(heard, "Destroy Hook Normal Jump PickUp Push Talk Throw ");

    int opened = 0;
    SignalOf<OpenBoxCopyOpened>().AddListener([&](int id) { opened = id; });
    SceneObject& box = SceneObject::Create("Box");
    box.GetTransform().SetPosition(Middle);
    // The box is inactive while TrapId is filled in, so the component has its id by the time it
    // becomes active.
    box.SetActive(false);
    box.AddComponent<TrapEntity>().TrapId = EnemyId;
    box.SetActive(true);
    Begin(Task("Action_SendBoxMessage"), /*repeat=*/false, &box);
    EXPECT_EQ(Finish(), "success");
    EXPECT_EQ(opened, EnemyId);
}

TEST_F(SideEffectTasks, ABarrierLeavesOneBoxAndAnEnemyByWeight) {
    AddRow("StageLevel", "ID=900000 LevelType=9 SpecialTime=99");
    AddEnemyRows(900020);
    AddRow("Monster", "ID=900010 BarrierMonsterPer=30|60|10 BarrierMonsterPool=900002|900020");
    Prepare();
    // The weights 30|60|10 split the draws: 0 to 29 give the first enemy of the pool, 30 to 89 the
    // second, and from 90 on nothing comes, as the third weight has no enemy. In the last row a
    // draw of 0 would bring the first enemy, but the battle ends before it arrives.
    const struct {
        int Draw;
        bool BattleEnds;
        int Comes;
    } cases[] = {{29, false, EnemyId}, {30, false, 900020}, {90, false, 0}, {0, true, 0}};
    Battle().DropEnemyRate = 50;
    Battle().DropRLSkillRate = 0;
    for (const auto& each : cases) {
        // The first draw is held against DropEnemyRate: 49 is just below 50, so an enemy is due.
        // The second picks by weight.
        Random::Script({49, static_cast<double>(each.Draw)});
        EXPECT_EQ(Do("Action_DeadCallEnemy"), "success");
        // This has to happen before the wait below, while the enemy is still on its way.
        if (each.BattleEnds)
            InjectorFactory::Get<BulletManager>().RemoveAllBullets();
        Run(0.7f);
        Entity* last = Group(EntityType::Enemy).back();
        // The owner is in the enemy group itself, so finding it at the back means that nobody
        // came.
        EXPECT_EQ(last == m_Owner ? 0 : last->ActorData->ID, each.Comes) << each.Draw;
        // The newcomer has to go, or the next row would find it at the back and take it for its
        // own.
        if (last != m_Owner)
            last->Despawn();
    }

    // The rates are swapped, so that a box is certain and no enemy can add to the child count.
    Battle().DropEnemyRate = 0;
    Battle().DropRLSkillRate = 100;
    const int before = GameNode::EnemyRoot()->ChildCount();
    Do("Action_DeadCallEnemy");
    // The second call must not leave another box.
    Do("Action_DeadCallEnemy");
    Steps(3);
    EXPECT_EQ(GameNode::EnemyRoot()->ChildCount(), before + 1);
}

TEST_F(SideEffectTasks, TheTutorialsTeammateFacesAsTheOwner) {
    AddRow("Global", "ID=13 ValueString=900001|1|1|0");
    Prepare();
    m_Owner->RotateTransform()->SetForward(AxisRight);
    EXPECT_EQ(Do("Action_GuideCreateTeamHero"), "success");
    ASSERT_EQ(Group(EntityType::Hero).size(), 2u);
    // Index 0 is the hero that was there from the start.
    const Entity& mate = *Group(EntityType::Hero)[1];
    EXPECT_NEAR(mate.RotateTransform()->Forward().x, 1, 1e-3);
    EXPECT_EQ(mate.InitiativeSkillLevel, 1);
    EXPECT_TRUE(mate.healthView);
}

TEST_F(SideEffectTasks, AMalformedTeammateNeverComes) {
    AddRow("Global", "ID=13 ValueString=900001|one|1|0");
    Prepare();
    // The task doesn't fail on "one" where a number belongs; it goes on running and creates
    // nobody.
    EXPECT_EQ(Do("Action_GuideCreateTeamHero", "", 0.5f), "running");
    EXPECT_EQ(Group(EntityType::Hero).size(), 1u);
}

using Conditions = SideEffectTasks;

TEST_F(Conditions, EachAnswersByTheField) {
    Prepare();
    AddWall(Middle + Vec3(4.5f, 0, 0), {1, 1});
    AddWall(Middle + Vec3(-3, 0, 0), {1, 1});
    // Turns the wall just added into water. It must directly follow that AddWall, because it takes
    // the last root of the scene.
    Scene::Roots().back()->GetObject().SetLayer(Layers::Water);
    const auto nothing = [] {};
    // CheckBlockToTarget succeeds when nothing blocks the way within m_Distance: the wall at 4.5
    // is out of reach for 3 but not for 9. Water blocks as well, unless ContainWater is false.
    // Several rows sit on a limit: three hits pass a count of 3 and four don't, and energy one
    // below full isn't full.
    const struct {
        const char *Name, *Fields;
        Vec3 Hero;
        bool Answer;
        std::function<void()> Change;
    } cases[] = {
        {"AttackedCount", R"("Conut": 3)", {0, 0, 4}, true, [&] { m_Owner->BeHitCount = 3; }},
        {"AttackedCount", R"("Conut": 3)", {0, 0, 4}, false, [&] { m_Owner->BeHitCount = 4; }},
        {"CheckAngleAndDistance", R"("viewAngle": 90, "distance": 5)", {3, 0, -1}, true, nothing},
        {"CheckAngleAndDistance", R"("viewAngle": 90, "distance": 5)", {3, 0, 1}, false, nothing},
        {"CheckAngleAndDistance", R"("viewAngle": 90, "distance": 5)", {0, 0, -5}, false, nothing},
        {"CheckBlockToTarget", R"("m_Distance": 3)", {6, 0, 0}, true, nothing},
        {"CheckBlockToTarget", R"("m_Distance": 9)", {6, 0, 0}, false, nothing},
        {"CheckBlockToTarget", R"("m_Distance": 9)", {-5, 0, 0}, false, nothing},
        {"CheckBlockToTarget", R"("m_Distance": 9, "ContainWater": false)", {-5, 0, 0}, true, nothing},
        {"CheckChapterLevel", R"("Chapter": 900000)", {0, 0, 4}, true, nothing},
        {"CheckChapterLevel", R"("Chapter": 900000, "Level": 1)", {0, 0, 4}, false, nothing},
        {"CheckDead", "", {0, 0, 4}, true, [&] { m_Owner->Dead = true; }},
        {"CheckHpRatio", R"("m_Ratio": 0.5)", {0, 0, 4}, true, [&] { m_Owner->GetEntityHealth()->SetCurHP(450); }},
        {"CheckHpRatio", R"("m_Ratio": 0.5)", {0, 0, 4}, false, [&] { m_Owner->GetEntityHealth()->SetCurHP(560); }},
        {"CheckTargetDistance", R"("m_Distance": 4, "checkType": 4)", {0, 0, 4}, true, nothing},
        {"CheckTargetDistance", R"("m_Distance": 4, "checkType": 2)", {0, 0, 4}, false, nothing},
        {"CheckStunning", "", {0, 0, 4}, true, [&] { m_Owner->EnterStun(StunType::Dizzy); }},
        {"CheckPickEneryBall", "", {0, 0, 4}, false, nothing},
        {"Collide", "", {0, 0, 0.68f}, true, nothing},
        {"Collide", "", {0, 0, 0.7f}, false, nothing},
        {"Collide", "", {0, 0, 0.5f}, false, [&] { m_Owner->Dead = true; }},
        {"CollideMotorEngine", "", {0, 0, 0.7f}, true, nothing},
        {"CollideMotorEngine", "", {0, 0, 1}, false, nothing},
        {"FullEnergy", "", {0, 0, 4}, true, [&] { m_Owner->CurEnergy = m_Owner->FullEnergy(); }},
        {"FullEnergy", "", {0, 0, 4}, false, [&] { m_Owner->CurEnergy = m_Owner->FullEnergy() - 1; }},
    };
    for (const auto& each : cases) {
        // Change alters the owner's health, energy or state, so each row needs a new one, and it
        // has to exist before Change runs.
        NewOwner();
        PlaceHero(each.Hero);
        each.Change();
        // Anything but "success" counts as a no, whether the condition failed or is still running.
        // The number in the message is the row's index.
        EXPECT_EQ(Do(std::string("Condition_") + each.Name, each.Fields) == "success", each.Answer)
            << each.Name << " in line " << &each - cases;
    }
}

TEST_F(Conditions, AnEventCountsOnceAndOnlyWhileItIsAwaited) {
    Prepare();
    const std::string check = Task("Condition_CheckEvent", R"("m_EventName": "Go")");
    const std::string send = Task("Action_SendEvent", R"("m_EventName": "Go")");
    // The event goes out before the check has begun, so the check must not see it.
    Begin(Node("Sequence", {send, check}));
    EXPECT_EQ(Finish(), "failure");

    Begin(check, /*repeat=*/true);
    // Two ticks let the check begin to listen before the event is sent.
    Steps(2);
    Events().Dispatch("Go");
    Steps();
    EXPECT_EQ(Outcome(), "success");
    // The first success used the event up, so the next round finds none.
    Steps();
    EXPECT_EQ(Outcome(), "failure");
    m_Tree->Stop();
    // Nobody listens while the tree is stopped, and the restart must not make up for it.
    Events().Dispatch("Go");
    m_Tree->Start();
    Steps();
    EXPECT_EQ(Outcome(), "failure");

    Begin(check, /*repeat=*/true, &SceneObject::Create("Nobody"));
    Steps(2);
    Events().Dispatch("Go");
    Steps();
    EXPECT_EQ(Outcome(), "failure") << "it has no owner";

    // The check fails first, then the sequence sends the event and CanIdel keeps it running. The
    // dynamic selector asks the check again, and now it has heard the event.
    Begin(Node("Selector", {check, Node("Sequence", {send, Task("Action_CanIdel")})}, /*dynamic=*/true));
    EXPECT_EQ(Finish(), "success");
}

} // namespace
