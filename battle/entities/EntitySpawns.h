#pragma once

#include "battle/entities/Entity.h"
#include "framework/commands/CommandChannel.h"
#include "framework/commands/CommonSignals.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/util/LoggerHelper.h"

/// Loads an asset at once. What goes wrong is logged, and answers null: an entity does without it.
template <class T>
std::shared_ptr<T> LoadIfKnown(std::string_view name) {
    using namespace LumoFramework;
    std::shared_ptr<T> asset;
    LoggerHelper::Guard([&] { asset = InjectorFactory::Get<ResourcesManager>().LoadAssetSync<T>(name); });
    return asset;
}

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
