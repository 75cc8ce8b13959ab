#pragma once

#include "engine/scene/Template.h"
#include "framework/core/InjectorFactory.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/resources/ResourcesManager.h"

/// An instance of a template from its pool, without the wait of the spawn signal.
inline Engine::Transform& SpawnNow(std::string_view name, Engine::Transform* parent = nullptr) {
    using namespace LumoFramework;
    const auto source = InjectorFactory::Get<ResourcesManager>().LoadAssetSync<Engine::Template>(name);
    if (!source)
        throw std::runtime_error("There is no template " + std::string(name));
    return *InjectorFactory::Get<ObjectPoolManager>().Spawn(name, &source->Root().GetTransform(), {}, {}, parent);
}
