#pragma once

#include <filesystem>
#include <map>
#include <string>

namespace Packer {

/// The files to pack, by their place in the layout that content/README.md describes. A later file of the same place
/// replaces the earlier one, which is how an update is laid over the content.
class Sources {
public:
    struct File {
        /// What errors call it.
        std::string Origin;
        std::string Bytes;
    };

    /// The sub-folder of the content with the files of its next version.
    static constexpr std::string_view UpdateFolder = "update";

    void Add(const std::filesystem::path& place, std::string bytes);
    /// Everything below the folder but its `UpdateFolder`.
    void AddContent(const std::filesystem::path& folder);
    /// The message schemas below the folder, as "protos/<file name>".
    void AddSchemas(const std::filesystem::path& folder);

    const std::map<std::filesystem::path, File>& Files() const { return m_Files; }

private:
    std::map<std::filesystem::path, File> m_Files;
};

} // namespace Packer
