#include "battle/entities/Teleport.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/GuideSteps.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "engine/core/Time.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "protocol/Stage.pb.h"
#include "services/analytics/GameAnalyze.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// A hero this near in front of the door has arrived.
constexpr float ArrivalDistance = 0.05f;
constexpr int TutorialBossLevel = 5;
constexpr int TutorialExitStep = 14;

BattleManager& Battle() {
    return InjectorFactory::Get<BattleManager>();
}

bool IsChapter(StageType type) {
    return type == StageType::Guide || type == StageType::Normal;
}

} // namespace

void Teleport::OnFrame(float /*deltaTime*/) {
    if (!Enable || Time::FrameCount() % 10 != 0)
        return;
    const Transform* hero = GameNode::MainHero();
    if (!hero || GetTransform().Position().z - hero->Position().z > ArrivalDistance)
        return;
    Enable = false;
    if (!Battle().LevelFinish() || Battle().IsBattleOver())
        return;
    for (Entity* tank : InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero))
        tank->SetTailEffectActive(false);
    GameLogic::SetPause(true); // until the next level's scan, or the teardown
    SetNextStep();
}

void Teleport::SetNextStep() {
    BattleManager& battle = Battle();
    const StageData* stage = battle.GetCurrentConfigData();
    if (stage && battle.CurrentLevel() < stage->MaxLevel)
        GotoNextLevel();
    else
        ChapterFinish();
    if (battle.CurrentChapter() == StageIds::Tutorial && battle.CurrentLevel() == TutorialBossLevel)
        GuideSteps::Record(TutorialExitStep);
}

void Teleport::GotoNextLevel() {
    Battle().SetLevelFinish(false);
    if (IsChapter(Battle().CurrentStageType()))
        Post<BattleEnterNextLevelSignal>();
}

void Teleport::ChapterFinish() {
    BattleManager& battle = Battle();
    if (!battle.EndBattle())
        return;
    const Protocol::StageRecord* run = battle.CurStageReocrd();
    const bool isKnown = run && battle.GetStageWorldData().GetStageData(run->stageid());
    GameLogic::GameState = GameLogic::EGameState::Over;
    if (isKnown)
        Post<BattleWinSignal>();
    UnclocNExtChapter();
}

void Teleport::UnclocNExtChapter() {
    BattleManager& battle = Battle();
    if (battle.CurrentChapter() == StageIds::Tutorial) {
        UPlayerPrefs::SetBool(PrefsConst::Newbie_Battle, true);
        GameAnalyze::LogFBEvent("fb_mobile_tutorial_completion");
    }
    const StageData* stage = battle.GetCurrentConfigData();
    if (!stage || !IsChapter(battle.CurrentStageType()) || battle.CurrentChapter() != battle.UnlockChapter())
        return;
    if (battle.CurrentLevel() > battle.UnlockLevel())
        battle.SetUnlockLevel(battle.CurrentLevel());
    if (stage->NextStageID != -1) {
        battle.SetUnlockChapter(stage->NextStageID);
        battle.SetUnlockLevel(0);
    }
}
