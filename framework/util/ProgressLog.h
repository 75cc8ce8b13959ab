#pragma once

#include "framework/util/LoggerHelper.h"
#include "framework/util/ScopeExit.h"

namespace LumoFramework {

/// Lines that only tell how far something has come, but are written at error level, because that is where those who
/// read the logs look for them. They fail neither a run without a window nor a test. Main thread only.
class ProgressLog {
public:
    static void Write(std::string_view message) {
        if (LoggerHelper::LogEnable())
            WriteAlways(message);
    }

    /// Also while `LoggerHelper` is switched off.
    static void WriteAlways(std::string_view message) {
        ++s_Count;
        s_IsWriting = true;
        const ScopeExit done([] { s_IsWriting = false; });
        Engine::Log::Error(message);
    }

    /// How many of `Engine::Log::ErrorCount` are such lines.
    static std::size_t Count() { return s_Count; }
    /// For a sink: whether the line that it is given is one.
    static bool IsWriting() { return s_IsWriting; }

private:
    static inline std::size_t s_Count = 0;
    static inline thread_local bool s_IsWriting = false;
};

} // namespace LumoFramework
