#pragma once

#include <fstream>
#include <mutex>
#include <string_view>

namespace LumoFramework {

/// Appends lines to "logs/log_yyyyMMdd.txt" of the persistent folder, of the day on which it was made. Threads may
/// share one. Failures go to the engine's log.
class LogFileWriter {
public:
    LogFileWriter();

    void WriteLog(std::string_view msg);
    /// Closes the file; later lines are dropped.
    void Release();

private:
    std::mutex m_Lock;
    std::ofstream m_File;
    std::string m_Path;
};

} // namespace LumoFramework
