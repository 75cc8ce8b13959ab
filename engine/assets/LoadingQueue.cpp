/*
 * Collects work and runs it in the loading phase, which the queue joins when it is constructed.
 */
#include "engine/assets/LoadingQueue.h"

#include "engine/core/Immortal.h"
#include "engine/core/Log.h"
#include "engine/core/Loop.h"

#include <utility>
#include <vector>

namespace Engine {

namespace {

struct LoadingQueue {
    LoadingQueue() { Loop::Add(Phase::Loading, {this, &LoadingQueue::Run}); }

    void Run() {
        // Swapped out first, so that work queued by this work waits for the next phase.
        for (const Action& work : std::exchange(Waiting, {}))
            Log::Guard(work);
    }

    std::vector<Action> Waiting;
};

} // namespace

void QueueLoading(Action work) {
    Immortal<LoadingQueue>().Waiting.push_back(std::move(work));
}

} // namespace Engine
