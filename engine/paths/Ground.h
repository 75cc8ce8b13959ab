/*
 * Flattens vectors to the level plane, so that distances ignore height.
 */
#pragma once

#include "engine/core/Math.h"

namespace Engine {

inline Vec3 OnGround(Vec3 v) {
    return {v.x, 0, v.z};
}

inline float GroundDistance(Vec3 a, Vec3 b) {
    return glm::length(OnGround(a - b));
}

} // namespace Engine
