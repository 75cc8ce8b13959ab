#include "engine/physics/Convex.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace Engine {

namespace {

using glm::dot;

/// Surfaces nearer than this touch; a smaller radius counts as none.
constexpr float Tolerance = 2e-5f;
constexpr float Infinity = std::numeric_limits<float>::infinity();

float SquaredLength(Vec3 v) {
    return dot(v, v);
}

/// The points `Center + t * Half` for t from -1 to 1.
struct Segment {
    Vec3 Center;
    Vec3 Half;

    Vec3 At(float t) const { return Center + Half * t; }
    float Nearest(Vec3 point) const {
        const float squared = SquaredLength(Half);
        return squared > 0 ? std::clamp(dot(point - Center, Half) / squared, -1.0f, 1.0f) : 0;
    }
};

Segment SpineOf(const Convex& shape) {
    return {shape.Center, shape.Axes[1] * shape.HalfExtents.y};
}

bool IsSegment(const Convex& shape) {
    return shape.HalfExtents.x == 0 && shape.HalfExtents.z == 0;
}

/// The nearest point of the shape without its radius.
Vec3 ClampToCore(const Convex& shape, Vec3 point) {
    const Vec3 local = (point - shape.Center) * shape.Axes;
    return shape.Center + shape.Axes * glm::clamp(local, -shape.HalfExtents, shape.HalfExtents);
}

/// The point of `segment` that is nearest to the core of `shape`; of several, one near the shape's centre.
Vec3 NearestOnSegment(const Segment& segment, const Convex& shape) {
    const Segment local{(segment.Center - shape.Center) * shape.Axes, segment.Half * shape.Axes};
    const Vec3 half = shape.HalfExtents;
    // The slope of the squared distance rises with t, and is straight between the crossings of the six face planes.
    const auto slopeAt = [&](float t) {
        const Vec3 point = local.At(t);
        return dot(point - glm::clamp(point, -half, half), local.Half);
    };

    float near = local.Nearest({});
    float nearSlope = slopeAt(near);
    if (nearSlope == 0)
        return segment.At(near);
    float far = nearSlope < 0 ? 1.0f : -1.0f;
    float farSlope = slopeAt(far);
    if (farSlope * nearSlope > 0)
        return segment.At(far);

    for (int axis = 0; axis < 3; ++axis) {
        if (local.Half[axis] == 0)
            continue;
        for (const float plane : {-half[axis], half[axis]}) {
            const float t = (plane - local.Center[axis]) / local.Half[axis];
            if (t <= std::min(near, far) || t >= std::max(near, far))
                continue;
            const float slope = slopeAt(t);
            if (slope * nearSlope > 0)
                near = t, nearSlope = slope;
            else
                far = t, farSlope = slope;
        }
    }
    const float rise = nearSlope - farSlope;
    return segment.At(rise == 0 ? near : near + (far - near) * (nearSlope / rise));
}

/// The nearest points of two cores, of which one at least is a segment.
struct NearestPoints {
    NearestPoints(const Convex& a, const Convex& b) {
        if (IsSegment(a)) {
            OnA = NearestOnSegment(SpineOf(a), b);
            OnB = ClampToCore(b, OnA);
        } else {
            OnB = NearestOnSegment(SpineOf(b), a);
            OnA = ClampToCore(a, OnB);
        }
    }

    Vec3 OnA;
    Vec3 OnB;
};

/// Newton's method on the gap. The gap is convex in the distance moved, so no step passes the impact.
std::optional<Impact> SweepRounded(Convex mover, Vec3 direction, float length, Convex target) {
    constexpr int MaxSteps = 40;
    // Round the target's centre, floats are as fine far out in the world as at its origin.
    const Vec3 origin = std::exchange(target.Center, {});
    mover.Center -= origin;

    float moved = 0;
    for (int step = 0;; ++step) {
        const NearestPoints nearest(mover, target);
        const float distance = glm::length(nearest.OnA - nearest.OnB);
        const float gap = distance - mover.Radius - target.Radius;
        if (step == 0 && gap < 0)
            return Impact{.StartsInside = true};
        const Vec3 normal = distance > 0 ? (nearest.OnA - nearest.OnB) / distance : -direction;
        const float closing = -dot(normal, direction);
        const bool touches = gap <= Tolerance || step == MaxSteps;
        if (touches && (step > 0 || closing > 0))
            return Impact{false, moved, origin + nearest.OnB + normal * target.Radius, normal};
        if (!(closing > 0 && gap <= (length - moved) * closing))
            return {};
        moved += gap / closing;
        mover.Center += direction * (gap / closing);
    }
}

/// Half the length of a box's shadow on `axis`.
float Reach(const Convex& box, Vec3 axis) {
    return dot(glm::abs(axis * box.Axes), box.HalfExtents);
}

/// Calls `test` with every axis that can separate two boxes, until it answers false.
template <class Test>
bool OnAllAxes(const Convex& a, const Convex& b, Test test) {
    for (int i = 0; i < 3; ++i)
        if (!test(b.Axes[i]))
            return false;
    if (a.HalfExtents == Vec3())
        return true;
    // Where both stand upright, as nearly all do, the edges give no further axes.
    if (a.Axes[1] == b.Axes[1])
        return test(a.Axes[2]) && test(a.Axes[0]);
    for (int i = 0; i < 3; ++i)
        if (!test(a.Axes[i]))
            return false;
    for (int i = 0; i < 3; ++i) {
        for (int j = 0; j < 3; ++j) {
            // Parallel edges give no axis.
            const Vec3 axis = glm::cross(a.Axes[i], b.Axes[j]);
            const float squared = SquaredLength(axis);
            if (squared > 1e-7f && !test(axis / std::sqrt(squared)))
                return false;
        }
    }
    return true;
}

/// The corner, edge or face of a box that lies farthest along a direction.
struct Feature {
    Feature(const Convex& box, Vec3 direction) : Center(box.Center) {
        for (int axis = 0; axis < 3; ++axis) {
            const Vec3 half = box.Axes[axis] * box.HalfExtents[axis];
            const float lean = dot(box.Axes[axis], direction);
            if (std::abs(lean) > 1e-3f)
                Center += lean > 0 ? half : -half;
            else if (box.HalfExtents[axis] > 0)
                Halves[Dimensions++] = half;
        }
    }

