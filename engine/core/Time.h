#pragma once

#include <algorithm>
#include <chrono>
#include <cstdint>

namespace Engine {

/// The clocks, in seconds. All but the wall clock advance only with the loop (Loop.h), so runs can be repeated.
class Time {
public:
    static constexpr float FixedDeltaTime = 0.02f;

    /// This frame's length times the time scale; inside a fixed step, the step's length.
    static float DeltaTime() { return s_InFixedStep ? FixedDeltaTime : s_DeltaTime; }
    static float UnscaledDeltaTime() { return s_UnscaledDeltaTime; }
    /// The frame takes no time, as all those of a minimised window. A pause only stops the scaled clocks.
    static bool StandsStill() { return s_UnscaledDeltaTime == 0; }
    /// The sum of the scaled frame times; inside a fixed step that of the steps, so that the simulation doesn't depend
    /// on how the frames fall. Keep such a moment as a `double`: within half an hour a `float` gets too coarse for
    /// rules that count steps.
    static double GameTime() { return s_InFixedStep ? s_FixedTime : s_GameTime; }
    /// The sum of the unscaled frame times.
    static float RealTime() { return static_cast<float>(s_RealTime); }
    /// The number of the running frame, or between frames of the last one; 0 before the first.
    static std::int64_t FrameCount() { return s_FrameCount; }

    static float TimeScale() { return s_TimeScale; }
    /// 0 pauses the game; the scale is kept between 0 and 100.
    static void SetTimeScale(float scale) { s_TimeScale = scale > 0 ? std::min(scale, 100.0f) : 0; }

    /// The wall clock: time since 1970-01-01 00:00 UTC.
    static std::chrono::milliseconds UtcNow();
    /// `UtcNow` moved by the time zone's present offset: what the clock on the wall shows.
    static std::chrono::milliseconds LocalNow();
    /// Local time minus UTC, at a moment given in UTC.
    static std::chrono::seconds UtcOffset(std::chrono::milliseconds at = UtcNow());

private:
    friend class Loop;

    static inline float s_DeltaTime = 0;
    static inline float s_UnscaledDeltaTime = 0;
    static inline float s_TimeScale = 1;
    static inline double s_GameTime = 0;
    static inline double s_FixedTime = 0;
    static inline double s_RealTime = 0;
    static inline std::int64_t s_FrameCount = 0;
    static inline bool s_InFixedStep = false;
};

/// Whether a time that is counted in fixed steps is over. Their rounding doesn't count, so that a second lasts 50 steps
/// and not 51.
constexpr bool IsTimeUp(float secondsLeft) {
    return secondsLeft <= 0.0002f;
}

} // namespace Engine
