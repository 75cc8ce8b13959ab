#pragma once

#include "combat/bullets/MovingBulletView.h"

struct SkillBulletType1BusinessData;

/// Kind 1, the hit area: hits, in volleys, the entities inside a circle, sector or rectangle that moves with it.
/// Template: looks that show the row's area; a `BoxCollider` only if walls are to stop it or turn it.
class SkillBulletType1View final : public MovingBulletView {
public:
    void UpdateTarget(Entity* target);

    // These are false for what can't be attacked or touched. Height doesn't count.
    bool CheckTargetInCircle(const Entity& entity) const;
    bool CheckTargetInSector(const Entity& entity) const;
    /// The rectangle begins at the bullet. Only the entity's middle counts here, not its radius.
    bool CheckTargetInRact(const Entity& entity) const;
    /// False while the entity's own delay since its last hit runs.
    bool CheckDamageCooldown(const Entity& entity) const;

private:
    struct Cooling {
        Engine::LifeHandle<Entity> Victim;
        /// Seconds; above 0.
        float Left;
    };

    bool OnInit() override;
    void OnFixedUpdate(float deltaTime) override;
    bool ReadShape();
    /// An area that lies still may touch a wall, and lasts all the same.
    bool MeetsWalls() const;
    void Attack(float deltaTime);
    void IntervalAttack();
    void OrderCandidates();
    bool Qualifies(const Entity& entity) const;
    void TriggerTestInternal(float deltaTime);

    const SkillBulletType1BusinessData* m_BulletData = nullptr;
    float m_AttackRadius = 0, m_AttackAngle = 0, m_AttackWidth = 0, m_AttackLength = 0;
    /// Seconds.
    float m_DamageInterval = 0, m_DamageIntervalTimer = 0;
    std::vector<Entity*> m_Candidates;
    /// The victims of the running volley.
    std::vector<Engine::LifeHandle<Entity>> m_Targets;
    std::vector<Cooling> m_DamageEntity;
};
