#pragma once

#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"

namespace LumoFramework {

/// What to take from its pool, and where it goes.
struct PoolSpawn {
    /// The template's view name.
    std::string_view Name;
    /// Nothing comes if its life ends before the template has loaded.
    Engine::Transform* Parent = nullptr;
    /// Local to the parent.
    Engine::Vec3 Position{};
    Engine::Quat Rotation{1, 0, 0, 0};
};

/// Asks for an instance, which comes once its template has loaded, never inside the call:
///
///     SpawnFromPool({.Name = name, .Parent = &feet}); // nobody waits for it
///
/// `onArrival` gets null when nothing comes.
inline void SpawnFromPool(const PoolSpawn& spawn, const SpawnCallback& onArrival = {}) {
    Post<SpawnFromPoolSignal>(spawn.Name, spawn.Parent, spawn.Position, spawn.Rotation, onArrival);
}

/// The same for somebody's life, or for as long as a `Ticket` is true. What arrives after that goes back to its pool:
///
///     SpawnFromPool({.Name = name}, LifeHandle(this), [this](Transform& effect) { Show(effect); });
///
/// When nothing comes, a closure that takes a reference isn't called, and one that takes a pointer gets null.
template <class T, class Work>
void SpawnFromPool(const PoolSpawn& spawn, Engine::LifeHandle<T> life, Work onArrival) {
    SpawnFromPool(spawn, [life, onArrival = std::move(onArrival)](Engine::Transform* instance) {
        if (!life) {
            if (instance)
                Post<DespawnToPoolSignal>(instance);
        } else if constexpr (std::is_invocable_v<const Work&, Engine::Transform*>) {
            onArrival(instance);
        } else if (instance) {
            onArrival(*instance);
        }
    });
}

/// Gives the instance back to its pool, if there is one, and forgets it.
template <std::derived_from<Engine::Transform> T>
void ReturnToPool(Engine::LifeHandle<T>& instance) {
    if (T* transform = std::exchange(instance, {}).Get())
        Post<DespawnToPoolSignal>(transform);
}

} // namespace LumoFramework
