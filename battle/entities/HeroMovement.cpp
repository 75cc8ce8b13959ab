// How heroes move: the main hero under the joystick, the others in formation around it.
#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/state/BattleCommandEvent.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "battle/world/LayerManager.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "engine/core/Assert.h"
#include "engine/paths/PathAgent.h"
#include "engine/physics/Physics.h"
#include "framework/commands/CommandChannel.h"
#include "framework/timers/TimersManager.h"
#include "framework/util/GameConst.h"
#include "presentation/field/AnimatorConst.h"
#include "presentation/field/VariableJoystick.h"

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace {

/// A follower this near to its place only copies the main hero's move.
constexpr float FollowStopDistance = 0.3f;
/// How much faster than the main hero a follower catches up.
constexpr float CatchUpFactor = 2;
/// The share of the way to its new heading that a hull turns in a second.
constexpr float BodyTurnSpeed = 10;
/// Seconds; a trail that is on during the jump to the start point would be drawn across the map.
constexpr float TrailDelay = 0.1f;

/// A cast answers for an obstacle that it starts in with a normal against the move, whichever way that goes. This one
/// shows the shortest way out.
Vec3 NormalInside(const Collider& obstacle, Vec3 position) {
    const Bounds bounds = obstacle.GetBounds();
    const std::pair<float, Vec3> sides[] = {{position.x - bounds.Min.x, {-1, 0, 0}},
                                            {bounds.Max.x - position.x, {1, 0, 0}},
                                            {position.z - bounds.Min.z, {0, 0, -1}},
                                            {bounds.Max.z - position.z, {0, 0, 1}}};
    return std::ranges::min(sides, {}, &std::pair<float, Vec3>::first).second;
}

} // namespace

void HeroEntity::InitJoystick() {
    UnbindJoystick();
    m_JoyStick = GameNode::JoyStick();
    if (!m_JoyStick)
        return;
    m_JoyStick->OnMoveStart.Add({this, &HeroEntity::OnMoveStart});
    m_JoyStick->OnMoveSpeed.Add({this, &HeroEntity::OnMove});
    m_JoyStick->OnMoveEnd.Add({this, &HeroEntity::OnMoveEnd});
}

void HeroEntity::UnbindJoystick() {
    if (!m_JoyStick)
        return;
    m_JoyStick->OnMoveStart.Remove({this, &HeroEntity::OnMoveStart});
    m_JoyStick->OnMoveSpeed.Remove({this, &HeroEntity::OnMove});
    m_JoyStick->OnMoveEnd.Remove({this, &HeroEntity::OnMoveEnd});
}

void HeroEntity::OnMoveStart() {
    if (EntityAIPath && EntityAIPath->Moving)
        HaltAgent();
    if (!CanSteer())
        return;
    Events().Dispatch(BattleCommandEvent::HeroMoveStart, this);
    if (IsMainHero())
        ++Battle().ControlTimes;
    m_IsMoving = true;
    SetAnimatorBool(AnimatorConst::Bool_Move, true);
    PlayMoveSound(true);
    PlayIdleSound(false);
}

void HeroEntity::OnMove(Vec2 direction) {
    if (!CanSteer()) {
        PlayMoveSound(false);
        m_IsMoving = false;
        return;
    }
    if (IsMainHero())
        m_JoystickDirection = direction;
    if (!AttackingEnemy() && LockTarget && RotateTransform() && BodyTransform())
        RotateTransform()->SetLocalRotation(BodyTransform()->LocalRotation());
}

void HeroEntity::OnMoveEnd() {
    m_IsMoving = false;
    PlayMoveSound(false);
    m_JoystickDirection = {};
    SetAnimatorBool(AnimatorConst::Bool_Move, false);
    Events().Dispatch(BattleCommandEvent::HeroMoveStop, this);
    if (!AttackingEnemy() && IsInPlay())
        PlayIdleSound(true);
}

void HeroEntity::OnHeroMove(Vec3 move, Quat rotation) {
    if (IsMainHero())
        return;
    m_MainHeroMoveDir = move;
    m_MainHeroMoveQua = rotation;
}

float HeroEntity::MoveSpeed() const {
    return AttributeData.TotalMoveSpeed();
}

void HeroEntity::Move(float deltaTime) {
    if (IsMainHero()) {
        if (m_IsMoving)
            MoveAsMainHero(deltaTime);
    } else if (m_IsMoving) {
        MoveAsFollower(deltaTime);
    } else {
        ReturnToFormation();
    }
}

void HeroEntity::MoveAsMainHero(float deltaTime) {
    const Vec3 direction = Normalized({m_JoystickDirection.x, 0, m_JoystickDirection.y});
    const float angle = AngleBetween(AxisForward, direction);
    const Quat heading = AngleAxis(direction.x < 0 ? -angle : angle, AxisUp);
    const float speed = MoveSpeed();
    const Vec3 step =
        GetMoveDistance({direction.x * speed * deltaTime, 0, direction.z * speed * deltaTime * GameLogic::Hight_Fix});
    TARN_ASSERT(IsFinite(step), step, this);
    Post<HeroMoveSignal>(step, heading);
    GetTransform().SetPosition(GetTransform().Position() + step);
    TurnBody(heading, deltaTime);
}

