/*
 * Holds one file open for appending from construction until release, with a lock around each write
 * and the closing so that lines from several threads don't mix.
 */
#include "framework/util/LogFileWriter.h"

#include "engine/core/Log.h"
#include "engine/core/System.h"
#include "framework/util/DateTimeExtension.h"

#include <fmt/core.h>

namespace LumoFramework {

namespace {

// Reads `errno`, so call it right after the failure, before another call can change it.
void LogFailure(const std::string& path) {
    Engine::Log::Error(fmt::format("Can't write {0}: {1}", path, std::generic_category().message(errno)));
}

} // namespace

LogFileWriter::LogFileWriter() {
    const std::chrono::year_month_day today(std::chrono::floor<std::chrono::days>(DateTimeExtension::Now()));
    const std::filesystem::path folder = Engine::System::PersistentFolder() / "logs";
    m_Path = folder / fmt::format("log_{0:04}{1:02}{2:02}.txt", static_cast<int>(today.year()),
                                  static_cast<unsigned>(today.month()), static_cast<unsigned>(today.day()));
    // Ignored, because without the folder the opening below fails and is logged.
    std::error_code reportedByOpen;
    std::filesystem::create_directories(folder, reportedByOpen);
    m_File.open(m_Path, std::ios::app);
    if (!m_File.is_open())
        LogFailure(m_Path);
}

void LogFileWriter::WriteLog(std::string_view msg) {
    const std::scoped_lock lock(m_Lock);
    // `endl` flushes every line, so a failure shows at the line that caused it.
    if (m_File.is_open() && !(m_File << msg << std::endl)) {
        LogFailure(m_Path);
        // Otherwise the stream would refuse all later lines without trying.
        m_File.clear();
    }
}

void LogFileWriter::Release() {
    const std::scoped_lock lock(m_Lock);
    m_File.close();
}

} // namespace LumoFramework
