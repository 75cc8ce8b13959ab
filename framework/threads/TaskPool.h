#pragma once

#include "framework/core/RefPool.h"

#include <algorithm>

namespace LumoFramework {

/// Long-running work that a `TaskPool` starts and steps.
class ITask {
public:
    virtual void Start() = 0;
    virtual void Stop() = 0;
    virtual void Update(float elapseSeconds) = 0;

    int TransactionId() const { return m_TransactionId; }
    void SetTransactionId(int id) { m_TransactionId = id; }

protected:
    ~ITask() = default;

private:
    int m_TransactionId = 0;
};

/// A queue of tasks of which only some run at once. Its owner steps it, and removes each task when that has finished or
/// failed. `T` derives from `Engine::Object`, `ITask` and `IReference`. Main thread only.
template <class T>
class TaskPool {
public:
    using Tasks = std::vector<std::shared_ptr<T>>;

    int MaxTasks() const { return m_MaxTasks; }
    void SetMaxTasks(int count) { m_MaxTasks = count; }
    /// In the order in which they were started.
    const Tasks& WorkingTasks() const { return m_WorkingTasks; }
    /// The next to start comes first.
    const Tasks& WaitTasks() const { return m_WaitTasks; }

    /// A waiting task with the next transaction id, for the caller to fill in.
    std::shared_ptr<T> GenerateTask() {
        std::shared_ptr<T> task = RefPool::Acquire<T>();
        task->SetTransactionId(++m_TransactionId);
        m_WaitTasks.push_back(task);
        return task;
    }

    /// Starts at most one task, then steps the running ones. The pass ends at a task that is removed in its own step.
    void Update(float elapseSeconds) {
        if (!m_WaitTasks.empty() && std::ssize(m_WorkingTasks) < m_MaxTasks) {
            const std::shared_ptr<T> task = Take(m_WaitTasks, m_WaitTasks.front().get());
            m_WorkingTasks.push_back(task);
            task->Start();
        }
        for (auto at = m_WorkingTasks.begin(); at != m_WorkingTasks.end(); ++at) {
            const std::shared_ptr<T> task = *at;
            task->Update(elapseSeconds);
            at = std::ranges::find(m_WorkingTasks, task);
            if (at == m_WorkingTasks.end())
                return;
        }
    }

    /// Gives it back to `RefPool`, stopped first if it runs. Nothing happens for one that isn't here.
    void RemoveTask(const T* task) {
        if (const std::shared_ptr<T> working = Take(m_WorkingTasks, task)) {
            working->Stop();
            RefPool::Release(working);
        } else {
            RefPool::Release(Take(m_WaitTasks, task));
        }
    }
    void RemoveTask(const std::shared_ptr<T>& task) { RemoveTask(task.get()); }

    void ClearAllTask() {
        while (!m_WorkingTasks.empty())
            RemoveTask(m_WorkingTasks.front());
        while (!m_WaitTasks.empty())
            RemoveTask(m_WaitTasks.front());
    }

private:
    static std::shared_ptr<T> Take(Tasks& tasks, const T* task) {
        const auto at = std::ranges::find_if(tasks, [task](const auto& other) { return other.get() == task; });
        if (at == tasks.end())
            return nullptr;
        std::shared_ptr<T> taken = std::move(*at);
        tasks.erase(at);
        return taken;
    }

    Tasks m_WorkingTasks;
    Tasks m_WaitTasks;
    int m_MaxTasks = 5;
    int m_TransactionId = 0;
};

} // namespace LumoFramework
