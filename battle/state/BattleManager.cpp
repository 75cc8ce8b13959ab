#include "battle/state/BattleManager.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/flow/Outcome.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/BattleTopBar.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "combat/damage/EntityHealth.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/timers/TimersManager.h"
#include "protocol/Stage.pb.h"
#include "shell/game/ItemConst.h"
#include "tables/Tables.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

const StageData* FindStage(int stageId) {
    const StageWorldData* stages = Tables::Find<StageWorldData>();
    return stages ? stages->GetStageData(stageId) : nullptr;
}

} // namespace

BattleManager::BattleManager() {
    ReadConfig();
}

void BattleManager::Clear() {
    CreateRoundEnemyFinshCont = 0;
    SetHasRevNormalBattleReport(false);
    UpShootWinOrFail = 0;
    ClearRoundTimer();
    SetStageMark("");
    orRC = 0;
    IsTeamRestored = false;
    SetCurStageReocrd(nullptr);
    ScanAStarFinished = IsPVPCombat = IsReborn = IsWinDue = false;
    SetExpLevel(1);
    SetCurExperience(0);
    SetSkillPicksOwed(0);
    SetSkillChoiceLevel(-1);
    SetSkillPoolLevel(1);
    SetCurrentLevel(0);
    m_CurMapResName.clear();
    SetLevelFinish(false);
    SetBattleFinish(true);
    IsTrialTimeOut = false;
    SetCurGameWatchAdTime(0);
    SetCurMasterWatchAdTime(0);
    SetCurRollSkillTime(0);
    SetCurRollFreeTime(0);
    TrialTimeLeftMs = 0;
    RuneEnemyDict.clear();
    BloodEnemyList.clear();
    ClearLevelBattleData();
    UPlayerPrefs::SetBool(PrefsConst::Hero_Dead, false);
    m_IsLevelOver = m_IsBattleOver = false;
}

void BattleManager::ClearLevelBattleData() {
    DropEnemyRate = DropRLSkillRate = 0;
    ControlTimes = FramesCount = 0;
    AccumTime = LeftTime = 0;
    FPSList.clear();
    BeHitData.clear();
    KilledEnemyList.clear();
    KilledTrapList.clear();
}

bool BattleManager::EndLevel() {
    if (m_IsLevelOver || m_IsBattleOver)
        return false;
    m_IsLevelOver = true;
    ClearRoundTimer();
    if (GameNode::GameTop && CurrentLevelType() == StageLevelType::eSpecialLevel)
        GameNode::GameTop->HideTimeDown();
    return true;
}

bool BattleManager::EndBattle() {
    if (std::exchange(m_IsBattleOver, true))
        return false;
    ClearRoundTimer();
    return true;
}

StageWorldData& BattleManager::GetStageWorldData() const {
    return Tables::Get<StageWorldData>();
}

const StageData* BattleManager::GetCurrentConfigData() const {
    return FindStage(CurrentChapter());
}

StageType BattleManager::CurrentStageType() const {
    if (const StageData* stage = GetCurrentConfigData())
        return static_cast<StageType>(stage->Type);
    Tables::LogMissingRow(StageData::Record::TableName, CurrentChapter());
    return StageType::Normal;
}

StageLevelType BattleManager::CurrentLevelType() const {
    return SceneLevelData ? static_cast<StageLevelType>(SceneLevelData->LevelType) : StageLevelType::eNormalLevel;
}

int BattleManager::GetCurrentWorld() const {
    const StageData* stage = FindStage(UnlockChapter());
    return stage ? std::max(stage->WorldId, 1) : 1;
}

void BattleManager::SetCurrentChapter(int stageId) {
    UPlayerPrefs::SetInt(PrefsConst::Current_Chapter, stageId);
    if (const StageData* stage = FindStage(stageId); stage && static_cast<StageType>(stage->Type) == StageType::Normal)
        SetCurrentNormalChapter(stageId);
}

void BattleManager::MakeRoundCDTime(int time) {
    RoundTime = time;
    if (GameNode::GameTop)
        GameNode::GameTop->SetRoundTime(RoundTime);
    ClearRoundTimer();
    TimersManager::SetLoopableTimer(1, {this, &BattleManager::RoundTimer}, TIME::DELTA_TIME);
}

void BattleManager::RoundTimer() {
    if (CurrentStageType() == StageType::TalentChapter && GameLogic::BattleState != EBattleState::Fighting)
        return;
    --RoundTime;
    if (GameNode::GameTop)
        GameNode::GameTop->SetRoundTime(RoundTime);
    if (RoundTime > 0)
        return;
    ClearRoundTimer();
    Post<BattleRoundEnemySignal>();
}

void BattleManager::ClearRoundTimer() {
    TimersManager::ClearTimer({this, &BattleManager::RoundTimer});
}

void BattleManager::MakeGameTimer() {
    Post<CopyShowTimeSignal>({this, &BattleManager::BattleTimeOut}, /*show stars*/ IsTrial(CurrentStageType()));
}

void BattleManager::BattleTimeOut() {
    Outcome::OfMode().TimeUp();
}

void BattleManager::TalentChapterFinfish() {
    Post<BattleWinSignal>();
}

int BattleManager::CalcuDungeonCoins() {
    DungeonCoins = 0;
    if (!m_StageGateRecord)
        return 0;
    int coins = 0;
    for (const Entity* enemy : InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Enemy)) {
        const EntityHealth* health = enemy->GetEntityHealth();
        if (!health || health->CurHP() < 1 || health->HPRatio() >= 1)
            continue;
        for (const Protocol::StageGateMonster& monster : m_StageGateRecord->monsterlist()) {
            if (monster.id() != enemy->EntityId)
                continue;
            for (const Protocol::RewardInfo& reward : monster.rewardlist())
                if (reward.rewardid() == ItemConst::Gold)
                    coins +=
                        static_cast<int>(std::ceil((1 - health->HPRatio()) * static_cast<float>(reward.rewardnum())));
        }
    }
    return coins;
}
