/*
 * Finds victims by testing positions against an area rather than by collider contact. Each fixed
 * step tracks the target, attacks, tests for walls and moves, in that order. An attack gathers
 * candidates, orders them, keeps those that pass Qualifies up to the row's limit, and damages
 * them. The list m_DamageEntity links one volley to the next: IntervalAttack adds to it, Attack
 * runs it down and Qualifies reads it. Damage can end the bullet midway, so a Flight taken
 * beforehand is asked before going on.
 */
#include "combat/bullets/SkillBulletType1View.h"

#include "battle/entities/Entity.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/LayerManager.h"
#include "combat/damage/EntityHealth.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "combat/skills/SkillSeconds.h"
#include "engine/core/Time.h"
#include "framework/util/LoggerHelper.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"
#include "tables/lookups/SkillLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// The values of the columns `RangeType`, `OrDetectTarget` and `HitTargetOrder`.
enum Shape { Circle = 1, Sector = 2, Rectangle = 3 };
// OnTimer gives the whole bullet one clock. DelayPerVictim tests the area at each step and rests
// each victim separately. Any other value also attacks at each step, but records no delay.
enum Rhythm { OnTimer = 0, DelayPerVictim = 1 };
enum Order { Shuffled = 0, LeastHealth = 1, LeastRatio = 2, MostHealth = 3, MostRatio = 4 };

/// Equal ones keep their order, and nothing is allocated.
template <class Before, class Key>
void SortByHealth(std::vector<Entity*>& entities, Before before, Key key) {
    // Going through std::invoke lets the key be a pointer to a member, such as
    // &EntityHealth::CurHP. Each entity must have an EntityHealth, as it is dereferenced here.
    const auto keyOf = [&](const Entity* entity) { return std::invoke(key, *entity->GetEntityHealth()); };
    // An insertion sort: upper_bound finds the place behind equal keys, and rotate moves the
    // entity there. With least first, 30, 10, 20 becomes 10, 30, 20 and then 10, 20, 30.
    for (auto next = entities.begin(); next != entities.end(); ++next)
        std::rotate(std::ranges::upper_bound(entities.begin(), next, keyOf(*next), before, keyOf), next, next + 1);
}

/// The sign tells on which side of the line from `p0` to `p2` the point `p1` lies.
float Multiply(Vec3 p1, Vec3 p2, Vec3 p0) {
    // Works on x and z alone. With p0 at (0, 0) and p2 at (0, 1), a point at (1, 0) gives 1, one
    // at (-1, 0) gives -1, and one on the line gives 0.
    return (p1.x - p0.x) * (p2.z - p0.z) - (p2.x - p0.x) * (p1.z - p0.z);
}

} // namespace

bool SkillBulletType1View::OnInit() {
    m_BulletData = Tables::Row<SkillBulletType1BusinessDataList>(m_CommonData->ID);
    if (!m_BulletData || !ReadShape())
        return false;
    const SkillBulletType1BusinessData& row = *m_BulletData;
    m_DamageEntity.clear();
    // A negative HitInterval takes the interval from the attack speed that came with the bullet's
    // origin.
    m_DamageInterval = row.HitInterval < 0 ? m_Origin.Attributes.TotalAttackSpeed() : SkillSeconds(row.HitInterval);
    // Starts at 0, not at the interval, so that the first volley needn't wait for one.
    m_DamageIntervalTimer = 0;
    PrepareMove(row.MoveID);
    StartTracking(row.TrackingNum);
    StartMove(DistanceToTarget());
    // Narrowed to the map's layers: entities are found by the area test, so the sweep mustn't stop
    // at them.
    m_HitMask = BulletPhysics::HitMask(row.HitWallResult == 1, row.HitBarrierResult == 1) &
                LayerManager::MapBulletCollisionMask;
    return true;
}

bool SkillBulletType1View::ReadShape() {
    const std::vector<float>& numbers = m_BulletData->SectorNum;
    const int shape = m_BulletData->RangeType;
    // A circle gives its radius; a sector its angle, then its radius; a rectangle its width, then
    // its length. An unknown shape needs no numbers and still starts, but Qualifies then finds
    // nobody inside.
    const std::size_t needed = shape == Circle ? 1 : shape == Sector || shape == Rectangle ? 2 : 0;
    if (numbers.size() < needed) {
        LoggerHelper::ErrorFormat("Skill bullet {0}: RangeType {1} needs {2} numbers in SectorNum", m_BulletData->ID,
                                  shape, needed);
        return false;
    }
    if (shape == Circle) {
        m_AttackRadius = numbers[0];
    } else if (shape == Sector) {
        m_AttackAngle = numbers[0];
        m_AttackRadius = numbers[1];
    } else if (shape == Rectangle) {
        m_AttackWidth = numbers[0];
        m_AttackLength = numbers[1];
    }
    return true;
}

