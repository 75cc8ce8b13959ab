#pragma once

#include "engine/scene/Transform.h"

namespace LumoFramework {

struct TransformExtensions {
    /// The distance over the ground: height doesn't count.
    static float GetXZDistance(const Engine::Transform& start, const Engine::Transform& end) {
        const Engine::Vec3 way = end.Position() - start.Position();
        return std::sqrt(way.x * way.x + way.z * way.z);
    }
};

} // namespace LumoFramework
