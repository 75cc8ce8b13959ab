#pragma once

#include "combat/bullets/MovingBulletView.h"

struct SkillBulletType7BusinessData;

/// Kind 7, the returning bullet: hits foes on its way out and on its way back, and tells "GetBackBullet" when it is
/// home.
/// Template: a `BoxCollider` on the root, at a height where it meets the caster's capsule. Its move should never end.
class SkillBulletType7View final : public MovingBulletView {
    bool OnInit() override;
    void OnFixedUpdate(float deltaTime) override;
    void TriggerTestInternal(float deltaTime);
    void OnTriggerTestEnter(const Engine::RaycastHit& hit);
    void OnHitEntity(Entity& victim, const Engine::RaycastHit& hit);
    bool IsHome() const;
    /// Tells a living caster.
    void ComeHome();
    void TurnBack();

    const SkillBulletType7BusinessData* m_BulletData = nullptr;
    bool m_IsBack = false;
    /// Seconds on the way out.
    float m_ReboundTimer = 0;
    /// How far it flew in the last step, over the ground.
    float m_LastWay = 0;
};
