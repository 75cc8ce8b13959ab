#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace Engine {

/// Where a script state gets its source texts from. This one reads plain files; a subclass may read elsewhere.
class ScriptFileReader {
public:
    virtual ~ScriptFileReader() = default;

    /// The folder that was added first is tried first.
    void AddSearchPath(std::filesystem::path folder) { m_SearchPaths.push_back(std::move(folder)); }

    /// The bytes of the script at that path ("UI/Home/UIHome", with or without ".lua"), or nothing.
    virtual std::optional<std::string> ReadFile(std::string_view fileName);

private:
    std::vector<std::filesystem::path> m_SearchPaths;
};

} // namespace Engine
