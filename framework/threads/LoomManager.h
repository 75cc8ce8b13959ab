#pragma once

#include "engine/core/Callback.h"
#include "framework/core/IModule.h"

namespace LumoFramework {

/// The module that runs work in the background and hands work to the main thread. Both operations are for any thread;
/// there, give them plain closures, because a callback with an `Engine::Object` as its owner is for the main thread.
class LoomManager : public IModule {
public:
    /// The most background actions that run at once.
    static constexpr int m_MaxThreads = 8;

    /// Blocks while all places are taken. What the action throws is dropped.
    static void RunAsync(Engine::Action a);
    /// Runs it in the next frame step, or in the first one after `time` seconds of scaled time. What it throws is
    /// logged.
    static void QueueOnMainThread(Engine::Action action, float time = 0);

    void Execute(float deltaTime) override;
};

} // namespace LumoFramework
