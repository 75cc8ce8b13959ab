/*
 * Keeps the state of the battle in progress: resets it, lets a level and a battle end once, drives
 * the wave clock, and describes everything to scripts. Whoever wants to end something asks
 * `EndLevel` or `EndBattle` and goes on only when the answer is true. The wave clock is one
 * looping timer: `MakeRoundCDTime` starts it, `RoundTimer` counts down and posts the signal for
 * the next wave, and both ends stop it. The saved run is read on construction, and `Execute` does
 * nothing while there is no record.
 */
#include "battle/state/BattleManager.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/flow/Outcome.h"
#include "battle/state/BattleSignals.h"
#include "battle/state/StageGateStoreLuaData.h"
#include "battle/world/BattleTopBar.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "combat/damage/EntityHealth.h"
#include "combat/skills/AbilityType.h"
#include "engine/core/Describe.h"
#include "framework/commands/CommandChannel.h"
#include "framework/network/RewardInfoList.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/timers/TimersManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/ViewConst.h"
#include "protocol/Stage.pb.h"
#include "shell/game/ItemConst.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

BattleManager::BattleManager() {
    ReadConfig();
}

void BattleManager::Execute(float) {
    if (CurStageReocrd())
        SampleFrameRate();
}

// After this the battle counts as finished through `SetBattleFinish(true)`, yet neither end is
// marked, so that a new battle can end in its turn. Values that live as long as a run are reset
// here, those of a level in `ClearLevelBattleData`, which runs from here as well; a new field
// belongs in the one that fits its lifetime. The damage tables of the heroes are left alone:
// `ClearDamageRecord` empties those.
void BattleManager::Clear() {
    CreateRoundEnemyFinshCont = 0;
    SetHasRevNormalBattleReport(false);
    UpShootWinOrFail = 0;
    ClearRoundTimer();
    SetStageMark("");
    orRC = 0;
    IsTeamRestored = false;
    // With the record gone, `Execute` stops sampling and `IsFighting` is false for every stage.
    SetCurStageReocrd(nullptr);
    ScanAStarFinished = IsPVPCombat = IsReborn = IsWinDue = false;
    SetExpLevel(1);
    SetCurExperience(0);
    SetSkillPicksOwed(0);
    SetSkillChoiceLevel(-1);
    SetWaitingNpcs({});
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
    // With `LeftTime` at 0 the first sampled frame closes its window at once: a frame of 0.02 s is
    // stored as 50. Windows of full length follow.
    AccumTime = LeftTime = 0;
    FPSList.clear();
    BeHitData.clear();
    KilledEnemyList.clear();
    KilledTrapList.clear();
}

// A level can't end after its battle has, but a battle can still end after its level, because
// `EndBattle` doesn't look at `m_IsLevelOver`.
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
    // Asks and marks in one step: the first call gets false and goes on, later ones get true and
    // leave, until `BeginBattle` or `Clear` resets the mark.
    if (std::exchange(m_IsBattleOver, true))
        return false;
    ClearRoundTimer();
    return true;
}

// The record alone isn't enough, as a saved run has one too. The map must also have been built for
// this stage, and the home screen must not be up.
bool BattleManager::IsFighting(int stageId) const {
    const Protocol::StageRecord* run = CurStageReocrd();
    return run && run->stageid() == stageId && BattlingChapter == stageId &&
           !UIManager::GetUI(ViewConst::prefab_UIHome);
}

// `IsReborn` stays set while the new heroes are being made, so the missing main hero narrows this
// to the time before they stand.
bool BattleManager::IsReviveOnOffer() const {
    return IsReborn && !GameNode::MainHero();
}

StageLevelType BattleManager::CurrentLevelType() const {
    return SceneLevelData ? static_cast<StageLevelType>(SceneLevelData->LevelType) : StageLevelType::eNormalLevel;
}

