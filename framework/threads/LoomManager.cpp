#include "framework/threads/LoomManager.h"

#include "engine/core/Assert.h"
#include "engine/core/Immortal.h"
#include "engine/core/System.h"
#include "engine/core/Time.h"
#include "framework/util/LoggerHelper.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace LumoFramework {

using namespace Engine;

namespace {

/// Threads that are started as they are needed, and then wait for more work until the process ends.
class Workers {
public:
    void Run(Action action) {
        std::unique_lock lock(m_Lock);
        m_PlaceFreed.wait(lock, [this] { return m_NumThreads < LoomManager::m_MaxThreads; });
        if (m_Started == m_NumThreads) {
            std::thread(&Workers::Serve, this).detach();
            ++m_Started;
        }
        ++m_NumThreads;
        m_Queue.push_back(std::move(action));
        m_WorkCame.notify_one();
    }

private:
    void Serve() {
        for (;;) {
            RunAction(Take());
            const std::scoped_lock lock(m_Lock);
            --m_NumThreads;
            m_PlaceFreed.notify_one();
        }
    }

    Action Take() {
        std::unique_lock lock(m_Lock);
        m_WorkCame.wait(lock, [this] { return !m_Queue.empty(); });
        Action action = std::move(m_Queue.front());
        m_Queue.pop_front();
        return action;
    }

    static void RunAction(const Action& action) {
        try {
            action();
        } catch (...) { // nobody waits for the outcome
        }
    }

    std::mutex m_Lock;
    std::condition_variable m_WorkCame;
    std::condition_variable m_PlaceFreed;
    std::deque<Action> m_Queue;
    /// Actions that are queued or running.
    int m_NumThreads = 0;
    int m_Started = 0;
};

struct DelayedQueueItem {
    /// When it is due, in scaled game time.
    float time;
    Action action;
};

struct MainThreadQueues {
    std::mutex Lock;
    std::vector<Action> Actions;
    std::vector<DelayedQueueItem> Delayed;
    /// The game time of the last frame step, for the threads that may not read the clock.
    float StepTime = 0;
    /// What the frame step is running; main thread only.
    std::vector<Action> Current;
};

void RunAndEmpty(std::vector<Action>& actions) {
    for (const Action& action : actions) {
        try {
            LoggerHelper::Guard(action);
        } catch (...) {
            LoggerHelper::Error("An action on the main thread threw something that is no exception");
        }
    }
    actions.clear();
}

} // namespace

void LoomManager::RunAsync(Action a) {
    Immortal<Workers>().Run(std::move(a));
}

void LoomManager::QueueOnMainThread(Action action, float time) {
    if (!action)
        return;
    MainThreadQueues& queues = Immortal<MainThreadQueues>();
    const std::scoped_lock lock(queues.Lock);
    if (time == 0)
        return queues.Actions.push_back(std::move(action));
    const float now = System::IsMainThread() ? Time::GameTime() : queues.StepTime;
    queues.Delayed.push_back({now + time, std::move(action)});
}

void LoomManager::Execute(float) {
    TARN_ASSERT(System::IsMainThread());
    MainThreadQueues& queues = Immortal<MainThreadQueues>();
    {
        // Both queues at once, so that whatever an action queues waits for the next frame.
        const std::scoped_lock lock(queues.Lock);
        queues.Current.swap(queues.Actions);
        queues.StepTime = Time::GameTime();
        const auto isDue = [&](const DelayedQueueItem& item) { return item.time <= queues.StepTime; };
        for (const DelayedQueueItem& item : queues.Delayed)
            if (isDue(item))
                queues.Current.push_back(item.action);
        std::erase_if(queues.Delayed, isDue);
    }
    RunAndEmpty(queues.Current);
}

} // namespace LumoFramework
