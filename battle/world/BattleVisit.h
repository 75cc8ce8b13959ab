#pragma once

#include "engine/core/Epoch.h"
#include "framework/timers/Timer.h"
#include "framework/ui/UIManager.h"

/// The player's stay in one battle, or in the idle mode: from its entry until it is left or the run is forgotten. What
/// waits for a timer, a panel or a spawn binds itself to the visit, so that nothing of a battle that was left happens
/// over the home screen or in the next one.
///
///     BattleVisit::Delay(0.5f, [] { OpenTheDoor(); });
///     SpawnFromPool({.Name = name, .Position = at}, BattleVisit::Current(), [](Transform& instance) { ... });
class BattleVisit {
public:
    /// True until the present visit ends.
    static Engine::Ticket Current() { return &s_Visit; }
    /// Called by the battle's flow alone.
    static void End() { s_Visit.End(); }

    /// A closure that runs `work` only during the present visit.
    template <class Work>
    static auto Bind(Work work) {
        return Engine::InThisLife(s_Visit, std::move(work));
    }

    /// `TimersManager::Delay` for the present visit.
    static LumoFramework::DelayedCall Delay(float seconds, const Engine::Action& action,
                                            LumoFramework::TIME time = LumoFramework::TIME::UNSCALED_DELTA_TIME);

    /// Opens a panel for the present visit: one that is still loading when the battle is left closes as it appears.
    /// `whenClosed` runs exactly once if the visit lasts (see `UIManager::ShowUIUntilClosed`). `whenLeft` takes its
    /// place if it doesn't: there the opener gives back a pause count that it holds.
    static void ShowUI(std::string_view uiName, Engine::ValueList objs = {}, Engine::Action whenClosed = {},
                       Engine::Action whenLeft = {},
                       LumoFramework::UIOpenType openType = LumoFramework::UIOpenType::Stack);

private:
    static inline Engine::Epoch s_Visit;
};
