/*
 * Places a level's enemies, either all at once or wave by wave. The shared base copies the
 * placements, spawns each enemy through a callback and counts every outcome, and the last one
 * counted calls OnAllPlaced. BattleCreateEnemyCommand prepares the map and the level's state, then
 * places the enemies itself or, in a level with waves, leaves them to the rounds.
 * BattleCreateRoundEnemyCommand places one wave behind birth effects and sets up the next. Each
 * run has to reach Release or Abandon, on its empty and failing paths too.
 */
#include "battle/entities/EnemyCommands.h"

#include "battle/entities/EnemyEntity.h"
#include "battle/entities/EntityManager.h"
#include "battle/flow/BattleTips.h"
#include "battle/flow/CurrentLevel.h"
#include "battle/modes/OpenBoxCopyManager.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/BattleTopBar.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameNode.h"
#include "battle/world/QMChapterData.h"
#include "battle/world/Quiltmap.h"
#include "combat/attributes/AttributeConst.h"
#include "combat/effects/TimedEffect.h"
#include "engine/core/Assert.h"
#include "framework/commands/CommandChannel.h"
#include "framework/util/AppConst.h"
#include "framework/util/ViewConst.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// From the effect that announces an enemy of a wave to the enemy.
constexpr float BirthSeconds = 0.5f;

std::string NameOf(StageLevelType type) {
    switch (type) {
    case StageLevelType::eNewbieLevel: return "eNewbieLevel";
    case StageLevelType::eNormalLevel: return "eNormalLevel";
    case StageLevelType::eFirstLevel: return "eFirstLevel";
    case StageLevelType::eNPCLevel: return "eNPCLevel";
    case StageLevelType::eBossLevel: return "eBossLevel";
    case StageLevelType::eXperimentLevel: return "eXperimentLevel";
    case StageLevelType::eSpecialLevel: return "eSpecialLevel";
    case StageLevelType::eSkillSelectXperimentLevel: return "eSkillSelectXperimentLevel";
    }
    // Reached by values outside the enum's names, such as a number from data; the log then shows
    // the number.
    return std::to_string(static_cast<int>(type));
}

} // namespace

// May return null, and the caller has to handle it; the message is logged in debug mode only.
const MonsterBusinessData* EnemyPlacingCommand::FindMonster(int chapter, int actorId) {
    const MonsterBusinessData* monster = Tables::Get<MonsterBusinessDataList>().GetByActorId(chapter, actorId);
    if (!monster && AppConst::DebugMode)
        LoggerHelper::LogFormat("找不到怪物monster数据 actorId : {0}", actorId); // "no monster data found"
    return monster;
}

void EnemyPlacingCommand::AnnounceBosses() {
    Post<CreateBossHPSignal>();
    Post<CreateBossStageHPSignal>();
}

// Works on a copy, so the chapter's own list keeps its other entity types. The counters start anew
// here, which must happen before the first enemy is created.
std::vector<QMC::EntityData> EnemyPlacingCommand::BeginPlacing(const QMCLevelData& level) {
    std::vector<QMC::EntityData> enemies = level.EntityList;
    std::erase_if(enemies, [](const QMC::EntityData& entry) { return entry.entityType != QMC::EntityType::Enemy; });
    m_TotalEnemyCount = static_cast<int>(enemies.size());
    m_CreateCount = m_SkippedCount = 0;
    return enemies;
}

void EnemyPlacingCommand::CreateEnemy(const QMC::EntityData& placement) {
    const MonsterBusinessData* monster = FindMonster(Battle().CurrentChapter(), placement.id);
    // A placement that can't be carried out still counts, or the total would never be reached and
    // the command would not end.
    if (!monster || !MayPlace())
        return CountPlacement(/*isPlaced=*/false);
    // The callback may run after this method has returned, so it holds its own copy of the
    // placement. It counts in each case: a null instance or a failed setup is entered as skipped.
    Spawn(placement.TemplateName(), GameNode::EnemyRoot(), CurrentLevel::PointOf(placement),
          [this, placement, monster](Transform* instance) {
              CountPlacement(instance && SetUpEnemy(*instance, placement, *monster));
          });
}

