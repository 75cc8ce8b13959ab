#pragma once

#include "engine/core/Math.h"

#include <glm/mat3x3.hpp>

namespace Engine {

/// A box along the world's axes.
struct Bounds {
    Vec3 Min;
    Vec3 Max;

    Vec3 Center() const { return (Min + Max) * 0.5f; }
    Vec3 Size() const { return Max - Min; }
    bool Overlaps(const Bounds& other) const {
        return Min.x <= other.Max.x && Max.x >= other.Min.x && Min.z <= other.Max.z && Max.z >= other.Min.z &&
               Min.y <= other.Max.y && Max.y >= other.Min.y;
    }
};

/// A solid in the world: a box (no radius), or everything within `Radius` of a segment along its y axis (no other
/// extent). Capsules, spheres and points are of the second kind.
struct Convex {
    /// Stands for an infinite length, which would turn into "not a number" when multiplied by 0.
    static constexpr float Farthest = 1e9f;

    static Convex Box(Vec3 center, Vec3 halfExtents, Quat rotation = {});
    static Convex Capsule(Vec3 end1, Vec3 end2, float radius);
    static Convex Sphere(Vec3 center, float radius) { return {.Center = center, .Radius = radius > 0 ? radius : 0}; }

    Bounds GetBounds() const;
    /// The point itself when it lies inside.
    Vec3 ClosestPoint(Vec3 point) const;

    Vec3 Center;
    /// Of length 1, at right angles.
    glm::mat3 Axes{1};
    Vec3 HalfExtents;
    float Radius = 0;
};

/// Where a moving shape first touches another.
struct Impact {
    /// The two overlapped before the move; the other members are not set then.
    bool StartsInside = false;
    float Distance = 0;
    Vec3 Point;
    /// Of length 1, out of the shape that stands still.
    Vec3 Normal;
};

/// Touching counts.
bool Overlap(const Convex& a, const Convex& b);

/// Moves `mover` along `direction` (of length 1) for at most `length`.
std::optional<Impact> Sweep(const Convex& mover, Vec3 direction, float length, const Convex& target);

} // namespace Engine
