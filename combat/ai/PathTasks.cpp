// The actions that walk with the owner's path agent, and the one that picks a point for them. Those that walk fail
// until the map's graph has been scanned.

#include "battle/state/BattleManager.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameNode.h"
#include "battle/world/MapManager.h"
#include "battle/world/PathFindingManager.h"
#include "battle/world/Quiltmap.h"
#include "combat/ai/TaskBase.h"
#include "combat/ai/TaskTypes.h"
#include "combat/skills/Ability.h"
#include "combat/skills/AbilitySystem.h"
#include "combat/skills/Facing.h"
#include "engine/core/Time.h"
#include "engine/paths/PathAgent.h"
#include "engine/paths/PathScanner.h"
#include "framework/core/InjectorFactory.h"

using namespace Engine;
using namespace LumoFramework;

enum class PathType {
    /// With the path agent.
    Linear,
    /// From cell to cell, never diagonally.
    Cross,
};

namespace {

/// This near to a point counts as being there.
constexpr float ArrivalDistance = 0.2f;
// How far from the end of its way the agent begins to brake.
constexpr float SlowdownAtPoint = 0.4f;
constexpr float SlowdownAtRange = 1;
constexpr float SlowdownInChase = 1.3f;

/// On the graph that the walker's seeker uses: that of its mask, or without one the first.
std::optional<NearestNode> NodeNear(Vec3 point, const Entity& walker) {
    PathScanner* scanner = PathScanner::Active();
    if (!scanner || scanner->Graphs().empty())
        return std::nullopt;
    if (walker.EntitySeeker && !walker.EntitySeeker->GraphMask.empty())
        return scanner->Nearest(point, walker.EntitySeeker->GraphMask);
    return scanner->Nearest(point, {&scanner->Graphs().front().Name, 1});
}

Vec3 WalkablePointNear(Vec3 point, const Entity& walker) {
    const std::optional<NearestNode> node = NodeNear(point, walker);
    return node ? node->Point : point;
}

/// On a free cell between two rings of cells; `centre` itself when there is none.
Vec3 RandomPointAround(Vec3 centre, int min, int max, const Entity& walker) {
    const Vec3 point = CommonUtility::GetRandomRoundEmptyCell(centre, min, max, /*canMove=*/false,
                                                              walker.CapsuleRadius(), /*containPos=*/false);
    return point == centre ? centre : WalkablePointNear(point, walker);
}

} // namespace

/// Switches the agent and the flag "move" on, and off again when it stops or pauses.
class PathAction : public ActionBase {
protected:
    struct Walk {
        Vec3 Destination;
        float EndReachedDistance = ArrivalDistance;
        float SlowdownDistance = SlowdownAtPoint;
    };

    bool MayMove() const { return m_Entity && Battle().ScanAStarFinished; }
    /// Throws for an owner without one; `StartAgent` has failed the action then.
    PathAgent& Walker() const { return *m_Entity->EntityAIPath; }

    void StartAgent(const Walk& walk, float speed) {
        if (!m_Entity->EntityAIPath)
            return Fail();
        Drive();
        PathAgent& agent = Walker();
        agent.MaxSpeed = speed;
        agent.EndReachedDistance = walk.EndReachedDistance;
        agent.SlowdownDistance = walk.SlowdownDistance;
        agent.SetDestination(walk.Destination);
    }

    /// Succeeds at once when the owner is there already.
    void WalkTo(const Walk& walk) {
        if (DistanceTo(walk.Destination) < walk.EndReachedDistance)
            Succeed();
        else
            StartAgent(walk, SpeedOr());
    }

    /// Also undoes what a stun or another task has switched off.
    void Drive() {
        if (PathAgent* agent = m_Entity->EntityAIPath.Get()) {
            m_Entity->AgentHolder = this;
            agent->SetSearching(true);
            agent->Moving = true;
        }
        HoldMoveFlag();
    }

    /// One update of the way to something that moves. The agent keeps its path while the point stays the same.
    void Follow(Vec3 point) {
        Walker().SetDestination(point);
        if (Walker().ReachedDestination())
            Succeed();
        else
            Drive();
    }

