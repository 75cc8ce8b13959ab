/*
 * Records failed assertions, one message for each file and line, under a lock, so that several
 * threads may fail at once.
 */
#include "engine/core/Assert.h"

#include "engine/core/Immortal.h"
#include "engine/core/Log.h"

#include <fmt/core.h>

#include <mutex>
#include <set>

namespace Engine {

namespace {

struct Failures {
    std::mutex Lock;
    // Views suffice, as `TARN_ASSERT` passes a literal file name that lives as long as the
    // program.
    std::set<std::pair<std::string_view, int>> Places;
    std::vector<std::string> Messages;
};

} // namespace

std::vector<std::string> FailedAssertions() {
    Failures& failures = Immortal<Failures>();
    const std::scoped_lock lock(failures.Lock);
    return failures.Messages;
}

bool Detail::FailAssertion(const char* condition, const char* file, int line, std::initializer_list<Value> details) {
    std::string message = fmt::format("Assertion failed: {0} ({1}:{2})", condition, file, line);
    // The address tells the first detail from the others: 5 and 3 are added as ": 5, 3".
    for (const Value& detail : details)
        message += (&detail == details.begin() ? ": " : ", ") + detail.ToString();

    Failures& failures = Immortal<Failures>();
    {
        const std::scoped_lock lock(failures.Lock);
        if (!failures.Places.emplace(file, line).second)
            return false;
        failures.Messages.push_back(message);
    }
    // Logged after the lock is released, so an assertion that fails while logging can't deadlock
    // here.
    Log::Error(message);
    return false;
}

} // namespace Engine
