#pragma once

#include <cstddef>

/// For our own invariants, never for input from outside. On in every build: a failure is logged and counted, which
/// fails a test, and the program goes on. Answers the condition, so `if (!TARN_ASSERT(owner)) return;` works.
#define TARN_ASSERT(condition)                                                                                         \
    ::Engine::Detail::Assert(static_cast<bool>(condition), #condition, __FILE_NAME__, __LINE__)

namespace Engine {

std::size_t FailedAssertions();

namespace Detail {

void ReportAssertion(const char* condition, const char* file, int line);

inline bool Assert(bool holds, const char* condition, const char* file, int line) {
    if (!holds) [[unlikely]]
        ReportAssertion(condition, file, line);
    return holds;
}

} // namespace Detail

} // namespace Engine
