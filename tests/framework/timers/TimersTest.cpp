/*
 * Runs timers frame by frame and compares what fired with a text that has a dot for each frame.
 * Timers are replaced, reset and cleared by their action, so an Action needed again is kept in a
 * variable. Elapsed time comes from the loop and not from the argument of Execute, which is 0
 * throughout.
 */
#include "engine/core/Loop.h"
#include "engine/scene/SceneObject.h"
#include "framework/timers/TimersManager.h"
#include "tests/support/Allocations.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

struct Timers : testing::Test {
    Action Say(char letter) {
        return [this, letter] { Trace += letter; };
    }
    /// What fired in so many frames, with a "." after each frame.
    std::string Run(int frames, float seconds = 0.125f) {
        for (int i = 0; i < frames; ++i) {
            Loop::Frames(1, seconds);
            Module.Execute(0);
            Trace += '.';
        }
        return std::exchange(Trace, {});
    }

    TimersManager Module;
    std::string Trace;
    const Action A = Say('a'), B = Say('b');
};

TEST_F(Timers, TheFrameAfterTheSettingAddsNothingAndTheIntervalMustBeExceeded) {
    Loop::Frames(1, 0.125f);
    TimersManager::SetTimer(0.25f, A);
    // This first Execute only starts the count. Then come 0.125, 0.25, which does not exceed the
    // interval, and 0.375, which fires in the third frame.
    Module.Execute(0);
    EXPECT_EQ(Run(5), "..a...");
}

TEST_F(Timers, FireTheirCountAtMostOnceAFrame) {
    const std::pair<std::uint32_t, const char*> cases[] = {
        {0, ".a...."}, {2, ".a.a..."}, {Timer::INFINITE, ".a.a.a.a."}};
    // A count of 0 still fires once. 0.125 seconds hold twelve intervals of 0.01, yet a frame
    // fires only once.
    for (const auto& [loops, expected] : cases) {
        TimersManager::SetTimer(0.01f, loops, A);
        EXPECT_EQ(Run(5), expected) << loops;
    }
}

TEST_F(Timers, ASettingReplacesOneOfEitherKindUnlessItIsInvalid) {
    TimersManager::SetTimer(&Module, 0.2f, A);
    EXPECT_EQ(Run(2), "..");
    EXPECT_EQ(TimersManager::GetTimerByName(A), nullptr);
    // Replaces the owner-bound one, which would have fired in the next frame. The invalid
    // intervals then leave the new timer as it is.
    TimersManager::SetTimer(0.2f, A);
    for (const float interval : {0.0f, -1.0f, std::nanf("")})
        TimersManager::SetTimer(interval, A);
    EXPECT_EQ(Run(4), "..a..");
}

TEST_F(Timers, AnExhaustedOneStaysAndCanBeReset) {
    TimersManager::SetTimer(0.1f, A);
    EXPECT_EQ(Run(3), ".a..");
    // A used-up timer stays in the list with a count of 0, so the resets can find it and it fires
    // once more.
    EXPECT_EQ(TimersManager::GetTimerByName(A)->RemainingLoopsCount(), 0u);
    TimersManager::ResetTimer(A, 0.2f);
    TimersManager::ResetTimer(A, 0);
    TimersManager::ResetTimer(A);
    EXPECT_EQ(Run(3), ".a..");
}

TEST_F(Timers, TheTimeScaleStopsOnlyScaledOnesAndThePauseAll) {
    TimersManager::SetLoopableTimer(0.1f, A, TIME::DELTA_TIME);
    TimersManager::SetLoopableTimer(0.1f, B);
    Time::SetTimeScale(0);
    EXPECT_EQ(Run(2), ".b.");
    // 0.125 seconds are 7.5 frames at 60 a second. The total of 15 leaves out the two paused
    // frames, and by scaled time only the last frame counts, hence 7.5 again.
    EXPECT_FLOAT_EQ(Module.deltaFrameCount(), 7.5f);

    Time::SetTimeScale(1);
    Module.Pause(true);
    EXPECT_EQ(Run(2), "..");
    EXPECT_EQ(Module.deltaTime(), 0);
    EXPECT_FLOAT_EQ(Module.totalFrameCount(), 15);

    Module.Pause(false);
    TimersManager::GetTimerByName(B)->SetPaused(true);
    EXPECT_EQ(Run(1), "a.");
    Module.SetDeltaTimeType(TIME::DELTA_TIME);
    EXPECT_FLOAT_EQ(Module.totalFrameCount(), 7.5f);
}

