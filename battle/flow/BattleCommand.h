#pragma once

#include "engine/core/Assert.h"
#include "engine/scene/Transform.h"
#include "framework/commands/CommonSignals.h"
#include "framework/timers/Timer.h"
#include "framework/ui/UIBase.h"
#include "shell/game/MvcCommand.h"

/// A step that waits for nothing: it releases by itself.
class InstantCommand : public MvcCommand {
public:
    void Execute() final {
        Act();
        TARN_ASSERT(!bRetain(), this); // or its sequence would end here
        Release();
    }

protected:
    virtual void Act() = 0;
};

/// A step of one of the battle's sequences. What it waits for through the functions here belongs to one run of it: when
/// the battle is left meanwhile, its sequence ends there and the pause count that it holds is given back.
class BattleCommand : public MvcCommand {
public:
    /// Ends the sequence of every command that is waiting.
    static void AbandonAll();

    /// Ends this run, and with it the command's present life.
    void Release() override;

protected:
    using TIME = LumoFramework::TIME;

    /// A closure that runs `work` only until this run of the command is over.
    template <class Work>
    auto InThisRun(Work work) {
        NoteWaiting();
        return Engine::InThisLife(*this, std::move(work));
    }

    /// Always goes on in a later frame, also for 0 seconds.
    void Wait(float seconds, const Engine::Action& then, TIME time = TIME::UNSCALED_DELTA_TIME);
    void ReleaseAfter(float seconds, TIME time = TIME::UNSCALED_DELTA_TIME);
    /// Stacks a panel and goes on when it has closed, or when it turns out that there is none.
    void ShowAndWait(std::string_view uiName, Engine::ValueList objs, const Engine::Action& then);
    /// Stacks a panel. `whenOpen`, which gets null when there is none, runs unless the battle is left first.
    static void ShowThen(std::string_view uiName, Engine::ValueList objs,
                         const Engine::Callback<void(LumoFramework::UIBase*)>& whenOpen);
    /// Asks the pool for an instance. One that arrives after this run goes back; `onArrival` gets null for a template
    /// that is missing.
    void Spawn(std::string_view assetName, Engine::Transform* parent, Engine::Vec3 position,
               const LumoFramework::SpawnCallback& onArrival);

    // One count of the pause.
    void TakePause();
    void GiveBackPause();
    /// From now on it is somebody else's to give back.
    void HandOverPause();

    /// Ends its sequence here.
    void Abandon();

private:
    void NoteWaiting();

    bool m_HoldsPause = false;
};
