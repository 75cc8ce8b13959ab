/*
 * Sends each log line either to an installed sink or to the standard error stream, and counts the
 * errors. The four level functions all end in `Write`, which holds one lock while it counts and
 * delivers, so lines from several threads don't mix. The state is never destroyed, so destructors
 * that run at exit can still log.
 */
#include "engine/core/Log.h"

#include "engine/core/Immortal.h"
#include "engine/core/Type.h"

#include <fmt/core.h>

#include <mutex>
#include <utility>

namespace Engine::Log {

namespace {

struct State {
    /// Recursive, so that a sink may log.
    std::recursive_mutex Lock;
    Sink Target;
    std::size_t Errors = 0;
};

void Write(LogLevel level, std::string_view text, const Object* context) {
    State& state = Immortal<State>();
    const std::scoped_lock lock(state.Lock);
    // Relies on the order of `LogLevel`: `Exception` comes after `Error`, so both count. Counting
    // comes before delivery and doesn't depend on the sink.
    state.Errors += level >= LogLevel::Error;
    if (state.Target)
        state.Target(level, text, context);
    else
        Print(level, text, context);
}

} // namespace

// Neither counts nor takes the log's lock, so a sink can call it to pass a line on. The prefixes
// are indexed by level and must follow the order of `LogLevel`.
void Print(LogLevel level, std::string_view text, const Object* context) {
    constexpr const char* Prefixes[] = {"", "warning: ", "error: ", "exception: "};
    const std::string where = context ? fmt::format(" [{0}]", context->ToString()) : "";
    // Not fmt::print, which throws when the stream is closed.
    const std::string line = fmt::format("{0}{1}{2}\n", Prefixes[static_cast<int>(level)], text, where);
    std::fwrite(line.data(), 1, line.size(), stderr);
}

void Info(std::string_view text, const Object* context) {
    Write(LogLevel::Info, text, context);
}

void Warning(std::string_view text, const Object* context) {
    Write(LogLevel::Warning, text, context);
}

void Error(std::string_view text, const Object* context) {
    Write(LogLevel::Error, text, context);
}

void Exception(const std::exception& error, const Object* context) {
    Write(LogLevel::Exception, error.what(), context);
}

std::size_t ErrorCount() {
    State& state = Immortal<State>();
    const std::scoped_lock lock(state.Lock);
    return state.Errors;
}

// The lock makes the exchange wait until a line that another thread is delivering is finished.
Sink SetSink(Sink sink) {
    State& state = Immortal<State>();
    const std::scoped_lock lock(state.Lock);
    return std::exchange(state.Target, std::move(sink));
}

} // namespace Engine::Log
