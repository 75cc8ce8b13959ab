#pragma once

#include <algorithm>
#include <charconv>
#include <optional>
#include <string_view>

namespace Engine {

/// The decimal number that is all of `text`, if it fits the type.
template <class Number>
std::optional<Number> ParseNumber(std::string_view text) {
    Number value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return value;
}

/// Like `ParseNumber`, but white space round the number and a "+" before it are allowed.
template <class Number>
std::optional<Number> ParsePaddedNumber(std::string_view text) {
    constexpr std::string_view Blanks = " \t\n\v\f\r";
    text.remove_prefix(std::min(text.find_first_not_of(Blanks), text.size()));
    text = text.substr(0, text.find_last_not_of(Blanks) + 1);
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    return ParseNumber<Number>(text);
}

/// `ParseNumber` into `result`; false, leaving it as it is, when there is no such number.
template <class Number>
bool TryParseNumber(std::string_view text, Number& result) {
    const std::optional<Number> number = ParseNumber<Number>(text);
    result = number.value_or(result);
    return number.has_value();
}

} // namespace Engine
