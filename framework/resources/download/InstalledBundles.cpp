/*
 * Changes the set of installed bundles in an order that lets a later start recognise an
 * interrupted change. The manifest's name is the shared state: the ".changing" name exists before
 * the first bundle is touched and goes after the last. An install ends by renaming it to the plain
 * name, a removal by deleting it. `RecoverFromCrash` must therefore run before installed bundles
 * are read.
 */
#include "framework/resources/download/InstalledBundles.h"

#include "engine/core/System.h"
#include "framework/resources/ResourcesConfig.h"
#include "framework/util/LoggerHelper.h"

namespace LumoFramework {

namespace fs = std::filesystem;

namespace {

fs::path ChangingManifestPath() {
    return InstalledBundles::ManifestPath() += ".changing";
}

} // namespace

fs::path InstalledBundles::ManifestPath() {
    return ResourcesConfig::GetPersistentDataPath(ResourcesConfig::AssetBundleInfoFile);
}

bool InstalledBundles::HasManifest() {
    std::error_code error;
    return fs::is_regular_file(ManifestPath(), error);
}

void InstalledBundles::Install(std::span<const fs::path> files, const ResourcesManifest& manifest) {
    // Stands outside the `try`: if the new manifest can't be written, the installed set is still
    // whole and must not be removed.
    manifest.Save(ChangingManifestPath());
    try {
        fs::remove(ManifestPath());
        for (const fs::path& file : files)
            fs::rename(file, Engine::System::PersistentFolder() / file.filename());
        fs::rename(ChangingManifestPath(), ManifestPath());
    } catch (const std::exception&) {
        // The guard keeps a failing cleanup from replacing the exception that is thrown on below.
        LoggerHelper::Guard(RemoveAll);
        throw;
    }
}

void InstalledBundles::RemoveFile(const std::string& bundleName) {
    if (const fs::path file = ResourcesConfig::GetPersistentDataPath(bundleName); fs::is_regular_file(file))
        fs::remove(file);
}

void InstalledBundles::Remove(std::span<const std::string> bundleNames) {
    // After a failed `Install` the plain manifest may be gone already; the changing one then still
    // marks the set.
    if (HasManifest())
        fs::rename(ManifestPath(), ChangingManifestPath());
    for (const std::string& name : bundleNames)
        RemoveFile(name);
    fs::remove(ChangingManifestPath());
}

void InstalledBundles::RemoveAll() {
    std::vector<std::string> names;
    // Names are collected first, so nothing is deleted while the folder is being listed.
    for (const fs::path& file : FilesIn(Engine::System::PersistentFolder()))
        if (ResourcesConfig::IsBundleFileName(file.filename().native()))
            names.push_back(file.filename());
    Remove(names);
}

void InstalledBundles::RecoverFromCrash() {
    if (fs::is_regular_file(ChangingManifestPath()))
        RemoveAll();
}

std::vector<fs::path> FilesIn(const fs::path& folder) {
    std::vector<fs::path> files;
    if (fs::is_directory(folder))
        for (const fs::directory_entry& entry : fs::directory_iterator(folder))
            if (entry.is_regular_file())
                files.push_back(entry);
    return files;
}

} // namespace LumoFramework
