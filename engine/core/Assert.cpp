#include "engine/core/Assert.h"

#include "engine/core/Log.h"

#include <fmt/core.h>

#include <atomic>

namespace Engine {

namespace {

std::atomic<std::size_t> failures;

} // namespace

std::size_t FailedAssertions() {
    return failures;
}

void Detail::ReportAssertion(const char* condition, const char* file, int line) {
    ++failures;
    Log::Error(fmt::format("Assertion failed: {0} ({1}:{2})", condition, file, line));
}

} // namespace Engine
