/*
 * Lists files in a repeatable order: the entries of a folder are read and sorted, then a first
 * pass descends into sub-folders and a second adds the folder's own files.
 */
#include "framework/util/PathUtils.h"

#include <algorithm>

namespace LumoFramework {

namespace fs = std::filesystem;

std::vector<std::string> PathUtils::GetDirectoryFilePath(const fs::path& path, std::string_view endsWith,
                                                         bool isIncludeChildFolder) {
    std::vector<fs::directory_entry> entries(fs::directory_iterator(path), {});
    // The file system gives entries in no particular order.
    std::ranges::sort(entries);

    std::vector<std::string> files;
    // Links to folders are not followed, as one that leads back to a parent would recurse without
    // end.
    for (const fs::directory_entry& entry : entries)
        if (isIncludeChildFolder && entry.is_directory() && !entry.is_symlink())
            std::ranges::move(GetDirectoryFilePath(entry, endsWith), std::back_inserter(files));
    for (const fs::directory_entry& entry : entries)
        if (entry.is_regular_file() && entry.path().native().ends_with(endsWith))
            std::ranges::replace(files.emplace_back(entry.path().string()), '\\', '/');
    return files;
}

} // namespace LumoFramework
