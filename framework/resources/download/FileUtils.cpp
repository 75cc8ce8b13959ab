/*
 * Wraps file operations so that common failures become a result or a log line. Reading is built in
 * steps: the joined text comes from the lines and the lines from the bytes, so a missing file
 * passes up as `nullopt` and ends as empty text. Moving a file and copying a folder share `Copy`,
 * which throws; the move catches that, the folder copy doesn't.
 */
#include "framework/resources/download/FileUtils.h"

#include "engine/core/Files.h"
#include "framework/resources/download/MD5Tool.h"
#include "framework/resources/download/TextLines.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/PathUtils.h"

namespace LumoFramework {

namespace fs = std::filesystem;
namespace Log = Engine::Log;

namespace {

bool IsFile(const fs::path& path) {
    std::error_code error;
    // With the `error_code` overload, a path that can't be examined counts as no file instead of
    // throwing.
    return fs::is_regular_file(path, error);
}

void Copy(const fs::path& from, const fs::path& to, bool overwrite) {
    if (to.has_parent_path())
        fs::create_directories(to.parent_path());
    // Without `overwrite`, an existing target makes `copy_file` throw.
    fs::copy_file(from, to, overwrite ? fs::copy_options::overwrite_existing : fs::copy_options::none);
}

} // namespace

void FileUtils::MoveFile(const Path& oldFilePath, const Path& newFilePath, bool overwrite) {
    if (!IsFile(oldFilePath) || oldFilePath == newFilePath)
        return;
    LoggerHelper::Guard([&] {
        Copy(oldFilePath, newFilePath, overwrite);
        // Comes after the copy and under the same guard: when the copy throws, the old file stays.
        DeleteFile(oldFilePath);
    });
}

bool FileUtils::DeleteFile(const Path& path) {
    // `remove` also answers false when the file has just vanished, so only a set `error` counts as
    // failure. A folder is left alone, yet the answer is true.
    if (std::error_code error; IsFile(path) && !fs::remove(path, error) && error) {
        Log::Error(fmt::format("File delete fail: {0}  ---:{1}", path.string(), error.message()));
        return false;
    }
    Log::Info("File Delete: " + path.string());
    return true;
}

bool FileUtils::CreateFile(const Path& path, std::string_view data) {
    if (path.empty())
        return false;
    try {
        Engine::WriteFile(path, data);
        return true;
    } catch (const std::exception& error) {
        Log::Error(fmt::format("File written fail: {0}  ---:{1}", path.string(), error.what()));
        return false;
    }
}

std::string FileUtils::LoadTextFileByPath(const Path& path) {
    std::string text;
    if (const auto lines = LoadTextFileLineByPath(path))
        for (const std::string& line : *lines)
            text += line;
    return text;
}

std::optional<std::string> FileUtils::LoadByteFileByPath(const Path& path) {
    if (IsFile(path))
        return Engine::ReadFile(path);
    Log::Info("path dont exists ! : " + path.string());
    return std::nullopt;
}

std::optional<std::vector<std::string>> FileUtils::LoadTextFileLineByPath(const Path& path) {
    const auto bytes = LoadByteFileByPath(path);
    if (!bytes)
        return std::nullopt;
    std::vector<std::string> lines;
    for (TextLines text(*bytes); const auto line = text.Next();)
        lines.emplace_back(*line);
    return lines;
}

void FileUtils::CopyDirectory(const Path& oldDirectory, const Path& newDirectory, bool overwrite) {
    // The part below the old folder is kept: copying "a" to "n" puts "a/b/c.txt" at "n/b/c.txt".
    // After an exception the files copied so far remain.
    for (const Path file : PathUtils::GetDirectoryFilePath(oldDirectory.string(), {}, true))
        Copy(file, newDirectory / file.lexically_relative(oldDirectory), overwrite);
}

std::string FileUtils::GetFileMD5(const Path& filePath) {
    return MD5Tool::GetFileMD5(filePath, [](const char* message) { fmt::print("{0}\n", message); });
}

} // namespace LumoFramework
