/*
 * Lets a test run one behaviour tree node on an enemy and learn whether it succeeded.
 * StartWithSkills writes the rows and places the hero, NewOwner spawns the enemy, and Begin wraps
 * the node in a tree whose Report tasks write the result to the blackboard. Finish then steps the
 * game until that result appears, and Do joins Begin and Finish for a single task. The calls must
 * come in this order, since NewOwner reads m_Hero and Begin reads m_Owner unless it is given an
 * agent.
 */
#pragma once

#include "battle/entities/EnemyEntity.h"
#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "engine/core/Describe.h"
#include "engine/paths/Ground.h"
#include "engine/trees/Task.h"
#include "engine/trees/TreeOwner.h"
#include "framework/commands/CommandChannel.h"
#include "presentation/field/AnimatorControl.h"
#include "tests/support/game/Arena.h"

#include <fmt/format.h>

/// Writes its field to the variable "Outcome".
struct Report : Engine::ActionTask {
    static void Describe(Engine::TypeBuilder<Report>& type) { type.Field("Outcome", &Report::Outcome); }

    void OnExecute() override {
        Board().Set("Outcome", Outcome);
        EndAction(true);
    }

    std::string Outcome;
};

/// Runs trees of the test's own on an enemy, beside the tree that the enemy has.
class TaskArena : public Arena {
protected:
    using Vec3 = Engine::Vec3;

    /// An enemy with a turret, a range of 3, and the skills below.
    static constexpr int Tank = 900010;
    /// Each takes 0.2 s. `Shot` reaches 5 units.
    enum { Shot = 900001, Special, Big, OpenEnded };

    void StartWithSkills() {
        AddRow("SkillTimeLine", "ID=900000 SkillTimeLineID=900000 Type=16 Duration=100 Rate=1000");
        // The ids follow the order of the enum. These cells come after the shared ActDuration=200,
        // so the last row names ActDuration twice and counts on the later -1.
        for (const char* cells :
             {"ID=900001 Kind=1 Distance=2", "ID=900002 Kind=2 Weight=3 Distance=9 CD=5000",
              "ID=900003 Kind=4 Weight=3 Distance=9 CD=2000", "ID=900004 Kind=2 Weight=2 Distance=9 ActDuration=-1"})
            AddRow("Skill", fmt::format("TimeLineID=900000 ActDuration=200 {}", cells));
        AddEnemyRows(Tank, "ModelPath=prefab_TestTank CommonAtk=900001|900002|900004 TankSkill=900003");
        Start();
        Engine::Register<Report>();
        m_Hero = &AddHero(Middle + Vec3(0, 0, 4));
    }

    /// In the middle, with the hero as its "Target", in the place of the one before.
    void NewOwner() {
        // The tree is a component added to an object that a later entity may get again, so it goes
        // before its owner does.
        if (m_Tree)
            m_Tree->DestroyNow();
        if (m_Owner)
            m_Owner->Despawn();
        m_Owner = &AddEnemy(Middle, Tank);
        m_Owner->AttributeData.AtkRange = 3;
        m_Owner->NormalSkillLevel = m_Owner->InitiativeSkillLevel = 1;
        for (Engine::Transform* part : {m_Owner->RotateTransform(), m_Owner->BodyTransform()})
            part->SetLocalRotation({});
        Board().Set("Target", &m_Hero->GetTransform());
    }

    // `fields` is pasted in as bare JSON members, without outer braces: Task("Wait", R"("a": 1)")
    // gives {"task": "Wait", "fields": {"a": 1}}.
    static std::string Task(std::string_view name, std::string_view fields = {}) {
        return fmt::format(R"({{"task": "{}", "fields": {{{}}}}})", name, fields);
    }
    static std::string Node(std::string_view kind, std::initializer_list<std::string> children, bool dynamic = false) {
        return fmt::format(R"({{"node": "{}", "dynamic": {}, "children": [{}]}})", kind, dynamic,
                           fmt::join(children, ","));
    }

    /// Runs `node` once on `agent`, or for ever.
    void Begin(const std::string& node, bool repeat = false, Engine::SceneObject* agent = nullptr) {
        // If `node` fails, its Sequence fails before the first Report, and the Selector moves on
        // to the second. If it succeeds, the first Report ends with true, so the Selector stops
        // there.
        const std::string root = Node("Selector", {Node("Sequence", {node, Task("Report", R"("Outcome": "success")")}),
                                                   Task("Report", R"("Outcome": "failure")")});
        const std::string text = fmt::format(R"({{"repeat": {}, "root": {}}})", repeat, root);
        if (m_Tree)
            m_Tree->DestroyNow();
        m_Tree = &(agent ? *agent : m_Owner->GetObject()).AddComponent<Engine::TreeOwner>();
        m_Tree->SetTree(std::static_pointer_cast<Engine::BehaviourTree>(
            Engine::TypeOf<Engine::BehaviourTree>().Decode({"Test", text, {}})));
        // Set before Start, so that a task that ends at once does not have its result overwritten.
        m_Tree->Board().Set("Outcome", std::string("running"));
        m_Tree->Start();
    }
    std::string Outcome() const { return m_Tree->Board().Get<std::string>("Outcome"); }
    /// The outcome after at most that long. `m_Ticks` tells how long it took.
    std::string Finish(float seconds = 5) {
        // There are 50 steps to a second, so the default of 5 gives at most 250. On a timeout the
        // result is still "running".
        for (m_Ticks = 0; Outcome() == "running" && m_Ticks < Engine::RoundToInt(seconds * 50); ++m_Ticks)
            Steps();
        return Outcome();
    }
    std::string Do(std::string_view name, std::string_view fields = {}, float seconds = 5) {
        Begin(Task(name, fields));
        return Finish(seconds);
    }

    Engine::Blackboard& Board() const { return *m_Owner->GetComponent<Engine::Blackboard>(); }
    /// From the middle.
    Vec3 Offset() const { return m_Owner->GetTransform().Position() - Middle; }
    bool MoveFlag() const { return m_Owner->GetAnimatorControl()->GetBool("move"); }
    void PlaceHero(Vec3 offset) const { m_Hero->GetTransform().SetPosition(Middle + offset); }

    Entity* m_Hero = nullptr;
    Entity* m_Owner = nullptr;
    Engine::Handle<Engine::TreeOwner> m_Tree;
    int m_Ticks = 0;
};
