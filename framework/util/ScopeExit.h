#pragma once

#include <utility>

namespace LumoFramework {

/// Runs `work` when the scope ends, also by an exception.
template <class Work>
class [[nodiscard]] ScopeExit {
public:
    explicit ScopeExit(Work work) : m_Work(std::move(work)) {}
    ScopeExit(const ScopeExit&) = delete;
    ~ScopeExit() { m_Work(); }

private:
    Work m_Work;
};

} // namespace LumoFramework
