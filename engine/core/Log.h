#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace Engine {

class Object;

enum class LogLevel { Info, Warning, Error, Exception };

/// The engine's log, for any thread. `context` is the object concerned. Lines go to the standard error stream.
namespace Log {

void Info(std::string_view text, const Object* context = nullptr);
void Warning(std::string_view text, const Object* context = nullptr);
void Error(std::string_view text, const Object* context = nullptr);
void Exception(const std::exception& error, const Object* context = nullptr);

/// Runs `work` and logs the exception that ends it, if any. False when there was one.
template <class Work>
bool Guard(Work&& work, const Object* context = nullptr) {
    try {
        work();
        return true;
    } catch (const std::exception& error) {
        Exception(error, context);
        return false;
    }
}

/// How many errors and exceptions were logged so far.
std::size_t ErrorCount();

/// Takes the lines, one at a time, in place of the standard error stream.
using Sink = std::function<void(LogLevel level, std::string_view text, const Object* context)>;
/// Writes a line as it is written without a sink.
void Print(LogLevel level, std::string_view text, const Object* context);
/// Answers the sink it replaces; an empty one stands for the standard error stream.
Sink SetSink(Sink sink);

} // namespace Log

} // namespace Engine
