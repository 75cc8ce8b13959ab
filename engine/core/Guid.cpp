/*
 * Draws 16 random bytes from the system, marks them as a version 4 GUID and writes them as
 * hexadecimal text with dashes.
 */
#include "engine/core/Guid.h"

#include <fmt/ranges.h>

#include <array>
#include <system_error>
#include <unistd.h>

namespace Engine {

std::string NewGuid() {
    std::array<unsigned char, 16> bytes;
    if (getentropy(bytes.data(), bytes.size()) != 0)
        throw std::system_error(errno, std::generic_category(), "The system has no random numbers");
    // The upper four bits give way to the version: 0xAB becomes 0x4B.
    bytes[6] = (bytes[6] & 0x0F) | 0x40; // version 4
    // The top two bits become 10: 0xFF becomes 0xBF.
    bytes[8] = (bytes[8] & 0x3F) | 0x80; // the standard variant

    std::string text = fmt::format("{0:02x}", fmt::join(bytes, ""));
    // Places in the finished text, so they must be filled from left to right: each dash shifts
    // what follows it.
    for (const std::size_t place : {8, 13, 18, 23})
        text.insert(place, 1, '-');
    return text;
}

} // namespace Engine
