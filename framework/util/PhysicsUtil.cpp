/*
 * Runs physics queries without allocating a buffer for each: there is one fixed static buffer per
 * result type. A query fills it, the results are filtered, sorted or copied out, and the used part
 * is cleared again. Casts and overlaps build their shape and share one collecting routine, which
 * bypasses the buffer when the caller's results are not a list. Because the buffers are shared,
 * only one query per result type may use them at a time, so don't nest such queries or run them on
 * several threads.
 */
#include "framework/util/PhysicsUtil.h"

#include <algorithm>

namespace LumoFramework {

using namespace Engine;

namespace {

template <class T>
std::span<T> SharedBuffer() {
    // Each `T` gets an array of its own, so hits and colliders don't overwrite each other.
    static std::array<T, PhysicsUtil::MAX_BUFFER> buffer;
    return buffer;
}

/// What `query(buffer)` found, in the shared buffer; its entries are cleared when this ends.
template <class T>
struct Buffered {
    template <class Query>
    explicit Buffered(Query query)
        : Found(SharedBuffer<T>().first(static_cast<std::size_t>(query(SharedBuffer<T>())))) {}
    // Two copies would share the entries, and the first to end would clear them for the other.
    Buffered(const Buffered&) = delete;
    ~Buffered() { std::ranges::fill(Found, T{}); }

    std::span<T> Found;
};

template <class T>
void MakeRoom(QueryResults<T>& results, std::size_t more) {
    if (std::vector<T>* list = results.List())
        list->reserve(list->size() + more);
}

template <class T, class Query>
int Collect(QueryResults<T>& results, Query query) {
    // Without a list the results can take the query's output directly. A list goes through the
    // buffer, so that the number is known before it grows, and grows once.
    if (!results.List())
        return query(results);
    const Buffered<T> buffered(query);
    MakeRoom(results, buffered.Found.size());
    for (const T& item : buffered.Found)
        results.Add(item);
    return results.Count();
}

auto RayQuery(const Ray& ray, float maxDistance, LayerMask layerMask, TriggerQuery query) {
    // Captures by value, since the query runs after this function has returned and its parameters
    // are gone.
    return [=](Physics::Hits hits) { return Physics::RaycastAll(ray, hits, maxDistance, layerMask, query); };
}

int CollectCast(const Convex& shape, Vec3 direction, Physics::Hits& results, float maxDistance, LayerMask layerMask,
                TriggerQuery query) {
    return Collect(results, [&](Physics::Hits hits) {
        return Physics::CastAll(shape, direction, hits, maxDistance, layerMask, query);
    });
}

int CollectOverlaps(const Convex& shape, Physics::Colliders& results, LayerMask layerMask, TriggerQuery query) {
    return Collect(results,
                   [&](Physics::Colliders found) { return Physics::OverlapAll(shape, found, layerMask, query); });
}

/// Passes the hits on the colliders of a set, or on all others.
struct Filter {
    bool operator()(const RaycastHit& hit) const {
        // With the set {a}, a hit on b isn't found: that is false, which passes when `InSet` is
        // false and is dropped when it is true. An empty set passes nothing or everything.
        return (std::ranges::find(Set, hit.Collider) != Set.end()) == InSet;
    }

