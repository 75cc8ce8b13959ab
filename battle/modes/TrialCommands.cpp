/*
 * Runs the opening and the closing of a trial as chains of tips under a pause. The opening shows
 * the tip for the kind of trial, then a second one, and ends in the skill choice, whose panel
 * takes the pause over; the closing holds the pause just while its one tip is open. Both commands
 * call `Release` in the last step of their chain, not when `Execute` returns.
 */
#include "battle/modes/TrialCommands.h"

#include "battle/flow/BattleTips.h"
#include "battle/flow/CurrentLevel.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameLogic.h"
#include "framework/commands/CommandChannel.h"
#include "framework/util/ViewConst.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// Types other than equipment and tank get the coin tip.
int TipOf(StageType trial) {
    switch (trial) {
    case StageType::DungeonEquipment: return BattleTips::EquipmentTrial;
    case StageType::DungeonTank: return BattleTips::TankTrial;
    default: return BattleTips::CoinTrial;
    }
}

} // namespace

void TrialBattleSetStageLevelCommand::Act() {
    Battle().SetCurrentLevel(1);
}

void SkillSelectCommand::Prepare() {
    TakePause();
    Battle().MakeGameTimer();
}

void SkillSelectCommand::SelectSkill() {
    // Handed over before `Release`, since the game stays paused for the choice after this command
    // is done.
    HandOverPause();
    ShowThen(ViewConst::prefab_UIInGameTrialSkillSelect, {CurrentLevel::SkillPoolStore()}, [](UIBase* panel) {
        // One that had nothing to offer has closed already, and has done this itself.
        if (panel || !GameLogic::Paused())
            return;
        // Without a panel, no script would end the pause or start the count-down.
        GameLogic::SetPause(false);
        Post<TrialStartTimerSignal>();
    });
    Battle().SetBattleFinish(false);
    Release();
}

void TrialBattleSkillSelectCommand::Execute() {
    Prepare();
    ShowAndWait(ViewConst::prefab_UIGameTipsDialog, {TipOf(Battle().CurrentStageType())}, [this] {
        Wait(0.1f, [this] {
            ShowAndWait(ViewConst::prefab_UIGameTipsDialog, {BattleTips::ChooseSkill}, [this] { SelectSkill(); });
        });
    });
}

void TrialBattleEndTipCommand::Execute() {
    // A signal without arguments means that the battle is simply over.
    const int tip = Data().Count() == 0 ? BattleTips::BattleOver : std::get<0>(Arguments<TrialBattleTimeOutSignal>());
    TakePause();
    Post<TrialStopTimeSignal>();
    ShowAndWait(ViewConst::prefab_UIGameTipsDialog, {tip}, [this] {
        GiveBackPause();
        Release();
    });
}
