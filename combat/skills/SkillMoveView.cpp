/*
 * Moves an entity or a bullet along a direction fixed at the start, with separate speeds for that
 * direction and for the vertical. `InitData` reads the row and colliders and, for a given
 * distance, solves the vertical acceleration that lands the move there. Each `Update` shifts the
 * owner, then changes the speeds, then tests for the end. Entities are swept against obstacles by
 * `GetMovePosition`; anything else moves freely and turns along its path.
 */
#include "combat/skills/SkillMoveView.h"

#include "battle/world/LayerManager.h"
#include "combat/skills/SkillSeconds.h"
#include "engine/core/Assert.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "framework/util/PhysicsUtil.h"
#include "tables/lookups/SkillLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// Column `EndType`; with any other value a move lasts until it is stopped.
enum class EndType { AfterDuration, AtStandstill };

/// Units per second. What the steps' rounding leaves of a speed isn't a speed.
constexpr float Standstill = 0.0001f;
/// How far short of an obstacle an entity stops.
constexpr float Clearance = 0.1f;

LayerMask BlockingMask(int chargeBarrierResult) {
    switch (chargeBarrierResult) {
    case 1: return LayerManager::MoveNoWallNoWaterGroundMask;
    case 2: return LayerManager::MoveContainEntityGroundMask;
    default: return LayerManager::MoveGroundMask;
    }
}

/// Where its turret points, or without one the object itself.
Vec3 AimOf(const Transform& transform) {
    const Transform* turret = transform.FindDescendant("Rotate");
    return (turret ? *turret : transform).Forward();
}

} // namespace

void SkillMoveView::InitData(Transform& owner, SkillMoveOwnerType type, Transform* passer,
                             const SkillMoveBusinessData& data, float targetDis, float amend) {
    // Nothing of the previous move may remain: an owner without a capsule, for one, leaves the
    // capsule fields below unset.
    Clear();
    Owner = &owner;
    m_OwnerType = type;
    Passer = passer;
    Data = &data;
    m_HitMask = BlockingMask(data.ChargeBarrierResult);
    m_CapsuleCollider = owner.GetComponent<CapsuleCollider>();
    m_BoxCollider = owner.GetComponent<BoxCollider>();
    if (const CapsuleCollider* capsule = m_CapsuleCollider.Get()) {
        m_CollierCenter = capsule->Center();
        m_ColliderRadius = capsule->Radius();
        m_ColliderHeight = capsule->Height();
    }

    // A start speed of 10 with an `amend` of 4 gives the root of 25, so 5. An `amend` of 0 or less
    // counts as 1, which keeps the division valid.
    m_Speed = std::sqrt(data.StartSpeed * data.StartSpeed / (amend > 0 ? amend : 1));
    m_FallSpeed = data.StartYspeed;
    m_YASpeed = data.AYspeed;
    // Must follow the speed above, since the time of flight depends on the divided speed.
    if (targetDis != 0 && data.StartYspeed != 0)
        SolveLanding(targetDis);

    m_MoveDirection = Normalized(StartDirection());
    // Flattened after normalising, so a slanted direction covers less ground: (0.6, 0.8, 0)
    // becomes (0.6, 0, 0) and moves at 60% of the speed.
    if (data.OrHorizontal == 1)
        m_MoveDirection.y = 0;
    TARN_ASSERT(IsFinite({m_Speed, m_FallSpeed, m_YASpeed}), data.ID, m_Speed, m_FallSpeed, m_YASpeed, &owner);
}

// Finds the time in which the forward speed covers the distance, then the vertical acceleration
// that brings the owner to height 0 at that time. With speed 10, acceleration 2 and distance 24
// the flight is (14 - 10) / 2 = 2 s; from height 0 with a rise of 5 that gives -20 / 4 = -5.
void SkillMoveView::SolveLanding(float targetDis) {
    const float acceleration = Data->Aspeed;
    // Not a number for a move that stops short of the target.
    const float flight = acceleration != 0
                             ? (std::sqrt(m_Speed * m_Speed + 2 * acceleration * targetDis) - m_Speed) / acceleration
                             : targetDis / m_Speed;
    // Without a usable flight time the row's own `AYspeed` stays in force.
    if (std::isfinite(flight) && flight != 0)
        m_YASpeed = (-2 * Data->StartYspeed * flight - 2 * Owner->Position().y) / (flight * flight);
}

