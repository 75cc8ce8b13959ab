#pragma once

#include "battle/entities/Entity.h"
#include "combat/damage/EntityHealth.h"

/// Which side of a share of its full health an entity must be on; the bound itself belongs to both.
enum class HealthBound { AtLeast, AtMost };

/// What the division of a health may round off: else 70 % of it would fall short of 700.
constexpr float HealthRounding = 1e-6f;

/// False without an entity, or for one without health.
inline bool IsHealth(const Entity* entity, HealthBound bound, int perMille) {
    const EntityHealth* health = entity ? entity->GetEntityHealth() : nullptr;
    if (!health)
        return false;
    const float excess = health->HPRatio() - static_cast<float>(perMille) * LumoFramework::GameConst::MilliValue;
    return bound == HealthBound::AtLeast ? excess >= -HealthRounding : excess <= HealthRounding;
}
