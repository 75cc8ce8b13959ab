#pragma once

#include "framework/core/IModule.h"
#include "framework/timers/Timer.h"

namespace Engine {
class Component;
}

namespace LumoFramework {

/// The module that runs every delay and repetition. Timers are known by their action: setting one replaces that of an
/// equal action. Without an action, or with an interval that isn't above 0 seconds, a setting call does nothing.
///
/// A timer fires in the first frame in which its time exceeds the interval, at most once a frame; the frame after the
/// one in which it was set counts as 0. When it has fired its last it stays, inert, until it is cleared, reset or
/// replaced, or the owner of its action is gone: so for one firing take `Delay`. Main thread only.
class TimersManager : public IModule {
public:
    /// The unit of the frame counts, in seconds.
    static constexpr float FIXED_DELTA_TIME_BASE = 1.0f / 60;

    static void Describe(Engine::TypeBuilder<TimersManager>& type);

    static void SetTimer(float interval, const Engine::Action& action, TIME time = TIME::UNSCALED_DELTA_TIME) {
        SetTimer(interval, 1, action, time);
    }
    /// A count of 0 counts as 1.
    static void SetTimer(float interval, std::uint32_t loopsCount, const Engine::Action& action,
                         TIME time = TIME::UNSCALED_DELTA_TIME);
    static void SetLoopableTimer(float interval, const Engine::Action& action, TIME time = TIME::UNSCALED_DELTA_TIME) {
        SetTimer(interval, Timer::INFINITE, action, time);
    }

    // Timers with an `owner` are dropped without firing when it is gone or null, and run after the plain ones.
    static void SetTimer(const Engine::Object* owner, float interval, const Engine::Action& action,
                         TIME time = TIME::UNSCALED_DELTA_TIME) {
        SetTimer(owner, interval, 1, action, time);
    }
    static void SetTimer(const Engine::Object* owner, float interval, std::uint32_t loopsCount,
                         const Engine::Action& action, TIME time = TIME::UNSCALED_DELTA_TIME);
    static void SetLoopableTimer(const Engine::Object* owner, float interval, const Engine::Action& action,
                                 TIME time = TIME::UNSCALED_DELTA_TIME) {
        SetTimer(owner, interval, Timer::INFINITE, action, time);
    }

    /// `SetTimer` for one firing, after which nothing is left of it.
    static DelayedCall Delay(float seconds, const Engine::Action& action, TIME time = TIME::UNSCALED_DELTA_TIME);
    /// A delay that is dropped when `owner` goes back to its pool or is destroyed.
    static DelayedCall Delay(const Engine::Object& owner, float seconds, const Engine::Action& action,
                             TIME time = TIME::UNSCALED_DELTA_TIME);
    static DelayedCall Delay(const Engine::Component& owner, float seconds, const Engine::Action& action,
                             TIME time = TIME::UNSCALED_DELTA_TIME);

    static void ClearTimer(const Engine::Action& action);
    // The next three don't see owner-bound timers.
    static std::shared_ptr<Timer> GetTimerByName(const Engine::Action& action);
    /// Sets its fired count to 0.
    static void ResetTimer(const Engine::Action& action);
    /// Gives it another interval, if that is above 0.
    static void ResetTimer(const Engine::Action& action, float interval);

    void Execute(float deltaTime) override;
    /// Discards the plain timers and ends the pause.
    void Shut() override;
    /// Stops all timers, of both time bases.
    void Pause(bool pause) override;

    /// The time base of the three queries below.
    TIME deltaTimeType() const { return m_deltaTimeType; }
    void SetDeltaTimeType(TIME time) { m_deltaTimeType = time; }
    /// The last frame, in seconds and in sixtieths; 0 while paused.
    float deltaTime() const;
    float deltaFrameCount() const { return deltaTime() / FIXED_DELTA_TIME_BASE; }
    /// The sum of the frame counts.
    float totalFrameCount() const { return CurrentClock().TotalFrameCount; }

private:
    friend class DelayedCall;
    friend class Timer;

    struct State;
    struct Clock {
        float DeltaTime = 0;
        float TotalFrameCount = 0;
    };

    static void ChangeAction(Timer& timer, const Engine::Action& action);
    const Clock& CurrentClock() const { return m_deltaTimeType == TIME::UNSCALED_DELTA_TIME ? m_Unscaled : m_Scaled; }
    void UpdateTimes();

    TIME m_deltaTimeType = TIME::UNSCALED_DELTA_TIME;
    Clock m_Scaled;
    Clock m_Unscaled;
};

} // namespace LumoFramework
