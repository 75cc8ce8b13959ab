/*
 * Hurts the bullet's target, wherever it is, each time the interval has run out, for as long as
 * the row's number of hits lasts.
 */
#include "combat/bullets/SkillBulletType9View.h"

#include "battle/entities/Entity.h"
#include "combat/skills/SkillSeconds.h"
#include "engine/core/Time.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;

bool SkillBulletType9View::OnInit() {
    m_BulletData = Tables::Row<SkillBulletType9BusinessDataList>(m_CommonData->ID);
    m_DamageIntervalTimer = 0;
    return m_BulletData != nullptr;
}

void SkillBulletType9View::OnFixedUpdate(float deltaTime) {
    if (!HasHitsLeft(m_BulletData->ClearHitTimes))
        return;
    const bool isDue = IsTimeUp(m_DamageIntervalTimer);
    // The timer is set and counted down before the attack, which can end the bullet, so nothing is
    // written to it afterwards.
    if (isDue)
        m_DamageIntervalTimer = SkillSeconds(m_BulletData->HitInterval);
    m_DamageIntervalTimer -= deltaTime;
    if (isDue)
        IntervalAttack();
}

void SkillBulletType9View::IntervalAttack() {
    const Flight flight = ThisFlight();
    const SkillBulletType9BusinessData& row = *m_BulletData;
    if (Entity* target = Target())
        DamageTarget(
            *target,
            {.Sound = row.HitSound, .CenterEffect = row.CenterHitRes, .MoveId = row.HitMoveID, .DamageId = row.DmgID});
    // An attack counts even when the target is gone, so the hits run out all the same.
    if (!flight.IsOver())
        CountHit(row.ClearHitTimes);
}
