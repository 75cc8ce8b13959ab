/*
 * Runs actions after a delay or at intervals; each unpaused call of `Execute` is one step.
 * `SetTimer` and `Delay` go through `State::Add`, which appends to the plain or the owner-bound
 * list and enters the timer in `ByAction`. An action belongs to at most one live timer there, so
 * setting it again replaces the earlier one. A step passes over both lists and then updates the
 * clocks. Removal marks the timer and ends its entry in `ByAction`; a sweep at the end of a pass
 * takes it off its list.
 */
#include "framework/timers/TimersManager.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/scene/SceneObject.h"
#include "framework/util/ScopeExit.h"

#include <memory_resource>
#include <unordered_map>

namespace LumoFramework {

using namespace Engine;

/// A timer that is removed only gets a mark, and leaves its list after the next pass, so that no pass skips one.
struct TimersManager::State {
    using Timers = std::vector<std::shared_ptr<Timer>>;

    // One state serves all the static operations and `DelayedCall`, so none of them needs a
    // manager instance.
    static State& Get() { return Immortal<State>(); }

    Timer* Add(Timers& list, float interval, std::uint32_t loopsCount, const Action& action, TIME time) {
        // Written as a negation so that NaN is refused too. A refused call leaves an earlier timer
        // with the same action running, because `Enter` isn't reached.
        if (!action || !(interval > 0))
            return nullptr;
        Timer& timer = *list.emplace_back(std::allocate_shared<Timer>(std::pmr::polymorphic_allocator<>(&Memory)));
        timer.m_Interval = interval;
        // 0 loops count as 1.
        timer.m_LoopsCount = std::max(loopsCount, 1u);
        timer.m_deltaTimeType = time;
        // A timer set in frame 100 gains no time in frame 101, where `GetDeltaTime` gives 0; a
        // pass still to come in frame 100 does count.
        timer.m_BornFrameCount = Time::FrameCount();
        timer.m_BornStep = Step;
        // What a timer sets may fire in the same step; what that sets again may not, or the step might never end.
        if (Running && (Running->m_BornStep == Step || Running->m_Delegate == action))
            timer.m_IdleStep = Step;
        Enter(timer, action);
        return &timer;
    }

    /// Gives the timer its action, in place of any other timer that has it.
    void Enter(Timer& timer, const Action& action) {
        timer.m_Delegate = action;
        // The replaced timer is marked directly, because `Remove` would erase the entry that now
        // belongs to the new one.
        if (Timer* replaced = std::exchange(ByAction[action], &timer))
            replaced->m_IsRemoved = true;
    }

    Timer* Find(const Action& action) const {
        const auto entry = ByAction.find(action);
        return entry == ByAction.end() ? nullptr : entry->second;
    }

    // Owner-bound timers are left out, so `GetTimerByName` and `ResetTimer` don't reach them,
    // while `ClearTimer` does.
    Timer* FindPlain(const Action& action) const {
        Timer* timer = Find(action);
        return timer && !timer->m_IsOwnerBound ? timer : nullptr;
    }

    void Remove(Timer& timer) {
        // A timer that is already marked must not erase anything: its action may by now be the key
        // of its replacement.
        if (!std::exchange(timer.m_IsRemoved, true))
            ByAction.erase(timer.m_Delegate);
    }

    // A repeating timer that has used up its loops isn't over. It stays listed and idle, so that
    // `ResetTimer` can start it again.
    static bool IsOver(const Timer& timer) {
        if (timer.m_IsDelay && (timer.m_CurrentLoopsCount > 0 || (timer.m_Life.WasSet() && !timer.m_Life)))
            return true;
        return timer.m_IsRemoved || timer.ShouldClear() || (timer.m_Owner.WasSet() && !timer.m_Owner) ||
               (timer.m_IsOwnerBound && !timer.m_Owner.WasSet());
    }

    void Update(Timer& timer) {
        // Tells `Add` which timer's action is setting another one; it is reset even if the action
        // throws.
        Running = &timer;
        const ScopeExit ended([this] { Running = nullptr; });
        timer.UpdateTimer(Step);
    }

    void Pass(Timers& list) {
        bool anyOver = false;
        for (std::size_t i = 0; i < list.size(); ++i) { // callbacks append to the list
            // This refers to the timer, not to its place in the vector, so it stays valid when a
            // callback makes the list grow.
            Timer& timer = *list[i];
            if (!IsOver(timer))
                Update(timer);
            // Asked again because the action may have cleared its own timer or destroyed the
            // owner, and because a delay is over once it has fired.
            if (IsOver(timer)) {
                Remove(timer);
                anyOver = true;
            }
        }
        if (anyOver)
            Sweep(list);
    }

