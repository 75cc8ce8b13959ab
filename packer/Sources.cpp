/*
 * Collects files in a map by their place, so the order of the calls decides which of two wins.
 */
#include "packer/Sources.h"

#include "engine/core/Files.h"

namespace Packer {

namespace fs = std::filesystem;

// The place doubles as the origin, as no file is given.
void Sources::Add(const fs::path& place, std::string bytes) {
    m_Files[place] = {place, std::move(bytes)};
}

void Sources::AddContent(const fs::path& folder) {
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        const fs::path place = entry.path().lexically_relative(folder);
        // Only the first part of the path counts: "update/a" is skipped, "a/update" is kept.
        if (entry.is_regular_file() && *place.begin() != UpdateFolder)
            m_Files[place] = {entry.path(), Engine::ReadFile(entry)};
    }
}

void Sources::AddSchemas(const fs::path& folder) {
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
        if (entry.path().extension() == ".proto")
            m_Files["protos" / entry.path().filename()] = {entry.path(), Engine::ReadFile(entry)};
}

} // namespace Packer