    /// One update of the way to a fixed point.
    void WatchArrival() {
        Walker().MaxSpeed = SpeedOr();
        if (Walker().ReachedDestination())
            Succeed();
    }

private:
    void Halt() {
        if (!m_Entity)
            return;
        if (PathAgent* agent = m_Entity->EntityAIPath.Get(); agent && !IsHeldByAnother(m_Entity->AgentHolder)) {
            if (m_Entity->EntitySeeker)
                m_Entity->EntitySeeker->CancelCurrentPathRequest();
            agent->SetSearching(false);
            agent->Moving = false;
        }
        ReleaseMoveFlag();
    }

    void OnStop(bool) final { Halt(); }
    void OnPause() final { Halt(); }
    void OnResume() final {
        if (m_Entity)
            Drive();
    }
};

/// A walk without a time limit, which therefore fails when its point is cut off.
class WalkToPointAction : public PathAction {
    void OnUpdate() final {
        WatchArrival();
        if (Walker().IsCutOff())
            Fail();
    }
};

/// Follows "Target". Succeeds there, or when its time is up.
class Action_ChaseTarget final : public PathAction {
public:
    static void Describe(TypeBuilder<Action_ChaseTarget>& type) {
        type.Base<ActionBase>()
            .Field("m_PathType", &Action_ChaseTarget::m_PathType)
            .Field("MoveSpeed", &Action_ChaseTarget::MoveSpeed)
            .Field("MaxTime", &Action_ChaseTarget::MaxTime)
            .Field("StopDistance", &Action_ChaseTarget::StopDistance);
    }
    std::string info() const override { return "追击目标"; } // chase the target

private:
    /// Seconds between two grid searches.
    static constexpr float RePathTime = 0.2f;

    void OnExecute() override {
        m_Target = Target();
        if (!MayMove() || !m_Target)
            return Fail();
        if (Read(m_PathType) == PathType::Cross) {
            HoldMoveFlag();
            PlanCross();
        } else if (DistanceTo(m_Target->Position()) < ArrivalDistance) {
            Succeed();
        } else {
            StartAgent({m_Target->Position(), Read(StopDistance), SlowdownInChase}, SpeedOr(Read(MoveSpeed)));
        }
    }

    void OnUpdate() override {
        if (!m_Target)
            return Fail();
        if (ElapsedTime() >= Read(MaxTime))
            return Succeed();
        const float speed = SpeedOr(Read(MoveSpeed));
        if (Read(m_PathType) == PathType::Cross)
            return StepCross(speed);
        Walker().MaxSpeed = speed;
        Follow(m_Target->Position());
    }

    void PlanCross() {
        const Vec3 goal = m_Target->Position();
        const std::vector<Vec3>& path = InjectorFactory::Get<PathFindingManager>().FindPath(
            Position(), goal, AStarPathType::CrossShape, /*fly=*/false);
        if (path.empty())
            return Succeed();
        m_Direction = Normalized((path.size() == 1 ? goal : path[1]) - Position());
        m_Destination = goal;
    }

    void StepCross(float speed) {
        MoveBy(m_Direction * speed * Time::FixedDeltaTime);
        FaceAlong(*m_Entity, m_Direction);
        if (glm::distance(Position(), m_Destination) <= ArrivalDistance)
            return Succeed();
        if (IsTimeUp(RePathTime - m_RePathtimer)) {
            PlanCross();
            m_RePathtimer -= RePathTime;
        }
        m_RePathtimer += Time::FixedDeltaTime;
    }

    TaskParameter<PathType> m_PathType;
    /// Units a second; 0 or less for the owner's own.
    TaskParameter<float> MoveSpeed{-1, {}};
    /// Seconds.
    TaskParameter<float> MaxTime{2, {}};
    /// For `Linear` only.
    TaskParameter<float> StopDistance{1, {}};

    LifeHandle<Transform> m_Target;
    /// Runs on from one chase to the next.
    float m_RePathtimer = 0;
    Vec3 m_Direction;
    /// Where the target was at the last grid search.
    Vec3 m_Destination;
};

