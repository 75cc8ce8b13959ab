#pragma once

#include "engine/core/Asset.h"
#include "framework/util/TextMap.h"

namespace Engine {
class AssetBundle;
}

namespace LumoFramework {

/// The resource module's record of one loaded bundle.
struct ResourcesInfo {
    /// Closes the bundle; what was taken from it lives on with whoever holds it.
    void Unload();

    std::string BundleName;
    /// A bundle that a synchronous load opened starts at 0.
    std::int32_t RefCount = 0;
    /// What the load that made this record asked for. `ResourcesManager::IsResident` tells what counts.
    bool Resident = false;
    std::shared_ptr<Engine::AssetBundle> Bundle;
    /// The assets taken so far, by name; null for one that was asked for and is missing.
    TextMap<std::shared_ptr<Engine::Asset>> AssetList;
};

} // namespace LumoFramework
