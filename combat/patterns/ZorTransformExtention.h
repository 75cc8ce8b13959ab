#pragma once

#include "engine/scene/Transform.h"
#include "framework/util/TransformExtensions.h"

#include <cmath>

/// What the whole fight asks of transforms. The searches go depth first, and find inactive descendants too.
struct ZorTransformExtention {
    using Transform = Engine::Transform;
    using Vec3 = Engine::Vec3;
    using Quat = Engine::Quat;

    /// The first descendant of exactly that name, or null.
    static Transform* FindInChildren(const Transform& self, std::string_view name) { return self.FindDescendant(name); }
    /// The first descendant with that text in its name, or null.
    static Transform* FindInChildrenContains(const Transform& self, std::string_view name);

    // Distances over the ground: height doesn't count.
    static float DistanceXZ(Vec3 a, Vec3 b) { return LumoFramework::TransformExtensions::GetXZDistance(a, b); }
    static float DistanceXZ(const Transform& self, Vec3 point) { return DistanceXZ(self.Position(), point); }
    static float DistanceXZ(const Transform& self, const Transform& other, bool localPosition = false) {
        return localPosition ? DistanceXZ(self.LocalPosition(), other.LocalPosition())
                             : DistanceXZ(self.Position(), other.Position());
    }
    /// The level direction between two points, of length 1; zero when one lies above the other.
    static Vec3 DirectionXZ(Vec3 from, Vec3 to) { return Engine::Normalized({to.x - from.x, 0, to.z - from.z}); }

    /// The y of `ToEuler`, for less than that costs.
    static float Yaw(Quat rotation);
    /// The rotation with another yaw, and the same pitch and roll.
    static Quat WithYaw(Quat rotation, float y);
    static void SetLocalEulerAnglesY(Transform& self, float y) {
        self.SetLocalRotation(WithYaw(self.LocalRotation(), y));
    }
    static void SetEulerAnglesY(Transform& self, float y) { self.SetRotation(WithYaw(self.Rotation(), y)); }

    static void SetLocalScale(Transform& self, float x, float y, float z) { self.SetLocalScale({x, y, z}); }
    static void ResetPosition(Transform& self, bool worldSpace = false) {
        worldSpace ? self.SetPosition({}) : self.SetLocalPosition({});
    }
    static void ResetRotation(Transform& self, bool worldSpace = false) {
        worldSpace ? self.SetRotation({}) : self.SetLocalRotation({});
    }
};
