#pragma once

#include <filesystem>
#include <optional>
#include <string>

/// The stand-in server's version check and resource files, from a folder with one sub-folder per version number.
class ResourceService {
public:
    explicit ResourceService(std::filesystem::path folder) : m_Folder(std::move(folder)) {}

    /// The JSON answer to a version check or an install report: code 0 with the version to fetch, 1 when there is
    /// nothing to update, 2 for a request that is neither.
    std::string AnswerVersionCheck(std::string_view json) const;
    /// The content of the file that a path ending in "/Android/<build>/v<app version>/<version>/<file>" names.
    std::optional<std::string> ReadFile(const std::string& urlPath) const;

private:
    /// The highest version whose folder has a manifest; -1 without any.
    int NewestVersion() const;

    std::filesystem::path m_Folder;
};
