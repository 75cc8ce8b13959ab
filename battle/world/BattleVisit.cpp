/*
 * Ties timers and panels to the visit during which they were asked for. `Delay` hands the timer a
 * bound action, while `ShowUI` keeps a ticket and lets it choose the closing action.
 */
#include "battle/world/BattleVisit.h"

#include "framework/timers/TimersManager.h"

using namespace Engine;
using namespace LumoFramework;

DelayedCall BattleVisit::Delay(float seconds, const Action& action, TIME time) {
    return TimersManager::Delay(seconds, Bind(action), time);
}

void BattleVisit::ShowUI(std::string_view uiName, ValueList objs, Action whenClosed, Action whenLeft,
                         UIOpenType openType) {
    const Ticket visit = Current();
    const Action end = [=] { visit ? whenClosed() : whenLeft(); };
    const auto whenOpen = [=](UIBase* panel) {
        if (!panel)
            return end();
        // Added before the late `Close`, so that closing the panel still runs `end`, which then
        // takes `whenLeft`.
        panel->AddCloseCallback(end);
        if (!visit)
            panel->Close(/*recoveryLast=*/true);
    };
    UIManager::ShowUIThen(uiName, openType, whenOpen, std::move(objs));
}
