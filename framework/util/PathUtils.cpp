#include "framework/util/PathUtils.h"

#include <algorithm>

namespace LumoFramework {

namespace fs = std::filesystem;

std::vector<std::string> PathUtils::GetDirectoryFilePath(const fs::path& path, std::string_view endsWith,
                                                         bool isIncludeChildFolder) {
    std::error_code error;
    std::vector<fs::directory_entry> entries;
    for (fs::directory_iterator at(path, error), end; !error && at != end; at.increment(error))
        entries.push_back(*at);
    std::ranges::sort(entries);

    std::vector<std::string> files;
    for (const fs::directory_entry& entry : entries)
        if (isIncludeChildFolder && entry.is_directory(error) && !entry.is_symlink(error))
            std::ranges::move(GetDirectoryFilePath(entry, endsWith), std::back_inserter(files));
    for (const fs::directory_entry& entry : entries)
        if (entry.is_regular_file(error) && entry.path().native().ends_with(endsWith))
            std::ranges::replace(files.emplace_back(entry.path().string()), '\\', '/');
    return files;
}

} // namespace LumoFramework
