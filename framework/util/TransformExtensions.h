#pragma once

#include "engine/scene/Transform.h"

namespace LumoFramework {

struct TransformExtensions {
    /// The distance over the ground: height doesn't count.
    static float GetXZDistance(Engine::Vec3 start, Engine::Vec3 end) {
        const Engine::Vec3 way = end - start;
        return std::sqrt(way.x * way.x + way.z * way.z);
    }
    static float GetXZDistance(const Engine::Transform& start, const Engine::Transform& end) {
        return GetXZDistance(start.Position(), end.Position());
    }
};

} // namespace LumoFramework
