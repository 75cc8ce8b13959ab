#pragma once

#include "combat/attributes/AttributeBaseData.h"
#include "framework/util/GameConst.h"

inline float SkillSeconds(int milliseconds) {
    return static_cast<float>(milliseconds) * LumoFramework::GameConst::MilliValue;
}

/// Whether a time that is counted in fixed steps is over. Their rounding doesn't count, so that a second lasts 50 steps
/// and not 51.
constexpr bool IsTimeUp(float secondsLeft) {
    return secondsLeft <= 0.0002f;
}

/// A time of `row`, shortened by the attack speed when the row asks for that.
template <class Row>
float SkillSeconds(int milliseconds, const Row& row, const AttributeBaseData& attributes) {
    const float seconds = SkillSeconds(milliseconds);
    return row.OrAffectedBySpeed == 1 ? seconds / attributes.AttackSpeedDivisor() : seconds;
}
