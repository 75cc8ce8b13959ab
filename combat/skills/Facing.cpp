/*
 * Turns an entity, or one part of it, to look along a direction on the level. The entity version
 * gives turret and hull the same local rotation, or turns the root when there is no turret.
 */
#include "combat/skills/Facing.h"

#include "battle/entities/Entity.h"

using namespace Engine;

std::array<Transform*, 2> TurningParts(const Entity& entity) {
    if (Transform* turret = entity.RotateTransform())
        return {turret, entity.BodyTransform()};
    return {&entity.GetTransform(), nullptr};
}

void FaceAlong(Transform& part, Vec3 direction) {
    // A direction straight up or down has no level part, and the part then keeps its rotation.
    if (const Vec3 level = Normalized({direction.x, 0, direction.z}); level != Vec3())
        part.SetLocalRotation(LookRotation(level));
}

void FaceAlong(const Entity& entity, Vec3 direction) {
    for (Transform* part : TurningParts(entity))
        if (part)
            FaceAlong(*part, direction);
}