void SkillBulletType1View::UpdateTarget(Entity* target) {
    m_Origin.Target = target;
}

void SkillBulletType1View::OnFixedUpdate(float deltaTime) {
    const Flight flight = ThisFlight();
    const SkillBulletType1BusinessData& row = *m_BulletData;
    TrackingTarget(deltaTime);
    if (HasHitsLeft(row.ClearHitTimes))
        Attack(deltaTime);
    // The hits are asked for again because Attack may just have used up the last one.
    if (!flight.IsOver() && MeetsWalls() && HasHitsLeft(row.ClearHitTimes))
        TriggerTestInternal(deltaTime);
    if (!flight.IsOver())
        AdvanceMove();
}

bool SkillBulletType1View::MeetsWalls() const {
    const bool flies = m_MoveData && m_MoveData->StartSpeed > 0;
    return flies && (m_BulletData->HitWallResult == 0 || m_BulletData->HitBarrierResult == 0);
}

void SkillBulletType1View::Attack(float deltaTime) {
    if (m_BulletData->OrDetectTarget == OnTimer) {
        const bool isDue = IsTimeUp(m_DamageIntervalTimer);
        // Reloading also takes off the present step: with an interval of 0.5 and steps of 0.02,
        // the timer goes to 0.48 and the next volley comes 25 steps later. It is written before
        // the volley, which may end the bullet.
        m_DamageIntervalTimer = (isDue ? m_DamageInterval : m_DamageIntervalTimer) - deltaTime;
        if (isDue)
            IntervalAttack();
        return;
    }
    const Flight flight = ThisFlight();
    IntervalAttack();
    if (flight.IsOver())
        return;
    // Runs after the volley, so a new victim's delay already counts this step, just as the shared
    // timer does.
    for (Cooling& cooling : m_DamageEntity)
        cooling.Left -= deltaTime;
    std::erase_if(m_DamageEntity, [](const Cooling& cooling) { return IsTimeUp(cooling.Left); });
}

void SkillBulletType1View::IntervalAttack() {
    const SkillBulletType1BusinessData& row = *m_BulletData;
    FindCandidates(row.HitTargetKind, m_Candidates);
    OrderCandidates();
    // The order decides who makes the cut, since the walk stops once enough qualify. The count is
    // tested after adding, so a HitActorCount of 0 still takes one.
    m_Targets.clear();
    for (Entity* candidate : m_Candidates) {
        if (!Qualifies(*candidate))
            continue;
        m_Targets.emplace_back(candidate);
        if (std::ssize(m_Targets) >= row.HitActorCount)
            break;
    }
    // A volley that meets nobody doesn't use up one of ClearHitTimes.
    if (m_Targets.empty())
        return;

    const Flight flight = ThisFlight();
    // Damage to one victim may remove another that is still waiting; its handle is then null and
    // it is skipped.
    for (const LifeHandle<Entity> victim : m_Targets) {
        if (!victim)
            continue;
        // Noted before the damage, after which the bullet may be over. An interval of 0 or less is
        // left out, so such a victim can be hit again at the next step.
        if (row.OrDetectTarget == DelayPerVictim && m_DamageInterval > 0)
            m_DamageEntity.push_back({victim, m_DamageInterval});
        DamageTarget(
            *victim,
            {.Sound = row.HitSound, .CenterEffect = row.CenterHitRes, .MoveId = row.HitMoveID, .DamageId = row.DmgID});
        if (flight.IsOver())
            return;
    }
    // Counts the volley, not its victims: three entities hit together use up one hit.
    CountHit(row.ClearHitTimes);
}

