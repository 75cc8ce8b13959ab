#pragma once

#include "framework/core/IModule.h"

namespace LumoFramework {

class ResourcesManager;

/// The module for scenes from bundles, of which this game has none: its scenes ship with the program and are loaded by
/// `Engine::SceneLoader`.
class SceneLoadManager : public IModule {
public:
    static void Describe(Engine::TypeBuilder<SceneLoadManager>& type);

    void SetResourceManager(ResourcesManager* resourceManager) { m_ResourceManager = resourceManager; }
    /// Does nothing; scripts may call it.
    void LoadSceneAsync(std::string_view /*bundleName*/, std::string_view /*levelName*/, bool /*isAddtive*/) {}

private:
    ResourcesManager* m_ResourceManager = nullptr;
};

} // namespace LumoFramework
