#pragma once

#include "engine/scene/Component.h"

#include <coroutine>
#include <utility>

namespace Engine {

/// A function that can wait for the next frame:
///
///     Routine Door::Open() { while (!IsOpen()) { Turn(); co_await NextFrame{}; } }
///     StartRoutine(*this, Open());
///
/// It takes its parameters by value, and is no lambda with captures: those would be gone when it goes on.
class [[nodiscard]] Routine {
public:
    struct promise_type {
        Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { throw; }
    };

    Routine(Routine&& other) noexcept : m_Frame(std::exchange(other.m_Frame, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(m_Frame, other.m_Frame);
        return *this;
    }
    ~Routine() {
        if (m_Frame)
            m_Frame.destroy();
    }

    /// Runs it up to its next wait; false when it has ended. An exception ends it and is logged.
    bool Resume(const Object* context);

private:
    using Frame = std::coroutine_handle<promise_type>;
    explicit Routine(Frame frame) : m_Frame(frame) {}

    Frame m_Frame;
};

using NextFrame = std::suspend_always;

/// Runs the routine at once up to its first wait, then once in each later frame, after the frame steps. It ends early
/// when `owner` is destroyed, or its object is inactive or in another life when its turn comes.
void StartRoutine(Component& owner, Routine routine);
void StopRoutines(const Component& owner);

/// Calls the described method of `target` after `seconds` of scaled time, in a later frame, unless its life is over by
/// then. Throws when there is no such method.
void CallLater(Component& target, std::string_view method, float seconds);
/// Drops the calls of `CallLater` that still wait for `target`.
void CancelLaterCalls(const Component& target);

} // namespace Engine
