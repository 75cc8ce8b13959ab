#pragma once

#include "engine/core/Math.h"

#include <array>

namespace Engine {
class Transform;
}
class Entity;

/// What turns when an entity turns as a whole: its turret and hull, or without a turret its root. Either may be null.
std::array<Engine::Transform*, 2> TurningParts(const Entity& entity);

// These set local rotations to look along the level part of `direction`; without one they turn nothing.
void FaceAlong(Engine::Transform& part, Engine::Vec3 direction);
void FaceAlong(const Entity& entity, Engine::Vec3 direction);
