/*
 * Flies a projectile that sweeps the way ahead at each fixed step and only then moves. The nearest
 * thing that the sweep doesn't pass over is handled as an entity, a wall or another bullet. A hit
 * entity may send the projectile on to another foe, which changes its position and heading before
 * the damage is dealt. Damage, walls and spent hits can each end the flight, so AdvanceMove runs
 * only if it still goes on.
 */
#include "combat/bullets/SkillBulletType2View.h"

#include "battle/entities/Entity.h"
#include "battle/world/LayerManager.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;

bool SkillBulletType2View::OnInit() {
    m_BulletData = Tables::Row<SkillBulletType2BusinessDataList>(m_CommonData->ID);
    if (!m_BulletData)
        return false;
    const SkillBulletType2BusinessData& row = *m_BulletData;
    // Exactly two numbers are needed, the jumps and their radius: 3 and 5 allow three jumps of up
    // to 5 each. Any other count of numbers means no jumps.
    const bool jumps = row.CatapultNum.size() == 2;
    m_CatapultCount = jumps ? static_cast<int>(row.CatapultNum[0]) : 0;
    m_CatapultRadius = jumps ? row.CatapultNum[1] : 0;
    m_PreTarget = nullptr;
    PrepareMove(row.MoveID);
    StartTracking(row.TrackingNum);
    StartMove(DistanceToTarget());
    m_HitMask = BulletPhysics::HitMask(row.HitWallResult == 1, row.HitBarrierResult == 1) |
                (row.OrRemoveBullet == 1 ? LayerManager::BulletLayerMask : 0);
    return true;
}

void SkillBulletType2View::OnFixedUpdate(float deltaTime) {
    const Flight flight = ThisFlight();
    TrackingTarget(deltaTime);
    if (HasHitsLeft(m_BulletData->ClearHitTimes))
        TriggerTestInternal(deltaTime);
    if (!flight.IsOver())
        AdvanceMove();
}

void SkillBulletType2View::TriggerTestInternal(float deltaTime) {
    const auto hit = SweepAhead(deltaTime, [this](const Collider& other) {
        const Entity* entity = Entity::Of(&other);
        // The latest victim is passed over, or a piercing bullet would hit it again at each step
        // while inside it. Entities that aren't fair game don't block the way either.
        return IsOnOwner(other) || &other == m_LastWallColliders.Get() || &other == m_LastEnemyColliders.Get() ||
               (entity && !IsFairGame(*entity));
    });
    if (hit)
        OnTriggerTestEnter(*hit);
}

void SkillBulletType2View::OnTriggerTestEnter(const RaycastHit& hit) {
    const Collider& other = *hit.Collider;
    if (Entity* entity = Entity::Of(&other); entity && !entity->Dead)
        OnHitEntity(*entity, hit);
    else if (BulletPhysics::IsTerrain(other))
        OnWallContact(hit, m_BulletData->ReboundNum);
    else
        RemoveHostileBullet(other, /*showsWallEffect=*/true);
}

void SkillBulletType2View::OnHitEntity(Entity& victim, const RaycastHit& hit) {
    const SkillBulletType2BusinessData& row = *m_BulletData;
    const Vec3 contact = BulletPhysics::ContactPoint(hit, GetTransform());
    HitEffect(row.HitRes, contact);
    HitEffect(row.CenterHitRes, {}, {}, &victim.CenterOrSelf());
    m_LastEnemyColliders = hit.Collider.Get();

    // The jump is settled before the damage, because afterwards the bullet may be over and mustn't
    // be moved. A jump is spent only when a next foe is found.
    if (const Entity* next = m_CatapultCount > 0 ? FindNextEnemy(contact, victim) : nullptr) {
        --m_CatapultCount;
        GetTransform().SetPosition(contact);
        TurnTo(ZorTransformExtention::DirectionXZ(contact, next->GetTransform().Position()));
        m_PreTarget = &victim;
    }

    const Flight flight = ThisFlight();
    DamageTarget(victim, {.Sound = row.HitSound, .MoveId = row.HitMoveID, .DamageId = row.DmgID});
    if (!flight.IsOver())
        CountHit(row.ClearHitTimes);
}

Entity* SkillBulletType2View::FindNextEnemy(Vec3 point, const Entity& victim) {
    FindCandidates(Foes, m_Candidates);
    std::erase_if(m_Candidates, [&](const Entity* entity) {
        return entity == &victim || !entity->CanBeAttack() || !IsWithinJump(*entity, point, m_CatapultRadius);
    });
    // The foe it jumped from last is dropped only if others remain. With just A and B in reach the
    // bullet goes A, B, A; with C there too, it goes from B to C.
    if (m_Candidates.size() > 1)
        std::erase(m_Candidates, m_PreTarget.Get());
    return NearestOf(m_Candidates);
}
