/*
 * Carries the player on from a finished level, either into the chapter's next level or to the end
 * of the chapter, where the win is posted and the unlocked progress moves forward.
 */
#include "battle/flow/LevelExit.h"

#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameLogic.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "protocol/Stage.pb.h"
#include "services/analytics/GameAnalyze.h"
#include "tables/lookups/StageLookups.h"

using namespace LumoFramework;

void LevelExit::GotoNextLevel() {
    auto& battle = InjectorFactory::Get<BattleManager>();
    battle.SetLevelFinish(false);
    if (IsChapter(battle.CurrentStageType()))
        Post<BattleEnterNextLevelSignal>();
}

void LevelExit::ChapterFinish() {
    const auto& battle = InjectorFactory::Get<BattleManager>();
    const Protocol::StageRecord* run = battle.CurStageReocrd();
    // The win is posted only if the run's stage is found in the world data; the state becomes Over
    // and the unlocking runs either way.
    const bool isKnown = run && battle.GetStageWorldData().GetStageData(run->stageid());
    GameLogic::GameState = GameLogic::EGameState::Over;
    if (isKnown)
        Post<BattleWinSignal>();
    UnclocNExtChapter();
}

void LevelExit::UnclocNExtChapter() {
    auto& battle = InjectorFactory::Get<BattleManager>();
    if (battle.CurrentChapter() == StageIds::Tutorial) {
        UPlayerPrefs::SetBool(PrefsConst::Newbie_Battle, true);
        GameAnalyze::LogFBEvent("fb_mobile_tutorial_completion");
    }
    const StageData* stage = battle.GetCurrentConfigData();
    if (!stage || !IsChapter(battle.CurrentStageType()) || battle.CurrentChapter() != battle.UnlockChapter())
        return;
    // The unlocked level only rises here: with 18 stored, finishing level 20 stores 20. A
    // following stage then becomes the frontier chapter, and its level starts again from 0.
    if (battle.CurrentLevel() > battle.UnlockLevel())
        battle.SetUnlockLevel(battle.CurrentLevel());
    if (stage->NextStageID != -1) {
        battle.SetUnlockChapter(stage->NextStageID);
        battle.SetUnlockLevel(0);
    }
}
