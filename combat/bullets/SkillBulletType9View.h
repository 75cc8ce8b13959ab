#pragma once

#include "combat/bullets/SkillBulletBaseView.h"

struct SkillBulletType9BusinessData;

/// Kind 9, damage over time: hurts its target at an interval, wherever that is.
/// Template: only looks. With `CreateTarget` 11 and a bone it sticks to its victim.
class SkillBulletType9View final : public SkillBulletBaseView {
    bool OnInit() override;
    void OnFixedUpdate(float deltaTime) override;
    void IntervalAttack();

    const SkillBulletType9BusinessData* m_BulletData = nullptr;
    /// Seconds until the next attack.
    float m_DamageIntervalTimer = 0;
};
