#pragma once

#include <string_view>
#include <vector>

namespace LumoFramework {

/// The pieces of `text` between its separators, empty ones too: so always at least one. They look into `text`.
inline std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (std::size_t at = text.find(separator); at != std::string_view::npos; at = text.find(separator)) {
        pieces.push_back(text.substr(0, at));
        text.remove_prefix(at + 1);
    }
    pieces.push_back(text);
    return pieces;
}

} // namespace LumoFramework
