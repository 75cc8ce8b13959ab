#pragma once

#include <functional>
#include <mutex>
#include <string>
#include <vector>

/// Carries an SDK's callbacks from its threads to the main thread.
class ActionList {
public:
    /// Gets the game time, in seconds.
    using Action = std::function<void(const std::string& time)>;

    /// For any thread; waits while another one drains the list.
    void Add(Action action);
    /// Runs all in their order, also those that they add, under the lock. Main thread only.
    void Drain(void (*onError)(const std::exception& error));

private:
    std::recursive_mutex m_Lock;
    std::vector<Action> m_Actions;
};
