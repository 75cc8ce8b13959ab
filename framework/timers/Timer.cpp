/*
 * Holds the parts of a timer that need the type description or `TimersManager`: what is
 * registered, the total duration, and the switch to an event as its action.
 */
#include "framework/timers/Timer.h"

#include "engine/core/Describe.h"
#include "framework/timers/TimersManager.h"

namespace LumoFramework {

void Timer::Describe(Engine::TypeBuilder<Timer>& type) {
    type.Constant("INFINITE", INFINITE)
        .Method("Interval", &Timer::Interval)
        .Method("LoopsCount", &Timer::LoopsCount)
        .Method("CurrentLoopsCount", &Timer::CurrentLoopsCount)
        .Method("RemainingLoopsCount", &Timer::RemainingLoopsCount)
        .Method("Duration", &Timer::Duration)
        .Method("Delegate", &Timer::Delegate)
        .Method("ShouldClear", &Timer::ShouldClear)
        .Method("SetPaused", &Timer::SetPaused)
        .Method("UpdateActionFromEvent", &Timer::UpdateActionFromEvent)
        .Method("ResetActionLoopCount", &Timer::ResetActionLoopCount)
        .Method("ResetActionTimer", &Timer::ResetActionTimer);
}

float Timer::Duration() const {
    // An endless timer reports 2^32 whatever its interval; 3 loops of 0.5 s give 1.5.
    return m_LoopsCount == INFINITE ? 4294967296.0f : m_Interval * static_cast<float>(m_LoopsCount);
}

void Timer::UpdateActionFromEvent() {
    if (m_InfiniteLoops)
        m_LoopsCount = INFINITE;
    // The closure shares ownership of the event, so assigning another `m_Event` later has no
    // effect until this is called again.
    if (m_Event)
        TimersManager::ChangeAction(*this, [event = m_Event] { (*event)(); });
}

} // namespace LumoFramework
