#pragma once

#include "engine/physics/Physics.h"

#include <algorithm>

/// What skill bullets and pattern bullets ask of the world in the same way.
namespace BulletPhysics {

/// Markers and shadows lie this high, so that the floor doesn't hide them.
inline constexpr float GroundHeight = 0.1f;

/// Entities and the floor, and of walls and edges those that it doesn't pass.
Engine::LayerMask HitMask(bool passesEdges, bool passesWalls);
bool IsTerrain(const Engine::Collider& collider);
/// Whether a bullet that meets this terrain can rebound; on the floor it has landed.
bool IsWall(const Engine::Collider& terrain);

/// A cast that starts inside a collider has no point: then it is where the bullet is.
inline Engine::Vec3 ContactPoint(const Engine::RaycastHit& hit, const Engine::Transform& bullet) {
    return hit.Point == Engine::Vec3() ? bullet.Position() : hit.Point;
}

/// All that the box meets; valid until the next call.
std::span<const Engine::RaycastHit> Sweep(const Engine::Convex& box, Engine::Vec3 direction, float length,
                                          Engine::LayerMask mask);

/// The nearest of the hits whose collider isn't `excluded`.
template <class Excluded>
std::optional<Engine::RaycastHit> Nearest(std::span<const Engine::RaycastHit> hits, Excluded excluded) {
    const Engine::RaycastHit* nearest = nullptr;
    for (const Engine::RaycastHit& hit : hits)
        if ((!nearest || hit.Distance < nearest->Distance) && !excluded(*hit.Collider))
            nearest = &hit;
    return nearest ? std::optional(*nearest) : std::nullopt;
}

/// A bullet passes the wall that it touched last, until a sweep no longer meets that. Walls are long, so it may well
/// come back to the same one.
inline void ForgetOncePast(Engine::LifeHandle<Engine::Collider>& lastWall, std::span<const Engine::RaycastHit> hits) {
    const auto isLastWall = [&](const Engine::RaycastHit& hit) { return hit.Collider.Get() == lastWall.Get(); };
    if (lastWall.WasSet() && std::ranges::none_of(hits, isLastWall))
        lastWall = nullptr;
}

/// Turns the bullet off the wall ahead of it. False, and nothing turns, when its forward ray doesn't meet that wall.
bool Rebound(Engine::Transform& bullet, const Engine::Collider& wall);
/// The level direction in which a line goes on from a wall.
Engine::Vec3 ReflectLevel(Engine::Vec3 direction, Engine::Vec3 wallNormal);

/// Lays the shadow flat on the ground below its parent, turned like the bullet.
void LayShadow(Engine::Transform& shadow, const Engine::Transform& bullet);

} // namespace BulletPhysics
