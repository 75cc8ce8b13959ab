/*
 * Ties whatever a battle step waits for to one run of that step. Each wait puts the command on a
 * shared list, and `Release` takes it off and voids the closures of that run. When the battle is
 * left, `AbandonAll` ends every listed command and gives back the pause it holds.
 */
#include "battle/flow/BattleCommand.h"

#include "battle/world/BattleVisit.h"
#include "battle/world/GameLogic.h"
#include "engine/core/Assert.h"
#include "engine/core/Immortal.h"
#include "framework/pools/SpawnFromPool.h"
#include "framework/timers/TimersManager.h"

#include <algorithm>
#include <limits>

using namespace Engine;
using namespace LumoFramework;

namespace {

// A type of its own, so that `Immortal` keeps a separate instance for this list.
struct WaitingCommands : std::vector<Handle<BattleCommand>> {};

WaitingCommands& Waiting() {
    return Immortal<WaitingCommands>();
}

} // namespace

void BattleCommand::AbandonAll() {
    // The list is emptied first, because `Abandon` erases from it through `Release`, which would
    // upset a loop over the list itself. A command may also be gone before its turn, hence the
    // check.
    for (const Handle<BattleCommand>& command : std::exchange(Waiting(), {}))
        if (command)
            command->Abandon();
}

void BattleCommand::Release() {
    TARN_ASSERT(!m_HoldsPause, this); // or the game would stay paused
    // From here on, callbacks of the finished run no longer do anything, even if the command is
    // executed again.
    BeginNewLife();
    std::erase(Waiting(), Handle<BattleCommand>(this));
    MvcCommand::Release();
}

void BattleCommand::Abandon() {
    // Must come before `Release`, which asserts that no pause is held.
    GiveBackPause();
    SetSequenceId(std::numeric_limits<int>::max()); // as if it were the last
    Release();
}

// A command with several waits is listed once, so it is abandoned once.
void BattleCommand::NoteWaiting() {
    if (std::ranges::find(Waiting(), Handle<BattleCommand>(this)) == Waiting().end())
        Waiting().emplace_back(this);
}

void BattleCommand::Wait(float seconds, const Action& then, TIME time) {
    // Zero and negative times become the smallest normal positive float, so the timer never gets a
    // delay of 0.
    TimersManager::Delay(std::max(seconds, std::numeric_limits<float>::min()), InThisRun(then), time);
}

void BattleCommand::ReleaseAfter(float seconds, TIME time) {
    Wait(seconds, {this, &BattleCommand::Release}, time);
}

void BattleCommand::ShowAndWait(std::string_view uiName, ValueList objs, const Action& then) {
    BattleVisit::ShowUI(uiName, std::move(objs), InThisRun(then));
}

// Bound to the visit and not to a run, so the answer still comes after the command has been
// released. A panel that opens once the visit is over is closed again.
void BattleCommand::ShowThen(std::string_view uiName, ValueList objs, const Callback<void(UIBase*)>& whenOpen) {
    const auto answer = [visit = BattleVisit::Current(), whenOpen](UIBase* panel) {
        if (visit)
            whenOpen(panel);
        else
            UIManager::CloseUI(panel, /*recoveryLast=*/true);
    };
    UIManager::ShowUIThen(uiName, UIOpenType::Stack, answer, std::move(objs));
}

void BattleCommand::Spawn(std::string_view assetName, Transform* parent, Vec3 position,
                          const SpawnCallback& onArrival) {
    // Called directly, as the pool gets a life handle here and not a closure from `InThisRun`.
    NoteWaiting();
    SpawnFromPool({.Name = assetName, .Parent = parent, .Position = position}, LifeHandle(this), onArrival);
}

void BattleCommand::TakePause() {
    TARN_ASSERT(!m_HoldsPause, this);
    m_HoldsPause = true;
    GameLogic::SetPause(true);
}

// Clears only the flag: the game stays paused, and the command can now be released.
void BattleCommand::HandOverPause() {
    TARN_ASSERT(m_HoldsPause, this);
    m_HoldsPause = false;
}

// The exchange makes a second call harmless, and a command that holds no pause changes nothing.
void BattleCommand::GiveBackPause() {
    if (std::exchange(m_HoldsPause, false))
        GameLogic::SetPause(false);
}
