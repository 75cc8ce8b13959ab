#pragma once

#include "combat/attributes/AttributeBaseData.h"
#include "framework/util/GameConst.h"

inline float SkillSeconds(int milliseconds) {
    return static_cast<float>(milliseconds) * LumoFramework::GameConst::MilliValue;
}

/// A time of `row`, shortened by the attack speed when the row asks for that.
template <class Row>
float SkillSeconds(int milliseconds, const Row& row, const AttributeBaseData& attributes) {
    const float seconds = SkillSeconds(milliseconds);
    return row.OrAffectedBySpeed == 1 ? seconds / attributes.AttackSpeedDivisor() : seconds;
}
