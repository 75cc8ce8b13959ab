#pragma once

#include "combat/attributes/AttributeBaseData.h"
#include "combat/effects/HeldEffect.h"
#include "combat/patterns/ZorBullet.h"
#include "engine/physics/Physics.h"

class BulletTemplate;

/// A pattern bullet that hurts: after each move it sweeps its box ahead, and deals with the nearest thing there.
///
/// Its template needs a `BoxCollider` on the root, clear of the floor when it flies level, and the tag "Bullet" if
/// other bullets are to remove it. The box is swept unturned, so it should be a cube. It may have a descendant with
/// "shadow" in its name, which is laid on the ground with its +z up. The component and the layer are added.
class EntityBullet final : public ZorBullet {
    void OnAwake() override;
    void OnShot(const ZorBaseShot& shot, const ZorAlert& alert) override;
    void OnUpdate(float deltaTime) override;
    void OnRelease() override;
    void PrefetchParts() const override;
    void TriggerInternal(float deltaTime);
    void OnTriggerTestEnter(const Engine::RaycastHit& hit);
    void OnHitEntity(Entity& victim, const Engine::RaycastHit& hit);
    void ExcuteReboundWall(const Engine::Collider& wall);
    /// Moves its front up to the hit, and shows the effect there.
    void Impact(const Engine::RaycastHit& hit);

    Engine::Handle<Engine::BoxCollider> m_BoxCollider;
    Engine::Handle<Engine::Transform> m_Shadow;
    Engine::LayerMask m_HitMask = 0;
    /// The victim and the wall that it touched last, which sweeps pass through.
    Engine::LifeHandle<Engine::Collider> m_LastPlayerColliders, m_LastWallColliders;
    int m_WallBounceIndex = 0;
    int m_DamageCount = 0;
    /// Null when the row names no effect.
    std::shared_ptr<const BulletTemplate> m_HitResTemplate;
    HeldEffect m_WarnningEffect;
    /// The caster's at the shot. Last, because it is large and only hits read it.
    AttributeBaseData m_AttributeData;
};
