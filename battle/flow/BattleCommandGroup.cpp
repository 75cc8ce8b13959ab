/*
 * Wires the battle's signals to the commands that answer them, in the order in which the steps are
 * listed. Entering a battle, going on to the next level and leaving each have a long sequence;
 * clearing enemies, winning, losing and rebirth have short ones. Many steps appear in several
 * sequences, so a change to one command affects all of them. The hook mode has signals of its own
 * but shares the path scan.
 */
#include "battle/flow/BattleCommandGroup.h"

#include "battle/entities/BattleBindingRuneCommand.h"
#include "battle/entities/BattleCreateNpcCommand.h"
#include "battle/entities/EnemyCommands.h"
#include "battle/flow/BuildCommands.h"
#include "battle/flow/ClearFieldCommands.h"
#include "battle/flow/HeroCommands.h"
#include "battle/flow/LevelClearCommands.h"
#include "battle/flow/ReportCommands.h"
#include "battle/flow/StartCommands.h"
#include "battle/flow/TeardownCommands.h"
#include "battle/modes/HookCommands.h"
#include "battle/modes/HookCreateEnemyCommand.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/BattleCreateMapCommand.h"
#include "battle/world/BattleScanAStarPath.h"
#include "battle/world/BattleWaitDropAniFinishCommand.h"

using namespace LumoFramework;

// The field is cleared between the closing and the reopening of the scene. The same clearing
// command also answers a signal of its own, for when only that step is wanted.
void SequenceCommandGroup::MapWayOut() {
    MapSequence<BattleFinishSignal, BattleSceneCloseCommand, BattleClearInGameDataCommand, BattleFinishCommand,
                BattleEnterHomeOptionCommand, BattleUnloadAssetCommand, BattleSceneOpenCommand>();
    MapSequence<BattleClearInGameDataSignal, BattleClearInGameDataCommand>();
}

void SequenceCommandGroup::MapWaves() {
    MapSequence<BattleRoundEnemySignal, BattleCreateRoundEnemyCommand>();
}

BattleCommandGroup::BattleCommandGroup(BaseCommandChannel& channel, BaseControllerCenter& controlCenter,
                                       BaseModelCenter& modelCenter, BaseViewCenter& viewCenter)
    : SequenceCommandGroup(channel, controlCenter, modelCenter, viewCenter) {
    // `Leave` listens to the same two finish signals that are mapped to sequences below, and is
    // registered ahead of them.
    SignalOf<BattleFinishSignal>().AddListener(&BattleFlow::Leave);
    SignalOf<HookFinishSignal>().AddListener(&BattleFlow::Leave);

    // clang-format off
    MapEntry<BattleEnterWorldSignal,
        BattleSceneCloseCommand, BattleFinishCommand, BattleCreateMapCommand, BattleGetTankTeamDataCommand,
        BattleBindingRuneCommand, BattleCreateJoyStickCommand, BattleCreateHeroCommand, BattleCreateEnemyCommand,
        BattleCreateSubHeroCommand, BattleCreateNpcCommand, BattleInitSkillCommand, BattleScanAStarPath,
        BattleSceneOpenCommand, BattleSetHeroPositionCommand, BattleShowGameSkillCommand, BattleStartCommond,
        EnterGameOptionCommond>().Pooled();
    // The entry above scans the paths only after the map, heroes, enemies, allies and NPCs have
    // had their steps, and opens the scene after the scan. A new step that places something the
    // scan should see belongs before it.
    MapWayOut();
    // The wait for the drops comes before the enemies are cleared, and experience is added last.
    MapSequence<BattleClearEnemySignal, BattleWaitDropAniFinishCommand, BattleClearEnemyCommand, BattleAddExpCommand>();
    // Unlike the entry, this has no steps for team data, joystick, hero creation or skill set-up:
    // the heroes are carried over and only positioned again. The old assets are cleared before the
    // new map is created, and the scan again follows everything that is placed.
    MapSequence<BattleEnterNextLevelSignal,
        BattleSceneCloseCommand, BattleEneterNextLevelCommand, BattleClearAssetCommand, BattleCreateMapCommand,
        BattleBindingRuneCommand, BattleSetHeroPositionCommand, BattleCreateEnemyCommand, BattleCreateSubHeroCommand,
        BattleCreateNpcCommand, BattleScanAStarPath, BattleSceneOpenCommand, BattleStartCommond,
        EnterGameOptionCommond>();
    // Boss stages have their own signal, but both wins end in the same command.
    MapSequence<BossStageBattleWinSignal, BattleWinCommand>();
    MapSequence<BattleWinSignal, BattleWinCommand>();
    MapSequence<BattleFaileSignal, BattleFaileCommand>();

    // Here the scan comes before the enemies, not after them as in the normal entry. The creation
    // of enemies and of heroes can also be asked for alone, through the two signals below.
    MapEntry<EnterHookSignal, HookCreateMapCommand, HookCreateHeroCommand, BattleScanAStarPath, HookCreateEnemyCommand>();
    MapSequence<HookCreateEnemySignal, HookCreateEnemyCommand>();
    MapSequence<HookCreateHeroSignal, HookCreateHeroCommand>();
    MapSequence<HookFinishSignal, HookFinishCommand, HookClearInGameDataCommand>();

    MapWaves();
    // Reuses the entry's steps for creating heroes and showing skills, so both must also work in
    // the middle of a battle.
    MapSequence<BattleHeroRebornSignal,
        BattleCreateHeroCommand, BattleShowGameSkillCommand, BattleCheckHerosRebornCommand>();
    // Begins with its own finishing step, then waits for drops and clears enemies as after a
    // normal clear, but ends in a win instead of experience.
    MapSequence<BattleUpShotWinSignal,
        BattleUpShotFinishCommand, BattleWaitDropAniFinishCommand, BattleClearEnemyCommand, UpShootBattleWinCommand>();
    // clang-format on
}