/// Walks to where the main hero stands at the start.
class Action_ChaseHero final : public WalkToPointAction {
public:
    static void Describe(TypeBuilder<Action_ChaseHero>& type) {
        type.Base<ActionBase>().Field("StopDistance", &Action_ChaseHero::StopDistance);
    }
    std::string info() const override { return "追击目标"; } // chase the target

private:
    void OnExecute() override {
        const Transform* hero = GameNode::MainHero();
        if (!MayMove() || !hero)
            return Fail();
        WalkTo({hero->Position(), StopDistance, SlowdownInChase});
    }

    float StopDistance = 2.5f;
};

/// Follows "Target" until the owner's normal or initiative skill reaches it. Fails when no way leads there.
class Action_MoveToAttackRange final : public PathAction {
public:
    static void Describe(TypeBuilder<Action_MoveToAttackRange>& type) {
        type.Base<ActionBase>().Field("SkillType", &Action_MoveToAttackRange::SkillType);
    }
    std::string info() const override { return "移动到攻击范围内"; } // move into attack range

private:
    void OnExecute() override {
        m_Target = Target();
        if (!MayMove() || !m_Target)
            return Fail();
        m_TargetEntity = TargetEntity();
        ChooseAbility();
        if (!m_Ability)
            return Fail();
        m_AttackRange = static_cast<float>(m_Ability->Range()) - ArrivalDistance;
        if (IsInRange())
            return Succeed();
        // The first update would fail too, but by then a task that runs below this one would have lost its way.
        if (!CanReachTarget())
            return Fail();
        StartAgent({m_Target->Position(), m_AttackRange, SlowdownAtRange}, SpeedOr());
    }

    void OnUpdate() override {
        if (!CanReachTarget())
            return Fail();
        Walker().MaxSpeed = SpeedOr();
        Walker().SetDestination(m_Target->Position());
        if (IsInRange())
            return Succeed();
        Follow(m_Target->Position());
    }

    void ChooseAbility() {
        const AbilitySystem* abilities = Abilities();
        if (Read(SkillType) == AbilityType::Normal)
            m_Ability = abilities ? abilities->GetNormalAbility(m_Entity->NormalSkillLevel) : nullptr;
        else if (Read(SkillType) == AbilityType::Initiative)
            m_Ability = abilities ? abilities->GetInitiativeAbility(m_Entity->InitiativeSkillLevel) : nullptr;
    }

    bool IsInRange() const { return DistanceTo(m_Target->Position()) < m_AttackRange; }

    bool CanReachTarget() const {
        if (!m_Target || (m_TargetEntity && m_TargetEntity->Dead))
            return false;
        const std::optional<NearestNode> there = NodeNear(m_Target->Position(), *m_Entity);
        const std::optional<NearestNode> here = NodeNear(Position(), *m_Entity);
        return there && here && PathScanner::Active()->Connected(*there, *here);
    }

    TaskParameter<AbilityType> SkillType{AbilityType::Normal, {}};

    Handle<Ability> m_Ability;
    LifeHandle<Transform> m_Target;
    LifeHandle<Entity> m_TargetEntity;
    float m_AttackRange = 0;
};

/// Walks to a cell of the map, or to "Destination".
class Action_MoveToPosition final : public WalkToPointAction {
public:
    static void Describe(TypeBuilder<Action_MoveToPosition>& type) {
        type.Base<ActionBase>()
            .Field("Position", &Action_MoveToPosition::m_Cell)
            .Field("UseRandomPosition", &Action_MoveToPosition::UseRandomPosition);
    }
    std::string info() const override { return "移动到目标点"; } // move to the point

private:
    void OnExecute() override {
        if (!MayMove())
            return Fail();
        if (Read(UseRandomPosition))
            return WalkTo({Destination()});
        const Quiltmap* map = GameNode::QmCreator();
        if (!map)
            return Fail();
        const Rect area = InjectorFactory::Get<MapManager>().MapRect;
        const Vec2Int lowest(area.Min());
        const Vec2Int cell = glm::clamp(lowest + Read(m_Cell), lowest, Vec2Int(area.Max()));
        WalkTo({WalkablePointNear(map->GetWorldPosition(cell), *m_Entity)});
    }

