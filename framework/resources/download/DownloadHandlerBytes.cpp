/*
 * Gathers an announced answer in memory and, when caching, writes the same pieces to a temporary
 * file. The length has to arrive before the data, because it sizes the buffer and is the base for
 * progress. Completion closes the temporary file and gives it its final name.
 */
#include "framework/resources/download/DownloadHandlerBytes.h"

#include "framework/util/LoggerHelper.h"

namespace LumoFramework {

namespace fs = std::filesystem;

DownloadHandlerBytes::DownloadHandlerBytes(bool isCache, fs::path location, std::string buffer)
    : m_Bytes(std::move(buffer)), m_IsCache(isCache), m_SavePath(std::move(location)) {
    m_Bytes.clear();
    if (!m_IsCache)
        return;
    // The ending is replaced, not appended: "data.json" is written as "data.downloading".
    m_DownloadingPath = fs::absolute(m_SavePath).replace_extension(".downloading");
    LoggerHelper::Guard([&] {
        // A leftover that could be removed proves that the folder exists; otherwise the folder is
        // created.
        if (!fs::remove(m_DownloadingPath))
            fs::create_directories(m_DownloadingPath.parent_path());
    });
    // Set before opening, so that a failed open, and later a failed write, throws.
    m_FileStream.exceptions(std::ios::failbit | std::ios::badbit);
    m_FileStream.open(m_DownloadingPath, std::ios::binary);
}

void DownloadHandlerBytes::ReceiveContentLength(std::uint64_t contentLength) {
    m_Offest = 0;
    m_Bytes.assign(contentLength, '\0');
    // A separate flag, because an announced length of 0 leaves the buffer empty but is still
    // known.
    m_HasLength = true;
    LoggerHelper::LogFormat("DownloadHandlerBytes :: ReceiveContentLength - length {0}", contentLength);
}

bool DownloadHandlerBytes::ReceiveData(const char* data, std::size_t dataLength) {
    if (!data || dataLength == 0) {
        LoggerHelper::Log("DownloadHandlerBytes :: ReceiveData - received a null/empty buffer");
        return false;
    }
    if (!m_HasLength) {
        LoggerHelper::Log("DownloadHandlerBytes :: ReceiveData - received a null/empty Bytes");
        return false;
    }
    // The offset never exceeds the size, so the subtraction can't wrap. With 10 bytes announced
    // and 8 received, 2 more fit and 3 throw.
    if (dataLength > m_Bytes.size() - m_Offest)
        throw std::length_error("The answer is longer than announced");
    m_Bytes.replace(m_Offest, dataLength, data, dataLength);
    if (m_IsCache)
        m_FileStream.write(data, static_cast<std::streamsize>(dataLength)).flush();
    m_Offest += dataLength;
    return true;
}

void DownloadHandlerBytes::CompleteContent() {
    if (m_IsCache) {
        LoggerHelper::Guard([&] {
            // Closed before the rename, which Windows can refuse for an open file. A failing close
            // throws and skips the rename.
            m_FileStream.close();
            if (!fs::exists(m_DownloadingPath))
                return;
            // Checked explicitly, because rename may silently replace an existing file.
            if (fs::exists(m_SavePath))
                throw fs::filesystem_error("Can't rename", m_DownloadingPath, m_SavePath,
                                           make_error_code(std::errc::file_exists));
            fs::rename(m_DownloadingPath, m_SavePath);
        });
    }
    LoggerHelper::Log("DownloadHandlerBytes :: CompleteContent - DOWNLOAD COMPLETE!");
}

float DownloadHandlerBytes::GetProgress() const {
    // The empty case covers an unknown length and a length of 0, avoiding 0 / 0; 512 of 2048 bytes
    // give 0.25.
    return m_Bytes.empty() ? 0 : static_cast<float>(m_Offest) / static_cast<float>(m_Bytes.size());
}

} // namespace LumoFramework
