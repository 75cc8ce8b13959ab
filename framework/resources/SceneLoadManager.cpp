/*
 * Registers the scene module with the engine's type system as an `IModule`, and publishes its two
 * public methods under their names.
 */
#include "framework/resources/SceneLoadManager.h"

#include "engine/core/Describe.h"
#include "framework/resources/ResourcesManager.h"

namespace LumoFramework {

void SceneLoadManager::Describe(Engine::TypeBuilder<SceneLoadManager>& type) {
    type.Base<IModule>()
        .Method("SetResourceManager", &SceneLoadManager::SetResourceManager)
        .Method("LoadSceneAsync", &SceneLoadManager::LoadSceneAsync);
}

} // namespace LumoFramework
