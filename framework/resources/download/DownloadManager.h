#pragma once

#include "framework/core/IModule.h"
#include "framework/resources/download/IDownloadListener.h"
#include "framework/threads/TaskPool.h"

#include <filesystem>

namespace LumoFramework {

class DownloadBytesTask;
class DownloadFileTask;

/// The module for plain HTTP requests outside the game's protocol. Of each kind, bytes and files, at most five run at
/// once and one starts per frame. Main thread only.
///
/// Each operation answers the request's transaction id; the two kinds count apart. The listener may be null. Time-outs
/// are in seconds.
class DownloadManager : public IModule {
public:
    DownloadManager();

    /// `url` may be the path of a local file.
    std::int32_t GetBytes(DownloadListenerPtr listener, std::string url, bool isCache, bool useCertificate,
                          int timeout);
    /// Cached in the file `location` of the persistent folder.
    std::int32_t GetBytes(DownloadListenerPtr listener, std::string url, std::string location, int timeout);
    /// Goes out as PUT, with `formFields` as its body.
    std::int32_t PostBytes(DownloadListenerPtr listener, std::string url, std::string formFields, bool isCache,
                           int timeout);
    /// `size` is the expected number of bytes, or 0. A download that fails leaves no file.
    std::int32_t DownloadFile(DownloadListenerPtr listener, std::string url, std::filesystem::path filePath,
                              std::int64_t size);

    void Execute(float deltaTime) override;
    /// Drops every request without telling its listener.
    void Shut() override;

private:
    /// The tasks of one kind with their listeners; it relays the tasks' signals.
    template <class Task>
    struct Queue {
        Task& Add(DownloadListenerPtr listener, std::string url);
        void Tell(const Task& task, const auto& call);
        void Finish(const Task& task, const auto& call);
        void Clear();

        TaskPool<Task> Tasks;
        std::unordered_map<std::int32_t, DownloadListenerPtr> Listeners;
    };

    /// Calls `change(signal, relay)` for each of the six signals.
    void ForEachRelay(const auto& change);
    void OnBytesError(DownloadBytesTask* task, const std::string& errorMessage);
    void OnBytesSuccess(DownloadBytesTask* task, const std::string& bytes);
    void OnBytesUpdate(DownloadBytesTask* task, std::uint64_t progress);
    void OnFileError(DownloadFileTask* task, const std::string& errorMessage);
    void OnFileSuccess(DownloadFileTask* task);
    void OnFileUpdate(DownloadFileTask* task, std::uint64_t progress);

    Queue<DownloadBytesTask> m_DownloadBytesTasks;
    Queue<DownloadFileTask> m_DownloadFileTasks;
};

} // namespace LumoFramework
