/*
 * Drives the program by running lists of work, one for each phase, in the order of the `Phase`
 * values. `Advance` first updates the clocks, then runs as many fixed steps as the scaled time
 * pays for, then the rendered phases once. Time too short for a step is carried over to the next
 * `Advance`. `Frames` and `FixedSteps` run one half each and leave that remainder alone.
 */
#include "engine/core/Loop.h"

#include "engine/core/Assert.h"
#include "engine/core/Immortal.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"

#include <vector>

namespace Engine {

namespace {

struct State {
    std::vector<Action> Work[static_cast<int>(Phase::Count)];
    /// Scaled time that no fixed step has used yet.
    double Unstepped = 0;
};

// Both ends are included. A failing piece of work is logged and the next one still runs.
void RunPhases(Phase first, Phase last) {
    for (int phase = static_cast<int>(first); phase <= static_cast<int>(last); ++phase) {
        const std::vector<Action>& work = Immortal<State>().Work[phase];
        for (std::size_t i = 0; i < work.size(); ++i) // may grow meanwhile
            Log::Guard(work[i]);
    }
}

} // namespace

void Loop::Add(Phase phase, Action work) {
    Immortal<State>().Work[static_cast<int>(phase)].push_back(std::move(work));
}

void Loop::BeginFrame(float seconds) {
    // A frame can't begin from within a fixed step, nor can time run backwards.
    TARN_ASSERT(seconds >= 0 && !Time::s_InFixedStep, seconds);
    ++Time::s_FrameCount;
    Time::s_UnscaledDeltaTime = seconds;
    Time::s_DeltaTime = seconds * Time::s_TimeScale;
    Time::s_RealTime += seconds;
    Time::s_GameTime += Time::s_DeltaTime;
}

void Loop::Advance(float seconds) {
    BeginFrame(seconds);
    // Without the slack, rounding would make a frame of 0.06 s two steps long.
    constexpr double Slack = 1e-6;
    double& unstepped = Immortal<State>().Unstepped;
    // At 1/60 s a frame and steps of 0.02 s, the first frame runs no step, the second runs one and
    // keeps about 0.0133 s. The time scale is read again before each step, so a step that sets it
    // to 0 stops those still due.
    for (unstepped += Time::s_DeltaTime; unstepped + Slack >= Time::FixedDeltaTime && Time::s_TimeScale > 0;
         unstepped -= Time::FixedDeltaTime)
        FixedSteps();
    RunPhases(Phase::Loading, Phase::Draw);
}

void Loop::FixedSteps(int count) {
    TARN_ASSERT(!Time::s_InFixedStep);
    Time::s_InFixedStep = true;
    for (int i = 0; i < count; ++i) {
        // Moves first, so the step's work sees the time at the end of the step.
        Time::s_FixedTime += Time::FixedDeltaTime;
        RunPhases(Phase::FixedStep, Phase::Contacts);
    }
    Time::s_InFixedStep = false;
}

void Loop::Frames(int count, float seconds) {
    for (int i = 0; i < count; ++i) {
        BeginFrame(seconds);
        RunPhases(Phase::Loading, Phase::Draw);
    }
}

} // namespace Engine
