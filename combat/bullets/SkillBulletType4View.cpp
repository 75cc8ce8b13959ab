/*
 * Turns a bullet round its owner and hits on collider contact, not by sweeping. It signs on with
 * the owner at the start and off on despawn, and ends by itself once the owner is gone. Contacts
 * come from the physics engine, independently of OnFixedUpdate.
 */
#include "combat/bullets/SkillBulletType4View.h"

#include "battle/entities/Entity.h"
#include "engine/physics/ContactListener.h"
#include "engine/physics/RigidBody.h"
#include "tables/Tables.h"
#include "tables/lookups/BulletLookups.h"

using namespace Engine;
using namespace LumoFramework;

void SkillBulletType4View::OnAwake() {
    SkillBulletBaseView::OnAwake();
    // Subscribed here and not in OnInit, which runs for each use and would add the handler again.
    GetObject().GetOrAddComponent<ContactListener>().Began.Add({this, &SkillBulletType4View::OnTriggerEnter});
}

bool SkillBulletType4View::OnInit() {
    if (Side() != EntityType::Hero)
        GetObject().GetOrAddComponent<RigidBody>().MakeImmovable();
    m_BulletData = Tables::Row<SkillBulletType4BusinessDataList>(m_CommonData->ID);
    Entity* owner = Owner();
    if (!m_BulletData || !owner || !owner->IsInPlay()) // a ring doesn't outlast its carrier
        return false;
    // Set to 0 before the owner learns of the bullet, so that a rate added from then on isn't
    // lost.
    m_SpeedRate = 0;
    owner->AddEncircleBullet(this);
    return true;
}

void SkillBulletType4View::OnFixedUpdate(float deltaTime) {
    const Entity* owner = Owner();
    if (!owner)
        return Despawn(/*interrupt=*/true);
    Transform& self = GetTransform();
    // With Rad 90 and a rate of 500 the bullet turns at 135 degrees a second, which is 2.7 degrees
    // in a step of 0.02.
    const float degrees = deltaTime * m_BulletData->Rad * (1 + GameConst::MilliValue * static_cast<float>(m_SpeedRate));
    self.SetPosition(RotateAround(self.Position(), owner->CenterOrSelf().Position(), AxisUp, degrees));
    // Turned by the same angle as the position, so the same side keeps facing the owner.
    self.SetRotation(glm::normalize(AngleAxis(degrees, AxisUp) * self.Rotation()));
    if (m_BulletData->ZSpeed > 0)
        self.SetPosition(self.Position() + self.Forward() * (static_cast<float>(m_BulletData->ZSpeed) * deltaTime));
}

void SkillBulletType4View::OnDespawn() {
    if (Entity* owner = Owner(); owner && m_BulletData)
        owner->RemoveEncircleBullet(this);
    m_BulletData = nullptr;
}

void SkillBulletType4View::OnTriggerEnter(Collider& other) {
    // A contact can come while the bullet isn't in use or after its owner has gone; the code below
    // needs both the row and the owner.
    if (!HasInit() || !Owner())
        return;
    const SkillBulletType4BusinessData& row = *m_BulletData;
    Entity* entity = Entity::Of(&other);
    if (!entity) {
        if (row.OrRemoveBullet == 1)
            RemoveHostileBullet(other, /*showsWallEffect=*/true);
        return;
    }
    if (!IsHostile(entity->GetEntityType()))
        return;
    const Flight flight = ThisFlight();
    HitEffect(row.HitRes, GetTransform().Position());
    // The owner's AttributeData is read at the moment of contact, so changes to it since the start
    // count.
    DamageTarget(*entity, {.Sound = row.HitSound, .MoveId = row.HitMoveID, .DamageId = row.DmgID},
                 Owner()->AttributeData);
    if (!flight.IsOver())
        CountHit(row.ClearHitTimes);
}
