/*
 * Lays down, for the trial, defence and open-box battles, which commands answer which signal and
 * in what order. Each constructor maps an entry sequence, which ends with the step that starts the
 * mode's play, and then the sequences for its endings. The endings close with BattleWinCommand or
 * BattleFaileCommand, after whatever has to be stopped, shown or cleared first. The order of the
 * template arguments is the order of the steps, so moving one changes the flow.
 */
#include "battle/modes/ModeCommandGroups.h"

#include "battle/entities/BattleBindingRuneCommand.h"
#include "battle/entities/EnemyCommands.h"
#include "battle/flow/BuildCommands.h"
#include "battle/flow/HeroCommands.h"
#include "battle/flow/LevelClearCommands.h"
#include "battle/flow/ReportCommands.h"
#include "battle/flow/StartCommands.h"
#include "battle/flow/TeardownCommands.h"
#include "battle/modes/DefenseCommands.h"
#include "battle/modes/OpenBoxCommands.h"
#include "battle/modes/TrialCommands.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/BattleCreateMapCommand.h"
#include "battle/world/BattleScanAStarPath.h"
#include "battle/world/BattleWaitDropAniFinishCommand.h"

using namespace LumoFramework;

// The only group here that also maps the shared way out and the shared waves. Both endings show
// the end tip first and wait for the drop animation before the enemies are cleared; running out of
// time also recycles the enemies before that wait, and ends in a failure.
TrialBattleCommandGroup::TrialBattleCommandGroup(BaseCommandChannel& channel, BaseControllerCenter& controlCenter,
                                                 BaseModelCenter& modelCenter, BaseViewCenter& viewCenter)
    : SequenceCommandGroup(channel, controlCenter, modelCenter, viewCenter) {
    // clang-format off
    MapEntry<TrialBattleEnterWorldSignal,
        BattleSceneCloseCommand, BattleFinishCommand, TrialBattleSetStageLevelCommand, BattleCreateMapCommand,
        BattleGetTankTeamDataCommand, BattleBindingRuneCommand, BattleCreateJoyStickCommand, BattleCreateHeroCommand,
        BattleCreateEnemyCommand, BattleCreateSubHeroCommand, BattleInitSkillCommand, BattleScanAStarPath,
        BattleSceneOpenCommand, BattleSetHeroPositionCommand, BattleShowGameSkillCommand, BattleStartCommond,
        TrialBattleSkillSelectCommand>().Pooled();
    MapWayOut();
    MapWaves();
    MapSequence<TrialBattleClearEnemySignal,
        TrialBattleEndTipCommand, BattleWaitDropAniFinishCommand, BattleClearEnemyCommand, BattleWinCommand>();
    MapSequence<TrialBattleTimeOutSignal,
        TrialBattleEndTipCommand, TrialBattleEnemyRecycleCommand, BattleWaitDropAniFinishCommand,
        BattleClearEnemyCommand, BattleFaileCommand>();
    // clang-format on
}

// Either outcome stops the time before DefenseBattleFinishedCommand runs. A win clears the enemies
// as its very first step, while the ally's death has no such step and leaves them to what follows.
DefenseBattleCommandGroup::DefenseBattleCommandGroup(BaseCommandChannel& channel, BaseControllerCenter& controlCenter,
                                                     BaseModelCenter& modelCenter, BaseViewCenter& viewCenter)
    : SequenceCommandGroup(channel, controlCenter, modelCenter, viewCenter) {
    // clang-format off
    MapEntry<DefenseBattleEnterWorldSignal,
        BattleSceneCloseCommand, BattleFinishCommand, DefenseBattleSetStageLevelCommand, BattleCreateMapCommand,
        BattleGetTankTeamDataCommand, BattleBindingRuneCommand, BattleCreateJoyStickCommand, BattleCreateHeroCommand,
        BattleCreateEnemyCommand, BattleCreateSubHeroCommand, BattleScanAStarPath, BattleInitSkillCommand,
        BattleSceneOpenCommand, BattleSetHeroPositionCommand, BattleShowGameSkillCommand, BattleStartCommond,
        DefenseBattleSkillSelectCommand>().Pooled();
    MapSequence<DefenseNPCDeadSignal,
        DefenseBattleStopTimeommand, DefenseBattleFinishedCommand, BattleWaitDropAniFinishCommand,
        BattleFaileCommand>();
    MapSequence<DefenseBattleWinSignal,
        BattleClearEnemyCommand, DefenseBattleStopTimeommand, DefenseBattleFinishedCommand,
        BattleWaitDropAniFinishCommand, BattleWinCommand>();
    // clang-format on
}

// The level and the preparation come before BattleSceneCloseCommand, so an entry that
// OpenBoxCopyPrepareCommand abandons stops before the old scene is closed. That command also sets
// the team size to 1, which has to happen before the tank data is fetched and the hero created;
// accordingly there is no step for sub heroes.
OpenBoxBattleCommandGroup::OpenBoxBattleCommandGroup(BaseCommandChannel& channel, BaseControllerCenter& controlCenter,
                                                     BaseModelCenter& modelCenter, BaseViewCenter& viewCenter)
    : SequenceCommandGroup(channel, controlCenter, modelCenter, viewCenter) {
    // clang-format off
    MapEntry<EnterOpenBoxCopySignal,
        DefenseBattleSetStageLevelCommand, OpenBoxCopyPrepareCommand, BattleSceneCloseCommand, BattleFinishCommand,
        BattleCreateMapCommand, BattleGetTankTeamDataCommand, BattleBindingRuneCommand, BattleCreateJoyStickCommand,
        BattleCreateHeroCommand, BattleCreateEnemyCommand, BattleInitSkillCommand, BattleScanAStarPath,
        OpenBoxCopyCreateEnemyCommand, BattleSceneOpenCommand, BattleSetHeroPositionCommand,
        BattleShowGameSkillCommand, OpenBoxCopyEnterCommand>();
    // The entry sequence uses the same command for the first batch; this signal brings the later
    // ones, and the module's stage tells them apart.
    MapSequence<OpenBoxCopyCreateEnemySignal, OpenBoxCopyCreateEnemyCommand>();
    MapSequence<OpenBoxCopyFaileSignal, BattleFaileCommand>();
    // OpenBoxCopyFinishCommand stops the timer and clears the field before the next step unloads
    // the pools.
    MapSequence<OpenBoxCopyWinSignal,
        OpenBoxCopyFinishCommand, OpenBoxCopyClearInGameDataCommand, BattleWaitDropAniFinishCommand,
        BattleWinCommand>();
    // clang-format on
}
