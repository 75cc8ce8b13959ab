/*
 * Encodes the catalogue read from the sources into the complete file set of one version, held in
 * memory, and writes it to disk on request. The constructor encodes the bundles first and then
 * derives the manifest from their bytes, so the order of its steps matters. Both public write
 * methods go through WriteBundles; they differ in the target folder and in the extra built-in
 * file.
 */
#include "packer/PackedContent.h"

#include "engine/assets/AssetBundleManifest.h"
#include "engine/assets/BuiltIn.h"
#include "engine/core/Files.h"
#include "framework/resources/ResourcesConfig.h"
#include "framework/resources/download/MD5Tool.h"
#include "framework/resources/download/ResourcesManifest.h"
#include "packer/Catalogue.h"
#include "packer/OriginsFile.h"

#include <nlohmann/json.hpp>

namespace Packer {

namespace fs = std::filesystem;
using namespace LumoFramework;
using Items = std::map<std::string, const Catalogue::Item*>;

namespace {

// The map's order by view name fixes the order of the entries, and with it the bytes.
std::string Encode(const Items& items) {
    std::vector<const Engine::BundleEntry*> entries;
    for (const auto& [name, item] : items)
        entries.push_back(&item->Entry);
    return Engine::EncodeBundleFile(entries);
}

// Maps a bundle to the bundles that its items refer to directly. An item in "ui" that refers to
// one in "fonts" gives {"ui": ["fonts"]}; references within a bundle, or to or from an item
// without one, add nothing.
std::string EncodePlatformBundle(const Catalogue& catalogue) {
    std::map<std::string, std::set<std::string>> dependencies;
    for (const auto& [viewName, item] : catalogue.ByViewName())
        for (const std::string& reference : item->References)
            if (const std::string& other = catalogue.ByViewName().at(reference)->Bundle;
                !item->Bundle.empty() && !other.empty() && other != item->Bundle)
                dependencies[item->Bundle].insert(other);

    const Engine::BundleEntry manifest{"asset_" + std::string(Engine::AssetBundleManifest::AssetName),
                                       "Engine.AssetBundleManifest",
                                       nlohmann::json{{"Dependencies", dependencies}}.dump(1)};
    return Engine::EncodeBundleFile(std::array{&manifest});
}

// The emplace comes before the recursion, which stops at items already taken, so a cycle A, B, A
// ends. A reference to an unknown view name makes at() throw.
void AddWithReferences(const Catalogue& catalogue, const Catalogue::Item& item, Items& items) {
    if (items.emplace(item.Entry.ViewName, &item).second)
        for (const std::string& reference : item.References)
            AddWithReferences(catalogue, *catalogue.ByViewName().at(reference), items);
}

// Takes the items without a bundle and whatever they reach, even an item that a bundle holds too.
std::string EncodeBuiltIn(const Catalogue& catalogue) {
    Items items;
    for (const auto& [viewName, item] : catalogue.ByViewName())
        if (item->Bundle.empty())
            AddWithReferences(catalogue, *item, items);
    return Encode(items);
}

std::string EncodeOrigins(const Catalogue& catalogue) {
    nlohmann::json origins = nlohmann::json::object();
    // An item without a bundle gets a key that starts with the slash, such as "/icon".
    for (const Catalogue::Item& item : catalogue.Items())
        origins[item.Bundle + '/' + item.Entry.ViewName] = item.Origin;
    return origins.dump(1);
}

void WriteIfChanged(const fs::path& file, std::string_view bytes) {
    if (!fs::is_regular_file(file) || Engine::ReadFile(file) != bytes)
        Engine::WriteFile(file, bytes);
}

} // namespace

PackedContent::PackedContent(const Sources& sources) {
    const Catalogue catalogue(sources);
    m_Version = catalogue.Version();
    for (const auto& [name, items] : catalogue.Bundles())
        m_Bundles[name] = Encode(items);
    // Must precede the manifest loop below, which hashes whatever m_Bundles holds by then.
    m_Bundles[ResourcesConfig::GetPlatformForAssetBundles()] = EncodePlatformBundle(catalogue);
    m_BuiltIn = EncodeBuiltIn(catalogue);
    m_Origins = EncodeOrigins(catalogue);

    ResourcesManifest manifest(m_Version);
    for (const auto& [name, bytes] : m_Bundles)
        manifest.AddBundle({name, MD5Tool::GetMD5(bytes), std::ssize(bytes)});
    m_Manifest = manifest.ToText();
}

void PackedContent::WriteBuiltIn(const fs::path& dataFolder) const {
    WriteIfChanged(dataFolder / Engine::BuiltIn::FileName, m_BuiltIn);
    WriteBundles(dataFolder / "streaming" / ResourcesConfig::GetPlatformForAssetBundles());
}

void PackedContent::WriteServed(const fs::path& resourceFolder) const {
    WriteBundles(resourceFolder / std::to_string(m_Version));
}

void PackedContent::WriteBundles(const fs::path& folder) const {
    for (const auto& [name, bytes] : m_Bundles)
        WriteIfChanged(folder / name, bytes);
    WriteIfChanged(folder / OriginsFile, m_Origins);
    // Last, because a running server offers a version as soon as its manifest is there.
    WriteIfChanged(folder / ResourcesConfig::AssetBundleInfoFile, m_Manifest);
    // The listing is copied before anything is removed, since it is unspecified whether a running
    // iterator notices such changes. Old bundles go only after the new manifest is in place, so
    // that the old manifest does not outlive the files it lists.
    for (const fs::path& file : std::vector<fs::path>(fs::directory_iterator(folder), {}))
        if (const std::string name = file.filename();
            ResourcesConfig::IsBundleFileName(name) && !m_Bundles.contains(name))
            fs::remove(file);
}

} // namespace Packer
