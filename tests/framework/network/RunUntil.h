#pragma once

#include "engine/core/Loop.h"

#include <chrono>
#include <thread>

/// Runs frames until `condition` holds, for at most ten seconds. No game time passes in them, so a slow machine
/// changes nothing.
template <class Condition>
[[nodiscard]] bool RunUntil(Condition condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end)
            return false;
        std::this_thread::sleep_for(std::chrono::microseconds(500));
        Engine::Loop::Frames(1, 0);
    }
    return true;
}

/// Lets `seconds` of game time pass, in frames of a quarter second.
inline void RunFor(float seconds) {
    Engine::Loop::Frames(static_cast<int>(seconds * 4), 0.25f);
}
