/*
 * Passes messages on to the engine's log as long as one process-wide switch is on. Plain texts are
 * handed over directly, while formatted ones go through a common function that takes the log level
 * as a function pointer. The timestamped log line uses that same path.
 */
#include "framework/util/LoggerHelper.h"

#include "engine/core/Time.h"
#include "framework/util/AppConst.h"

#include <atomic>

namespace LumoFramework {

namespace {

// Atomic, because any thread may read it while another switches it.
std::atomic<bool> isLogging = true;

} // namespace

void LoggerHelper::Init(bool isLog) {
    isLogging = isLog;
}

bool LoggerHelper::LogEnable() {
    return isLogging;
}

void LoggerHelper::Log(std::string_view message, const Engine::Object* context) {
    // The remainder after whole days is the time of day.
    const std::chrono::hh_mm_ss time(Engine::Time::LocalNow() % std::chrono::days(1));
    // The message goes in as an argument, so braces in it are not taken for placeholders.
    LogFormat(context, "{0:02}:{1:02}:{2:02},{3:03} {4}", time.hours().count(), time.minutes().count(),
              time.seconds().count(), time.subseconds().count(), message);
}

void LoggerHelper::Warning(std::string_view message, const Engine::Object* context) {
    if (isLogging)
        Engine::Log::Warning(message, context);
}

void LoggerHelper::Error(std::string_view message, const Engine::Object* context) {
    if (isLogging)
        Engine::Log::Error(message, context);
}

void LoggerHelper::Exception(const std::exception& exception, const Engine::Object* context) {
    if (isLogging)
        Engine::Log::Exception(exception, context);
}

void LoggerHelper::Write(void (*level)(std::string_view, const Engine::Object*), const Engine::Object* context,
                         fmt::string_view format, fmt::format_args args) {
    // The text is put together only when it will be written.
    if (isLogging)
        level(fmt::vformat(format, args), context);
}

void LogInDebugMode(std::string_view text) {
    if (AppConst::DebugMode)
        LoggerHelper::Log(text);
}

} // namespace LumoFramework
