/*
 * Clears hostile bullets out of the air: what touches its collider goes to `RemoveHostileBullet`,
 * and each bullet that this ends counts towards the row's `ClearHitTimes`. The contact handlers
 * are added once and outlast a use, so both check that the bullet is in use before they act.
 */
#include "combat/bullets/SkillBulletType10View.h"

#include "battle/entities/Entity.h"
#include "battle/world/LayerManager.h"
#include "engine/physics/ContactListener.h"
#include "engine/physics/RigidBody.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;

void SkillBulletType10View::OnAwake() {
    SkillBulletBaseView::OnAwake();
    m_Collider = GetComponent<Collider>();
    auto& contacts = GetObject().GetOrAddComponent<ContactListener>();
    contacts.Began.Add({this, &SkillBulletType10View::OnTriggerEnter});
    contacts.Stayed.Add({this, &SkillBulletType10View::OnTriggerStay});
}

bool SkillBulletType10View::OnInit() {
    m_BulletData = Tables::Row<SkillBulletType10BusinessDataList>(m_CommonData->ID);
    GetObject().SetLayerWithDescendants(LayerManager::BulletLayerId);
    GetObject().GetOrAddComponent<RigidBody>().MakeImmovable();
    return m_BulletData != nullptr;
}

void SkillBulletType10View::OnTriggerEnter(Collider& other) {
    if (!HasInit())
        return;
    // Before the erasure, which takes the other away from here.
    const Vec3 point = other.ClosestPoint(m_Collider->ClosestPoint(other.GetTransform().Position()));
    const Flight flight = ThisFlight();
    // The sound, the effect and the count belong to this use, so they are left out when the
    // removal has ended it as well.
    if (!RemoveHostileBullet(other, /*showsWallEffect=*/false) || flight.IsOver())
        return;
    PlaySound(m_BulletData->HitSound);
    HitEffect(m_BulletData->HitRes, point);
    CountHit(m_BulletData->ClearHitTimes);
}

// Catches a bullet that couldn't be removed when the contact began, and counts it without sound or
// effect.
void SkillBulletType10View::OnTriggerStay(Collider& other) {
    const Flight flight = ThisFlight();
    if (HasInit() && RemoveHostileBullet(other, /*showsWallEffect=*/false) && !flight.IsOver())
        CountHit(m_BulletData->ClearHitTimes);
}
