#pragma once

#include <string>
#include <unordered_map>

namespace LumoFramework {

struct TextHash {
    using is_transparent = void;
    std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
};

/// A hash map that can be asked with a view or a literal without making a string of it.
template <class T>
using TextMap = std::unordered_map<std::string, T, TextHash, std::equal_to<>>;

/// The value under `key`, made first when there is none.
template <class T>
T& ValueAt(TextMap<T>& map, std::string_view key) {
    const auto found = map.find(key);
    return found != map.end() ? found->second : map[std::string(key)];
}

} // namespace LumoFramework