// The result may have any length, as `InitData` normalises it. Directions that need a passer fall
// back to the owner's forward when there is none.
Vec3 SkillMoveView::StartDirection() const {
    const Transform& owner = *Owner;
    const Transform* passer = Passer.Get();
    switch (static_cast<SkillMoveDirection>(Data->Direction)) {
    case SkillMoveDirection::OwnerForward: return AimOf(owner);
    case SkillMoveDirection::OwnerBack: return -AimOf(owner);
    case SkillMoveDirection::PasserForward: return passer ? AimOf(*passer) : owner.Forward();
    case SkillMoveDirection::PasserToOwner: return passer ? owner.Position() - passer->Position() : owner.Forward();
    case SkillMoveDirection::OwnerToPasser: return passer ? passer->Position() - owner.Position() : owner.Forward();
    }
    return owner.Forward();
}

void SkillMoveView::Update() {
    constexpr float dt = Time::FixedDeltaTime;
    Transform* owner = Owner.Get();
    // Completing a move whose owner is gone lets `SkillMoveSystem` clear it.
    if (!owner)
        Completed = true;
    if (Completed)
        return;

    Vec3 displacement = m_MoveDirection * m_Speed * dt + AxisUp * m_FallSpeed * dt;
    if (m_OwnerType == SkillMoveOwnerType::Entity)
        displacement = GetMovePosition(displacement);
    else if (const Vec3 velocity = m_MoveDirection * m_Speed + AxisUp * m_FallSpeed; Normalized(velocity) != Vec3())
        owner->SetForward(velocity);
    owner->SetPosition(owner->Position() + displacement);

    m_Speed += Data->Aspeed * dt;
    // `YSpeedLimit` is a lower bound: at -20 the owner falls no faster than 20.
    m_FallSpeed = std::max(m_FallSpeed + m_YASpeed * dt, Data->YSpeedLimit);
    if (Data->MaxSpeed > 0)
        m_Speed = std::min(m_Speed, Data->MaxSpeed);
    // Applied last, so it wins over `MaxSpeed`. A minimum above `Standstill` also keeps an
    // `AtStandstill` move from ending by itself.
    if (Data->MinSpeed > 0)
        m_Speed = std::max(m_Speed, Data->MinSpeed);

    switch (static_cast<EndType>(Data->EndType)) {
    case EndType::AfterDuration:
        // Tested before the timer grows and after the owner has moved: 0.055 s at a step of 0.02 s
        // moves four times, with the timer at 0, 0.02, 0.04 and 0.06.
        Completed = IsTimeUp(SkillSeconds(Data->Duration) - m_Timer);
        m_Timer += dt;
        break;
    case EndType::AtStandstill: Completed = m_Speed <= Standstill; break;
    }
}

Vec3 SkillMoveView::GetMovePosition(Vec3 displacement) const {
    // Shared by all moves to spare an allocation in each step, so this must not run on two threads
    // or call itself.
    static std::vector<RaycastHit> hits;
    hits.clear();
    const Transform& owner = *Owner;
    const Vec3 direction = Normalized(displacement);
    const float length = glm::length(displacement);
    if (m_CapsuleCollider) {
        const Vec3 centre = owner.Position() + m_CollierCenter;
        const Vec3 half = AxisUp * m_ColliderHeight / 2.0f;
        PhysicsUtil::CapsuleCastAll(centre - half, centre + half, m_ColliderRadius, direction, hits, length, m_HitMask);
    }
    // The x scale serves for all three axes, so an owner with a box needs an even scale.
    if (const BoxCollider* box = m_BoxCollider.Get())
        PhysicsUtil::BoxCastAll(owner.TransformPoint(box->Center()), owner.LocalScale().x * box->Size() / 2.0f,
                                direction, hits, owner.Rotation(), length, m_HitMask);

    // What the cast starts inside of, which it reports at the point zero, doesn't hold the mover back.
    std::erase_if(
        hits, [&](const RaycastHit& hit) { return &hit.Collider->GetTransform() == &owner || hit.Point == Vec3(); });
    // Also the way out for an owner without either collider, which nothing holds back.
    if (hits.empty())
        return displacement;
    // With the nearest hit at 0.5 the owner moves 0.4; at 0.05 it stays put rather than backing
    // off. The whole displacement is cut, vertical part included, so there is no sliding along an
    // obstacle.
    return direction * std::max(std::ranges::min(hits, {}, &RaycastHit::Distance).Distance - Clearance, 0.0f);
}
