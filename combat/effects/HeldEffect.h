#pragma once

#include "engine/core/Epoch.h"
#include "engine/core/Math.h"

namespace Engine {
class Transform;
}
namespace LumoFramework {
struct PoolSpawn;
}

/// An effect that its owner holds until it ends: a buff's, a landing marker, the sparks of a beam on a wall. One that
/// arrives after that goes back to its pool at once.
class HeldEffect {
public:
    /// Asks the pool for it; nothing happens for an empty name, or while one is on its way.
    void Spawn(const LumoFramework::PoolSpawn& effect);
    /// Spawns a scaled effect that is gone after five seconds at the latest, unless its template has a time of its own.
    void SpawnMarker(std::string_view name, Engine::Vec3 position, float scale);
    /// Null until it has arrived, and once it is back in its pool.
    Engine::Transform* Get() const;
    void Despawn();

private:
    template <class Prepare>
    void Request(const LumoFramework::PoolSpawn& effect, Prepare prepare);

    Engine::LifeHandle<Engine::Transform> m_Instance;
    /// Lasts until the effect is given up.
    Engine::Epoch m_Request;
    bool m_IsPending = false;
};