    PhysicsUtil::ColliderSet Set;
    bool InSet;
};

template <class Query>
bool FindNearest(Query query, Filter filter, RaycastHit& hit) {
    const Buffered<RaycastHit> buffered(query);
    // Sorting first makes the first hit that passes the filter the nearest one. With hits at 2, 5
    // and 9 and the one at 2 filtered out, the result is 5.
    std::ranges::sort(buffered.Found, RaycastHitDistanceComparer::Default());
    const auto nearest = std::ranges::find_if(buffered.Found, filter);
    const bool found = nearest != buffered.Found.end();
    // Copied out, because the buffer is cleared on return. A miss resets `hit`, so no earlier
    // result remains in it.
    hit = found ? *nearest : RaycastHit{};
    return found;
}

int CollectFiltered(const Ray& ray, float maxDistance, Filter filter, Physics::Hits& results) {
    // Asks on all layers, so apart from the ray and its length the filter alone decides what is
    // passed on.
    const Buffered<RaycastHit> buffered(RayQuery(ray, maxDistance, Layers::All, TriggerQuery::Hit));
    for (const RaycastHit& hit : buffered.Found)
        if (filter(hit))
            results.Add(hit);
    return static_cast<int>(buffered.Found.size());
}

} // namespace

const RaycastHitDistanceComparer& RaycastHitDistanceComparer::Default() {
    static constexpr RaycastHitDistanceComparer comparer;
    return comparer;
}

// The very buffer that queries in here use: copy what you need before the next one overwrites or
// clears it.
std::span<RaycastHit> PhysicsUtil::NonAllocRaycastBuffer() {
    return SharedBuffer<RaycastHit>();
}

std::span<PhysicsUtil::ColliderHandle> PhysicsUtil::NonAllocColliderBuffer() {
    return SharedBuffer<ColliderHandle>();
}

int PhysicsUtil::RaycastAll(const Ray& ray, Hits results, float maxDistance, LayerMask layerMask, TriggerQuery query) {
    return Collect(results, RayQuery(ray, maxDistance, layerMask, query));
}

int PhysicsUtil::SphereCastAll(Vec3 center, float radius, Vec3 direction, Hits results, float maxDistance,
                               LayerMask layerMask, TriggerQuery query) {
    return CollectCast(Convex::Sphere(center, radius), direction, results, maxDistance, layerMask, query);
}

int PhysicsUtil::CapsuleCastAll(Vec3 point1, Vec3 point2, float radius, Vec3 direction, Hits results, float maxDistance,
                                LayerMask layerMask, TriggerQuery query) {
    return CollectCast(Convex::Capsule(point1, point2, radius), direction, results, maxDistance, layerMask, query);
}

int PhysicsUtil::BoxCastAll(Vec3 center, Vec3 halfExtents, Vec3 direction, Hits results, Quat orientation,
                            float maxDistance, LayerMask layerMask, TriggerQuery query) {
    return CollectCast(Convex::Box(center, halfExtents, orientation), direction, results, maxDistance, layerMask,
                       query);
}

int PhysicsUtil::OverlapSphere(Vec3 center, float radius, Colliders results, LayerMask layerMask, TriggerQuery query) {
    return CollectOverlaps(Convex::Sphere(center, radius), results, layerMask, query);
}

int PhysicsUtil::OverlapBox(Vec3 center, Vec3 halfExtents, Colliders results, Quat orientation, LayerMask layerMask,
                            TriggerQuery query) {
    return CollectOverlaps(Convex::Box(center, halfExtents, orientation), results, layerMask, query);
}

int PhysicsUtil::OverlapLine(Vec3 start, Vec3 end, Colliders results, LayerMask layerMask, TriggerQuery query) {
    // The colliders come from ray hits, so the hit buffer is needed even when `results` isn't a
    // list. The length of the segment is the ray's limit.
    const Buffered<RaycastHit> buffered(RayQuery({start, end - start}, glm::length(end - start), layerMask, query));
    MakeRoom(results, buffered.Found.size());
    for (const RaycastHit& hit : buffered.Found)
        results.Add(hit.Collider);
    return results.Count();
}

bool PhysicsUtil::RaycastAgainst(const Ray& ray, RaycastHit& hit, Collider& coll, float maxDistance) {
    const ColliderHandle only[] = {&coll};
    // Asking only on the collider's own layer keeps hits from other layers out of the buffer.
    const LayerMask layer = Layers::Bit(coll.GetObject().Layer());
    return FindNearest(RayQuery(ray, maxDistance, layer, TriggerQuery::Hit), {only, true}, hit);
}

bool PhysicsUtil::RaycastAgainst(const Ray& ray, RaycastHit& hit, ColliderSet colliders, float maxDistance) {
    // No hit can be in an empty set, so the query is spared, but `hit` is still reset as for a
    // miss.
    if (colliders.empty()) {
        hit = {};
        return false;
    }
    return FindNearest(RayQuery(ray, maxDistance, Layers::All, TriggerQuery::Hit), {colliders, true}, hit);
}

bool PhysicsUtil::RaycastIgnoring(const Ray& ray, RaycastHit& hit, ColliderSet ignoredColliders, float maxDistance,
                                  LayerMask layerMask, TriggerQuery query) {
    // With no colliders to ignore this is simply the nearest hit.
    return FindNearest(RayQuery(ray, maxDistance, layerMask, query), {ignoredColliders, false}, hit);
}

int PhysicsUtil::RaycastAllAgainst(const Ray& ray, Hits results, ColliderSet colliders, float maxDistance) {
    return CollectFiltered(ray, maxDistance, {colliders, true}, results);
}

int PhysicsUtil::RaycastAllIgnoring(const Ray& ray, Hits results, ColliderSet ignoredColliders, float maxDistance) {
    return CollectFiltered(ray, maxDistance, {ignoredColliders, false}, results);
}

LayerMask PhysicsUtil::CalculateLayerMaskAgainst(int layer) {
    // An index that is no layer gets -1, the mask with every bit set.
    if (layer < 0 || layer >= Layers::Count)
        return -1;
    // Each layer's mask is asked for once and then kept, so later changes to the collision
    // settings don't show here.
    static std::optional<LayerMask> calculatedMasks[Layers::Count];
    if (!calculatedMasks[layer])
        calculatedMasks[layer] = Layers::CollisionMask(layer);
    return *calculatedMasks[layer];
}

Vec3 PhysicsUtil::RepairHitSurfaceNormal(const RaycastHit& hit, LayerMask layerMask) {
    // Starts 0.01 in front of the surface and looks back at it. The reach of 0.011 ends 0.001
    // behind the hit point: for a floor at height 0 the ray runs from 0.01 to -0.001, which leaves
    // room for rounding. If nothing is hit, the normal is that of a default `RaycastHit`.
    const Ray back{hit.Point + hit.Normal * 0.01f, -hit.Normal};
    return Physics::Raycast(back, 0.011f, layerMask).value_or(RaycastHit{}).Normal;
}

} // namespace LumoFramework