// Shows the full time at once, because the first tick comes a second later. A time of 3 shows 3,
// then 2, 1 and 0 on the ticks, and the wave is called together with the 0.
void BattleManager::MakeRoundCDTime(int time) {
    RoundTime = time;
    if (GameNode::GameTop)
        GameNode::GameTop->SetRoundTime(RoundTime);
    // Drops a clock that may still be running, so that only one timer counts `RoundTime` down.
    ClearRoundTimer();
    TimersManager::SetLoopableTimer(1, {this, &BattleManager::RoundTimer}, TIME::DELTA_TIME);
}

void BattleManager::RoundTimer() {
    // A talent chapter's clock stands still outside the fighting state. The timer itself keeps
    // looping, so counting goes on by itself at the first tick after the fight resumes.
    if (CurrentStageType() == StageType::TalentChapter && GameLogic::BattleState != EBattleState::Fighting)
        return;
    --RoundTime;
    if (GameNode::GameTop)
        GameNode::GameTop->SetRoundTime(RoundTime);
    // Zero or less ends the clock, so one that was started at 0, which its first tick takes to -1,
    // still calls its wave.
    if (RoundTime > 0)
        return;
    // Stopped before the signal goes out, so that a clock started in answer to it isn't cleared
    // again here.
    ClearRoundTimer();
    Post<BattleRoundEnemySignal>();
}

// The object and the method together identify the timer, so no handle is kept. The pair must stay
// the same as in `MakeRoundCDTime`.
void BattleManager::ClearRoundTimer() {
    TimersManager::ClearTimer({this, &BattleManager::RoundTimer});
}

// Starts no timer here: it passes on the function to call at zero, and `BattleTimeOut` leaves the
// result to the current mode. Stars are shown for trials only.
void BattleManager::MakeGameTimer() {
    Post<CopyShowTimeSignal>({this, &BattleManager::BattleTimeOut}, /*show stars*/ IsTrial(CurrentStageType()));
}

void BattleManager::BattleTimeOut() {
    Outcome::OfMode().TimeUp();
}

void BattleManager::TalentChapterFinfish() {
    Post<BattleWinSignal>();
}

// Pays the lost share of each living enemy's gold: one at 75% health that is worth 10 gives
// ceil(0.25 * 10) = 3. The sum is only returned. `DungeonCoins` is set to 0 and stays there until
// a caller stores the result in it. Without a stage record the result is 0.
int BattleManager::CalcuDungeonCoins() {
    DungeonCoins = 0;
    if (!m_StageGateRecord)
        return 0;
    int coins = 0;
    for (const Entity* enemy : InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Enemy)) {
        const EntityHealth* health = enemy->GetEntityHealth();
        // An enemy that has no health object, has less than 1 point left or is unhurt adds
        // nothing.
        if (!health || health->CurHP() < 1 || health->HPRatio() >= 1)
            continue;
        for (const Protocol::StageGateMonster& monster : m_StageGateRecord->monsterlist()) {
            if (monster.id() != enemy->EntityId)
                continue;
            // Each gold reward is rounded up by itself, not the sum, so the slightest wound earns
            // a coin from it. Two rewards of 10 at 75% health give 3 + 3 = 6, not 5.
            for (const Protocol::RewardInfo& reward : monster.rewardlist())
                if (reward.rewardid() == ItemConst::Gold)
                    coins +=
                        static_cast<int>(std::ceil((1 - health->HPRatio()) * static_cast<float>(reward.rewardnum())));
        }
    }
    return coins;
}

