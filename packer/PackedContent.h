#pragma once

#include "packer/Sources.h"

#include <cstdint>

namespace Packer {

/// The files of one resource version, in memory. The same sources always give the same bytes.
///
/// Writing touches only the files that differ, and removes the bundles that the version no longer has.
class PackedContent {
public:
    /// Throws `Engine::ContentError` with one line for each fault, naming its file and place.
    explicit PackedContent(const Sources& sources);

    std::int32_t Version() const { return m_Version; }

    /// As the content that ships with the program: its bundles, scenes and built-in resources.
    void WriteBuiltIn(const std::filesystem::path& dataFolder) const;
    /// As a version on the resource server: the bundles and their manifest, in `<resourceFolder>/<version>`.
    void WriteServed(const std::filesystem::path& resourceFolder) const;

private:
    void WriteBundles(const std::filesystem::path& folder) const;

    std::int32_t m_Version = 0;
    /// By file name, with the platform's bundle.
    std::map<std::string, std::string> m_Bundles;
    std::string m_Manifest;
    std::string m_Origins;
    std::string m_BuiltIn;
};

} // namespace Packer