    /// Not inside `erase_if` itself, because what a closure holds may set timers as it goes.
    void Sweep(Timers& list) {
        // Moving leaves null pointers behind, which are then erased. The timers are destroyed
        // last, when the list is whole again and can take new ones.
        for (std::shared_ptr<Timer>& timer : list)
            if (timer->m_IsRemoved)
                Leaving.push_back(std::move(timer));
        std::erase(list, nullptr);
        Leaving.clear();
    }

    /// Keeps the timers close together, and lets a warm `SetTimer` allocate nothing.
    std::pmr::unsynchronized_pool_resource Memory;
    /// In the order of setting, as the next two are.
    Timers Plain;
    Timers OwnerBound;
    Timers Leaving;
    /// Every timer that isn't removed.
    std::pmr::unordered_map<Action, Timer*> ByAction{&Memory};
    /// Counts the frame steps.
    std::uint32_t Step = 0;
    /// Whose action may be running.
    const Timer* Running = nullptr;
    bool IsPaused = false;
};

void TimersManager::Describe(TypeBuilder<TimersManager>& type) {
    using Base = std::optional<TIME>;
    // Stands in where the caller gives no time base.
    static constexpr TIME Default = TIME::UNSCALED_DELTA_TIME;
    type.Base<IModule>()
        .Constant("FIXED_DELTA_TIME_BASE", FIXED_DELTA_TIME_BASE)
        .Static("SetTimer",
                [](float interval, Action action, Base time) { SetTimer(interval, action, time.value_or(Default)); })
        .Static("SetTimer", [](float interval, std::uint32_t loops, Action action,
                               Base time) { SetTimer(interval, loops, action, time.value_or(Default)); })
        .Static("SetTimer", [](Object* owner, float interval, Action action,
                               Base time) { SetTimer(owner, interval, action, time.value_or(Default)); })
        .Static("SetTimer", [](Object* owner, float interval, std::uint32_t loops, Action action,
                               Base time) { SetTimer(owner, interval, loops, action, time.value_or(Default)); })
        .Static("SetLoopableTimer", [](float interval, Action action,
                                       Base time) { SetLoopableTimer(interval, action, time.value_or(Default)); })
        .Static("SetLoopableTimer",
                [](Object* owner, float interval, Action action, Base time) {
                    SetLoopableTimer(owner, interval, action, time.value_or(Default));
                })
        .StaticProperty("Count", [] { return static_cast<int>(State::Get().ByAction.size()); }) // to find leaks
        .Static("ClearTimer", &ClearTimer)
        .Static("GetTimerByName", &GetTimerByName)
        .Static("ResetTimer", [](Action action) { ResetTimer(action); })
        .Static("ResetTimer", [](Action action, float interval) { ResetTimer(action, interval); })
        .Property("deltaTimeType", &TimersManager::deltaTimeType, &TimersManager::SetDeltaTimeType)
        .Property("deltaTime", &TimersManager::deltaTime)
        .Property("deltaFrameCount", &TimersManager::deltaFrameCount)
        .Property("totalFrameCount", &TimersManager::totalFrameCount);
}

void TimersManager::SetTimer(float interval, std::uint32_t loopsCount, const Action& action, TIME time) {
    State& state = State::Get();
    state.Add(state.Plain, interval, loopsCount, action, time);
}

void TimersManager::SetTimer(const Object* owner, float interval, std::uint32_t loopsCount, const Action& action,
                             TIME time) {
    State& state = State::Get();
    // With a null owner the timer is still added and replaces one with the same action, but the
    // next pass drops it before it can fire.
    if (Timer* timer = state.Add(state.OwnerBound, interval, loopsCount, action, time)) {
        timer->m_IsOwnerBound = true;
        timer->m_Owner = owner;
    }
}

DelayedCall TimersManager::Delay(float seconds, const Action& action, TIME time) {
    TARN_ASSERT(seconds > 0, seconds); // or it would never fire
    State& state = State::Get();
    DelayedCall call;
    // If the action is empty, the returned call refers to nothing and is never pending.
    if (Timer* timer = state.Add(state.Plain, seconds, 1, action, time)) {
        timer->m_IsDelay = true;
        call.m_Timer = timer;
    }
    return call;
}

DelayedCall TimersManager::Delay(const Object& owner, float seconds, const Action& action, TIME time) {
    const DelayedCall call = Delay(seconds, action, time);
    if (call.m_Timer)
        call.m_Timer->m_Life = &owner;
    return call;
}

// Bound twice: to the current life of the scene object and to the component itself. The delay is
// dropped when either ends, for instance when the component is destroyed and its object lives on.
DelayedCall TimersManager::Delay(const Component& owner, float seconds, const Action& action, TIME time) {
    const DelayedCall call = Delay(owner.GetObject(), seconds, action, time);
    if (call.m_Timer)
        call.m_Timer->m_Owner = &owner;
    return call;
}

bool DelayedCall::IsPending() const {
    // A removed timer can still exist until the sweep, so the handle alone isn't enough. Within
    // its own action a delay is no longer pending, as its loop has been counted by then.
    return m_Timer && !TimersManager::State::IsOver(*m_Timer);
}

void DelayedCall::Cancel() const {
    if (m_Timer)
        TimersManager::State::Get().Remove(*m_Timer);
}

void TimersManager::ClearTimer(const Action& action) {
    if (Timer* timer = State::Get().Find(action))
        State::Get().Remove(*timer);
}

std::shared_ptr<Timer> TimersManager::GetTimerByName(const Action& action) {
    Timer* timer = State::Get().FindPlain(action);
    // The result keeps the timer in memory after it has left its list, but nothing steps it any
    // more.
    return timer ? std::static_pointer_cast<Timer>(timer->shared_from_this()) : nullptr;
}

// A timer that has fired all of its 3 loops gets 3 more. The time it has collected isn't touched.
void TimersManager::ResetTimer(const Action& action) {
    if (Timer* timer = State::Get().FindPlain(action))
        timer->ResetActionLoopCount();
}

void TimersManager::ResetTimer(const Action& action, float interval) {
    // The collected time stays: with 2 s elapsed of 5, a new interval of 1 makes it fire in its
    // next counting step. An interval that isn't above 0 is ignored.
    if (Timer* timer = State::Get().FindPlain(action); timer && interval > 0)
        timer->ResetActionTimer(interval);
}

void TimersManager::ChangeAction(Timer& timer, const Action& action) {
    State& state = State::Get();
    // A timer that was removed or replaced only changes its action. Entering it would displace a
    // live timer with that action.
    if (state.Find(timer.m_Delegate) != &timer) {
        timer.m_Delegate = action;
        return;
    }
    // Must come before `Enter`, which would otherwise find this same timer under an unchanged
    // action and mark it as removed.
    state.ByAction.erase(timer.m_Delegate);
    state.Enter(timer, action);
}

void TimersManager::Execute(float) {
    State& state = State::Get();
    if (state.IsPaused)
        return;
    // Counted before the passes, so that timers set since the last step don't pass for ones born
    // in this one.
    ++state.Step;
    state.Pass(state.Plain);
    // What a plain timer adds to this list is visited in the same step; what these add to the
    // plain list waits for the next.
    state.Pass(state.OwnerBound);
    // Comes after the callbacks, which therefore still see the clocks of the previous step.
    UpdateTimes();
}

void TimersManager::Shut() {
    State& state = State::Get();
    // Owner-bound timers are kept and end with their owners. `Remove` only marks, so the list
    // doesn't change during the walk.
    for (const std::shared_ptr<Timer>& timer : state.Plain)
        state.Remove(*timer);
    // The state outlives the module, and a pause left on would hold up the next one.
    state.IsPaused = false;
}

void TimersManager::Pause(bool pause) {
    // Stops unscaled timers as well. The missed time isn't made up, because a step adds just the
    // delta of its own frame.
    State::Get().IsPaused = pause;
}

float TimersManager::deltaTime() const {
    return State::Get().IsPaused ? 0 : CurrentClock().DeltaTime;
}

void TimersManager::UpdateTimes() {
    m_Scaled.DeltaTime = Time::DeltaTime();
    m_Unscaled.DeltaTime = Time::UnscaledDeltaTime();
    // Both clocks advance whichever is selected. A frame twice as long as `FIXED_DELTA_TIME_BASE`
    // counts as 2.
    for (Clock* clock : {&m_Scaled, &m_Unscaled})
        clock->TotalFrameCount += clock->DeltaTime / FIXED_DELTA_TIME_BASE;
}

} // namespace LumoFramework
