/*
 * Answers casts and overlap queries from the collider index. The index offers the colliders near
 * the query's bounds, then triggers are filtered and the exact test of Convex decides. A ray is
 * swept as a shape without extent, so rays and shapes share `Cast`. The callbacks steer the search
 * by their answer: true goes on, false ends it.
 */
#include "engine/physics/Physics.h"

#include "engine/physics/ColliderIndex.h"

namespace Engine::Physics {

namespace {

constexpr float Farthest = Convex::Farthest;

bool Admits(TriggerQuery triggers, const Collider& collider) {
    return triggers != TriggerQuery::Ignore || !collider.IsTrigger();
}

/// Whether `moving` can meet `fixed` on its way. `slowness` is 1 / direction.
bool PassesBy(const Bounds& moving, Vec3 slowness, const Bounds& fixed) {
    // Widens the fixed box against rounding: too wide costs a needless sweep, too narrow would
    // lose a hit.
    constexpr float Slack = 1e-3f;
    // Distances at which the boxes meet and part on each axis. Moving from -1..1 towards 4..6 at
    // slowness 1 gives 2.999 and 7.001; a negative slowness swaps the two, hence the min and max
    // below.
    const Vec3 a = (fixed.Min - moving.Max - Slack) * slowness, b = (fixed.Max - moving.Min + Slack) * slowness;
    const Vec3 enter = glm::min(a, b), leave = glm::max(a, b);
    // The boxes share a moment only if the last axis to meet does so before the first one parts.
    return std::max({enter.x, enter.y, enter.z}) <= std::min({leave.x, leave.y, leave.z});
}

/// Calls `take(hit)` for every hit, until it answers false.
template <class Take>
void Cast(const Convex& shape, Vec3 direction, float length, LayerMask layers, TriggerQuery triggers, bool reportInside,
          Take take) {
    const float norm = glm::length(direction);
    // Phrased so that a "not a number" fails it as well.
    if (!(norm > 0 && norm < Infinity && length > 0))
        return;
    direction /= norm;
    length = std::min(length, Farthest);

    const Bounds start = shape.GetBounds();
    const Vec3 way = direction * length;
    // Grows the start only towards the motion: -1..1 moved by 5 gives -1..6.
    const Bounds swept{start.Min + glm::min(way, Vec3()), start.Max + glm::max(way, Vec3())};
    // Most of the bounds of a long slanted way lie far from it.
    const bool isLong = length > 1;
    Vec3 slowness;
    // A huge number instead of infinity, since a gap of exactly 0 times infinity is not a number.
    for (int axis = 0; isLong && axis < 3; ++axis)
        slowness[axis] = direction[axis] == 0 ? Farthest * Farthest : 1 / direction[axis];

    ColliderIndex::Get().ForEachIn(swept, layers, [&](Collider& collider, const Convex& target, const Bounds& bounds) {
        if ((isLong && !PassesBy(start, slowness, bounds)) || !Admits(triggers, collider))
            return true;
        const std::optional<Impact> impact = Sweep(shape, direction, length, target);
        if (!impact)
            return true;
        // The impact holds no point or normal here, so the hit is made up from the direction.
        if (impact->StartsInside)
            return !reportInside || take(RaycastHit{&collider, {}, -direction, 0});
        return take(RaycastHit{&collider, impact->Point, impact->Normal, impact->Distance});
    });
}

// Answers false once a fixed array is full, which ends the search; a list always has room.
auto Into(Hits& hits) {
    return [&hits](const RaycastHit& hit) {
        hits.Add(hit);
        return hits.HasRoom();
    };
}

} // namespace

int RaycastAll(const Ray& ray, Hits hits, float maxDistance, LayerMask layers, TriggerQuery triggers) {
    Cast(Convex{ray.Origin}, ray.Direction, maxDistance, layers, triggers, false, Into(hits));
    return hits.Count();
}

std::optional<RaycastHit> Raycast(const Ray& ray, float maxDistance, LayerMask layers, TriggerQuery triggers) {
    std::optional<RaycastHit> nearest;
    Cast(Convex{ray.Origin}, ray.Direction, maxDistance, layers, triggers, false, [&](const RaycastHit& hit) {
        // At equal distances the hit found first stays.
        if (!nearest || hit.Distance < nearest->Distance)
            nearest = hit;
        return true;
    });
    return nearest;
}

int CastAll(const Convex& shape, Vec3 direction, Hits hits, float maxDistance, LayerMask layers,
            TriggerQuery triggers) {
    Cast(shape, direction, maxDistance, layers, triggers, true, Into(hits));
    return hits.Count();
}

int OverlapAll(const Convex& shape, Colliders colliders, LayerMask layers, TriggerQuery triggers) {
    ColliderIndex::Get().ForEachIn(shape.GetBounds(), layers,
                                   [&](Collider& collider, const Convex& other, const Bounds&) {
                                       if (Admits(triggers, collider) && Overlap(shape, other))
                                           colliders.Add(&collider);
                                       return colliders.HasRoom();
                                   });
    return colliders.Count();
}

bool OverlapsAny(const Convex& shape, LayerMask layers, TriggerQuery triggers) {
    // Room for a single collider makes the search stop at the first overlap.
    std::array<Handle<Collider>, 1> first;
    return OverlapAll(shape, first, layers, triggers) > 0;
}

} // namespace Engine::Physics
