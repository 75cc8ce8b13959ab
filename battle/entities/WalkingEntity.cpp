/*
 * Gives walking entities their path agent, their behaviour tree and their bounds. Components are
 * taken from the template where it has them and added otherwise. `OnAwake` sets up the path
 * components once, while `PrepareAgent` rebinds and resets the agent for each life and must come
 * after the attributes. `GiveTree` decides whether a reused object may keep its tree; `EnableBT`
 * then starts or stops it.
 */
#include "battle/entities/WalkingEntity.h"

#include "battle/world/LayerManager.h"
#include "battle/world/MapManager.h"
#include "combat/attributes/AttributeConst.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/paths/LocalAvoidance.h"
#include "engine/paths/PathAgent.h"
#include "engine/trees/TreeOwner.h"
#include "framework/resources/LoadIfKnown.h"
#include "framework/util/PhysicsUtil.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// On an object whose tree came from a table row, and not from its template.
struct GivenTree : Component {
    // `GiveTree` compares this with the name it is asked for, to tell whether a reused object
    // carries the wrong tree.
    std::string AssetName;
};

/// The share of the way to the hull's heading that the turret makes up in a second.
constexpr float TurretCatchUp = 5;

} // namespace

// Only components added here are recorded in `m_OwnComponents`; those that the template brought
// are not.
template <class T>
T& WalkingEntity::TakeComponent() {
    if (T* present = GetComponent<T>())
        return *present;
    T& added = GetObject().AddComponent<T>();
    m_OwnComponents.emplace_back(&added);
    return added;
}

void WalkingEntity::OnAwake() {
    Entity::OnAwake();
    EntitySeeker = &TakeComponent<PathSeeker>();
    EntityAIPath = &TakeComponent<PathAgent>();
    SimpleModifier = &TakeComponent<PathSmoother>();
    // Without gravity the agent doesn't pull the entity down.
    EntityAIPath->Gravity = {};
    EntityAIPath->NextWaypointDistance = 0.2f;
    SimpleModifier->MaxSegmentLength = 0.4f;
}

void WalkingEntity::PrepareAgent() {
    PathAgent* agent = EntityAIPath.Get();
    if (!agent)
        return;
    // An object that is used again may still be bound, and a second binding would turn the turret
    // twice per move.
    UnbindAgent();
    agent->OnMove.Add({this, &WalkingEntity::OnAstarMove});
    // A copy of the present speed: a later change of the attribute doesn't reach the agent through
    // this line.
    agent->MaxSpeed = AttributeData.TotalMoveSpeed();
    agent->RepathInterval = 0.2f;
    agent->SetSearching(false);
    agent->Moving = false;
    agent->SlowdownDistance = 4;
    agent->EndReachedDistance = 2;
}

void WalkingEntity::UnbindAgent() {
    if (EntityAIPath)
        EntityAIPath->OnMove.Remove({this, &WalkingEntity::OnAstarMove});
}

// The listener stays bound, so the agent can be set going again without `PrepareAgent`. Each
// component is checked by itself, as either may be gone.
void WalkingEntity::HaltAgent() {
    if (EntitySeeker)
        EntitySeeker->CancelCurrentPathRequest();
    if (PathAgent* agent = EntityAIPath.Get()) {
        agent->SetSearching(false);
        agent->Moving = false;
    }
}

// Needs `ActorData` whenever there is a seeker. Other values of `PosType` leave the mask as it
// was.
void WalkingEntity::ChooseGraph() {
    if (!EntitySeeker)
        return;
    if (ActorData->PosType == AttributeConst::GroundNpc)
        EntitySeeker->GraphMask = {"Land"};
    else if (ActorData->PosType == AttributeConst::AirNpc)
        EntitySeeker->GraphMask = {"Fly"};
}

void WalkingEntity::AvoidOthers(std::optional<int> avoidedLayers) {
    LocalAvoidance& avoidance = TakeComponent<LocalAvoidance>();
    avoidance.Layer = 1;
    // Without a value the component keeps its present layers.
    avoidance.AvoidedLayers = avoidedLayers.value_or(avoidance.AvoidedLayers);
    avoidance.AgentTimeHorizon = 0.6f;
    avoidance.ObstacleTimeHorizon = 0.2f;
}

