#pragma once

#include "engine/core/Value.h"

/// For our own invariants, never for input from outside. On in every build: a failure is logged and fails a test, and
/// the program goes on. Answers the condition, so `if (!TARN_ASSERT(owner)) return;` works. Numbers, vectors or the
/// object concerned may follow; they are read only for the message:
///
///     TARN_ASSERT(index < count, index, count);
#define TARN_ASSERT(condition, ...)                                                                                    \
    (static_cast<bool>(condition) ||                                                                                   \
     ::Engine::Detail::FailAssertion(#condition, __FILE_NAME__, __LINE__, {__VA_ARGS__}))

namespace Engine {

/// The messages so far. A place that fails again is passed over, or one in a fixed step would bury the log.
std::vector<std::string> FailedAssertions();

namespace Detail {

/// Always false. The place for a debugger's breakpoint.
[[gnu::cold]] bool FailAssertion(const char* condition, const char* file, int line,
                                 std::initializer_list<Value> details);

} // namespace Detail

} // namespace Engine