    Vec3 Center;
    Vec3 Halves[2];
    int Dimensions = 0;
};

/// A point that two touching boxes share; the middle of the mover's front where that is one.
Vec3 TouchPoint(const Convex& mover, const Convex& target, Vec3 normal) {
    const Feature front(mover, -normal);
    if (front.Dimensions == 0)
        return front.Center;
    if (front.Dimensions == 1)
        return ClampToCore(target, NearestOnSegment({front.Center, front.Halves[0]}, target));

    Vec3 best;
    float bestGap = Infinity;
    const auto touchesAt = [&](Vec3 candidate) {
        const Vec3 onTarget = ClampToCore(target, candidate);
        const float gap = SquaredLength(ClampToCore(mover, onTarget) - onTarget);
        if (gap < bestGap)
            best = onTarget, bestGap = gap;
        return gap <= Tolerance * Tolerance;
    };
    // What touches of the target lies wholly in the mover's face, or meets that face's rim.
    if (touchesAt(front.Center) || touchesAt(Feature(target, normal).Center))
        return best;
    for (int along = 0; along < 2; ++along)
        for (const float side : {-1.0f, 1.0f})
            if (touchesAt(
                    NearestOnSegment({front.Center + front.Halves[1 - along] * side, front.Halves[along]}, target)))
                return best;
    return best;
}

/// The boxes touch while their shadows overlap on all separating axes.
std::optional<Impact> SweepBoxes(Convex mover, Vec3 direction, float length, const Convex& target) {
    const Vec3 offset = mover.Center - target.Center;
    float enter = -Infinity, leave = Infinity;
    Vec3 normal;
    const bool meet = OnAllAxes(mover, target, [&](Vec3 axis) {
        const float reach = Reach(mover, axis) + Reach(target, axis);
        const float speed = dot(direction, axis);
        if (std::abs(speed) < 1e-9f)
            return std::abs(dot(offset, axis)) <= reach;
        const Vec3 facing = speed > 0 ? -axis : axis;
        const float ahead = dot(offset, facing);
        if (const float first = (ahead - reach) / std::abs(speed); first > enter)
            enter = first, normal = facing;
        leave = std::min(leave, (ahead + reach) / std::abs(speed));
        return enter <= leave && enter <= length && leave > 0;
    });
    if (!meet)
        return {};
    if (enter < 0)
        return Impact{.StartsInside = true};
    mover.Center += direction * enter;
    return Impact{false, enter, TouchPoint(mover, target, normal), normal};
}

bool AreBoxes(const Convex& a, const Convex& b) {
    return a.Radius + b.Radius <= Tolerance;
}

} // namespace

Convex Convex::Box(Vec3 center, Vec3 halfExtents, Quat rotation) {
    return {center, glm::mat3_cast(rotation), glm::min(glm::abs(halfExtents), Farthest)};
}

Convex Convex::Capsule(Vec3 end1, Vec3 end2, float radius) {
    Convex shape = Sphere((end1 + end2) * 0.5f, radius);
    const float length = glm::length(end2 - end1);
    if (!(length > Tolerance))
        return shape;
    const Vec3 along = (end2 - end1) / length;
    const Vec3 across = glm::normalize(glm::cross(along, std::abs(along.z) < 0.9f ? AxisForward : AxisRight));
    shape.Axes = {across, along, glm::cross(across, along)};
    shape.HalfExtents.y = length / 2;
    return shape;
}

Bounds Convex::GetBounds() const {
    const Vec3 reach = glm::abs(Axes[0]) * HalfExtents.x + glm::abs(Axes[1]) * HalfExtents.y +
                       glm::abs(Axes[2]) * HalfExtents.z + Radius;
    return {Center - reach, Center + reach};
}

Vec3 Convex::ClosestPoint(Vec3 point) const {
    const Vec3 local = (point - Center) * Axes;
    const Vec3 outside = local - glm::clamp(local, -HalfExtents, HalfExtents);
    const float distance = glm::length(outside);
    return distance <= Radius ? point : point - Axes * outside * (1 - Radius / distance);
}

bool Overlap(const Convex& a, const Convex& b) {
    if (AreBoxes(a, b)) {
        const Vec3 offset = a.Center - b.Center;
        return OnAllAxes(a, b,
                         [&](Vec3 axis) { return std::abs(dot(offset, axis)) <= Reach(a, axis) + Reach(b, axis); });
    }
    const NearestPoints nearest(a, b);
    return glm::length(nearest.OnA - nearest.OnB) <= a.Radius + b.Radius;
}

std::optional<Impact> Sweep(const Convex& mover, Vec3 direction, float length, const Convex& target) {
    return AreBoxes(mover, target) ? SweepBoxes(mover, direction, length, target)
                                   : SweepRounded(mover, direction, length, target);
}

} // namespace Engine
