#pragma once

#include "combat/bullets/MovingBulletView.h"
#include "combat/effects/HeldEffect.h"

struct SkillBulletType3BusinessData;

/// Kind 3, the falling strike: marks where it will land, and ends on the floor. Its children do the damage.
/// Template: a `BoxCollider` on the root; its move needs a `YSpeedLimit` below 0. The marker is a flat effect, which
/// `AlertScale` scales.
class SkillBulletType3View final : public MovingBulletView {
    bool OnInit() override;
    void OnFixedUpdate(float deltaTime) override;
    void OnDespawn() override { m_WarnningEffect.Despawn(); }
    /// Marks the spot, and answers how far that is.
    float AimAtTarget();
    /// From here to the ground; 0 when the move never gets there.
    float FallingTime() const;
    /// On the ground, `distance` ahead.
    Engine::Vec3 GroundAhead(float distance) const;
    void CreateWarnningEffect(Engine::Vec3 point);

    const SkillBulletType3BusinessData* m_BulletData = nullptr;
    HeldEffect m_WarnningEffect;
};
