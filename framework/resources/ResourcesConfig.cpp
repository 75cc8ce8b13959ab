/*
 * Builds the paths of bundle files and checks their names. An installed file in the persistent
 * folder goes before the built-in one, and the choice is made anew at each call.
 */
#include "framework/resources/ResourcesConfig.h"

#include "engine/core/System.h"

#include <algorithm>
#include <climits>

namespace LumoFramework {

namespace fs = std::filesystem;

std::string ResourcesConfig::GetPlatformForAssetBundles(RuntimePlatform platform) {
    switch (platform) {
    case RuntimePlatform::OSXPlayer: return "OSX";
    case RuntimePlatform::WindowsPlayer: return "Windows";
    case RuntimePlatform::IPhonePlayer: return "iOS";
    case RuntimePlatform::Android: return "Android";
    default: return {};
    }
}

std::string ResourcesConfig::k_BundleFilePath() {
    return fs::absolute(Engine::System::StreamingFolder() / GetPlatformForAssetBundles()).string() + '/';
}

fs::path ResourcesConfig::GetPersistentDataPath(std::string_view fileName) {
    return Engine::System::PersistentFolder() / fileName;
}

fs::path ResourcesConfig::GetStreamingAssetsPath(std::string_view fileName) {
    return k_BundleFilePath().append(fileName);
}

fs::path ResourcesConfig::GetAssetBundleFileUrl(std::string_view filePath) {
    const fs::path installed = GetPersistentDataPath(filePath);
    std::error_code error;
    // With the error code, a path that can't be examined counts as not installed instead of
    // throwing.
    return fs::is_regular_file(installed, error) ? installed : GetStreamingAssetsPath(filePath);
}

bool ResourcesConfig::IsBundleFileName(std::string_view name) {
    const auto isSpecial = [](unsigned char c) {
        // The unsigned type matters: as signed characters, bytes from 0x80 up would be negative
        // and count as control characters.
        return c <= ' ' || std::string_view("/\\:?#%|\x7f").find(c) != std::string_view::npos;
    };
    // "ui.motor3d" passes; "a/ui.motor3d" fails for its slash and ".motor3d" for its leading dot.
    return name == GetPlatformForAssetBundles() ||
           (name.ends_with(AssetBundleExtensionName) && !name.starts_with('.') && name.size() <= NAME_MAX &&
            std::ranges::none_of(name, isSpecial));
}

} // namespace LumoFramework
