/*
 * Flies its row's move and, where the row asks for it, draws a line from the bullet to its target
 * in each step.
 */
#include "combat/bullets/SkillBulletType0View.h"

#include "battle/entities/Entity.h"
#include "engine/effects/LineRenderer.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;

bool SkillBulletType0View::OnInit() {
    m_BulletData = Tables::Row<SkillBulletType0BusinessDataList>(m_CommonData->ID);
    if (!m_BulletData)
        return false;
    m_lineRenderer = GetObject().GetComponentInChildren<LineRenderer>();
    // A missing move row is no failure here: the bullet stays in place and still runs.
    PrepareMove(m_BulletData->MoveID);
    StartMove(DistanceToTarget());
    return true;
}

void SkillBulletType0View::OnFixedUpdate(float) {
    AdvanceMove();
    if (!m_lineRenderer || m_BulletData->OrLink != 1)
        return;
    const Vec3 from = GetTransform().Position();
    // Without a target both ends meet, and the line shrinks to a point.
    const Vec3 to = Target() ? Target()->GetTransform().Position() : from;
    m_lineRenderer->SetPoints(std::array{from, Vec3(to.x, from.y, to.z)});
}