bool EnemyPlacingCommand::SetUpEnemy(Transform& instance, const QMC::EntityData& placement,
                                     const MonsterBusinessData& monster) {
    // Asked again, because the level may have ended between the request and the arrival of the
    // instance. The unused instance then goes back to the pool.
    if (!MayPlace()) {
        Post<DespawnToPoolSignal>(&instance);
        return false;
    }
    auto& enemy = Entity::TakeOrAdd<EnemyEntity>(instance);
    if (!enemy.Init(placement.serialId, placement.id, EntityType::Enemy))
        return false;
    enemy.AttachHealthBar();
    // The boss's data is stored in the battle before OnBoss and before the signals of
    // AnnounceBosses, which are posted after the last placement.
    if (IsBoss(enemy.ActorData)) {
        Battle().bossData = enemy.ActorData;
        Battle().bossMonsterData = &monster;
        Battle().BossActorID = monster.ActorId;
        OnBoss();
    }
    enemy.AddBornBuff();
    return true;
}

// With three placements of which one has no monster row, the count goes 1, 2, 3 and the skipped
// count ends at 1. The third call, whichever enemy it belongs to, triggers OnAllPlaced.
void EnemyPlacingCommand::CountPlacement(bool isPlaced) {
    if (!isPlaced)
        ++m_SkippedCount;
    // More results than placements would mean that one was counted twice or that counts of two
    // runs were mixed.
    TARN_ASSERT(m_CreateCount < m_TotalEnemyCount, m_CreateCount, m_TotalEnemyCount);
    if (++m_CreateCount >= m_TotalEnemyCount)
        OnAllPlaced();
}

void BattleCreateEnemyCommand::Execute() {
    LoggerHelper::Log("BattleCreateEnemyCommand start");
    const auto chapter = CurrentLevel::LoadChapter();
    const QMCLevelData* level = nullptr;
    std::string progress;
    // PrepareLevel writes the steps it has passed into progress, so the text survives its
    // exception. A failure between the top bar and the preview of a boss level leaves
    // "LevelType:eBossLevel- eSpecialLevel- GameTop".
    if (!LoggerHelper::Guard([&] { level = &PrepareLevel(chapter, progress); })) {
        Abandon();
        Post<BattleFinishSignal>(); // or the player would stay under the cover
        throw std::runtime_error(progress);
    }
    NewbieChapter();

    // Nothing is placed here in a finished level, nor in one with waves, where StartWaves has
    // already arranged the first.
    if (Battle().LevelFinish() || HasWaves(Battle().CurrentLevelType()))
        return FinishCommand();
    const std::vector<QMC::EntityData> enemies = BeginPlacing(*level);
    // Without placements no count would ever arrive, so the end is called directly.
    if (enemies.empty())
        return OnAllPlaced();
    for (const QMC::EntityData& placement : enemies)
        CreateEnemy(placement);
}

// Returns a reference into the chapter, which the caller keeps alive through its shared pointer.
// Throws when the row, the chapter, the map or the level's entry is missing.
const QMCLevelData& BattleCreateEnemyCommand::PrepareLevel(const std::shared_ptr<QMChapterData>& chapter,
                                                           std::string& progress) {
    const SceneLevelData* row = Battle().SceneLevelData;
    if (!row || !chapter)
        throw std::runtime_error("The level has no row, or its stage has no placements");
    const StageLevelType type = Battle().CurrentLevelType();
    progress = "LevelType:" + NameOf(type);

    const bool hasWaves = HasWaves(type);
    // The second argument is the wave, here the first. A level without waves whose number lies
    // past the chapter's list falls back to level 0: with 10 entries, level 12 reads entry 0.
    QMCLevelData* level =
        chapter->GetLevelData(hasWaves || row->Level < std::ssize(chapter->listLevel) ? row->Level : 0, 0);
    if (hasWaves)
        StartWaves(*row);
    progress += hasWaves ? "- eXperimentLevel" : "- eSpecialLevel";

    if (GameNode::GameTop)
        GameNode::GameTop->SetRoundObjView(hasWaves && Battle().GetCurrentConfigData()->WaveCDUI > 0);
    progress += "- GameTop";

    Quiltmap* builder = GameNode::QmCreator();
    if (!builder || !level)
        throw std::runtime_error(fmt::format("Level {0} has no map, or no entry among the placements", row->Level));
    builder->chapterData = chapter;
    builder->curLevel = row->Level;
    if (const auto& map = builder->qmcAsset())
        level->Preview(map->MapWidth, map->MapHeight, /*previewEnemy=*/false, /*isIngame=*/true);
    else
        LoggerHelper::Error("qmcAsset is null");
    progress += "- Preview";
    return *level;
}

