#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace LumoFramework {

/// Small file operations. All but `MoveFile` write to the engine's log whatever `LoggerHelper`'s switch says.
class FileUtils {
public:
    using Path = std::filesystem::path;

    /// Copies, creating the folder, then deletes; nothing happens without a file. A failure is only logged.
    static void MoveFile(const Path& oldFilePath, const Path& newFilePath, bool overwrite);
    /// True also when there was none.
    static bool DeleteFile(const Path& path);
    /// Creates the folder and replaces an existing file. False for an empty path, and, logged, for a failure.
    static bool CreateFile(const Path& path, std::string_view data);
    static bool CreateTextFile(const Path& path, std::string_view data) { return CreateFile(path, data); }

    // A missing file is logged.
    /// The lines joined with nothing between them.
    static std::string LoadTextFileByPath(const Path& path);
    static std::optional<std::string> LoadByteFileByPath(const Path& path);
    static std::optional<std::vector<std::string>> LoadTextFileLineByPath(const Path& path);

    /// With its sub-folders. Throws at the first failure.
    static void CopyDirectory(const Path& oldDirectory, const Path& newDirectory, bool overwrite);
    /// See `MD5Tool::GetFileMD5`.
    static std::string GetFileMD5(const Path& filePath);
};

} // namespace LumoFramework
