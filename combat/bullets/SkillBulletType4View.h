#pragma once

#include "combat/bullets/SkillBulletBaseView.h"

struct SkillBulletType4BusinessData;

/// Kind 4, the encircling bullet: circles its caster in a ring (`EncircleRings`), and hits the foes that it touches.
/// Template: a `BoxCollider` on the root. It follows the caster only when it hangs there, so its row should have
/// `CreateTarget` 5 and `CreateBone` "Center".
class SkillBulletType4View final : public SkillBulletBaseView {
public:
    /// Null while it isn't in use.
    const SkillBulletType4BusinessData* BulletData() const { return m_BulletData; }
    /// Per mille of its row's speed round the ring.
    void AddBulletSpeedRate(int speedRate) { m_SpeedRate += speedRate; }

private:
    void OnAwake() override;
    bool OnInit() override;
    void OnFixedUpdate(float deltaTime) override;
    void OnDespawn() override;
    void OnTriggerEnter(Engine::Collider& other);

    const SkillBulletType4BusinessData* m_BulletData = nullptr;
    int m_SpeedRate = 0;
};