// The first entry of WaveCD decides the start: 0 sends the first wave at once, 10 starts a
// countdown of 10, and a negative value starts nothing here. A finished level just has its
// counters and its display reset.
void BattleCreateEnemyCommand::StartWaves(const SceneLevelData& row) {
    Battle().BattleRound = Battle().CreateRoundEnemyFinshCont = 0;
    if (GameNode::GameTop)
        GameNode::GameTop->SetRoundCount(0, static_cast<int>(row.WaveCD.size()));
    if (Battle().LevelFinish())
        return;
    if (row.WaveCD.empty())
        throw std::runtime_error(fmt::format("StageLevel row {0} has no WaveCD", row.ID));
    if (row.WaveCD[0] == 0)
        Post<BattleRoundEnemySignal>();
    else if (row.WaveCD[0] > 0)
        Battle().MakeRoundCDTime(row.WaveCD[0]);
}

void BattleCreateEnemyCommand::NewbieChapter() {
    if (Battle().CurrentChapter() == StageIds::Tutorial && Battle().CurrentLevel() == 0)
        BattleTips::WriteOnGround(BattleTips::HowToMove);
}

void BattleCreateEnemyCommand::OnBoss() {
    LoggerHelper::Log("BattleCreateEnemyCommand 有boss"); // "there is a boss"
}

void BattleCreateEnemyCommand::OnAllPlaced() {
    const StageLevelType type = Battle().CurrentLevelType();
    // Also true for a level without enemies, where both counts are 0. As no enemy is left whose
    // death could end the fight, the way out of a normal or boss level is opened here.
    const bool isEmpty = m_SkippedCount == m_TotalEnemyCount;
    if (isEmpty && (type == StageLevelType::eNormalLevel || type == StageLevelType::eBossLevel))
        CurrentLevel::OpenWayOut();
    FinishCommand();
}

void BattleCreateEnemyCommand::FinishCommand() {
    LoggerHelper::Log("BattleCreateEnemyCommand before End");
    AnnounceBosses();
    LoggerHelper::Log("BattleCreateEnemyCommand 发送创建boss血条信号"); // "signal for the boss bar sent"
    for (const char* panel : {ViewConst::prefab_UIHome, ViewConst::prefab_UIChapterMap, ViewConst::prefab_UILoading,
                              ViewConst::prefab_UIDungeonTianFu})
        UIManager::CloseUI(panel, /*recoveryLast=*/true);
    CurrentLevel::StretchMap();
    // The command is released a moment later, after the panels have been told to close and the map
    // has been stretched.
    Wait(0.1f, [this] {
        LoggerHelper::Log("BattleCreateEnemyCommand End");
        Release();
    });
}

void BattleCreateRoundEnemyCommand::Execute() {
    // Reset first, because BeginPlacing is not reached when the wave has no entry, and the check
    // at the end would then see the count of the wave before.
    m_TotalEnemyCount = 0;
    const SceneLevelData* row = Battle().SceneLevelData;
    if (!row || !MayPlace() ||
        (Battle().CurrentStageType() == StageType::DungeonOpenBox &&
         InjectorFactory::Get<OpenBoxCopyManager>().stage == RoundStage::finish))
        return Release();

    // Kept in a local, since MakeNextRound moves BattleRound on before this wave's enemies have
    // appeared.
    const int round = Battle().BattleRound;
    // All waves have been sent, so there is just the boss signal left to post.
    if (round >= std::ssize(row->WaveCD))
        return FinishCommand();
    const auto chapter = CurrentLevel::LoadChapter();
    if (const QMCLevelData* wave = chapter ? chapter->GetLevelData(Battle().CurrentLevel(), round) : nullptr) {
        const std::vector<QMC::EntityData> enemies = BeginPlacing(*wave);
        hasBoss = false;
        // The wave's time, its number, and how many enemies it has.
        LoggerHelper::Log(fmt::format("怪物波次时间----》{0}", static_cast<float>(Time::GameTime())));
        LoggerHelper::Log(fmt::format("怪物波次----》{0}", round)); // "the wave"
        LoggerHelper::Log(fmt::format("怪物数量----》{0}", m_TotalEnemyCount));
        for (const QMC::EntityData& placement : enemies)
            CreateEnemyEffect(placement);
    }
    // The next wave's countdown starts along with this wave's effects and doesn't wait for its
    // enemies to be placed or beaten.
    MakeNextRound(*row);
    if (m_TotalEnemyCount == 0) // not at once, or a wave that repeats would call itself without end
        Wait(BirthSeconds, {this, &BattleCreateRoundEnemyCommand::OnAllPlaced});
}

