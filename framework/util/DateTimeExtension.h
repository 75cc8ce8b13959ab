#pragma once

#include <chrono>
#include <string>

namespace LumoFramework {

/// What a clock on the wall shows.
using DateTime = std::chrono::local_time<std::chrono::milliseconds>;

/// Dates as text, the same in every language.
struct DateTimeExtension {
    /// What a failed `Try...` leaves.
    static constexpr DateTime MinValue = std::chrono::local_days(std::chrono::year(1) / 1 / 1);

    static DateTime Now();
    /// "MM/dd/yyyy HH:mm:ss"
    static std::string ToStringWithoutCulture(DateTime dateTime);

    /// Takes a date (month first, year first, or with an English month name), a time of day (of today, when it stands
    /// alone), or both. One that names its zone is turned into local time.
    static bool TryParse(std::string_view dateTime, DateTime& time);
    /// Throws `std::invalid_argument` for a text that doesn't parse.
    static DateTime Parse(std::string_view dateTime);

    /// Takes exactly "yyyy-MM-dd HH:mm:ss".
    static bool TryParseServerTime(std::string_view serverTime, DateTime& time);
    /// The present time for a text in another form.
    static DateTime ParseServerTime(std::string_view serverTime);
};

} // namespace LumoFramework
