/*
 * Turns the command line's text for a fault into a `Fault`: text without a colon is looked up
 * whole among the plain names, and other text is split at its first colon, so a replacement may
 * hold further colons.
 */
#include "devserver/Faults.h"

#include "engine/core/Numbers.h"

std::optional<Fault> Fault::Parse(std::string_view text) {
    const std::size_t colon = text.find(':');
    if (colon == text.npos) {
        static constexpr std::pair<std::string_view, Kind> Plain[] = {
            {"withhold", Withhold},         {"refuse", Refuse}, {"close", Close},
            {"not-logged-in", NotLoggedIn}, {"damage", Damage}, {"cut", CutShort}};
        for (const auto& [name, kind] : Plain)
            if (name == text)
                return Fault{kind};
        return std::nullopt;
    }

    const std::string_view name = text.substr(0, colon), value = text.substr(colon + 1);
    const auto number = Engine::ParseNumber<std::int32_t>(value);
    if (name == "replace")
        return Fault{.What = Replace, .Bytes = std::string(value)};
    if (name == "delay" && number)
        return Fault{.What = Delay, .Wait = std::chrono::milliseconds(*number)};
    if (name == "slow" && number)
        return Fault{.What = Slow, .Wait = std::chrono::milliseconds(*number)};
    if (name == "error" && number)
        return Fault{.What = ErrorNotice, .ErrorId = *number};
    // An unknown name ends here, and so does a known one whose number doesn't parse, as in
    // "delay:soon".
    return std::nullopt;
}
