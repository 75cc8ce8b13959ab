#pragma once

#include <cstdint>
#include <filesystem>
#include <iosfwd>
#include <string>
#include <unordered_map>
#include <vector>

namespace LumoFramework {

/// One bundle file of a resource version.
struct AssetBundleInfo {
    std::string BundleName;
    /// As `MD5Tool` writes it.
    std::string Hash;
    /// In bytes.
    std::int64_t Size = 0;

    friend bool operator==(const AssetBundleInfo&, const AssetBundleInfo&) = default;
};

/// The list of the bundle files of one resource version: the file "AssetbundleInfo".
///
///     ManifestVersion:7
///     AssetBundleInfos:
///       Info_0
///         Name: lua.motor3d
///         Hash: 90150983cd24fb0d6963f7d28e17f72
///         Size: 3
///
/// It is read by position, not by keyword, and ends at an empty line.
class ResourcesManifest {
public:
    /// Without a version it is older than every real one.
    ResourcesManifest() = default;
    explicit ResourcesManifest(std::int32_t version) : m_Version(version) {}

    std::int32_t Version() const { return m_Version; }
    void SetVersion(std::int32_t version) { m_Version = version; }
    bool IsNewVersion(const ResourcesManifest& oldMainfest) const { return oldMainfest.m_Version < m_Version; }

    /// In order of addition.
    const std::vector<AssetBundleInfo>& ListBundles() const { return m_ListBundles; }
    /// The first entry of a name stays.
    void AddBundle(AssetBundleInfo bundleInfo);
    void RemoveBundle(const std::string& bundleName);
    /// Null when there is none; valid until the entries change.
    const AssetBundleInfo* GetBundle(const std::string& bundleName) const;
    /// Removes the entries only.
    void Clear();

    /// Fills the two lists and answers `TotalDiffSize`; when this one is not newer, changes nothing and answers 0.
    std::int64_t CompareDifference(const ResourcesManifest& oldMainfest);
    /// The new and changed bundles.
    std::vector<std::string>& UpdateFiles() { return m_UpdateFiles; }
    void SetUpdateFiles(std::vector<std::string> names) { m_UpdateFiles = std::move(names); }
    /// The changed bundles, then those that only the older manifest has.
    std::vector<std::string>& RemoveFiles() { return m_RemoveFiles; }
    void SetRemoveFiles(std::vector<std::string> names) { m_RemoveFiles = std::move(names); }

    /// Adds to the entries. Throws at the first faulty line, and keeps what came before it. No bytes, or no
    /// stream, change nothing; an empty file is a fault.
    void Load(const std::filesystem::path& path);
    void Load(std::string_view bytes);
    void Load(std::istream* sm);
    /// Throws unless every name is the plain file name of a bundle and every size is 0 or more. Until then the names of
    /// a loaded manifest must not become paths.
    void Validate() const;

    std::string ToText() const;
    /// A crash leaves the old file or the new one. Throws when it can't be written.
    void Save(const std::filesystem::path& path) const;

    /// How many bundles an update fetches; the update sets it.
    std::int32_t TotalDiffCount = 0;
    /// The bytes of the new and changed bundles.
    std::int64_t TotalDiffSize = 0;

private:
    void Parse(std::string_view text);

    std::int32_t m_Version = -1;
    std::vector<AssetBundleInfo> m_ListBundles;
    std::unordered_map<std::string, std::size_t> m_IndexByName;
    std::vector<std::string> m_UpdateFiles;
    std::vector<std::string> m_RemoveFiles;
};

} // namespace LumoFramework
