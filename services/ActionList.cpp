/*
 * Queues callbacks and runs them later on the draining thread; the lock is recursive, so a running
 * action can itself call Add.
 */
#include "services/ActionList.h"

#include "engine/core/Time.h"

#include <fmt/core.h>

void ActionList::Add(Action action) {
    const std::scoped_lock lock(m_Lock);
    m_Actions.push_back(std::move(action));
}

void ActionList::Drain(void (*onError)(const std::exception& error)) {
    const std::scoped_lock lock(m_Lock);
    for (std::size_t i = 0; i < m_Actions.size(); ++i) {
        const Action action = std::move(m_Actions[i]); // the list may grow while it runs
        try {
            action(fmt::format("{0}", static_cast<float>(Engine::Time::GameTime())));
        } catch (const std::exception& error) {
            onError(error);
        }
    }
    // Cleared only after the loop, because the index relies on finished entries keeping their
    // places.
    m_Actions.clear();
}