namespace {

// Scripts hold copies of these rows: what they assign stands for the table's own row.
void SetLevelRow(BattleManager& battle, const SceneLevelData* row) {
    // Only the chapter and the level of the given row count, as the key of the lookup; other
    // values that a script changed in its copy don't get through. The field then points into the
    // table and doesn't depend on how long the script keeps its copy.
    battle.SceneLevelData = row ? Tables::Get<WorldBusinesssData>().GetSceneLevel(row->Chapter, row->Level) : nullptr;
}

// The same exchange, with the actor's id as the key.
void SetBossRow(BattleManager& battle, const ActorBusinessData* row) {
    battle.bossData = row ? Tables::Get<ActorBusinessDataList>().Get(row->ID) : nullptr;
}

// Walks the row's own list of fields, so a field added to `ForEachField` reaches scripts without a
// change here.
template <class Row>
void DescribeRow() {
    Describe<Row>([](TypeBuilder<Row>& type) {
        Row::ForEachField([&](const char* name, auto member) { type.Property(name, member); });
    });
}

/// What `BattleManager` hands to scripts as copies, and the kinds that they compare.
void DescribeRecords() {
    DescribeRow<StageData>();
    DescribeRow<SceneLevelData>();
    DescribeRow<ActorBusinessData>();
    Describe<EntityHitData>([](TypeBuilder<EntityHitData>& type) {
        using Self = EntityHitData;
        // The quoted names are what scripts write, `HitTmes` included; correcting the spelling
        // here would break their access.
        type.Field("EntityId", &Self::EntityId)
            .Field("AttackTimes", &Self::AttackTimes)
            .Field("HitTmes", &Self::HitTmes)
            .Field("TouchTimes", &Self::TouchTimes);
    });
    Describe<Protocol::BattleDamageInfo>([](TypeBuilder<Protocol::BattleDamageInfo>& type) {
        using Self = Protocol::BattleDamageInfo;
        // These are registered with a getter and no setter, unlike the fields of `EntityHitData`
        // above.
        type.Name("BattleDamageInfo")
            .Property("AttackId", &Self::attackid)
            .Property("AttackTankId", &Self::attacktankid)
            .Property("AttackSkillDamageId", &Self::attackskilldamageid)
            .Property("MaxDamage", &Self::maxdamage);
    });
    // The list is written by hand: a value added to the enum has to be added here too before
    // scripts can name it.
    DescribeEnum<StageType>({{"Guide", StageType::Guide},
                             {"Normal", StageType::Normal},
                             {"DungeonCoin", StageType::DungeonCoin},
                             {"DungeonEquipment", StageType::DungeonEquipment},
                             {"DungeonTank", StageType::DungeonTank},
                             {"DungeonOpenBox", StageType::DungeonOpenBox},
                             {"DungeonJeDiShoots", StageType::DungeonJeDiShoots},
                             {"DungeonDefense", StageType::DungeonDefense},
                             {"DungeonPVP", StageType::DungeonPVP},
                             {"DemoPlay", StageType::DemoPlay},
                             {"TalentChapter", StageType::TalentChapter}});
    DescribeEnum<StageLevelType>({{"eNewbieLevel", StageLevelType::eNewbieLevel},
                                  {"eNormalLevel", StageLevelType::eNormalLevel},
                                  {"eFirstLevel", StageLevelType::eFirstLevel},
                                  {"eNPCLevel", StageLevelType::eNPCLevel},
                                  {"eBossLevel", StageLevelType::eBossLevel},
                                  {"eXperimentLevel", StageLevelType::eXperimentLevel},
                                  {"eSpecialLevel", StageLevelType::eSpecialLevel},
                                  {"eSkillSelectXperimentLevel", StageLevelType::eSkillSelectXperimentLevel}});
    DescribeEnum<AbilityType>({{"None", AbilityType::None},
                               {"Normal", AbilityType::Normal},
                               {"Skill", AbilityType::Skill},
                               {"Reborn", AbilityType::Reborn},
                               {"Initiative", AbilityType::Initiative}});
}

} // namespace

// `Invoke` is the call operator, so `Invoke(1)` in a script does what `PvpBattleEvent(1)` does in
// C++.
void ScriptIntEvent::Describe(TypeBuilder<ScriptIntEvent>& type) {
    type.Method("AddListener", &Event::Add)
        .Method("RemoveListener", &Event::Remove)
        .Method("RemoveAllListeners", &Event::Clear)
        .Method("Invoke", &Event::operator());
}

