/*
 * Decides how a battle ends in each mode and what follows from it. OfMode picks a row of functions
 * by the current stage type, and the caller invokes the one that matches what has happened. The
 * ends that close the battle go on only if EndBattle returns true; results such as the time-out
 * flag are stored after that and before the signal goes out. FinishWonChapter, ChapterFinish and
 * IsWorthWaiting share IsWinDue, which stands for a win that still has to be announced.
 */
#include "battle/flow/Outcome.h"

#include "battle/entities/EntityManager.h"
#include "battle/flow/BattleTips.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "protocol/Stage.pb.h"
#include "services/analytics/GameAnalyze.h"
#include "tables/lookups/StageLookups.h"

using namespace LumoFramework;

namespace {

void Nothing() {}

// EndBattle's answer is the gate: when it returns false, S is not posted, so a defeat that arrives
// after the battle has ended stays silent.
template <class S>
void EndWith() {
    if (Battle().EndBattle())
        Post<S>();
}

constexpr Outcome::End Lose = EndWith<BattleFaileSignal>;
constexpr Outcome::End LoseBoxes = EndWith<OpenBoxCopyFaileSignal>;
constexpr Outcome::End WinDefence = EndWith<DefenseBattleWinSignal>;
constexpr Outcome::End LoseAlly = EndWith<DefenseNPCDeadSignal>;
constexpr Outcome::End LoseToBoss = EndWith<BossStageBattleWinSignal>;

// A recorded time-out keeps a late clear from counting. The flag is tested first, so EndBattle is
// not even called then.
void WinTrial() {
    if (!Battle().IsTrialTimeOut && Battle().EndBattle())
        Post<TrialBattleClearEnemySignal>(BattleTips::Cleared);
}

void EndTrial() {
    BattleManager& battle = Battle();
    if (!battle.EndBattle())
        return;
    // Both values are stored before the signal because BattleFaileCommand reads them: the flag
    // turns Lost into TimedOut, and the coins are added to those of the kills.
    battle.IsTrialTimeOut = true;
    if (battle.CurrentStageType() == StageType::DungeonCoin)
        battle.DungeonCoins = battle.CalcuDungeonCoins();
    Post<TrialBattleTimeOutSignal>(BattleTips::TrialTimeOut);
}

template <bool IsWon>
void EndUpShoot() {
    BattleManager& battle = Battle();
    // A win with less than 1 ms left is turned down before EndBattle is asked, which leaves the
    // battle open for TimeUp to end as lost.
    if ((IsWon && battle.TrialTimeLeftMs < 1) || !battle.EndBattle())
        return;
    battle.UpShootWinOrFail = IsWon;
    BattleTips::Show(IsWon ? BattleTips::Cleared : BattleTips::BattleOver);
    Post<BattleUpShotWinSignal>();
}

void EndBoss() {
    if (Battle().EndBattle())
        BattleTips::Show(BattleTips::TalentTimeOut, {&Battle(), &BattleManager::TalentChapterFinfish});
}

/// Only chapters have more than one.
bool IsInLastLevel() {
    // With a MaxLevel of 20, level 20 is the last and level 19 is not. Without config data the
    // answer is false.
    const StageData* stage = Battle().GetCurrentConfigData();
    return stage && (!IsChapter(static_cast<StageType>(stage->Type)) || Battle().CurrentLevel() >= stage->MaxLevel);
}

/// Moves the player's frontier on, if this chapter was it.
void UnclocNExtChapter() {
    BattleManager& battle = Battle();
    if (battle.CurrentChapter() == StageIds::Tutorial) {
        UPlayerPrefs::SetBool(PrefsConst::Newbie_Battle, true);
        GameAnalyze::LogFBEvent("fb_mobile_tutorial_completion");
    }
    const StageData* stage = battle.GetCurrentConfigData();
    // Replaying an earlier chapter stops here: with chapter 5 unlocked, finishing chapter 3
    // changes nothing.
    if (!stage || !IsChapter(battle.CurrentStageType()) || battle.CurrentChapter() != battle.UnlockChapter())
        return;
    if (battle.CurrentLevel() > battle.UnlockLevel())
        battle.SetUnlockLevel(battle.CurrentLevel());
    if (stage->NextStageID != -1) {
        battle.SetUnlockChapter(stage->NextStageID);
        battle.SetUnlockLevel(0);
    }
}

} // namespace

// A row fills the members by position, so its columns must keep the order in which Outcome
// declares them. Types that break out of the switch share the row below it.
Outcome Outcome::OfMode() {
    using enum StageType;
    // clang-format off
    switch (Battle().CurrentStageType()) {
    //                              LastWaveGone      TimeUp             TeamLost    ReviveRefused  AllyLost
    case DungeonCoin:
    case DungeonEquipment:
    case DungeonTank:       return {WinTrial,         EndTrial,          Lose,       Lose,          Nothing};
    case DungeonOpenBox:    return {Nothing,          Nothing,           Lose,       LoseBoxes,     Nothing};
    case DungeonJeDiShoots: return {EndUpShoot<true>, EndUpShoot<false>, Lose,       Lose,          Nothing};
    case DungeonDefense:    return {WinDefence,       WinDefence,        Lose,       Lose,          LoseAlly};
    case TalentChapter:     return {ClearLevel,       EndBoss,           LoseToBoss, LoseToBoss,    Nothing};
    case Guide:
    case Normal:
    case DungeonPVP:
    case DemoPlay:          break;
    }
    return                         {ClearLevel,       Nothing,           Lose,       Lose,          Nothing};
    // clang-format on
}

void Outcome::ClearLevel() {
    if (Battle().EndLevel())
        Post<BattleClearEnemySignal>();
}

void Outcome::GotoNextLevel() {
    Battle().SetLevelFinish(false);
    if (IsChapter(Battle().CurrentStageType()))
        Post<BattleEnterNextLevelSignal>();
}

void Outcome::ChapterFinish() {
    Battle().IsWinDue = false;
    const Protocol::StageRecord* run = Battle().CurStageReocrd();
    const bool isKnown = run && Battle().GetStageWorldData().GetStageData(run->stageid());
    GameLogic::GameState = GameLogic::EGameState::Over;
    if (isKnown)
        Post<BattleWinSignal>();
    UnclocNExtChapter();
}

bool Outcome::FinishWonChapter() {
    BattleManager& battle = Battle();
    // The drops are still being collected, which a pause holds up.
    const bool isCleared = IsInLastLevel() && IsChapter(battle.CurrentStageType()) &&
                           (battle.IsLevelOver() || battle.LevelFinish()) && GameNode::MainHero();
    // A due win is announced without calling EndBattle again. Otherwise EndBattle is called only
    // once the last level is cleared, as the call itself ends the battle.
    if (!battle.IsWinDue && !(isCleared && battle.EndBattle()))
        return false;
    ChapterFinish();
    return true;
}

bool Outcome::IsWorthWaiting() {
    BattleManager& battle = Battle();
    const bool isLastFalling = IsInLastLevel() && InjectorFactory::Get<EntityManager>().IsLastEnemyFalling();
    if (battle.IsWinDue || !(battle.IsBattleOver() || isLastFalling))
        return false;
    // The one wait is used up only when a result is pending; a call that returned above leaves the
    // flag alone.
    if (!std::exchange(battle.HasWaitedForResult, true))
        return true;
    if (isLastFalling) // whoever insists gets the win without the wait for the bodies
        OfMode().LastWaveGone();
    // The state is read afresh, as LastWaveGone may have changed it.
    return battle.IsBattleOver() && !battle.IsWinDue && !battle.IsReported;
}
