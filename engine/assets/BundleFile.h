#pragma once

#include <filesystem>
#include <span>
#include <string>
#include <vector>

// The file of a bundle is a ZIP archive with one member per asset, named "<class>/<view name>", so `unzip -l` lists it.
// These functions may run on any thread.
namespace Engine {

/// The stored form of one asset.
struct BundleEntry {
    /// The asset's kind, an underscore and its name: "png_Coin". Other assets refer to it by this.
    std::string ViewName;
    /// As `Type::FindByName` takes it.
    std::string Class;
    std::string Bytes;
};

/// The text after the first underscore, or all when there is none.
std::string_view AssetNameOf(std::string_view viewName);

/// All entries in their order, each checked against its checksum. Throws `ContentError`, naming the file.
std::vector<BundleEntry> ReadBundleFile(const std::filesystem::path& file);

/// The bytes of a bundle file; the same entries always give the same bytes.
std::string EncodeBundleFile(std::span<const BundleEntry* const> entries);

} // namespace Engine