// Both bases get the same builder and add their members to it, which is why scripts find
// everything on one object. Names must therefore be unique across the three lists.
void BattleManager::Describe(TypeBuilder<BattleManager>& type) {
    DescribeRecords();
    SavedRun::Describe(type);
    BattleStatistics::Describe(type);
    using Self = BattleManager;
    type.Base<IModule>()
        .Property("SceneLevelData", &Self::SceneLevelData, &SetLevelRow)
        .Property("bossData", &Self::bossData, &SetBossRow)
        .Property("PvpBattleEvent", &Self::PvpBattleEvent)
        .Property("PvpExitBattleEvent", &Self::PvpExitBattleEvent)
        .Property("TrialTimeLeft", &Self::TrialTimeLeft)
        .Property("IsLevelOver", &Self::IsLevelOver)
        .Property("IsBattleOver", &Self::IsBattleOver)
        .Field("m_CurMapResName", &Self::m_CurMapResName)
        .Field("BattleDurationTime", &Self::BattleDurationTime)
        .Field("HeroCount", &Self::HeroCount)
        .Field("KilledEnemyList", &Self::KilledEnemyList)
        .Field("KilledTrapList", &Self::KilledTrapList)
        .Field("BeginBattleHp", &Self::BeginBattleHp)
        .Field("CurLevelStartTime", &Self::CurLevelStartTime)
        .Field("CurWordStartTime", &Self::CurWordStartTime)
        .Field("ScanAStarFinished", &Self::ScanAStarFinished)
        .Field("IsPVPCombat", &Self::IsPVPCombat)
        .Field("CurBossStageAttackHP", &Self::CurBossStageAttackHP)
        .Field("CurBossStageAttackRatio", &Self::CurBossStageAttackRatio)
        .Field("BattlingChapter", &Self::BattlingChapter)
        .Field("orRC", &Self::orRC)
        .Field("TestTankID", &Self::TestTankID)
        .Field("BattleRound", &Self::BattleRound)
        .Field("CreateRoundEnemyFinshCont", &Self::CreateRoundEnemyFinshCont)
        .Field("NextRoundCD", &Self::NextRoundCD)
        .Field("RoundTime", &Self::RoundTime)
        .Field("UpShootWinOrFail", &Self::UpShootWinOrFail)
        .Field("DropEnemyRate", &Self::DropEnemyRate)
        .Field("DropRLSkillRate", &Self::DropRLSkillRate)
        .Field("IsReborn", &Self::IsReborn)
        .Field("IsReported", &Self::IsReported)
        .Field("HeroRebornPos", &Self::HeroRebornPos)
        .Field("bossMonsterData", &Self::bossMonsterData)
        .Field("BossActorID", &Self::BossActorID)
        .Field("RuneEnemyDict", &Self::RuneEnemyDict)
        .Field("BloodEnemyList", &Self::BloodEnemyList)
        .Field("IsTrialTimeOut", &Self::IsTrialTimeOut)
        .Field("TrialTimeLeftMs", &Self::TrialTimeLeftMs)
        .Field("DungeonCoins", &Self::DungeonCoins)
        .Method("IsFighting", &Self::IsFighting)
        .Method("Clear", &Self::Clear)
        .Method("ClearLevelBattleData", &Self::ClearLevelBattleData)
        .Method("MakeRoundCDTime", &Self::MakeRoundCDTime)
        .Method("RoundTimer", &Self::RoundTimer)
        .Method("ClearRoundTimer", &Self::ClearRoundTimer)
        .Method("MakeGameTimer", &Self::MakeGameTimer)
        .Method("BattleTimeOut", &Self::BattleTimeOut)
        .Method("TalentChapterFinfish", &Self::TalentChapterFinfish)
        .Method("CalcuDungeonCoins", &Self::CalcuDungeonCoins)
        .Method("GetCurBossStageAttackHP", &Self::GetCurBossStageAttackHP);
}
