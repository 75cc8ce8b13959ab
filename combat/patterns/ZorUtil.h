#pragma once

#include "engine/scene/Transform.h"

/// Headings of bullet patterns and behaviour trees: degrees over the ground, 0 along +z and 90 along -x, so a heading
/// is a yaw with the other sign.
struct ZorUtil {
    enum class AXIS { X_AND_Z = 0 };
    enum class TIME { DELTA_TIME = 0, UNSCALED_DELTA_TIME = 1, FIXED_DELTA_TIME = 2 };

    /// The heading of one way of a fan: the base itself, then 1, -1, 2, -2 ... steps beside it.
    static float GetShiftedAngle(int wayIndex, float baseAngle, float betweenAngle);
    /// From 0 to 360, both included.
    static float GetNormalizedAngle(float angle);
    /// The heading from one to the other; 0 when a transform is null.
    static float GetAngleFromTwoPosition(const Engine::Transform* from, const Engine::Transform* to,
                                         AXIS axisMove = AXIS::X_AND_Z);
    static float GetAngleFromTwoPosition(const Engine::Transform* from, Engine::Vec3 to, AXIS axisMove = AXIS::X_AND_Z);
};

/// The warnings of the bullet patterns.
struct ZorDebugLog {
    static inline bool s_enableDebugLog = true;

    static void LogWarning(std::string_view message, const Engine::Object* context = nullptr);
};
