#pragma once

#include <filesystem>

/// A new empty folder that is removed, with all in it, when this object goes.
class TempFolder {
public:
    TempFolder();
    ~TempFolder();
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;

    const std::filesystem::path& Path() const { return m_Path; }
    std::filesystem::path operator/(const std::filesystem::path& name) const { return m_Path / name; }

private:
    std::filesystem::path m_Path;
};
