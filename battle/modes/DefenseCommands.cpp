/*
 * Runs the start, the clock stop and the end of a defense battle through tips, timers and signals.
 */
#include "battle/modes/DefenseCommands.h"

#include "battle/flow/BattleTips.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/BattleVisit.h"
#include "framework/commands/CommandChannel.h"
#include "framework/util/ViewConst.h"

using namespace LumoFramework;

void DefenseBattleSkillSelectCommand::Execute() {
    Prepare();
    BattleTips::Show(BattleTips::Defense);
    // The skill choice opens three seconds after the first tip: two for that one, one for the
    // next.
    Wait(2, [this] {
        BattleTips::Show(BattleTips::ChooseSkill);
        Wait(1, [this] { SelectSkill(); });
    });
}

void DefenseBattleStopTimeommand::Act() {
    Battle().ClearRoundTimer();
    // With no trial time left, no count-down needs stopping.
    if (Battle().TrialTimeLeft() > 0)
        Post<TrialStopTimeSignal>();
}

void DefenseBattleFinishedCommand::Execute() {
    BattleVisit::ShowUI(ViewConst::prefab_UIGameTipsTextDialog, {BattleTips::BattleOver});
    ClearFieldSoon();
}
