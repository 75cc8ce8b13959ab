#pragma once

#include "framework/resources/download/ResourcesManifest.h"

#include <span>

namespace LumoFramework {

/// The bundles that updates have put into the persistent folder, with their manifest. All operations throw when the
/// file system fails.
///
/// Bundles of two versions don't work together, and the launch reads some before the update can check them. So while
/// the set changes, its manifest goes by another name; a start that finds that name falls back to the built-in bundles.
class InstalledBundles {
public:
    static std::filesystem::path ManifestPath();
    static bool HasManifest();

    /// Moves the files in, and makes `manifest` the installed one. When a move fails, no installed bundle remains.
    static void Install(std::span<const std::filesystem::path> files, const ResourcesManifest& manifest);
    /// Deletes that bundle's file if it exists, and leaves the manifest: for one that the built-in bundles have too.
    static void RemoveFile(const std::string& bundleName);
    /// Deletes those of these bundles that exist, and the manifest.
    static void Remove(std::span<const std::string> bundleNames);
    static void RemoveAll();
    /// Runs `RemoveAll` when the last change didn't come to its end.
    static void RecoverFromCrash();
};

/// The files directly in the folder, in the file system's order; none when it doesn't exist.
std::vector<std::filesystem::path> FilesIn(const std::filesystem::path& folder);

} // namespace LumoFramework
