#pragma once

#include "engine/physics/Physics.h"

namespace LumoFramework {

/// Orders hits by distance, nearer first.
struct RaycastHitDistanceComparer {
    static const RaycastHitDistanceComparer& Default();

    /// Below 0 when `a` is nearer, above 0 when `b` is.
    int Compare(const Engine::RaycastHit& a, const Engine::RaycastHit& b) const {
        return (a.Distance > b.Distance) - (a.Distance < b.Distance);
    }
    bool operator()(const Engine::RaycastHit& a, const Engine::RaycastHit& b) const { return Compare(a, b) < 0; }
};

/// Collision queries that collect into the caller's own list or array without allocating, and ray casts filtered by
/// collider. Main thread only.
class PhysicsUtil {
    using Vec3 = Engine::Vec3;
    using Ray = Engine::Ray;
    using RaycastHit = Engine::RaycastHit;
    using LayerMask = Engine::LayerMask;
    using TriggerQuery = Engine::TriggerQuery;
    static constexpr float Infinity = Engine::Physics::Infinity;

public:
    /// The most that one query adds to a list.
    static constexpr int MAX_BUFFER = 1024;

    /// A list, which is added to, or a fixed array, which is filled from its front.
    template <class T>
    struct Results : Engine::QueryResults<T> {
        using Engine::QueryResults<T>::QueryResults;
        /// Throws `std::invalid_argument` for null.
        Results(std::vector<T>* list)
            : Engine::QueryResults<T>(list ? *list : throw std::invalid_argument("results")) {}
    };
    using ColliderHandle = Engine::Handle<Engine::Collider>;
    using Hits = Results<RaycastHit>;
    using Colliders = Results<ColliderHandle>;
    using ColliderSet = std::span<const ColliderHandle>;

    /// Empty between queries.
    static std::span<RaycastHit> NonAllocRaycastBuffer();
    static std::span<ColliderHandle> NonAllocColliderBuffer();

    // Answers how many hits or colliders were stored.
    static int RaycastAll(const Ray& ray, Hits results, float maxDistance = Infinity, LayerMask layerMask = -1,
                          TriggerQuery query = {});
    static int RaycastAll(Vec3 origin, Vec3 dir, Hits results, float maxDistance = Infinity, LayerMask layerMask = -1,
                          TriggerQuery query = {}) {
        return RaycastAll({origin, dir}, results, maxDistance, layerMask, query);
    }
    static int SphereCastAll(Vec3 center, float radius, Vec3 direction, Hits results, float maxDistance = Infinity,
                             LayerMask layerMask = -1, TriggerQuery query = {});
    static int CapsuleCastAll(Vec3 point1, Vec3 point2, float radius, Vec3 direction, Hits results,
                              float maxDistance = Infinity, LayerMask layerMask = -1, TriggerQuery query = {});
    static int BoxCastAll(Vec3 center, Vec3 halfExtents, Vec3 direction, Hits results, Engine::Quat orientation = {},
                          float maxDistance = Infinity, LayerMask layerMask = -1, TriggerQuery query = {});
    static int OverlapSphere(Vec3 center, float radius, Colliders results, LayerMask layerMask = -1,
                             TriggerQuery query = {});
    static int OverlapBox(Vec3 center, Vec3 halfExtents, Colliders results, Engine::Quat orientation = {},
                          LayerMask layerMask = -1, TriggerQuery query = {});
    static int OverlapLine(Vec3 start, Vec3 end, Colliders results, LayerMask layerMask = -1, TriggerQuery query = {});

    // The nearest hit on that collider or one of that set, triggers included. Without one, `hit` becomes empty.
    static bool RaycastAgainst(const Ray& ray, Engine::Collider& coll, float maxDistance = Infinity) {
        RaycastHit hit;
        return RaycastAgainst(ray, hit, coll, maxDistance);
    }
    static bool RaycastAgainst(const Ray& ray, RaycastHit& hit, Engine::Collider& coll, float maxDistance = Infinity);
    static bool RaycastAgainst(const Ray& ray, RaycastHit& hit, ColliderSet colliders, float maxDistance = Infinity);
    static bool RaycastAgainst(Vec3 pos, Vec3 dir, RaycastHit& hit, ColliderSet colliders,
                               float maxDistance = Infinity) {
        return RaycastAgainst({pos, dir}, hit, colliders, maxDistance);
    }

    // The nearest hit on any other collider.
    static bool RaycastIgnoring(const Ray& ray, RaycastHit& hit, ColliderSet ignoredColliders,
                                float maxDistance = Infinity, LayerMask layerMask = -1, TriggerQuery query = {});
    static bool RaycastIgnoring(Vec3 pos, Vec3 dir, RaycastHit& hit, ColliderSet ignoredColliders,
                                float maxDistance = Infinity, LayerMask layerMask = -1, TriggerQuery query = {}) {
        return RaycastIgnoring({pos, dir}, hit, ignoredColliders, maxDistance, layerMask, query);
    }
    static bool RaycastIgnoring(const Ray& ray, ColliderSet ignoredColliders, float maxDistance = Infinity,
                                LayerMask layerMask = -1, TriggerQuery query = {}) {
        RaycastHit hit;
        return RaycastIgnoring(ray, hit, ignoredColliders, maxDistance, layerMask, query);
    }
    static bool RaycastIgnoring(Vec3 pos, Vec3 dir, ColliderSet ignoredColliders, float maxDistance = Infinity,
                                LayerMask layerMask = -1, TriggerQuery query = {}) {
        return RaycastIgnoring({pos, dir}, ignoredColliders, maxDistance, layerMask, query);
    }

    // The result counts all that the cast met, also the hits that were filtered away.
    static int RaycastAllAgainst(const Ray& ray, Hits results, ColliderSet colliders, float maxDistance = Infinity);
    static int RaycastAllAgainst(Vec3 origin, Vec3 dir, Hits results, ColliderSet colliders,
                                 float maxDistance = Infinity) {
        return RaycastAllAgainst({origin, dir}, results, colliders, maxDistance);
    }
    static int RaycastAllIgnoring(const Ray& ray, Hits results, ColliderSet ignoredColliders,
                                  float maxDistance = Infinity);
    static int RaycastAllIgnoring(Vec3 origin, Vec3 dir, Hits results, ColliderSet ignoredColliders,
                                  float maxDistance = Infinity) {
        return RaycastAllIgnoring({origin, dir}, results, ignoredColliders, maxDistance);
    }

    /// The layers that `layer` collided with when it was first asked for; -1 for a layer outside 0 to 31.
    static LayerMask CalculateLayerMaskAgainst(int layer);
    /// Measures the surface's normal at the hit point again, with a short ray. Zero when that ray finds nothing.
    static Vec3 RepairHitSurfaceNormal(const RaycastHit& hit, LayerMask layerMask);
};

} // namespace LumoFramework