    /// Counted from the map's lower corner, and kept inside the map.
    TaskParameter<Vec2Int> m_Cell;
    /// Go to "Destination" instead.
    TaskParameter<bool> UseRandomPosition;
};

/// Walks to a random free cell near the owner. Succeeds there, or when its time is up.
class Action_Patrol final : public PathAction {
public:
    static void Describe(TypeBuilder<Action_Patrol>& type) {
        type.Base<ActionBase>()
            .Field("Min", &Action_Patrol::Min)
            .Field("Max", &Action_Patrol::Max)
            .Field("MaxTime", &Action_Patrol::MaxTime);
    }
    std::string info() const override {
        // Pick a point at random between the two rings of cells.
        return fmt::format("从周围第{0}圈格子到第\n{1}圈格子之间随机选点", TextOf(Min), TextOf(Max));
    }

private:
    void OnExecute() override {
        if (!MayMove())
            return Fail();
        WalkTo({RandomPointAround(Position(), Read(Min), Read(Max), *m_Entity)});
    }

    void OnUpdate() override {
        WatchArrival();
        if (ElapsedTime() >= Read(MaxTime))
            Succeed();
    }

    // The cell is more than `Min` and at most `Max` cells away.
    TaskParameter<int> Min;
    TaskParameter<int> Max;
    /// Seconds.
    TaskParameter<float> MaxTime{2, {}};
};

/// Walks straight away from "Target". Fails when that is far enough already.
class Action_Flee final : public WalkToPointAction {
public:
    static void Describe(TypeBuilder<Action_Flee>& type) {
        type.Base<ActionBase>()
            .Field("StartFleeDistance", &Action_Flee::StartFleeDistance)
            .Field("FleeDistance", &Action_Flee::FleeDistance);
    }
    std::string info() const override { return "远离目标"; } // get away from the target

private:
    void OnExecute() override {
        const Transform* target = Target();
        if (!MayMove() || !target || DistanceTo(target->Position()) >= Read(StartFleeDistance))
            return Fail();
        const Vec3 away = Position() + Read(FleeDistance) * Normalized(Position() - target->Position());
        StartAgent({WalkablePointNear(away, *m_Entity)}, SpeedOr());
    }

    TaskParameter<float> StartFleeDistance{3, {}};
    /// How far it runs.
    TaskParameter<float> FleeDistance{1, {}};
};

/// Writes a random free cell's point to "Destination".
class Action_RandomPosition final : public ActionBase {
public:
    static void Describe(TypeBuilder<Action_RandomPosition>& type) {
        type.Base<ActionBase>()
            .Field("TargetPos", &Action_RandomPosition::TargetPos)
            .Field("Min", &Action_RandomPosition::Min)
            .Field("Max", &Action_RandomPosition::Max);
    }
    std::string info() const override { return "随机选点"; } // pick a point at random

private:
    void OnExecute() override {
        const Transform* centre = !m_Entity ? nullptr : Read(TargetPos) ? Target() : &Root();
        if (!centre)
            return Fail();
        Board().Set(TreeVariables::Destination, RandomPointAround(centre->Position(), Read(Min), Read(Max), *m_Entity));
        Succeed();
    }

    /// Around "Target" instead of the owner.
    TaskParameter<bool> TargetPos;
    // The cell is more than `Min` and at most `Max` cells away.
    TaskParameter<int> Min;
    TaskParameter<int> Max;
};

void RegisterPathTasks() {
    DescribeEnum<PathType>({{"Linear", PathType::Linear}, {"Cross", PathType::Cross}});
    Register<Action_ChaseTarget, Action_ChaseHero, Action_MoveToAttackRange, Action_MoveToPosition, Action_Patrol,
             Action_Flee, Action_RandomPosition>();
}
