/*
 * Draws the caster's aim as a line that bends where it rebounds from terrain. Each fixed step
 * casts afresh from the transform, gathers the corner points in `m_LinePosition` and hands them to
 * the line renderer. `CheckTrigger` finds what ends one segment, and `TriggerTestInternal` decides
 * whether another follows.
 */
#include "combat/bullets/SkillBulletType8View.h"

#include "battle/entities/Entity.h"
#include "combat/bullets/BulletPhysics.h"
#include "engine/effects/LineRenderer.h"
#include "framework/util/TagConst.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;
using namespace LumoFramework;

bool SkillBulletType8View::OnInit() {
    m_lineRenderer = GetObject().GetComponentInChildren<LineRenderer>();
    m_BulletData = Tables::Row<SkillBulletType8BusinessDataList>(m_CommonData->ID);
    if (!m_BulletData)
        return false;
    m_TargetTag = Side() == EntityType::Hero    ? TagConst::EnemyTag
                  : Side() == EntityType::Enemy ? TagConst::HeroTag
                                                : "";
    m_HitMask = BulletPhysics::HitMask(m_BulletData->HitWallResult == 1, m_BulletData->HitBarrierResult == 1);
    return true;
}

void SkillBulletType8View::OnDespawn() {
    if (m_lineRenderer)
        m_lineRenderer->SetPointCount(0);
}

void SkillBulletType8View::OnFixedUpdate(float) {
    LineRenderer* line = m_lineRenderer.Get();
    // The cast serves the drawing alone, so without a line it is left out.
    if (!line)
        return;
    TriggerTestInternal();
    line->SetPoints(m_LinePosition);
    line->SetStartWidth(m_BulletData->Width);
    line->SetEndWidth(m_BulletData->Width);
}

void SkillBulletType8View::TriggerTestInternal() {
    const Vec3 start = GetTransform().Position();
    Vec3 direction = GetTransform().Forward();
    m_LinePosition.assign(1, start);
    auto hit = CheckTrigger(start, direction);
    if (!hit)
        m_LinePosition.push_back(start + direction * static_cast<float>(m_BulletData->MaxLength));
    // A `ReboundNum` of 2 allows three segments: the hits at 0 and 1 are followed by another cast,
    // the hit at 2 ends the line.
    for (int rebounds = 0; hit; ++rebounds) {
        const bool isWall = BulletPhysics::IsTerrain(*hit->Collider);
        if (isWall || (!m_TargetTag.empty() && hit->Collider->GetObject().Tag() == m_TargetTag))
            m_LinePosition.push_back(hit->Point);
        if (!isWall || rebounds >= m_BulletData->ReboundNum)
            return;
        // The reflected direction replaces the old one, because the next rebound must start from
        // the way the line came in.
        direction = BulletPhysics::ReflectLevel(direction, hit->Normal);
        hit = CheckTrigger(hit->Point, direction);
    }
}

std::optional<RaycastHit> SkillBulletType8View::CheckTrigger(Vec3 startPos, Vec3 direction) {
    const bool pierces = m_BulletData->HitEnemyResult == 1;
    m_RaycastHit.clear();
    // Each segment may be `MaxLength` long by itself; what earlier ones used is not taken off.
    Physics::RaycastAll({startPos, direction}, m_RaycastHit, static_cast<float>(m_BulletData->MaxLength), m_HitMask);
    // The caster never stops the line. If the row pierces, nothing but terrain does.
    return BulletPhysics::Nearest(m_RaycastHit, [&](const Collider& other) {
        return IsOnOwner(other) || (pierces && !BulletPhysics::IsTerrain(other));
    });
}
