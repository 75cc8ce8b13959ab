#pragma once

#include <sstream>
#include <string>

/// The bytes of a text like "08 F4 4E".
inline std::string Hex(const std::string& text) {
    std::istringstream in(text);
    std::string bytes;
    for (int byte = 0; in >> std::hex >> byte;)
        bytes.push_back(static_cast<char>(byte));
    return bytes;
}
