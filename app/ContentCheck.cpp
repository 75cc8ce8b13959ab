/*
 * Loads the assets of the built-in file and of each bundle folder, and takes the log's error count
 * as the verdict, so no load has to hand a result back. The game's own folder goes first. The
 * served folders follow only while nothing has been logged.
 */
#include "app/ContentCheck.h"

#include "engine/assets/AssetBundle.h"
#include "engine/assets/BuiltIn.h"
#include "engine/core/Log.h"
#include "engine/core/System.h"
#include "framework/resources/ResourcesConfig.h"
#include "framework/resources/download/ResourcesManifest.h"

using namespace Engine;
using namespace LumoFramework;
namespace fs = std::filesystem;

namespace {

void DecodeVersion(const fs::path& folder) {
    ResourcesManifest manifest;
    manifest.Load(folder / ResourcesConfig::AssetBundleInfoFile);
    // The bundles are all opened before the first asset is loaded, and closed after the last, so
    // each asset loads while the folder's other bundles are open.
    std::vector<std::shared_ptr<AssetBundle>> bundles;
    for (const AssetBundleInfo& listed : manifest.ListBundles())
        if (auto bundle = AssetBundle::Open(folder / listed.BundleName))
            bundles.push_back(std::move(bundle));
    for (const auto& bundle : bundles)
        bundle->LoadAll(TypeOf<Asset>());
    for (const auto& bundle : bundles)
        bundle->Unload();
}

} // namespace

bool CheckContent() {
    // The count is taken when the lambda is made, so errors logged before this check don't spoil
    // its result.
    const auto isSound = [before = Log::ErrorCount()] { return Log::ErrorCount() == before; };
    for (const BundleEntry& entry : ReadBundleFile(System::DataFolder() / BuiltIn::FileName))
        BuiltIn::LoadByViewName(entry.ViewName);
    DecodeVersion(ResourcesConfig::k_BundleFilePath());

    // A served version is mostly the same sources, whose faults would only be told again.
    if (const fs::path served = System::DataFolder() / "served"; isSound() && fs::is_directory(served))
        for (const fs::directory_entry& version : fs::directory_iterator(served))
            DecodeVersion(version);
    return isSound();
}
