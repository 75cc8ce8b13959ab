#pragma once

#include "engine/web/WebRequest.h"
#include "framework/signals/Signal.h"
#include "framework/threads/TaskPool.h"

namespace LumoFramework {

/// What both kinds of request have: an address, and the web request while they run. They are pooled, and report through
/// the signals below.
class DownloadTask : public Engine::Object, public ITask, public IReference {
public:
    static constexpr int DefaultTimeOut = 30;

    void Stop() override { m_Request.reset(); }
    void Clear() override;

    std::string Url;

protected:
    /// Sends what `create` makes, in place of the last request. Answers the message of a failure.
    std::optional<std::string> Send(const std::function<Engine::WebRequest()>& create, int timeOut);

    std::optional<Engine::WebRequest> m_Request;
};

/// A request whose whole answer is kept in memory. It is never tried again.
class DownloadBytesTask final : public DownloadTask {
public:
    void Start() override;
    void Update(float elapseSeconds) override;
    void Clear() override;

    /// The cache file in the persistent folder: `Location`, or else the last segment of the address. Empty, and logged,
    /// when the address can't be read.
    const std::filesystem::path& FilePath();

    /// "GET", or "POST", which goes out as PUT; any other starts nothing.
    std::string HttpVerb;
    /// The body of a "POST".
    std::string FormFields;
    /// In seconds.
    int TimeOut = DefaultTimeOut;
    /// Only a "GET" is ever checked.
    bool UseCertificate = false;
    /// Answers from the cache file when there is one, and else writes the answer to it.
    bool IsCache = false;
    std::string Location;
    std::string Bytes;

private:
    bool ReadCache();

    std::filesystem::path m_FilePath;
};

/// A download that streams into a file, always with the certificate check. It is tried six times. When it has failed
/// for good there is no file: the half of one would only take the space that settings and runs need.
class DownloadFileTask final : public DownloadTask {
public:
    void Start() override;
    void Update(float elapseSeconds) override;
    void Clear() override;

    /// How long an attempt waits for new bytes, in seconds: 20 for each mebibyte, within 15 to 120. An attempt of
    /// unknown size must end within 30.
    int TimeOut() const;

    std::filesystem::path FilePath;
    /// In bytes; 0 when unknown.
    std::int64_t FileSize = 0;

private:
    static constexpr int MaxRetries = 5;

    void Fail(std::string error);

    int m_RetryCnt = 0;
};

/// The task, and the error text, the answer or the number of bytes so far.
struct DownloadBytesErrorSignal : Signal<DownloadBytesTask*, std::string> {};
struct DownloadBytesSuccessSignal : Signal<DownloadBytesTask*, std::string> {};
struct DownloadBytesUpdateSignal : Signal<DownloadBytesTask*, std::uint64_t> {};
struct DownloadFileErrorSignal : Signal<DownloadFileTask*, std::string> {};
struct DownloadFileSuccessSignal : Signal<DownloadFileTask*> {};
struct DownloadFileUpdateSignal : Signal<DownloadFileTask*, std::uint64_t> {};

} // namespace LumoFramework
