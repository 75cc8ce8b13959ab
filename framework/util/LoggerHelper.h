#pragma once

#include "engine/core/Log.h"

#include <fmt/core.h>

namespace LumoFramework {

/// The application's way into the engine's log, for any thread. `context` is the object concerned; formats take "{0}",
/// "{1}" and so on.
class LoggerHelper {
public:
    /// The switch: on from the start; while it is off nothing is written.
    static void Init(bool isLog);
    static bool LogEnable();
    static void Release() {}

    /// The only one that puts the local time before its text.
    static void Log(std::string_view message, const Engine::Object* context = nullptr);
    static void Warning(std::string_view message, const Engine::Object* context = nullptr);
    static void Error(std::string_view message, const Engine::Object* context = nullptr);
    static void Exception(const std::exception& exception, const Engine::Object* context = nullptr);
    /// Writes nothing.
    static void Assertion(std::string_view /*message*/, const Engine::Object* /*context*/ = nullptr) {}

    template <class... Args>
    static void LogFormat(fmt::format_string<const Args&...> format, const Args&... args) {
        Write(Engine::Log::Info, nullptr, format, fmt::make_format_args(args...));
    }
    template <class... Args>
    static void LogFormat(const Engine::Object* context, fmt::format_string<const Args&...> format,
                          const Args&... args) {
        Write(Engine::Log::Info, context, format, fmt::make_format_args(args...));
    }
    template <class... Args>
    static void WarningFormat(fmt::format_string<const Args&...> format, const Args&... args) {
        Write(Engine::Log::Warning, nullptr, format, fmt::make_format_args(args...));
    }
    template <class... Args>
    static void WarningFormat(const Engine::Object* context, fmt::format_string<const Args&...> format,
                              const Args&... args) {
        Write(Engine::Log::Warning, context, format, fmt::make_format_args(args...));
    }
    template <class... Args>
    static void ErrorFormat(fmt::format_string<const Args&...> format, const Args&... args) {
        Write(Engine::Log::Error, nullptr, format, fmt::make_format_args(args...));
    }
    template <class... Args>
    static void ErrorFormat(const Engine::Object* context, fmt::format_string<const Args&...> format,
                            const Args&... args) {
        Write(Engine::Log::Error, context, format, fmt::make_format_args(args...));
    }

    /// Runs `work` and logs the exception that ends it, if any. False when there was one.
    template <class Work>
    static bool Guard(Work&& work, const Engine::Object* context = nullptr) {
        try {
            work();
            return true;
        } catch (const std::exception& exception) {
            Exception(exception, context);
            return false;
        }
    }

private:
    static void Write(void (*level)(std::string_view, const Engine::Object*), const Engine::Object* context,
                      fmt::string_view format, fmt::format_args args);
};

/// `LoggerHelper::Log`, but only while `AppConst::DebugMode` is on.
void LogInDebugMode(std::string_view text);

} // namespace LumoFramework
