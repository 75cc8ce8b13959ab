/*
 * Reads the system's wall clock and moves it by the time zone's offset at that same moment, so
 * that summer time counts.
 */
#include "engine/core/Time.h"

#include <ctime>

namespace Engine {

using namespace std::chrono;

milliseconds Time::UtcNow() {
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch());
}

milliseconds Time::LocalNow() {
    const milliseconds now = UtcNow();
    return now + UtcOffset(now);
}

seconds Time::UtcOffset(milliseconds at) {
    // Rounds down before 1970 too: -1 ms belongs to second -1, not 0.
    const std::time_t moment = floor<seconds>(at).count();
    std::tm local{};
    localtime_r(&moment, &local);
    return seconds(local.tm_gmtoff);
}

} // namespace Engine
