#pragma once

#include "engine/core/Event.h"
#include "engine/core/Time.h"
#include "engine/core/Type.h"

namespace LumoFramework {

/// Which frame time counts.
enum class TIME {
    DELTA_TIME,          ///< scaled: stands still while the game is paused
    UNSCALED_DELTA_TIME, ///< real
};

/// One delay or repetition. `TimersManager` makes and owns it.
class Timer : public Engine::Object {
public:
    static constexpr std::uint32_t INFINITE = 4294967295u;

    static void Describe(Engine::TypeBuilder<Timer>& type);

    /// In seconds.
    float Interval() const { return m_Interval; }
    float ElapsedTime() const { return m_ElapsedTime; }
    float Duration() const;
    /// How often it fires in all, and how often it has fired.
    std::uint32_t LoopsCount() const { return m_LoopsCount; }
    std::uint32_t CurrentLoopsCount() const { return m_CurrentLoopsCount; }
    std::uint32_t RemainingLoopsCount() const { return m_LoopsCount - m_CurrentLoopsCount; }
    const Engine::Action& Delegate() const { return m_Delegate; }
    /// Whether it has no action that could still run.
    bool ShouldClear() const { return !m_Delegate.IsAlive(); }

    void SetPaused(bool paused) { m_bIsPaused = paused; }
    void ResetActionLoopCount() { m_CurrentLoopsCount = 0; }
    void ResetActionTimer(float interval) { m_Interval = interval; }
    /// Takes over `m_InfiniteLoops`, and `m_Event` as its action.
    void UpdateActionFromEvent();

private:
    friend class DelayedCall;
    friend class TimersManager;

    /// One frame, in the manager's `step`.
    void UpdateTimer(std::uint32_t step) {
        if (m_bIsPaused)
            return;
        if (m_CurrentLoopsCount >= m_LoopsCount && m_LoopsCount != INFINITE) {
            m_ElapsedTime = 0;
            return;
        }
        m_ElapsedTime += GetDeltaTime();
        if (m_ElapsedTime > m_Interval && m_IdleStep != step) {
            ++m_CurrentLoopsCount;
            m_ElapsedTime = 0;
            m_Delegate();
        }
    }

    float GetDeltaTime() const {
        if (Engine::Time::FrameCount() == m_BornFrameCount + 1)
            return 0;
        return m_deltaTimeType == TIME::DELTA_TIME ? Engine::Time::DeltaTime() : Engine::Time::UnscaledDeltaTime();
    }

    // What a frame reads comes first.
    float m_ElapsedTime = 0;
    float m_Interval = 0;
    std::uint32_t m_CurrentLoopsCount = 0;
    std::uint32_t m_LoopsCount = 1;
    std::int64_t m_BornFrameCount = 0;
    /// The number of the manager's step that ran, or had run last, when it was set.
    std::uint32_t m_BornStep = 0;
    /// In the step of this number it only collects its time.
    std::uint32_t m_IdleStep = 0;
    TIME m_deltaTimeType = TIME::UNSCALED_DELTA_TIME;
    bool m_bIsPaused = false;
    /// Cleared or replaced, and waiting to leave its list.
    bool m_IsRemoved = false;
    bool m_IsOwnerBound = false;
    Engine::Handle<const Engine::Object> m_Owner;
    /// A delay: it leaves its list once it has fired.
    bool m_IsDelay = false;
    /// For a delay that is bound to one life of a pooled object.
    Engine::LifeHandle<const Engine::Object> m_Life;
    Engine::Action m_Delegate;

public:
    bool m_InfiniteLoops = false;
    std::shared_ptr<Engine::Event<>> m_Event;
};

/// A checked reference to what `TimersManager::Delay` has set. Letting go of it cancels nothing.
class DelayedCall {
public:
    DelayedCall() = default;

    /// Whether the call has neither fired, nor been cancelled or replaced, nor lost its owner.
    bool IsPending() const;
    /// Harmless when it isn't pending.
    void Cancel() const;

private:
    friend class TimersManager;

    Engine::Handle<Timer> m_Timer;
};

} // namespace LumoFramework
