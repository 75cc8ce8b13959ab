#pragma once

#include "engine/web/WebRequest.h"

#include <fstream>

namespace LumoFramework {

/// Collects an answer whose length is announced. With `isCache` it also streams it into a file beside `location`, with
/// the ending ".downloading", which takes that name once it is complete.
class DownloadHandlerBytes final : public Engine::DownloadHandler {
public:
    /// The room of `buffer` is used for the answer. Throws when the file can't be created.
    DownloadHandlerBytes(bool isCache, std::filesystem::path location, std::string buffer = {});

    void ReceiveContentLength(std::uint64_t contentLength) override;
    /// Throws for more bytes than were announced.
    bool ReceiveData(const char* data, std::size_t dataLength) override;
    /// A file that is at `location` already stays, with an error line.
    void CompleteContent() override;

    const std::string& GetData() const { return m_Bytes; }
    /// From 0 to 1.
    float GetProgress() const;

private:
    std::string m_Bytes;
    bool m_HasLength = false;
    std::size_t m_Offest = 0;
    bool m_IsCache;
    std::filesystem::path m_SavePath;
    std::filesystem::path m_DownloadingPath;
    std::ofstream m_FileStream;
};

} // namespace LumoFramework
