#pragma once

#include "battle/entities/Entity.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"

/// A spawn's callback for something that belongs on `owner`. `keep` gets the instance; but one that arrives after this
/// life of the owner goes straight back to its pool, and without the template nothing happens.
template <class Keep>
LumoFramework::SpawnCallback ArrivalOn(const Entity& owner, Keep keep) {
    return [life = Engine::LifeHandle<const Entity>(&owner), keep](Engine::Transform* instance) {
        if (instance && life)
            keep(*instance);
        else if (instance)
            LumoFramework::Post<LumoFramework::DespawnToPoolSignal>(instance);
    };
}

/// Gives the instance back to its pool, if there is one, and forgets it.
inline void ReturnToPool(Engine::LifeHandle<Engine::Transform>& instance) {
    if (Engine::Transform* transform = std::exchange(instance, {}).Get())
        LumoFramework::Post<LumoFramework::DespawnToPoolSignal>(transform);
}