TEST_F(Timers, OwnerBoundOnesRunLastAndGoWithTheirOwner) {
    SceneObject& owner = SceneObject::Create("Owner");
    TimersManager::SetLoopableTimer(&owner, 0.1f, A);
    TimersManager::SetLoopableTimer(nullptr, 0.1f, Say('x'));
    TimersManager::SetLoopableTimer(0.1f, B);
    // b comes before a although it was set later, and a null owner sets no timer. Shut clears only
    // the unbound ones.
    EXPECT_EQ(Run(2), ".ba.");
    Module.Shut();
    EXPECT_EQ(Run(1), "a.");
    owner.DestroyNow();
    EXPECT_EQ(Run(1), ".");
}

TEST_F(Timers, ClearingDuringThePassDelaysNoOther) {
    const Action clears = [&] {
        TimersManager::ClearTimer(A);
        TimersManager::ClearTimer(B);
    };
    for (const Action& action : {A, clears, Say('c'), B, Say('d')})
        TimersManager::SetLoopableTimer(0.1f, action);
    // clears removes one timer before it and one after; c, next in line, must not be skipped for
    // it.
    EXPECT_EQ(Run(3), ".acd.cd.");
}

TEST_F(Timers, WhatATimerSetsFiresInTheSameStepWhenTheFrameIsLongEnough) {
    SceneObject& owner = SceneObject::Create("Owner");
    TimersManager::SetTimer(0.1f, [&] {
        TimersManager::SetTimer(&owner, 0.1f, Say('c'));
        TimersManager::SetTimer(0.25f, Say('d'));
        TimersManager::SetTimer(0.1f, B);
    });
    // 0.125 exceeds 0.1, so b and c fire in the step that sets them. For d that step does not
    // count: 0.125, 0.25 and 0.375 follow, the last in frame 5.
    EXPECT_EQ(Run(6), ".bc...d..");
}

TEST_F(Timers, OneThatSetsItselfAgainFiresOnceInALongFrame) {
    Action again;
    again = [&] {
        Trace += 'a';
        // The limit makes the run end with a wrong trace, and not go on forever, should the timer
        // fire anew within one step.
        if (Trace.size() < 100)
            TimersManager::SetTimer(0.1f, again);
    };
    TimersManager::SetTimer(0.1f, again);
    EXPECT_EQ(Run(3, 1), ".a.a.");
}

TEST_F(Timers, OneCanTakeItsActionFromAnEvent) {
    TimersManager::SetTimer(0.1f, A);
    const std::shared_ptr<Timer> timer = TimersManager::GetTimerByName(A);
    timer->m_InfiniteLoops = true;
    timer->m_Event = std::make_shared<Event<>>();
    timer->m_Event->Add(B);
    // From here the event's listener fires in place of a, and the timer is cleared by this new
    // delegate.
    timer->UpdateActionFromEvent();
    EXPECT_EQ(timer->Duration(), 4294967296.0f);
    EXPECT_EQ(Run(3), ".b.b.");
    TimersManager::ClearTimer(timer->Delegate());
    EXPECT_EQ(Run(1), ".");
}

TEST_F(Timers, RunningAndSettingAllocateNothingOnceWarm) {
    int fired = 0;
    for (int i = 0; i < 10000; ++i)
        TimersManager::SetLoopableTimer(0.1f, [&fired] { ++fired; });
    const auto frame = [&] {
        // Set anew in each frame, so it does not come to fire. Of the three frames the first fires
        // none of the others, the next two 10000 each.
        TimersManager::SetTimer(1, A);
        Run(1);
    };
    frame();
    frame();
    EXPECT_EQ(AllocationsOf(frame), 0u);
    EXPECT_EQ(fired, 20000);
}

TEST_F(Timers, ADelayFiresOnceAndLeavesUnlessItIsCancelledOrItsOwnersLifeEnds) {
    const DelayedCall plain = TimersManager::Delay(0.01f, A);
    EXPECT_TRUE(plain.IsPending());
    EXPECT_EQ(Run(3), ".a..");
    EXPECT_FALSE(plain.IsPending());
    EXPECT_EQ(TimersManager::GetTimerByName(A), nullptr);

    SceneObject& owner = SceneObject::Create("Pooled");
    TimersManager::Delay(0.01f, A).Cancel();
    TimersManager::Delay(owner.GetTransform(), 0.01f, B);
    owner.EndLife();
    // The owner lives again, but b belonged to its former life and is gone.
    owner.BeginNewLife();
    TimersManager::Delay(owner.GetTransform(), 0.01f, Say('c'));
    EXPECT_EQ(Run(3), ".c..");
}

} // namespace
