/*
 * Steps a task pool and compares the order of starts, updates and stops with a text. A plus marks
 * a start, a minus a stop and a blank an update, each with the task's id.
 */
#include "framework/threads/TaskPool.h"
#include "engine/core/Callback.h"

#include <gtest/gtest.h>

using namespace LumoFramework;

namespace {

std::string trace;

struct Job : Engine::Object, ITask, IReference {
    void Start() override { trace += '+' + std::to_string(TransactionId()); }
    void Stop() override { trace += '-' + std::to_string(TransactionId()); }
    void Update(float) override {
        trace += ' ' + std::to_string(TransactionId());
        OnUpdate();
    }
    // Keeps a reused job from running an old callback.
    void Clear() override { OnUpdate = {}; }

    Engine::Action OnUpdate;
};

struct Tasks : testing::Test {
    Tasks() {
        // Jobs[i] gets the id i + 1.
        for (int i = 0; i < 7; ++i)
            Jobs.push_back(Pool.GenerateTask());
    }
    std::string Step() {
        Pool.Update(0);
        return std::exchange(trace, {});
    }

    TaskPool<Job> Pool;
    std::vector<std::shared_ptr<Job>> Jobs;
};

TEST_F(Tasks, OneStartsInEachStepWhileAPlaceIsFree) {
    for (const char* expected : {"+1 1", "+2 1 2", "+3 1 2 3", "+4 1 2 3 4", "+5 1 2 3 4 5", " 1 2 3 4 5"})
        EXPECT_EQ(Step(), expected);
    Pool.RemoveTask(Jobs[1]);
    Pool.RemoveTask(Jobs[5]);
    // 2 was running and is stopped; 6 was waiting and leaves without a stop, so 7 gets the free
    // place.
    EXPECT_EQ(Step(), "-2+7 1 3 4 5 7");
}

TEST_F(Tasks, ThePassEndsAtOneThatRemovesItselfButNotAtOneThatRemovesAnother) {
    for (int i = 0; i < 4; ++i)
        Step();
    Pool.SetMaxTasks(0);
    Jobs[1]->OnUpdate = [&] { Pool.RemoveTask(Jobs[0]); };
    Jobs[2]->OnUpdate = [&] { Pool.RemoveTask(Jobs[2]); };
    // 3 removes itself, so 4 misses this pass. A limit of 0 keeps 5 from starting but stops none
    // that run.
    EXPECT_EQ(Step(), " 1 2-1 3-3");
    EXPECT_EQ(Step(), " 2 4");
}

TEST_F(Tasks, ClearingStopsTheRunningOnesAndIdsGoOn) {
    Step();
    Pool.ClearAllTask();
    EXPECT_EQ(Step(), "-1");
    // The instance comes back from the pool, but its old id 7 is not used again.
    EXPECT_EQ(Pool.GenerateTask(), Jobs[6]);
    EXPECT_EQ(Jobs[6]->TransactionId(), 8);
}

} // namespace