void HeroEntity::MoveAsFollower(float deltaTime) {
    const Vec3 position = GetTransform().Position();
    Vec3 toSlot = FollowPos() - position;
    toSlot.y = 0;

    Vec3 step;
    if (glm::length(toSlot) <= FollowStopDistance) {
        step = GetMoveDistance(m_MainHeroMoveDir);
    } else {
        CastCapsule(toSlot, GetTransform().LocalScale().x, m_Hits);
        step = m_Hits.empty() ? Normalized(toSlot) * CatchUpFactor * MoveSpeed() * deltaTime
                              : GetMoveDistance(CatchUpFactor * m_MainHeroMoveDir);
    }
    TARN_ASSERT(IsFinite(step), step, this);
    GetTransform().SetPosition(position + step);
    TurnBody(m_MainHeroMoveQua, deltaTime);
}

void HeroEntity::ReturnToFormation() {
    PathAgent* agent = EntityAIPath.Get();
    if (!agent)
        return;
    const Vec3 slot = FollowPos();
    const bool isAway = ZorTransformExtention::DistanceXZ(GetTransform(), slot) > FollowStopDistance * 0.5f;
    if (isAway && !agent->Moving) {
        agent->SetSearching(true);
        agent->Moving = true;
        agent->MaxSpeed = CatchUpFactor * MoveSpeed();
        agent->EndReachedDistance = FollowStopDistance * 0.25f;
        agent->SlowdownDistance = FollowStopDistance;
        agent->SetDestination(slot);
        SetAnimatorBool(AnimatorConst::Bool_Move, true);
    } else if (!isAway && agent->Moving) {
        HaltAgent();
        SetAnimatorBool(AnimatorConst::Bool_Move, false);
    }
}

Vec3 HeroEntity::FollowOffset() const {
    return FollowOffset(EntityMgr().GetSelfGroupCount(EntityType::Hero), EntityMgr().GetEntityIndexInGroup(this));
}

Vec3 HeroEntity::FollowOffset(int teamSize, int index) {
    TARN_ASSERT(index < teamSize, index, teamSize); // -1 for one that a script has taken off the registry
    if (teamSize == 2 && index == 1)
        return GameConst::SubHeroOffset_2_2;
    if (teamSize == 3 && index > 0)
        return index == 1 ? GameConst::SubHeroOffset_3_2 : GameConst::SubHeroOffset_3_3;
    return {};
}

Vec3 HeroEntity::FollowPos() const {
    const Vec3 own = GetTransform().Position();
    if (IsMainHero())
        return own;
    const Transform* leader = GameNode::MainHero();
    const Vec3 slot = CommonUtility::GetNearestPostion(leader ? leader->Position() + FollowOffset() : own);
    return slot == Vec3(0) && leader ? leader->Position() : slot;
}

Vec3 HeroEntity::GetMoveDistance(Vec3 move) {
    CastCapsule(move, GetTransform().LocalScale().x, m_Hits);
    for (const RaycastHit& hit : m_Hits) {
        const bool isInside = hit.Distance == 0 && hit.Point == Vec3(0);
        const Vec3 normal = isInside ? NormalInside(*hit.Collider, GetTransform().Position()) : hit.Normal;
        if (isInside && glm::dot(move, normal) > 0)
            continue; // a slide round a corner may end in it, and must not end there for good
        const float acrossX = std::abs(normal.x);
        const float acrossZ = std::abs(normal.z);
        // On an exact corner the larger part of the move survives.
        const bool blocksX = acrossX != acrossZ ? acrossX > acrossZ : std::abs(move.x) <= std::abs(move.z);
        (blocksX ? move.x : move.z) = 0;
    }
    return move;
}

void HeroEntity::TurnBody(Quat rotation, float deltaTime) {
    if (Transform* body = BodyTransform())
        body->SetLocalRotation(Slerp(body->LocalRotation(), rotation, deltaTime * BodyTurnSpeed));
}

// Walls keep a hero on the map, so that it can reach the door; only one that has sunk is put back inside.
void HeroEntity::CheckPlayerPos() {
    Transform& transform = GetTransform();
    if (transform.Rotation() != Quat(1, 0, 0, 0))
        transform.SetRotation({1, 0, 0, 0});
    if (const Vec3 position = transform.LocalPosition(); position.y < 0) {
        transform.SetLocalPosition({position.x, 0, position.z});
        ClampToMap(CapsuleRadius());
    }
}

void HeroEntity::ResetPos() {
    if (GameNode::PlayerBronPos)
        GetTransform().SetPosition(GameNode::PlayerBronPos->Position() + FollowOffset());
    m_CaclTimer = LongAgo;
    TimersManager::Delay(*this, TrailDelay, {this, &HeroEntity::ShowTailEffect}, TIME::UNSCALED_DELTA_TIME);
    Post<GamePlayerPositionChangeSignal>();
}
