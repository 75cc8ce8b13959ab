#pragma once

#include "engine/core/Log.h"

#include <mutex>
#include <vector>

/// Collects the engine's log, in place of printing it, for as long as it lives.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();

    /// The texts of one level, in order.
    std::vector<std::string> Lines(Engine::LogLevel level) const;
    /// The texts of errors and exceptions, in order; without the lines of `ProgressLog`.
    std::vector<std::string> Errors() const;
    /// Whether any line of any level contains `part`.
    bool Has(std::string_view part) const;
    void Clear();

private:
    std::vector<std::string> Between(Engine::LogLevel lowest, Engine::LogLevel highest) const;

    mutable std::mutex m_Lock;
    std::vector<std::pair<Engine::LogLevel, std::string>> m_Lines;
    std::vector<std::string> m_Errors;
    Engine::Log::Sink m_Previous;
};
