/*
 * Does the angle arithmetic behind the patterns' headings, and logs their warnings while the
 * switch for them is on.
 */
#include "combat/patterns/ZorUtil.h"

#include "engine/core/Log.h"

#include <cmath>

using namespace Engine;

float ZorUtil::GetShiftedAngle(int wayIndex, float baseAngle, float betweenAngle) {
    // With base 0 and steps of 10, ways 0 to 4 give 0, 10, -10, 20 and -20.
    if (wayIndex % 2 == 0)
        return baseAngle - static_cast<float>(wayIndex) * betweenAngle / 2;
    return baseAngle + std::ceil(static_cast<float>(wayIndex) / 2) * betweenAngle;
}

float ZorUtil::GetNormalizedAngle(float angle) {
    const float rest = std::fmod(angle, 360.0f);
    if (rest < 0)
        return rest + 360;
    // A positive full turn stays 360, while 0 and -360 give 0.
    return rest == 0 && angle > 0 ? 360 : rest;
}

float ZorUtil::GetAngleFromTwoPosition(const Transform* from, const Transform* to, AXIS axisMove) {
    return to ? GetAngleFromTwoPosition(from, to->Position(), axisMove) : 0;
}

float ZorUtil::GetAngleFromTwoPosition(const Transform* from, Vec3 to, AXIS) {
    if (!from)
        return 0;
    const Vec3 way = to - from->Position();
    // `atan2` counts from +x, so 90 is taken off to count from +z: a point towards -x gives 180 -
    // 90 = 90, one towards +x gives -90, normalized to 270.
    return GetNormalizedAngle(glm::degrees(std::atan2(way.z, way.x)) - 90);
}

void ZorDebugLog::LogWarning(std::string_view message, const Object* context) {
    if (s_enableDebugLog)
        Log::Warning("[ZOR] " + std::string(message), context);
}