// Each call closes a fixed share of the remaining angle, so the swing slows as it nears the hull.
// At a fixed step of 0.02 s the share is 0.1: a gap of 90 degrees shrinks to 81, then to 72.9.
void WalkingEntity::OnAstarMove() {
    Transform* turret = RotateTransform();
    const Transform* hull = BodyTransform();
    if (turret && hull)
        turret->SetLocalRotation(
            Slerp(turret->LocalRotation(), hull->LocalRotation(), Time::FixedDeltaTime * TurretCatchUp));
}

void WalkingEntity::CastCapsule(Vec3 move, float widthScale, std::vector<RaycastHit>& hits) const {
    // Cleared before the check, so that without a capsule the caller finds no hits instead of
    // those of an earlier cast.
    hits.clear();
    const CapsuleCollider* capsule = GetCapsuleCollider();
    if (!capsule)
        return;
    // With the centre at height 1.5 and a height of 3 this is the entity's own position, and the
    // other end lies 3 above it. The offset isn't turned with the entity.
    const Vec3 bottom = GetTransform().Position() + capsule->Center() - AxisUp * capsule->Height() * 0.5f;
    PhysicsUtil::CapsuleCastAll(bottom, bottom + AxisUp * capsule->Height(), capsule->Radius() * widthScale,
                                Normalized(move), hits, glm::length(move), LayerManager::MoveGroundMask);
}

void WalkingEntity::ClampToMap(float margin) {
    const MapManager& map = InjectorFactory::Get<MapManager>();
    const Vec3 position = GetTransform().LocalPosition();
    // Not `std::clamp`: on a map narrower than the body the bounds cross.
    const Vec3 inside{std::min(std::max(position.x, map.Left() + margin), map.Right() - margin), position.y,
                      std::max(std::min(position.z, map.Top() - margin), map.Bottom() + margin)};
    // The transform is written only when the position really changes.
    if (inside != position)
        GetTransform().SetLocalPosition(inside);
}

// An owner that is added here neither starts nor stops by itself, and ticks in the fixed step.
WalkingEntity::TreeLoad WalkingEntity::GiveTree(std::string_view assetName) {
    TreeOwner& owner = TakeComponent<TreeOwner>();
    TakeComponent<Blackboard>();
    m_BehaviourTree = &owner;
    // Actors with different trees may share a template, and so a pooled object.
    if (const auto* given = GetComponent<GivenTree>(); given && given->AssetName != assetName)
        owner.SetTree(nullptr);
    // This also covers a tree that came with the template: it carries no `GivenTree`, so it stays
    // whatever name was asked for.
    if (owner.HasTree())
        return TreeLoad::Kept;
    auto tree = assetName.empty() ? nullptr : LoadIfKnown<BehaviourTree>(assetName);
    if (!tree)
        return TreeLoad::Missing;
    // The name is noted only once the tree has loaded, so after a failure a later call tries
    // again.
    GetObject().GetOrAddComponent<GivenTree>().AssetName = assetName;
    owner.SetTree(std::move(tree));
    owner.Initialise();
    return TreeLoad::Loaded;
}

void WalkingEntity::AddTreeVariables() {
    // Static, so the keys are built once and shared by all walking entities.
    static const BlackboardKey Target("Target"), SkillId("SkillId"), Destination("Destination");
    Blackboard& board = TakeComponent<Blackboard>();
    board.Add<Transform*>(Target);
    board.Add<int>(SkillId);
    board.Add<Vec3>(Destination);
}

TreeOwner* WalkingEntity::GetTreeOwner() const {
    return m_BehaviourTree.Get();
}

// Without a tree this does nothing, so clean-up code may call it unchecked.
void WalkingEntity::EnableBT(bool enable) {
    if (!m_BehaviourTree)
        return;
    if (enable)
        m_BehaviourTree->Start();
    else
        m_BehaviourTree->Stop();
}

// Starts through the virtual `EnableBT`, so a subclass's own preparations run too. A running tree
// is left alone and not started afresh.
void WalkingEntity::RunTree() {
    if (m_BehaviourTree && !m_BehaviourTree->IsRunning())
        EnableBT(true);
}

void WalkingEntity::Describe(TypeBuilder<WalkingEntity>& type) {
    type.Base<Entity>().Method("EnableBT", &WalkingEntity::EnableBT);
}
