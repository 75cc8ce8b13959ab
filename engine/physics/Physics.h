#pragma once

#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"

#include <array>
#include <limits>

namespace Engine {

struct Ray {
    Vec3 Origin;
    /// Of any length.
    Vec3 Direction;
};

struct RaycastHit {
    Handle<Engine::Collider> Collider;
    /// Where the two touch, on the collider.
    Vec3 Point;
    /// Of length 1, out of the collider.
    Vec3 Normal;
    /// How far the ray or shape went.
    float Distance = 0;
};

/// Whether a query finds trigger colliders. By default it does.
enum class TriggerQuery { Default = 0, Ignore = 1, Hit = 2 };

/// Where a query puts what it finds: at the end of a list, or from the front of a fixed array until that is full.
template <class T>
class QueryResults {
public:
    QueryResults(std::vector<T>& list) : m_List(&list) {}
    QueryResults(std::span<T> array) : m_Array(array) {}
    template <std::size_t Size>
    QueryResults(std::array<T, Size>& array) : m_Array(array) {}

    bool HasRoom() const { return m_List || m_Count < m_Array.size(); }
    /// Drops the item when there is no room.
    void Add(const T& item) {
        if (!HasRoom())
            return;
        if (m_List)
            m_List->push_back(item);
        else
            m_Array[m_Count] = item;
        ++m_Count;
    }
    int Count() const { return static_cast<int>(m_Count); }
    /// Null for a fixed array.
    std::vector<T>* List() const { return m_List; }

private:
    std::vector<T>* m_List = nullptr;
    std::span<T> m_Array;
    std::size_t m_Count = 0;
};

/// Collision queries. They find every collider, in no useful order (but the same in every run), answer how many they
/// stored, and allocate nothing unless a list must grow. A cast of no length or no direction finds nothing.
namespace Physics {

inline constexpr float Infinity = std::numeric_limits<float>::infinity();

using Hits = QueryResults<RaycastHit>;
using Colliders = QueryResults<Handle<Collider>>;

/// Doesn't find a collider that the ray starts in.
int RaycastAll(const Ray& ray, Hits hits, float maxDistance = Infinity, LayerMask layers = Layers::All,
               TriggerQuery triggers = TriggerQuery::Default);
/// The nearest of those.
std::optional<RaycastHit> Raycast(const Ray& ray, float maxDistance = Infinity, LayerMask layers = Layers::All,
                                  TriggerQuery triggers = TriggerQuery::Default);

/// Sweeps a `Convex::Box`, `Convex::Sphere` or `Convex::Capsule`. A collider that it starts in is reported with
/// distance 0, the point (0, 0, 0) and a normal against the direction.
int CastAll(const Convex& shape, Vec3 direction, Hits hits, float maxDistance = Infinity,
            LayerMask layers = Layers::All, TriggerQuery triggers = TriggerQuery::Default);

/// The colliders that touch the shape.
int OverlapAll(const Convex& shape, Colliders colliders, LayerMask layers = Layers::All,
               TriggerQuery triggers = TriggerQuery::Default);
bool OverlapsAny(const Convex& shape, LayerMask layers = Layers::All, TriggerQuery triggers = TriggerQuery::Default);

} // namespace Physics

} // namespace Engine
