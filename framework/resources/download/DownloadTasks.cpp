/*
 * Runs web requests as tasks: `Start` builds and sends a request, `Update` polls it, and the
 * outcome goes out as a signal whose listeners' exceptions are logged. Both kinds share
 * `m_Request`, and while it is empty `Update` does nothing. The request stays in place after a
 * final result, until `Stop`, `Clear` or the next `Send` drops it. A bytes task may answer from
 * its cache file without any request, and a file task calls its own `Start` again to retry.
 */
#include "framework/resources/download/DownloadTasks.h"

#include "engine/core/Files.h"
#include "engine/core/System.h"
#include "framework/resources/download/DownloadPublicKey.h"
#include "framework/resources/download/FileUtils.h"
#include "framework/resources/download/GuardedDispatch.h"

namespace LumoFramework {

namespace fs = std::filesystem;
using Engine::WebRequest;
using Result = WebRequest::Result;

void DownloadTask::Clear() {
    SetTransactionId(0);
    Url.clear();
    m_Request.reset();
}

std::optional<std::string> DownloadTask::Send(const std::function<WebRequest()>& create, int timeOut) {
    m_Request.reset();
    try {
        WebRequest request = create();
        request.SetTimeout(timeOut);
        request.Send();
        // Stored only after sending succeeded, so an exception leaves `m_Request` empty and
        // `Update` idle.
        m_Request = std::move(request);
        return std::nullopt;
    } catch (const std::exception& error) {
        return error.what();
    }
}

void DownloadBytesTask::Start() {
    if (HttpVerb != "GET" && HttpVerb != "POST")
        return;
    // A cache hit reports its progress and its success before `Start` returns, so listeners must
    // be ready by then.
    if (IsCache && ReadCache()) {
        GuardedDispatch<DownloadBytesUpdateSignal>(this, 1);
        GuardedDispatch<DownloadBytesSuccessSignal>(this, Bytes);
        return;
    }
    const auto create = [this] {
        if (HttpVerb == "POST")
            return WebRequest::Put(Url, FormFields);
        WebRequest request = WebRequest::Get(Url);
        if (UseCertificate)
            DownloadPublicKey::AttachTo(request);
        return request;
    };
    if (const auto failure = Send(create, TimeOut))
        GuardedDispatch<DownloadBytesErrorSignal>(this, *failure);
}

bool DownloadBytesTask::ReadCache() {
    std::error_code error;
    // `FilePath()` runs first and fills `m_FilePath`, which the lambda then reads. An empty path
    // is no regular file, so an unreadable address counts as a miss.
    return fs::is_regular_file(FilePath(), error) && LoggerHelper::Guard([&] { Bytes = Engine::ReadFile(m_FilePath); });
}

// Worked out once and then kept: a later change of `Url` or `Location` has no effect until
// `Clear`.
const fs::path& DownloadBytesTask::FilePath() {
    if (m_FilePath.empty())
        LoggerHelper::Guard([&] {
            const std::string name =
                Location.empty() ? fs::path(WebRequest::PathOf(Url)).filename().string() : Location;
            m_FilePath = Engine::System::PersistentFolder().string() + '/' + name;
        });
    return m_FilePath;
}

void DownloadBytesTask::Update(float) {
    if (!m_Request)
        return;
    switch (m_Request->Poll()) {
    case Result::InProgress: GuardedDispatch<DownloadBytesUpdateSignal>(this, m_Request->DownloadedBytes()); break;
    case Result::Success:
        Bytes = m_Request->Bytes();
        // The cache is written before listeners hear of the success; a failed write is logged and
        // doesn't turn the answer into an error.
        if (IsCache)
            FileUtils::CreateFile(FilePath(), Bytes);
        GuardedDispatch<DownloadBytesSuccessSignal>(this, Bytes);
        break;
    default: GuardedDispatch<DownloadBytesErrorSignal>(this, m_Request->Error());
    }
}

void DownloadBytesTask::Clear() {
    DownloadTask::Clear();
    HttpVerb.clear();
    FormFields.clear();
    TimeOut = DefaultTimeOut;
    UseCertificate = false;
    IsCache = false;
    Location.clear();
    // The swap gives the buffer back, whereas `clear()` could keep a large answer's memory in a
    // pooled task.
    std::string().swap(Bytes);
    m_FilePath.clear();
}

int DownloadFileTask::TimeOut() const {
    if (FileSize == 0)
        return DefaultTimeOut;
    // 3 MiB give 60 seconds; 512 KiB would give 10 and are raised to 15; 10 MiB would give 200 and
    // are cut to 120.
    return static_cast<int>(std::clamp(static_cast<double>(FileSize) / (1 << 20) * 20, 15.0, 120.0));
}

void DownloadFileTask::Start() {
    const auto create = [this] {
        WebRequest request = WebRequest::Get(Url);
        request.DownloadTo(FilePath);
        request.SetPatience(TimeOut(), static_cast<std::uint64_t>(FileSize));
        DownloadPublicKey::AttachTo(request);
        return request;
    };
    // Nothing tells when an answer of unknown size has become too long.
    if (auto failure = Send(create, FileSize == 0 ? TimeOut() : 0))
        Fail(*std::move(failure));
}

void DownloadFileTask::Update(float) {
    if (!m_Request)
        return;
    const Result result = m_Request->Poll();
    if (result == Result::InProgress || result == Result::Success) {
        GuardedDispatch<DownloadFileUpdateSignal>(this, m_Request->DownloadedBytes());
        if (result == Result::Success)
            GuardedDispatch<DownloadFileSuccessSignal>(this);
    } else if (++m_RetryCnt <= MaxRetries) {
        Start();
    } else {
        Fail(m_Request->Error());
    }
}

void DownloadFileTask::Fail(std::string error) {
    // The partial file goes before the signal, so that listeners don't find it.
    if (std::error_code ignored; fs::is_regular_file(FilePath, ignored))
        fs::remove(FilePath, ignored);
    GuardedDispatch<DownloadFileErrorSignal>(this, error);
}

void DownloadFileTask::Clear() {
    DownloadTask::Clear();
    FilePath.clear();
    m_RetryCnt = 0;
}

} // namespace LumoFramework
