#pragma once

#include "combat/damage/EntityHealth.h"

/// The health of heroes and their allies: each hit that they take protects them from the next for a moment. Collisions
/// have a window of their own.
class HeroEntityHealth : public EntityHealth {
public:
    explicit HeroEntityHealth(Entity& owner);

    /// Also protects for a moment from both sorts of hit.
    void Reborn() override;
    bool InProtectTime(DamageType damageType) override;

private:
    /// The game times at which the windows end: for all but collisions, and for collisions.
    double m_NextHitTime = 0;
    double m_NextPengzhuangHitTime = 0;
    /// Seconds that a window lasts.
    float m_ProtectTime;
};
