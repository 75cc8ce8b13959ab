/*
 * Reads, writes and compares lists of bundle files. Parsing goes through `Reader`, which cuts
 * labels of fixed length off the lines, and each finished entry goes to `AddBundle`. The entries
 * lie in a vector that keeps their order, beside a map from name to vector index, so whatever
 * alters one must alter the other. `CompareDifference` uses that map to fill the lists that an
 * update works from. Loading doesn't judge names or sizes; `Validate` does, as a separate call.
 */
#include "framework/resources/download/ResourcesManifest.h"

#include "engine/core/Asset.h"
#include "engine/core/Files.h"
#include "engine/core/Numbers.h"
#include "engine/core/Utf8.h"
#include "framework/resources/ResourcesConfig.h"
#include "framework/resources/download/TextLines.h"

#include <fmt/core.h>

#include <istream>
#include <iterator>

namespace LumoFramework {

namespace {

// The length of "ManifestVersion:".
constexpr std::size_t VersionLabelLength = 16;
// Four spaces, a four-letter keyword, a colon and a space, as in "    Name: ".
constexpr std::size_t FieldLabelLength = 10;

/// The lines of a manifest, with errors that name the line.
class Reader {
public:
    explicit Reader(std::string_view text) : m_Lines(text) {}

    /// Empty at the end of the text.
    std::string_view Line() {
        // Counts past the end too, so an error about a missing line names the place where it
        // should have been.
        ++m_Number;
        return m_Lines.Next().value_or("");
    }

    /// The next line without its first `labelLength` characters.
    std::string_view Text(std::size_t labelLength) {
        std::string_view rest = Line();
        for (std::size_t i = 0; i < labelLength; ++i) {
            // Only a line shorter than its label fails; one that ends right after the label gives
            // an empty text.
            if (rest.empty())
                Fail("is missing or too short");
            Engine::Utf8::Take(rest);
        }
        return rest;
    }

    // `T` sets the range: a version must fit 32 bits, a size 64.
    template <class T>
    T Number(std::size_t labelLength) {
        const std::optional<T> number = Engine::ParsePaddedNumber<T>(Text(labelLength));
        if (!number)
            Fail("holds no number that fits");
        return *number;
    }

private:
    [[noreturn]] void Fail(std::string_view what) const {
        throw Engine::ContentError(fmt::format("Line {0} of the bundle manifest {1}", m_Number, what));
    }

