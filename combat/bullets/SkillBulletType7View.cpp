/*
 * Flies a bullet out and then back to its caster, hitting hostile entities on both ways.
 * `m_IsBack` splits the step: on the way out the time is counted, on the way home the bullet is
 * turned towards the caster's place anew in each step. The sweep runs before the move, and the
 * move is skipped if a hit has ended the flight. `TurnBack` makes the one change from out to home,
 * and `ComeHome` ends the flight.
 */
#include "combat/bullets/SkillBulletType7View.h"

#include "battle/entities/Entity.h"
#include "battle/state/BattleCommandEvent.h"
#include "battle/world/LayerManager.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "combat/skills/SkillSeconds.h"
#include "engine/core/Time.h"
#include "framework/commands/CommandChannel.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;
using namespace LumoFramework;

bool SkillBulletType7View::OnInit() {
    m_BulletData = Tables::Row<SkillBulletType7BusinessDataList>(m_CommonData->ID);
    if (!m_BulletData)
        return false;
    if (!PrepareMove(m_BulletData->MoveID)) {
        Tables::LogMissingRow("SkillMove", m_BulletData->MoveID);
        return false;
    }
    m_IsBack = false;
    m_ReboundTimer = m_LastWay = 0;
    StartMove(DistanceToTarget());
    m_HitMask = BulletPhysics::HitMask(m_BulletData->HitWallResult == 1, m_BulletData->HitBarrierResult == 1);
    return true;
}

void SkillBulletType7View::OnFixedUpdate(float deltaTime) {
    const Vec3 here = GetTransform().Position();
    if (m_IsBack) {
        if (IsHome())
            return ComeHome();
        TurnTo(ZorTransformExtention::DirectionXZ(here, m_Origin.Owner.Position()));
    } else if (m_BulletData->ReboundTime > 0) {
        // Without a positive `ReboundTime` only terrain turns the bullet. After a turn by time,
        // this step still sweeps and moves on the old heading, since `TurnTo` is first called in
        // the next one.
        if (IsTimeUp(SkillSeconds(m_BulletData->ReboundTime) - m_ReboundTimer))
            TurnBack();
        m_ReboundTimer += deltaTime;
    }
    const Flight flight = ThisFlight();
    TriggerTestInternal(deltaTime);
    if (flight.IsOver())
        return;
    AdvanceMove();
    m_LastWay = ZorTransformExtention::DistanceXZ(GetTransform(), here);
}

bool SkillBulletType7View::IsHome() const {
    // With a last step of 0.5, a bullet 0.4 away is home in either case. With a last step of 0.2,
    // one that is 0.25 away is home for a dead or missing caster, but flies on towards a living
    // one.
    constexpr float ArrivalDistance = 0.3f;
    const Entity* owner = Owner();
    const bool isAwaited = owner && !owner->Dead; // a living caster is home where the bullet touches it
    // A fast bullet flies over the place, and would circle it for ever.
    return ZorTransformExtention::DistanceXZ(GetTransform(), m_Origin.Owner.Position()) <=
           std::max(isAwaited ? 0 : ArrivalDistance, m_LastWay);
}

void SkillBulletType7View::TriggerTestInternal(float deltaTime) {
    // True means passed over. The wall and the enemy met last are left out, so that a bullet still
    // inside them does not hit them again. On the way home no entity is left out for its kind, as
    // the caster must be met too.
    const auto hit = SweepAhead(deltaTime, [this](const Collider& other) {
        const Entity* entity = Entity::Of(&other);
        return &other == m_LastWallColliders.Get() || &other == m_LastEnemyColliders.Get() ||
               (!m_IsBack && entity && !IsFairGame(*entity));
    });
    if (hit)
        OnTriggerTestEnter(*hit);
}

void SkillBulletType7View::OnTriggerTestEnter(const RaycastHit& hit) {
    Collider& other = *hit.Collider;
    if (Entity* entity = Entity::Of(&other); entity && !entity->Dead) {
        if (IsHostile(entity->GetEntityType()))
            return OnHitEntity(*entity, hit);
        if (m_IsBack && entity == Owner())
            return ComeHome();
    }
    if (!BulletPhysics::IsTerrain(other))
        return;
    // A rebound keeps the bullet on its way; with none left, the wall effect plays and it turns
    // home.
    if (ReboundOff(other, m_BulletData->ReboundNum))
        return;
    HitEffect(m_CommonData->WallHitRes, BulletPhysics::ContactPoint(hit, GetTransform()));
    TurnBack();
}

void SkillBulletType7View::OnHitEntity(Entity& victim, const RaycastHit& hit) {
    const SkillBulletType7BusinessData& row = *m_BulletData;
    HitEffect(row.HitRes, BulletPhysics::ContactPoint(hit, GetTransform()));
    // Noted before the damage, which can end this flight.
    m_LastEnemyColliders = hit.Collider.Get();
    DamageTarget(victim, {.Sound = row.HitSound, .MoveId = row.HitMoveID, .DamageId = row.DmgID});
}

void SkillBulletType7View::ComeHome() {
    Entity* owner = Owner();
    if (!owner || owner->Dead)
        return Despawn(/*interrupt=*/true);
    const Flight flight = ThisFlight();
    Events().Dispatch(BattleCommandEvent::GetBackBullet, owner);
    // A listener may have ended the flight already, and it must not be despawned twice.
    if (!flight.IsOver())
        Despawn(/*interrupt=*/false);
}

void SkillBulletType7View::TurnBack() {
    // Forgetting the last enemy lets the bullet hit it once more on the way home.
    m_LastEnemyColliders = nullptr;
    m_IsBack = true;
    m_HitMask = LayerManager::BulletHitNoWallMask;
}
