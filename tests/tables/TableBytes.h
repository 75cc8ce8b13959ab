/*
 * Builds table files as byte strings, from single numbers up to whole sections.
 */
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>

// Table files put together by hand, so that the reader is tested without the writer.

std::string Bytes(auto number) {
    // Copies the number as it lies in memory, so its type sets the width; hence the casts of sizes
    // to 32 bits.
    return {reinterpret_cast<const char*>(&number), sizeof number};
}

inline std::string Counted(std::string_view content) {
    // "Skill" becomes a four-byte 5 and five letters.
    return Bytes(static_cast<std::uint32_t>(content.size())).append(content);
}

inline std::string IntItem(std::uint32_t tag, int value) {
    return Bytes(tag) + Bytes(value);
}

inline std::string TextItem(std::uint32_t tag, std::string_view text) {
    return Bytes(tag) + Counted(text);
}

inline std::string Id(int id) {
    return IntItem(0x00020000, id);
}

inline std::string Header() {
    return Counted("TABTOY") + Bytes(4);
}

inline std::string Section(std::string_view name, std::initializer_list<std::string> bodies) {
    // The number of bodies must match those that follow.
    std::string bytes = Bytes(0x006F0000) + Counted(name) + Bytes(static_cast<std::uint32_t>(bodies.size()));
    for (const std::string& body : bodies)
        bytes += Counted(body);
    return bytes;
}
