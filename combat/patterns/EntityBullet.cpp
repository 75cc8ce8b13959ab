/*
 * Turns a moving pattern bullet into one that hits. After each move it sweeps its box forward,
 * leaves out what it must pass through and hands on the nearest remaining hit: a hostile entity
 * takes damage, a wall may turn the bullet, other terrain ends it. Damage can end the flight and
 * have the same object fired again, so code that runs after a hit checks a `Flight` taken before
 * it.
 */
#include "combat/patterns/EntityBullet.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/LayerManager.h"
#include "combat/bullets/BulletPhysics.h"
#include "combat/bullets/BulletTemplates.h"
#include "combat/effects/AutoDespawnView.h"
#include "combat/patterns/ZorBaseShot.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "tables/lookups/ShotLookups.h"

using namespace Engine;

void EntityBullet::OnAwake() {
    ZorBullet::OnAwake();
    GetObject().SetLayerWithDescendants(LayerManager::BulletLayerId);
    m_BoxCollider = GetComponent<BoxCollider>();
    if (m_BoxCollider)
        m_BoxCollider->SetIsTrigger(true);
    m_Shadow = ZorTransformExtention::FindInChildrenContains(GetTransform(), "shadow");
}

void EntityBullet::OnShot(const ZorBaseShot& shot, const ZorAlert& alert) {
    m_HitResTemplate = shot.HitEffectTemplate();
    if (!alert.Resource.empty()) {
        const Vec3 ahead = GetTransform().Position() + GetTransform().Forward() * alert.Distance;
        m_WarnningEffect.SpawnMarker(alert.Resource, {ahead.x, BulletPhysics::GroundHeight, ahead.z}, alert.Scale);
    }
    const Entity* owner = Owner();
    // Copied at the shot, so a hit still has these values when the owner is gone.
    m_AttributeData = owner ? owner->AttributeData : AttributeBaseData();
    m_HitMask = BulletPhysics::HitMask(m_Data->IsBlockedEdge == 1, m_Data->IsBlocked == 1);
    m_LastPlayerColliders = m_LastWallColliders = nullptr;
    m_WallBounceIndex = m_DamageCount = 0;
}

void EntityBullet::OnRelease() {
    m_WarnningEffect.Despawn();
    m_HitResTemplate.reset();
}

void EntityBullet::PrefetchParts() const {
    ZorBullet::PrefetchParts();
    Prefetch(m_BoxCollider.Get(), sizeof(BoxCollider));
}

void EntityBullet::OnUpdate(float deltaTime) {
    const Flight flight = ThisFlight();
    TriggerInternal(deltaTime);
    if (m_Shadow && !flight.IsOver())
        BulletPhysics::LayShadow(*m_Shadow, GetTransform());
}

void EntityBullet::TriggerInternal(float deltaTime) {
    const BoxCollider* box = m_BoxCollider.Get();
    if (!box)
        return;
    const Transform& self = GetTransform();
    const Vec3 forward = self.Forward(), size = box->Size(), scale = self.LocalScale();
    // The swept box is centered on the rear face, not on the bullet. A cube of size 1 at scale 2
    // starts 1 behind its own center, and at speed 10 with a step of 0.02 it travels 0.4.
    const Vec3 backFace = self.TransformPoint(box->Center()) - forward * (size.z * scale.z * 0.5f);
    const auto hits = BulletPhysics::Sweep(Convex::Box(backFace, scale.x * size * 0.5f, Quat()), forward,
                                           2 * Speed() * deltaTime, m_HitMask);
    BulletPhysics::ForgetOncePast(m_LastWallColliders, hits);
    if (hits.empty())
        return;
    const Entity* owner = Owner();
    const auto hit = BulletPhysics::Nearest(hits, [&](const Collider& other) {
        return &other == m_LastPlayerColliders.Get() || &other == m_LastWallColliders.Get() ||
               &other.GetObject() == &GetObject() || (owner && &other.GetObject() == &owner->GetObject());
    });
    if (hit)
        OnTriggerTestEnter(*hit);
}

void EntityBullet::OnTriggerTestEnter(const RaycastHit& hit) {
    Collider& other = *hit.Collider;
    if (Entity* entity = Entity::Of(&other)) {
        if (EntityManager::GetRelation(Side(), entity->GetEntityType()) == RelationType::Hostile)
            OnHitEntity(*entity, hit);
        return;
    }
    if (!BulletPhysics::IsTerrain(other))
        return;
    // With `EjectionTimes` 2 the bullet rebounds twice, and the third wall gets the impact.
    if (m_WallBounceIndex < m_Data->EjectionTimes && BulletPhysics::IsWall(other)) {
        m_LastWallColliders = &other;
        return ExcuteReboundWall(other);
    }
    Impact(hit);
    Release();
}

void EntityBullet::OnHitEntity(Entity& victim, const RaycastHit& hit) {
    const Flight flight = ThisFlight();
    // Bound before the damage, because a new shot of this object would change `m_Data`.
    const SkillBulletBaseBusinessData& row = *m_Data;
    const AttributeBaseData attributes = m_AttributeData; // the hit may have this object fired again
    m_LastPlayerColliders = hit.Collider.Get();
    Impact(hit);
    CommonUtility::PerformDamage(Owner(), attributes, victim, row.Bulletdamage,
                                 ZorTransformExtention::Yaw(GetTransform().Rotation()));
    PlaySound(row.HitSound);
    // The flight is checked first, or the count of a newer shot would rise. `ClearHitTimes` 3 ends
    // the bullet at its third hit; 0 or less lets it pierce without limit.
    if (!flight.IsOver() && ++m_DamageCount >= row.ClearHitTimes && row.ClearHitTimes > 0)
        Release();
}

void EntityBullet::ExcuteReboundWall(const Collider& wall) {
    if (!BulletPhysics::Rebound(GetTransform(), wall))
        return;
    // After a turn the last victim can be hit again.
    m_LastPlayerColliders = nullptr;
    ++m_WallBounceIndex;
}

void EntityBullet::Impact(const RaycastHit& hit) {
    constexpr float EffectSeconds = 1;
    Transform& self = GetTransform();
    // A zero point counts as no point, and the bullet stays where it is. Otherwise it goes half a
    // length back from the hit, so size 1 at scale 2 puts it 1 short of the point.
    if (hit.Point != Vec3()) {
        const float halfLength = m_BoxCollider->Size().z * self.LocalScale().x * 0.5f;
        self.SetPosition(hit.Point - self.Forward() * halfLength);
    }
    if (!m_HitResTemplate)
        return;
    if (Transform* effect = m_HitResTemplate->Spawn(BulletPhysics::ContactPoint(hit, self)))
        AutoDespawnView::Attach(*effect, EffectSeconds);
}
