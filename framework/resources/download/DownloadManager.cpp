/*
 * Queues byte and file requests and passes their results on to the listeners. A request method
 * creates a task, fills it in and returns its id; Execute advances the tasks, whose signals come
 * back to the On... methods here. These look up the listener by transaction id, and on success or
 * error drop both listener and task. Each kind has its own pool and listener map, because the same
 * id can occur in both.
 */
#include "framework/resources/download/DownloadManager.h"

#include "framework/core/InjectorFactory.h"
#include "framework/resources/download/DownloadTasks.h"

namespace LumoFramework {

// Returns the pool's own task so that the caller can set the remaining fields; that has to happen
// before the next Execute advances it. A null listener gets no entry, and Tell then skips the
// task.
template <class Task>
Task& DownloadManager::Queue<Task>::Add(DownloadListenerPtr listener, std::string url) {
    Task& task = *Tasks.GenerateTask();
    task.Url = std::move(url);
    if (listener)
        Listeners.emplace(task.TransactionId(), std::move(listener));
    return task;
}

template <class Task>
void DownloadManager::Queue<Task>::Tell(const Task& task, const auto& call) {
    const auto found = Listeners.find(task.TransactionId());
    if (found == Listeners.end())
        return;
    // A copy, not a reference: the listener may call back into the manager and change the map, and
    // must stay alive until its call returns.
    const DownloadListenerPtr listener = found->second;
    // An exception from a listener stops here, so Finish still gets to its clean-up.
    LoggerHelper::Guard([&] { call(*listener, task.TransactionId()); });
}

// The order matters: the listener is told while its entry exists, and the task is removed last
// because both earlier steps read its id.
template <class Task>
void DownloadManager::Queue<Task>::Finish(const Task& task, const auto& call) {
    Tell(task, call);
    Listeners.erase(task.TransactionId());
    Tasks.RemoveTask(&task);
}

template <class Task>
void DownloadManager::Queue<Task>::Clear() {
    Tasks.ClearAllTask();
    Listeners.clear();
}

// Adding and removing share this one list, so the two can't drift apart. The handler is rebuilt
// from the same object and method each time, which is what lets RemoveListener find it.
void DownloadManager::ForEachRelay(const auto& change) {
    const auto relay = [&]<class S>(S* signal, auto method) { change(*signal, typename S::Handler{this, method}); };
    relay(InjectorFactory::ToSingleton<DownloadBytesErrorSignal>(), &DownloadManager::OnBytesError);
    relay(InjectorFactory::ToSingleton<DownloadBytesSuccessSignal>(), &DownloadManager::OnBytesSuccess);
    relay(InjectorFactory::ToSingleton<DownloadBytesUpdateSignal>(), &DownloadManager::OnBytesUpdate);
    relay(InjectorFactory::ToSingleton<DownloadFileErrorSignal>(), &DownloadManager::OnFileError);
    relay(InjectorFactory::ToSingleton<DownloadFileSuccessSignal>(), &DownloadManager::OnFileSuccess);
    relay(InjectorFactory::ToSingleton<DownloadFileUpdateSignal>(), &DownloadManager::OnFileUpdate);
}

// The singleton signals hold this object's address from here on, so Shut has to run before the
// object is destroyed.
DownloadManager::DownloadManager() {
    ForEachRelay([](auto& signal, const auto& relay) { signal.AddListener(relay); });
}

// Like the other request methods, this only queues: the id is returned before any listener call
// for it.
std::int32_t DownloadManager::GetBytes(DownloadListenerPtr listener, std::string url, bool isCache, bool useCertificate,
                                       int timeout) {
    DownloadBytesTask& task = m_DownloadBytesTasks.Add(std::move(listener), std::move(url));
    task.HttpVerb = "GET";
    task.IsCache = isCache;
    task.UseCertificate = useCertificate;
    task.TimeOut = timeout;
    return task.TransactionId();
}

// Giving a location implies caching; the certificate option keeps the task's default.
std::int32_t DownloadManager::GetBytes(DownloadListenerPtr listener, std::string url, std::string location,
                                       int timeout) {
    DownloadBytesTask& task = m_DownloadBytesTasks.Add(std::move(listener), std::move(url));
    task.HttpVerb = "GET";
    task.IsCache = true;
    task.Location = std::move(location);
    task.TimeOut = timeout;
    return task.TransactionId();
}

// The body is passed on as given, so the caller does the encoding; both callers in the download
// commands hand over JSON text.
std::int32_t DownloadManager::PostBytes(DownloadListenerPtr listener, std::string url, std::string formFields,
                                        bool isCache, int timeout) {
    DownloadBytesTask& task = m_DownloadBytesTasks.Add(std::move(listener), std::move(url));
    task.HttpVerb = "POST";
    task.FormFields = std::move(formFields);
    task.IsCache = isCache;
    task.TimeOut = timeout;
    return task.TransactionId();
}

std::int32_t DownloadManager::DownloadFile(DownloadListenerPtr listener, std::string url,
                                           std::filesystem::path filePath, std::int64_t size) {
    DownloadFileTask& task = m_DownloadFileTasks.Add(std::move(listener), std::move(url));
    task.FilePath = std::move(filePath);
    // The bundle update passes the size from its manifest, DownloadFileCommand passes 0.
    task.FileSize = size;
    return task.TransactionId();
}

// Both pools advance on every call, so a long list of files doesn't hold up byte requests.
void DownloadManager::Execute(float deltaTime) {
    m_DownloadBytesTasks.Tasks.Update(deltaTime);
    m_DownloadFileTasks.Tasks.Update(deltaTime);
}

void DownloadManager::Shut() {
    m_DownloadBytesTasks.Clear();
    m_DownloadFileTasks.Clear();
    // Uses the same handlers as the constructor; after this, a task signal no longer reaches the
    // manager.
    ForEachRelay([](auto& signal, const auto& relay) { signal.RemoveListener(relay); });
}

void DownloadManager::OnBytesError(DownloadBytesTask* task, const std::string& errorMessage) {
    m_DownloadBytesTasks.Finish(*task,
                                [&](IDownloadListener& listener, int id) { listener.OnError(id, errorMessage); });
}

void DownloadManager::OnBytesSuccess(DownloadBytesTask* task, const std::string& bytes) {
    // The listener gets a pointer to the signal's argument, so it should use or copy the bytes
    // within the call.
    m_DownloadBytesTasks.Finish(*task, [&](IDownloadListener& listener, int id) { listener.OnSuccess(id, &bytes); });
}

void DownloadManager::OnBytesUpdate(DownloadBytesTask* task, std::uint64_t progress) {
    // Tell rather than Finish, since the request goes on and more reports or a result can follow.
    m_DownloadBytesTasks.Tell(*task, [&](IDownloadListener& listener, int id) { listener.OnUpdate(id, progress); });
}

void DownloadManager::OnFileError(DownloadFileTask* task, const std::string& errorMessage) {
    m_DownloadFileTasks.Finish(*task, [&](IDownloadListener& listener, int id) { listener.OnError(id, errorMessage); });
}

void DownloadManager::OnFileSuccess(DownloadFileTask* task) {
    // The content is in the file at FilePath, so listeners of file downloads have to accept a null
    // pointer here.
    m_DownloadFileTasks.Finish(*task, [](IDownloadListener& listener, int id) { listener.OnSuccess(id, nullptr); });
}

void DownloadManager::OnFileUpdate(DownloadFileTask* task, std::uint64_t progress) {
    m_DownloadFileTasks.Tell(*task, [&](IDownloadListener& listener, int id) { listener.OnUpdate(id, progress); });
}

} // namespace LumoFramework
