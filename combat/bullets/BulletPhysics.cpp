#include "combat/bullets/BulletPhysics.h"

#include "battle/world/LayerManager.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "framework/util/AppConst.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/TagConst.h"

#include <glm/geometric.hpp>

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace BulletPhysics {

namespace {

/// One list serves all bullets, because nothing else runs between a cast and the choice among its hits.
std::vector<RaycastHit>& EmptyHitList() {
    static std::vector<RaycastHit> hits;
    hits.clear();
    return hits;
}

bool HasOtherCollider(const Collider& collider) {
    return std::ranges::any_of(collider.GetObject().Components(), [&](const auto& component) {
        return component.get() != &collider && dynamic_cast<const Collider*>(component.get());
    });
}

} // namespace

LayerMask HitMask(bool passesEdges, bool passesWalls) {
    return LayerManager::BulletHitNoWallNoEdgeMask | (passesEdges ? 0 : LayerManager::EdgeLayerMask) |
           (passesWalls ? 0 : LayerManager::WallLayerMask);
}

bool IsTerrain(const Collider& collider) {
    return collider.GetObject().Tag() == TagConst::TerrainTag;
}

bool IsWall(const Collider& terrain) {
    return terrain.GetObject().Layer() != LayerManager::FloorLayerId;
}

std::span<const RaycastHit> Sweep(const Convex& box, Vec3 direction, float length, LayerMask mask) {
    constexpr float Shortest = 1e-4f; // a bullet at rest still meets what it stands in
    std::vector<RaycastHit>& hits = EmptyHitList();
    Physics::CastAll(box, direction, hits, std::max(length, Shortest), mask);
    return hits;
}

bool Rebound(Transform& bullet, const Collider& wall) {
    constexpr float RayLength = 100;
    const Vec3 forward = bullet.Forward();
    const auto nearestWithin = [&](float length) {
        std::vector<RaycastHit>& hits = EmptyHitList();
        Physics::RaycastAll({bullet.Position(), forward}, hits, length, Layers::Bit(wall.GetObject().Layer()));
        // One object may carry many walls, and the cast tells them in no useful order.
        return Nearest(hits, [&](const Collider& other) { return &other.GetObject() != &wall.GetObject(); });
    };
    // The whole ray would visit most walls of the map, so the stretch up to this one's far side is tried first.
    const Bounds bounds = wall.GetBounds();
    const float farSide = glm::distance(bullet.Position(), bounds.Center()) + glm::length(bounds.Size()) / 2;
    auto hit = nearestWithin(std::min(farSide, RayLength));
    if (!hit && HasOtherCollider(wall))
        hit = nearestWithin(RayLength);
    if (!hit)
        return false;
    if (hit->Point == Vec3()) {
        if (AppConst::DebugMode)
            LoggerHelper::Error("raycastHit.point is zero");
        return false;
    }
    bullet.SetForward(glm::reflect(forward, Vec3(hit->Normal.x, 0, hit->Normal.z)));
    return true;
}

Vec3 ReflectLevel(Vec3 direction, Vec3 wallNormal) {
    const Vec3 reflected = glm::reflect(direction, Normalized({wallNormal.x, 0, wallNormal.z}));
    return Normalized({reflected.x, 0, reflected.z});
}

void LayShadow(Transform& shadow, const Transform& bullet) {
    static const Quat flat = AngleAxis(-90, AxisRight);
    const Vec3 above = shadow.Parent()->Position();
    shadow.SetPosition({above.x, GroundHeight, above.z});
    shadow.SetRotation(glm::angleAxis(glm::radians(ZorTransformExtention::Yaw(bullet.Rotation())), AxisUp) * flat);
}

} // namespace BulletPhysics
