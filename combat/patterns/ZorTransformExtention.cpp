/*
 * Searches descendants by part of a name, and reads or replaces a rotation's yaw, with a short cut
 * for rotations that only turn about the up axis.
 */
#include "combat/patterns/ZorTransformExtention.h"

#include "engine/scene/SceneObject.h"

using namespace Engine;

namespace {

bool IsLevel(Quat rotation) {
    return rotation.x == 0 && rotation.z == 0;
}

} // namespace

Transform* ZorTransformExtention::FindInChildrenContains(const Transform& self, std::string_view name) {
    for (Transform* child : self.Children()) {
        // A child is tested before its own descendants, and those before its next sibling; `self`
        // is never tested.
        if (child->GetObject().Name().find(name) != std::string::npos)
            return child;
        if (Transform* found = FindInChildrenContains(*child, name))
            return found;
    }
    return nullptr;
}

float ZorTransformExtention::Yaw(Quat rotation) {
    if (!IsLevel(rotation))
        return ToEuler(rotation).y;
    const float yaw = glm::degrees(2 * std::atan2(rotation.y, rotation.w));
    const float turned = yaw < 0 ? yaw + 360 : yaw;
    // A tiny negative yaw plus 360 can round to exactly 360, which has to read as 0.
    return turned < 360 ? turned : 0;
}

Quat ZorTransformExtention::WithYaw(Quat rotation, float y) {
    if (IsLevel(rotation))
        return glm::angleAxis(glm::radians(y), AxisUp);
    const Vec3 angles = ToEuler(rotation);
    return FromEuler({angles.x, y, angles.z});
}
