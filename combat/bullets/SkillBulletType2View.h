#pragma once

#include "combat/bullets/MovingBulletView.h"

struct SkillBulletType2BusinessData;

/// Kind 2, the projectile: hits the first foe in its way, and may pierce, jump on to the next, and shoot down bullets.
/// Template: a `BoxCollider` on the root, which is what hits; it must fly clear of the floor, which would end it.
class SkillBulletType2View final : public MovingBulletView {
    bool OnInit() override;
    void OnFixedUpdate(float deltaTime) override;
    void TriggerTestInternal(float deltaTime);
    void OnTriggerTestEnter(const Engine::RaycastHit& hit);
    void OnHitEntity(Entity& victim, const Engine::RaycastHit& hit);
    /// Within the jump's radius of `point`; null when there is none.
    Entity* FindNextEnemy(Engine::Vec3 point, const Entity& victim);

    const SkillBulletType2BusinessData* m_BulletData = nullptr;
    /// Jumps left.
    int m_CatapultCount = 0;
    float m_CatapultRadius = 0;
    /// The victim that it last jumped from.
    Engine::LifeHandle<Entity> m_PreTarget;
    std::vector<Entity*> m_Candidates;
};
