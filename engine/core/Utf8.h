#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Texts by characters. Bytes that are no UTF-8 count as one character for each longest start of a well-formed
/// sequence. All inline, so that the table format can use it without linking the engine.
namespace Engine::Utf8 {

constexpr char32_t Replacement = 0xFFFD;

/// Takes the first character off a text that isn't empty; nothing when it is ill-formed.
inline std::optional<char32_t> Take(std::string_view& text) {
    const auto lead = static_cast<unsigned char>(text.front());
    text.remove_prefix(1);
    if (lead < 0x80)
        return lead;
    if (lead < 0xC2 || lead > 0xF4)
        return std::nullopt;

    const int following = lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
    // The range of the second byte rules out overlong forms, surrogates and values above U+10FFFF.
    unsigned char lowest = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    unsigned char highest = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    char32_t code = lead & (0x3F >> following);
    for (int i = 0; i < following; ++i, text.remove_prefix(1)) {
        const auto next = static_cast<unsigned char>(text.empty() ? 0 : text.front());
        if (next < lowest || next > highest)
            return std::nullopt;
        code = code << 6 | (next & 0x3F);
        lowest = 0x80;
        highest = 0xBF;
    }
    return code;
}

inline bool IsValid(std::string_view text) {
    while (!text.empty())
        if (!Take(text))
            return false;
    return true;
}

/// The text with U+FFFD in place of every ill-formed character.
inline std::string Repaired(std::string_view text) {
    std::string repaired;
    while (!text.empty()) {
        const std::string_view before = text;
        repaired += Take(text) ? before.substr(0, before.size() - text.size()) : "\uFFFD";
    }
    return repaired;
}

inline std::size_t Length(std::string_view text) {
    std::size_t length = 0;
    for (; !text.empty(); Take(text))
        ++length;
    return length;
}

inline void EraseLast(std::string& text) {
    std::size_t last = 0;
    for (std::string_view rest = text; !rest.empty(); Take(rest))
        last = text.size() - rest.size();
    text.resize(last);
}

} // namespace Engine::Utf8
