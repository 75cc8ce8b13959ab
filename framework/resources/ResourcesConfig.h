#pragma once

#include <filesystem>
#include <string>

namespace LumoFramework {

enum class RuntimePlatform { OSXPlayer, WindowsPlayer, IPhonePlayer, Android, Other };

/// Where the bundle files lie.
class ResourcesConfig {
public:
    static constexpr std::string_view AssetBundlesFolder = "AssetBundles";
    static constexpr std::string_view AssetBundleExtensionName = ".motor3d";
    /// The file name of the bundle manifest (`ResourcesManifest`).
    static constexpr std::string_view AssetBundleInfoFile = "AssetbundleInfo";

    /// The name of a platform's bundle folder, and of the bundle with its dependency manifest; empty for `Other`. The
    /// game takes Android's on every machine.
    static std::string GetPlatformForAssetBundles(RuntimePlatform platform = RuntimePlatform::Android);
    /// The folder of the built-in bundles, with "/" at its end.
    static std::string k_BundleFilePath();

    static std::filesystem::path GetPersistentDataPath(std::string_view fileName);
    static std::filesystem::path GetStreamingAssetsPath(std::string_view fileName);
    /// The installed file when there is one, else the built-in one.
    static std::filesystem::path GetAssetBundleFileUrl(std::string_view filePath);

    /// Whether it is the platform's bundle or has the bundles' suffix, and is a plain name in a path and in an address.
    static bool IsBundleFileName(std::string_view name);
};

} // namespace LumoFramework
