#pragma once

#include "engine/scene/Transform.h"
#include "framework/signals/Signal.h"
#include "shell/game/ShellSignals.h"

// The battle's signals, but for the three that the shell posts and those that carry an entity (EntitySignals.h). A new
// one also goes into the list in SignalTypes.cpp.

namespace LumoFramework {

/// Build a battle from the run record: chapters, up-shoot, the arena, test drives and talent bosses.
struct BattleEnterWorldSignal : Signal<> {};
struct BattleEnterNextLevelSignal : Signal<> {};
/// The level is cleared.
struct BattleClearEnemySignal : Signal<> {};
/// The next wave is due.
struct BattleRoundEnemySignal : Signal<> {};
/// The player chose a revive.
struct BattleHeroRebornSignal : Signal<> {};
struct BattleWinSignal : Signal<> {};
struct BattleFaileSignal : Signal<> {};
/// The last hero fell to a talent boss, which counts as a win.
struct BossStageBattleWinSignal : Signal<> {};
/// An up-shoot stage has ended, either way: see `BattleManager::UpShootWinOrFail`.
struct BattleUpShotWinSignal : Signal<> {};
/// Leave the battle.
struct BattleFinishSignal : Signal<> {};
/// Between scripts only.
struct BattleEnterArenaSignal : Signal<> {};
/// The language id of the tip to show.
struct TrialBattleTimeOutSignal : Signal<int> {};

} // namespace LumoFramework

// Trials and count-downs.
struct TrialBattleEnterWorldSignal : LumoFramework::Signal<> {};
/// The language id of the tip to show.
struct TrialBattleClearEnemySignal : LumoFramework::Signal<int> {};
struct TrialStartTimerSignal : LumoFramework::Signal<> {};
struct TrialStopTimeSignal : LumoFramework::Signal<> {};
/// The top bar prepares the stage's count-down: what to call at zero, and whether stars are shown.
struct CopyShowTimeSignal : LumoFramework::Signal<Engine::Action, bool> {};

// Defence.
struct DefenseBattleEnterWorldSignal : LumoFramework::Signal<> {};
struct DefenseBattleWinSignal : LumoFramework::Signal<> {};
struct DefenseNPCDeadSignal : LumoFramework::Signal<> {};

// Open box.
struct EnterOpenBoxCopySignal : LumoFramework::Signal<> {};
/// A batch of boxes is due.
struct OpenBoxCopyCreateEnemySignal : LumoFramework::Signal<> {};
struct OpenBoxCopyWinSignal : LumoFramework::Signal<> {};
struct OpenBoxCopyFaileSignal : LumoFramework::Signal<> {};
/// The trap id of the box.
struct OpenBoxCopyOpened : LumoFramework::Signal<int> {};

// The idle mode.
struct HookCreateEnemySignal : LumoFramework::Signal<> {};
struct HookCreateHeroSignal : LumoFramework::Signal<> {};
struct HookFinishSignal : LumoFramework::Signal<> {};

// The heroes.
/// The entity id of the hero.
struct HeroDeadSignal : LumoFramework::Signal<int> {};
/// From the main hero to its followers, in each fixed step in which it moves.
struct HeroMoveSignal : LumoFramework::Signal<Engine::Vec3, Engine::Quat> {};
/// A hero was put back at its start.
struct GamePlayerPositionChangeSignal : LumoFramework::Signal<> {};
/// The new main hero.
struct GameCreatePlayerSignal : LumoFramework::Signal<Engine::Transform*> {};
/// The experience level and the experience before the gain.
struct PlayerAddExpSignal : LumoFramework::Signal<int, int> {};
/// The heroes play their level-up effect.
struct PlayerUpdataEcceftSignal : LumoFramework::Signal<> {};
/// Entity id, energy from 0 to 1, and whether a buff gave it.
struct UpdateSkillEnergySignal : LumoFramework::Signal<int, float, bool> {};

// The screen.
/// False when the game enters its pause, true when it goes on.
struct GamePauseClickSignal : LumoFramework::Signal<bool> {};
/// Seconds and strength.
struct PlayCameraShakeSingal : LumoFramework::Signal<float, float> {};
/// The player confirmed leaving the battle.
struct PlayerReturnHomeSignal : LumoFramework::Signal<> {};
struct PlayerUpdateDropCoinSignal : LumoFramework::Signal<> {};
struct CreateBossHPSignal : LumoFramework::Signal<> {};
/// For the talent mode's bar.
struct CreateBossStageHPSignal : LumoFramework::Signal<> {};
/// An enemy was summoned.
struct CreateEnemyFromTimeLineSignal : LumoFramework::Signal<> {};

// Only scripts raise these.
struct OpenBoxCopyFinishSignal : LumoFramework::Signal<> {};
struct OpenBoxCopyRefreshTopSignal : LumoFramework::Signal<> {};
struct MapCreateFinishSignal : LumoFramework::Signal<> {};
struct PlayerRebornSignal : LumoFramework::Signal<> {};
