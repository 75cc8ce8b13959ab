#include "battle/flow/BattleFlow.h"

#include "battle/flow/BattleCommand.h"
#include "battle/modes/HookManager.h"
#include "battle/modes/OpenBoxCopyManager.h"
#include "battle/state/BattleManager.h"
#include "battle/world/BattleVisit.h"
#include "framework/ui/UIManager.h"

using namespace LumoFramework;

void BattleFlow::Enter() {
    Leave();
    UIManager::GiveUpOpening(); // a screen from home that loads late would open over the battle
    InjectorFactory::Get<OpenBoxCopyManager>().ClearData();
    Battle().BeginBattle();
}

void BattleFlow::Leave() {
    Battle().EndBattle();
    BattleVisit::End();
    BattleCommand::AbandonAll();
    // The idle mode shows the home screen before it unloads. Later, that would take away what the next battle needs.
    if (auto& hook = InjectorFactory::Get<HookManager>(); hook.isClearPending)
        hook.Unload();
}