    TextLines m_Lines;
    std::size_t m_Number = 0;
};

} // namespace

void ResourcesManifest::AddBundle(AssetBundleInfo bundleInfo) {
    // The size before the push is the new entry's index. For a known name `try_emplace` inserts
    // nothing, and the vector must then stay as it is.
    if (m_IndexByName.try_emplace(bundleInfo.BundleName, m_ListBundles.size()).second)
        m_ListBundles.push_back(std::move(bundleInfo));
}

void ResourcesManifest::RemoveBundle(const std::string& bundleName) {
    // The extracted node keeps the index readable after the map has let go of it.
    const auto removed = m_IndexByName.extract(bundleName);
    if (!removed)
        return;
    m_ListBundles.erase(m_ListBundles.begin() + static_cast<std::ptrdiff_t>(removed.mapped()));
    // Entries behind the gap move up by one: with a, b and c at 0, 1 and 2, removing b turns c's 2
    // into 1 and leaves a's 0. The comparison subtracts as 0 or 1.
    for (auto& [name, index] : m_IndexByName)
        index -= index > removed.mapped();
}

const AssetBundleInfo* ResourcesManifest::GetBundle(const std::string& bundleName) const {
    const auto found = m_IndexByName.find(bundleName);
    return found == m_IndexByName.end() ? nullptr : &m_ListBundles[found->second];
}

void ResourcesManifest::Clear() {
    m_ListBundles.clear();
    m_IndexByName.clear();
}

std::int64_t ResourcesManifest::CompareDifference(const ResourcesManifest& oldMainfest) {
    if (!IsNewVersion(oldMainfest))
        return 0;
    m_RemoveFiles.clear();
    m_UpdateFiles.clear();
    // Unsigned, so that absurd sizes wrap round instead of overflowing.
    std::uint64_t size = 0;
    // Say the old manifest has a, b and d, and this one has a with a new hash and 10 bytes, b
    // unchanged, and a new c of 30 bytes. Then a and c are to be updated, a and d removed, and the
    // size is 40.
    for (const AssetBundleInfo& bundle : m_ListBundles) {
        const AssetBundleInfo* old = oldMainfest.GetBundle(bundle.BundleName);
        // The hash alone decides; a different size under the same hash is no change.
        if (old && old->Hash == bundle.Hash)
            continue;
        if (old)
            m_RemoveFiles.push_back(bundle.BundleName);
        m_UpdateFiles.push_back(bundle.BundleName);
        size += static_cast<std::uint64_t>(bundle.Size);
    }
    for (const AssetBundleInfo& old : oldMainfest.m_ListBundles)
        if (!GetBundle(old.BundleName))
            m_RemoveFiles.push_back(old.BundleName);
    return TotalDiffSize = static_cast<std::int64_t>(size);
}

void ResourcesManifest::Load(const std::filesystem::path& path) {
    try {
        Parse(Engine::ReadFile(path));
    } catch (const Engine::ContentError& error) {
        // Adds the path to the line number from `Reader`; exceptions of other types pass
        // unchanged.
        throw Engine::ContentError(fmt::format("{0}: {1}", path.string(), error.what()));
    }
}

void ResourcesManifest::Load(std::string_view bytes) {
    if (!bytes.empty())
        Parse(bytes);
}

void ResourcesManifest::Load(std::istream* sm) {
    if (sm)
        Load(std::string_view(std::string(std::istreambuf_iterator<char>(*sm), {})));
}

void ResourcesManifest::Parse(std::string_view text) {
    Reader reader(text);
    // Set before any entry is read, so a fault further down leaves the new version with the
    // entries that were complete.
    m_Version = reader.Number<std::int32_t>(VersionLabelLength);
    reader.Line();
    while (!reader.Line().empty()) {
        AssetBundleInfo bundle;
        bundle.BundleName = reader.Text(FieldLabelLength);
        bundle.Hash = reader.Text(FieldLabelLength);
        bundle.Size = reader.Number<std::int64_t>(FieldLabelLength);
        AddBundle(std::move(bundle));
    }
}

void ResourcesManifest::Validate() const {
    for (const AssetBundleInfo& bundle : m_ListBundles)
        if (!ResourcesConfig::IsBundleFileName(bundle.BundleName) || bundle.Size < 0)
            throw Engine::ContentError(fmt::format("The bundle manifest is refused: \"{0}\" of {1} bytes is no bundle",
                                                   bundle.BundleName, bundle.Size));
}

std::string ResourcesManifest::ToText() const {
    // The labels must keep the lengths that `Parse` cuts off; a longer keyword here needs the
    // constants above changed too.
    std::string text = fmt::format("ManifestVersion:{0}\nAssetBundleInfos:\n", m_Version);
    std::size_t index = 0;
    for (const AssetBundleInfo& bundle : m_ListBundles)
        text += fmt::format("  Info_{0}\n    Name: {1}\n    Hash: {2}\n    Size: {3}\n", index++, bundle.BundleName,
                            bundle.Hash, bundle.Size);
    return text;
}

void ResourcesManifest::Save(const std::filesystem::path& path) const {
    // A missing folder is an error here and is not created.
    if (path.has_parent_path() && !std::filesystem::is_directory(path.parent_path()))
        throw std::system_error(make_error_code(std::errc::no_such_file_or_directory), "Can't write " + path.string());
    Engine::WriteFile(path, ToText());
}

} // namespace LumoFramework
