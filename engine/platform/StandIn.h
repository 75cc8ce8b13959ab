#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

namespace Engine {

/// What the stand-ins for outside services share. Like the real ones they answer later or from another thread; unlike
/// them they send nothing anywhere, note how they were called, and can be told to fail or to be slow. Each lives as
/// long as the process, and is first asked for on the main thread.
class StandIn {
public:
    static constexpr float CardSeconds = 1.5f;

    /// The latest calls in their order, like `loadAd("1262")`. They may hold keys and ids: not for logs.
    std::vector<std::string> Calls() const;
    /// Gives the calls and forgets them.
    std::vector<std::string> TakeCalls();

    /// Has an operation fail from now on, or work again; each stand-in lists those that can.
    void SetFailing(const std::string& operation, bool fails = true);
    /// Seconds of unscaled frame time by which the answers to later calls are held back. Main thread only.
    void SetDelay(float seconds) { m_Delay = seconds; }
    /// Shows its cards even without a window.
    void AlwaysShowCards() { m_AlwaysShowsCards = true; }
    /// Blocks until its thread has done what it was given.
    void AwaitOwnThread();

protected:
    using Work = std::function<void()>;

    StandIn();
    ~StandIn() = default;

    // For any thread.
    void Record(std::string call);
    bool IsFailing(const std::string& operation) const;

    // For the main thread. What the work throws is logged.
    /// Runs it on the main thread in a later frame, after the delay and `seconds` more.
    void AnswerLater(Work work, float seconds = 0);
    /// Runs it on this stand-in's thread, after the delay and after what that thread was given before.
    void AnswerFromOwnThread(Work work);
    /// Shows `text` for `CardSeconds` where the real service has a screen of its own: over the whole screen, which then
    /// takes no touches, or else as a strip near its lower edge. Without a window `then` runs at once.
    void ShowCard(std::string_view text, bool fillsScreen, Work then = {});

private:
    /// A long session must not grow without end.
    static constexpr std::size_t MaxCalls = 1000;

    struct Waiting {
        std::int64_t Frame;
        /// In `Time::RealTime`.
        float Due;
        Work Answer;
    };

    void RunDueAnswers();
    void HandToOwnThread(Work work);
    void Serve();
    /// At the process's exit, while the statics that the threads use still stand.
    static void StopThreads();

    std::vector<Waiting> m_Waiting;
    float m_Delay = 0;
    bool m_AlwaysShowsCards = false;
    std::thread m_Thread;

    /// Guards all below.
    mutable std::mutex m_Lock;
    std::condition_variable m_QueueChanged;
    /// The front is what the thread is doing.
    std::deque<Work> m_Queue;
    bool m_IsStopping = false;
    std::deque<std::string> m_Calls;
    std::set<std::string> m_Failing;
};

} // namespace Engine
