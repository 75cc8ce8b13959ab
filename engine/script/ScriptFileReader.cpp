/*
 * Tries the search folders in the order they were added, so an earlier one hides a later one's
 * script; a failing check just moves on to the next.
 */
#include "engine/script/ScriptFileReader.h"

#include "engine/core/Files.h"

namespace Engine {

std::optional<std::string> ScriptFileReader::ReadFile(std::string_view fileName) {
    const std::filesystem::path path = std::string(fileName) + (fileName.ends_with(".lua") ? "" : ".lua");
    for (const std::filesystem::path& folder : m_SearchPaths)
        if (std::error_code ignored; is_regular_file(folder / path, ignored))
            return Engine::ReadFile(folder / path);
    return std::nullopt;
}

} // namespace Engine
