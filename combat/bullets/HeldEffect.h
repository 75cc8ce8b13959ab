#pragma once

#include "engine/core/Epoch.h"
#include "engine/scene/Transform.h"

/// An effect that a bullet holds until it ends: a landing marker, the sparks of a beam on a wall. One that arrives
/// after that goes back to its pool at once.
class HeldEffect {
public:
    /// Asks the pool for it; nothing happens for an empty name, or while one is on its way.
    void Spawn(std::string_view name, Engine::Vec3 position);
    /// Spawns a scaled effect that is gone after five seconds at the latest, unless its template has a time of its own.
    void SpawnMarker(std::string_view name, Engine::Vec3 position, float scale);
    /// Null until it has arrived, and once it is back in its pool.
    Engine::Transform* Get() const { return m_Instance.Get(); }
    void Despawn();

private:
    void Request(std::string_view name, Engine::Vec3 position, std::optional<float> markerScale);
    void Take(Engine::Transform* instance);

    Engine::LifeHandle<Engine::Transform> m_Instance;
    std::optional<float> m_MarkerScale;
    /// Lasts until the effect is given up.
    Engine::Epoch m_Request;
    bool m_IsPending = false;
};