void SkillBulletType1View::OrderCandidates() {
    switch (m_BulletData->HitTargetOrder) {
    case Shuffled: CommonUtility::Shuffle(m_Candidates); return;
    case LeastHealth: return SortByHealth(m_Candidates, std::less(), &EntityHealth::CurHP);
    case LeastRatio: return SortByHealth(m_Candidates, std::less(), &EntityHealth::HPRatio);
    case MostHealth: return SortByHealth(m_Candidates, std::greater(), &EntityHealth::CurHP);
    case MostRatio: return SortByHealth(m_Candidates, std::greater(), &EntityHealth::HPRatio);
    }
}

bool SkillBulletType1View::Qualifies(const Entity& entity) const {
    if (entity.Dead || (m_BulletData->HitTargetKind == FoesButTarget && &entity == Target()))
        return false;
    const int shape = m_BulletData->RangeType;
    const bool isInside = (shape == Circle && CheckTargetInCircle(entity)) ||
                          (shape == Sector && CheckTargetInSector(entity)) ||
                          (shape == Rectangle && CheckTargetInRact(entity));
    return isInside && CheckDamageCooldown(entity);
}

bool SkillBulletType1View::CheckDamageCooldown(const Entity& entity) const {
    // A victim that is gone has a null handle and so matches no entity.
    return std::ranges::none_of(m_DamageEntity, [&](const Cooling& each) { return each.Victim.Get() == &entity; });
}

bool SkillBulletType1View::CheckTargetInCircle(const Entity& entity) const {
    // Reaching the edge of the entity is enough: with an attack radius of 3 and a capsule of 0.5,
    // a middle 3.4 away is hit and one 3.5 away isn't.
    return entity.CanBeAttack() && IsTouchable(entity) &&
           ZorTransformExtention::DistanceXZ(GetTransform(), entity.GetTransform()) <
               entity.CapsuleRadius() + m_AttackRadius;
}

bool SkillBulletType1View::CheckTargetInSector(const Entity& entity) const {
    if (!entity.CanBeAttack() || !IsTouchable(entity))
        return false;
    // With its apex drawn back this far, the sector's sides move out by the entity's radius.
    const float radius = entity.CapsuleRadius();
    const float halfAngle = m_AttackAngle / 2;
    // An angle of 60 and a radius of 0.5 give 0.5 / sin 30° = 1. The angle must lie between 0 and
    // 360, both excluded, since the sine is 0 at either end.
    const float drawnBack = radius / std::sin(glm::radians(halfAngle));
    const Vec3 forward = GetTransform().Forward();
    const Vec3 apex = GetTransform().Position() - forward * drawnBack;
    const Vec3 position = entity.GetTransform().Position();
    // Distance is measured from the moved apex, so drawnBack is added to the limit. With an attack
    // radius of 4 in the example above, 5.5 from the apex is 4.5 straight ahead of the bullet.
    return ZorTransformExtention::DistanceXZ(apex, position) < radius + m_AttackRadius + drawnBack &&
           AngleBetween(forward, ZorTransformExtention::DirectionXZ(apex, position)) < halfAngle;
}

bool SkillBulletType1View::CheckTargetInRact(const Entity& entity) const {
    if (!entity.CanBeAttack() || !IsTouchable(entity))
        return false;
    const Transform& self = GetTransform();
    const Vec3 halfWidth = self.Right() * (m_AttackWidth / 2), length = self.Forward() * m_AttackLength;
    const Vec3 nearLeft = self.Position() - halfWidth, nearRight = self.Position() + halfWidth;
    const Vec3 farLeft = nearLeft + length, farRight = nearRight + length;
    const Vec3 point = entity.GetTransform().Position();
    // A point between two opposite sides gives results of opposite sign, so their product is
    // negative; on an edge it is 0, which counts as inside. The corners of each pair must be
    // passed in the same direction, or the signs would no longer compare.
    return Multiply(point, farLeft, farRight) * Multiply(point, nearLeft, nearRight) <= 0 &&
           Multiply(point, nearLeft, farLeft) * Multiply(point, nearRight, farRight) <= 0;
}

void SkillBulletType1View::TriggerTestInternal(float deltaTime) {
    // The last wall is passed over so that a bullet that has just turned away from it doesn't meet
    // it again at once.
    const auto hit = SweepAhead(
        deltaTime, [this](const Collider& other) { return IsOnOwner(other) || &other == m_LastWallColliders.Get(); });
    if (hit && BulletPhysics::IsTerrain(*hit->Collider))
        OnWallContact(*hit, m_BulletData->ReboundNum);
}
