/*
 * Turns text into local date-times and back without regard to the user's language. The reader goes
 * through the text from left to right, taking weekday, date, time, fraction and zone in turn, each
 * by the first format that fits, and succeeds only if the whole text is used up. The public
 * parsing functions differ in how they report failure: a flag, an exception or the present time.
 * The server variants check the exact shape before they use the same reader.
 */
#include "framework/util/DateTimeExtension.h"

#include "engine/core/Time.h"

#include <fmt/core.h>

#include <algorithm>
#include <clocale>
#include <ctime>
#include <optional>

namespace LumoFramework {

using namespace std::chrono;

namespace {

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

/// Reads the first of the `strptime` formats that fits into `fields`, and moves `text` past it.
bool Take(const char*& text, std::tm& fields, std::initializer_list<const char*> formats) {
    // Made once and kept for the whole run. The "C" locale makes month and weekday names English.
    static const locale_t english = newlocale(LC_ALL_MASK, "C", nullptr);
    for (const char* format : formats) {
        // Each format works on a copy, so one that fails halfway leaves no fields behind.
        std::tm read = fields;
        const char* rest = strptime_l(text, format, &read, english);
        // For "1/2/2024" the format with `%y` stops after "20" with "24" still to come; it is
        // refused, and the one with `%Y` reads 2024.
        if (rest && !(rest != text && IsDigit(rest[-1]) && IsDigit(*rest))) { // it would also stop inside a number
            text = rest;
            fields = read;
            return true;
        }
    }
    return false;
}

/// The decimals of the seconds, if there are some.
milliseconds TakeFraction(const char*& text) {
    milliseconds fraction{};
    if (*text == '.' && IsDigit(text[1]))
        for (int unit = 100; IsDigit(*++text); unit /= 10)
            fraction += milliseconds((*text - '0') * unit);
    return fraction;
}

std::optional<DateTime> Read(const char* text) {
    std::tm fields{};
    // For formats without a day: "2024-03" is the first of March.
    fields.tm_mday = 1;
    // A leading weekday is optional, and isn't compared with the date.
    Take(text, fields, {" %a,"});
    const bool hasDate = Take(text, fields,
                              {" %m/%d/%y", " %m/%d/%Y", " %m-%d-%y", " %m-%d-%Y", " %Y-%m-%d", " %Y/%m/%d",
                               " %d %b %Y", " %b %d, %Y", " %b %C%y", " %b %d %Y", " %Y.%m.%d", " %Y-%m"});
    if (hasDate && *text == 'T')
        ++text;
    // The forms with `%p` come first, since `%H:%M` would accept "05:30 PM" and leave " PM"
    // unread, which fails the whole text. Likewise seconds are tried before their absence.
    const bool hasTime = Take(text, fields, {" %I:%M:%S %p", " %I:%M %p", " %H:%M:%S", " %H:%M"});
    const milliseconds fraction = hasTime ? TakeFraction(text) : milliseconds();
    const bool hasZone = hasTime && Take(text, fields, {" GMT", " %z"});
    Take(text, fields, {" "});
    // Unread text fails the parse, and so does a leap second, which `strptime` lets through.
    if (*text || (!hasDate && !hasTime) || fields.tm_sec > 59)
        return std::nullopt;

    // `tm` counts years from 1900 and months from 0.
    const year_month_day date = hasDate ? year(fields.tm_year + 1900) / (fields.tm_mon + 1) / fields.tm_mday
                                        : year_month_day(floor<days>(DateTimeExtension::Now()));
    // `strptime` takes day 31 in any month; `ok` refuses dates such as February 30.
    if (!date.ok() || date.year() < year(1))
        return std::nullopt;
    const DateTime time =
        local_days(date) + hours(fields.tm_hour) + minutes(fields.tm_min) + seconds(fields.tm_sec) + fraction;
    if (!hasZone)
        return time;
    // "12:00 +0200" has an offset of 7200 s and becomes 10:00 UTC. The local offset is then asked
    // for that moment, not for now. "GMT" leaves the offset at 0.
    const milliseconds utc = time.time_since_epoch() - seconds(fields.tm_gmtoff);
    return DateTime(utc + Engine::Time::UtcOffset(utc));
}

} // namespace

DateTime DateTimeExtension::Now() {
    return DateTime(Engine::Time::LocalNow());
}

std::string DateTimeExtension::ToStringWithoutCulture(DateTime dateTime) {
    // `floor` rounds down before 1970 too, so the time of day is never negative.
    const local_days day = floor<days>(dateTime);
    const year_month_day date(day);
    const hh_mm_ss time(dateTime - day);
    return fmt::format("{0:02}/{1:02}/{2:04} {3:02}:{4:02}:{5:02}", static_cast<unsigned>(date.month()),
                       static_cast<unsigned>(date.day()), static_cast<int>(date.year()), time.hours().count(),
                       time.minutes().count(), time.seconds().count());
}

bool DateTimeExtension::TryParse(std::string_view dateTime, DateTime& time) {
    // The copy supplies the terminating zero that `strptime` needs and a view may lack.
    const std::optional<DateTime> read = Read(std::string(dateTime).c_str());
    time = read.value_or(MinValue);
    return read.has_value();
}

DateTime DateTimeExtension::Parse(std::string_view dateTime) {
    DateTime time;
    if (!TryParse(dateTime, time))
        throw std::invalid_argument(fmt::format("\"{0}\" is no date", dateTime));
    return time;
}

bool DateTimeExtension::TryParseServerTime(std::string_view serverTime, DateTime& time) {
    constexpr std::string_view Shape = "0000-00-00 00:00:00";
    time = MinValue;
    const auto fits = [](char given, char wanted) { return wanted == '0' ? IsDigit(given) : given == wanted; };
    // `equal` also compares the lengths. "2024-13-01 00:00:00" has the right shape, but then fails
    // in `TryParse`.
    return std::ranges::equal(serverTime, Shape, fits) && TryParse(serverTime, time);
}

DateTime DateTimeExtension::ParseServerTime(std::string_view serverTime) {
    DateTime time;
    return TryParseServerTime(serverTime, time) ? time : Now();
}

} // namespace LumoFramework
