#pragma once

#include "engine/core/Math.h"
#include "engine/core/Object.h"

#include <memory>
#include <vector>

namespace Engine {
class Material;
class MeshRenderer;
class Transform;
} // namespace Engine
class Entity;

/// What an entity's looks are made of. Found once for each object, and kept through the pool.
struct EntityLooks {
    void Find(const Entity& owner);
    /// Hangs the actor row's wheel trail on "TrackRoot", or without one on the hull.
    void CreateTailEffect(Entity& owner);

    std::vector<Engine::Handle<Engine::MeshRenderer>> MainMeshs;
    std::shared_ptr<Engine::Material> MainMaterial, ShieldInsideMaterial, ShieldOutsideMaterial;
    Engine::Handle<Engine::Transform> TrackRoot, MainBone;
    Engine::Vec3 MainBoneScale{1};
    Engine::LifeHandle<Engine::Transform> TailEffect;
};
