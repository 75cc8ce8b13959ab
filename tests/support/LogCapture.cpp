/*
 * Takes the place of the engine's log sink, keeps each line with its level, and gives the previous
 * sink back at its end. Errors and exceptions also go into a list of their own, unless ProgressLog
 * is writing them. One mutex guards both lists, as lines can come from several threads.
 */
#include "tests/support/LogCapture.h"

#include "framework/util/ProgressLog.h"

#include <algorithm>

using Engine::LogLevel;

LogCapture::LogCapture() {
    m_Previous = Engine::Log::SetSink([this](LogLevel level, std::string_view text, const Engine::Object*) {
        const std::scoped_lock lock(m_Lock);
        m_Lines.emplace_back(level, text);
        if (level >= LogLevel::Error && !LumoFramework::ProgressLog::IsWriting())
            m_Errors.emplace_back(text);
    });
}

LogCapture::~LogCapture() {
    Engine::Log::SetSink(std::move(m_Previous));
}

// Takes the lock itself, so Lines() and Has() must call it without holding the mutex, which is not
// recursive.
std::vector<std::string> LogCapture::Between(LogLevel lowest, LogLevel highest) const {
    const std::scoped_lock lock(m_Lock);
    std::vector<std::string> texts;
    for (const auto& [level, text] : m_Lines)
        if (level >= lowest && level <= highest)
            texts.push_back(text);
    return texts;
}

std::vector<std::string> LogCapture::Lines(LogLevel level) const {
    return Between(level, level);
}

std::vector<std::string> LogCapture::Errors() const {
    const std::scoped_lock lock(m_Lock);
    return m_Errors;
}

bool LogCapture::Has(std::string_view part) const {
    return std::ranges::any_of(Between(LogLevel::Info, LogLevel::Exception),
                               [part](const std::string& text) { return text.find(part) != std::string::npos; });
}

void LogCapture::Clear() {
    const std::scoped_lock lock(m_Lock);
    m_Lines.clear();
    m_Errors.clear();
}
