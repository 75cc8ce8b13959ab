#pragma once

#include "engine/assets/AssetBundle.h"
#include "framework/resources/ResourcesManager.h"

namespace LumoFramework {

/// One asynchronous load of a bundle file; pooled.
class ResourcesManager::ResourcesLoaderTask final : public Engine::Object, public ITask, public IReference {
public:
    /// Chooses between the installed file and the built-in one now.
    void Start() override;
    void Stop() override {}
    void Update(float elapseSeconds) override;
    void Clear() override;

    ResourcesManager* Owner = nullptr;
    std::string BundleName;
    bool BResident = false;

private:
    std::optional<Engine::AssetBundleRequest> m_Request;
};

} // namespace LumoFramework
