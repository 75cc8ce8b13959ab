#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace LumoFramework {

struct PathUtils {
    /// The paths of the folder's files by name, with "/" for every back-slash; those of sub-folders come first.
    /// `endsWith` is an extension like ".motor3d", or empty for all. Throws for a folder that can't be read.
    static std::vector<std::string> GetDirectoryFilePath(const std::filesystem::path& path,
                                                         std::string_view endsWith = {},
                                                         bool isIncludeChildFolder = true);
};

} // namespace LumoFramework