std::string_view BattleCreateRoundEnemyCommand::GetEffect(int actorType) {
    switch (actorType) {
    case AttributeConst::NormalNpc: return ViewConst::prefab_Effect_Common_Birth_Ordinary;
    case AttributeConst::EliteNpc: return ViewConst::prefab_Effect_Common_Birth_Elite;
    case AttributeConst::BossNpc: return ViewConst::prefab_Effect_Common_Birth_Boss;
    default: return ViewConst::prefab_Effect_Common_Birth_Weak;
    }
}

// Shows the birth effect at the enemy's place at once and creates the enemy half a second later.
// An id without an actor row counts as type 0.
void BattleCreateRoundEnemyCommand::CreateEnemyEffect(const QMC::EntityData& placement) {
    const ActorBusinessData* actor = Tables::Get<ActorBusinessDataList>().Get(placement.id);
    const int actorType = actor ? actor->ActorType : 0;
    hasBoss = hasBoss || actorType == AttributeConst::BossNpc;
    if (hasBoss)
        BattleVisit::ShowUI(ViewConst::prefab_UIBossCloseUpSmallDialog);
    SpawnTimedEffect({.Name = GetEffect(actorType),
                      .Position = CurrentLevel::PointOf(placement),
                      .Seconds = 1,
                      .KeepsOwnDuration = true});
    // The placement is copied, as the wave's list is gone by the time this runs.
    Wait(BirthSeconds, [this, placement] { CreateEnemy(placement); });
}

// With WaveCD {0, 10, 15} and no repeat, the first wave moves BattleRound to 1 and starts a
// countdown of 10, the second to 2 with 15, and the third to 3, where the time is cleared. With
// MonsterRepeat set, the number stays and the same wave comes again after its own time.
void BattleCreateRoundEnemyCommand::MakeNextRound(const SceneLevelData& row) {
    BattleManager& battle = Battle();
    BattleTopBar* top = GameNode::GameTop.Get();
    const int waves = static_cast<int>(row.WaveCD.size());
    if (row.MonsterRepeat == 0)
        ++battle.BattleRound;
    if (top)
        top->SetRoundCount(battle.BattleRound, waves);

    if (battle.BattleRound >= waves) {
        if (top)
            top->SetRoundTime("");
        return;
    }
    battle.NextRoundCD = row.WaveCD[battle.BattleRound];
    // No countdown is started for a value of 0 or less, and the bar shows dashes in place of a
    // time.
    if (battle.NextRoundCD > 0)
        battle.MakeRoundCDTime(battle.NextRoundCD);
    else if (top)
        top->SetRoundTime("Time : --:--");
}

// Asked when the wave starts, before each spawn, when an instance arrives and before the field is
// checked, since the level or the battle may end at any of these points.
bool BattleCreateRoundEnemyCommand::MayPlace() const {
    return !Battle().IsLevelOver() && !Battle().IsBattleOver();
}

void BattleCreateRoundEnemyCommand::OnAllPlaced() {
    ++Battle().CreateRoundEnemyFinshCont; // the next wave may be on its way already
    AnnounceBosses();
    CheckField();
}

// While the fight hasn't begun it asks again every half second and keeps the command open. Once it
// has, the entity manager checks the enemies; if the level or battle is over, the check is left
// out and the command just ends.
void BattleCreateRoundEnemyCommand::CheckField() {
    if (MayPlace() && Battle().BattleFinish()) // it hasn't begun: the player is choosing a skill
        return Wait(BirthSeconds, {this, &BattleCreateRoundEnemyCommand::CheckField});
    if (MayPlace())
        InjectorFactory::Get<EntityManager>().CheckEnemyType();
    Release();
}

// Used when no wave is left: nothing is placed, so neither the wave counter nor the field check is
// touched.
void BattleCreateRoundEnemyCommand::FinishCommand() {
    AnnounceBosses();
    Release();
}
