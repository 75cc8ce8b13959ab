/*
 * Runs actions on other threads and hands actions back to the main thread, checking the limit of
 * running ones, the step in which queued ones run and the clock that delays use. Queued actions
 * wait until a LoomManager executes a step.
 */
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "framework/threads/LoomManager.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>

#include <future>

using namespace Engine;
using namespace LumoFramework;
using namespace std::chrono_literals;

namespace {

TEST(Loom, TheNinthCallerWaitsUntilAnActionEndsAlsoByFailing) {
    std::promise<void> started[LoomManager::m_MaxThreads + 1], open;
    const std::shared_future<void> gate = open.get_future();
    const auto run = [&](int i) {
        // A promise cannot be copied, so a shared pointer carries it; gate is captured by value
        // because an action may outlive the test.
        LoomManager::RunAsync([began = std::make_shared<std::promise<void>>(std::move(started[i])), gate] {
            began->set_value();
            gate.wait();
            throw std::runtime_error("dropped");
        });
    };
    std::vector<std::future<void>> running;
    for (auto& promise : started)
        running.push_back(promise.get_future());
    for (int i = 0; i < 8; ++i)
        run(i);
    // All eight must have begun before a ninth caller says anything about the limit.
    for (int i = 0; i < 8; ++i)
        ASSERT_EQ(running[i].wait_for(20s), std::future_status::ready) << i;

    // RunAsync blocks its caller, hence the extra thread. The places come free although the
    // actions end by throwing.
    const auto ninth = std::async(std::launch::async, run, 8);
    EXPECT_EQ(ninth.wait_for(50ms), std::future_status::timeout);
    open.set_value();
    EXPECT_EQ(running[8].wait_for(20s), std::future_status::ready);
}

TEST(Loom, QueuedActionsRunInTheNextStepDespiteOneThatFails) {
    const LogCapture log;
    LoomManager loom;
    std::string trace;
    std::thread([&] {
        LoomManager::QueueOnMainThread([&] {
            LoomManager::QueueOnMainThread([&] { trace += 'b'; });
            throw std::runtime_error("no");
        });
        LoomManager::QueueOnMainThread({});
        LoomManager::QueueOnMainThread([] { throw 1; });
        LoomManager::QueueOnMainThread([&] { trace += 'a'; });
    }).join();
    // b was queued during this step and waits for the next. The empty action is skipped, and
    // neither exception keeps a from running.
    loom.Execute(0);
    EXPECT_EQ(trace, "a");
    loom.Execute(0);
    EXPECT_EQ(trace, "ab");
    EXPECT_THAT(log.Errors(), testing::ElementsAre("no", testing::HasSubstr("no exception")));
}

TEST(Loom, ADelayCountsScaledTime) {
    LoomManager loom;
    int runs = 0;
    const auto runsAfter = [&](float seconds, float scale) {
        Time::SetTimeScale(scale);
        Loop::Frames(1, seconds);
        loom.Execute(0);
        return runs;
    };
    // With the clock at 10, a delay counted from zero would be over at once. The 5 seconds at
    // scale 0 add nothing; 1.5 and 0.5 make 2, and reaching it is enough.
    Loop::Frames(1, 10);
    LoomManager::QueueOnMainThread([&] { ++runs; }, 2);
    EXPECT_EQ(runsAfter(5, 0), 0);
    EXPECT_EQ(runsAfter(1.5f, 1), 0);
    EXPECT_EQ(runsAfter(0.5f, 1), 1);
    EXPECT_EQ(runsAfter(5, 1), 1);
}

} // namespace
