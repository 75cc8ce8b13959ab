#pragma once

#include <charconv>
#include <optional>
#include <string_view>

/// The decimal number that is all of `text`, if it fits the type.
template <class Integer>
std::optional<Integer> ParseNumber(std::string_view text) {
    Integer value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return value;
}
