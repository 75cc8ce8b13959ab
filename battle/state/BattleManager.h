#pragma once

#include "battle/state/CombatData.h"
#include "battle/state/RunMessages.h"
#include "battle/state/StageType.h"
#include "engine/core/Event.h"
#include "framework/core/IModule.h"
#include "framework/util/OrderedMap.h"

namespace LumoFramework {
struct RewardInfoList;
}

class Entity;
class StageWorldData;
enum class AbilityType;
struct ActorBusinessData;
struct MonsterBusinessData;
struct SceneLevelData;
struct StageData;

/// An event with one number that scripts listen to: `event:AddListener(f)`, `RemoveListener`, `RemoveAllListeners`,
/// `Invoke`.
struct ScriptIntEvent : Engine::Object, Engine::Event<int> {
    static void Describe(Engine::TypeBuilder<ScriptIntEvent>& type);
};

/// The module that holds the battle in progress: the server's plan, where the run stands, its clocks and statistics.
/// What must outlive a restart lies in the run file and the preferences, and is read from there each time.
class BattleManager : public LumoFramework::IModule {
public:
    using CombatDatas = LumoFramework::OrderedMap<int, std::shared_ptr<CombatData>>;

    static void Describe(Engine::TypeBuilder<BattleManager>& type);

    /// Loads the saved run, if there is one.
    BattleManager();

    /// Samples the frame rate while there is a run.
    void Execute(float deltaTime) override;
    /// Forgets the run and its two ends, and deletes its file. The unlocked stage and the coins stay.
    void Clear();
    /// Resets what is counted per level.
    void ClearLevelBattleData();

    // A level ends once, and a battle ends once. Whoever decides an outcome asks first, `if (!battle.EndBattle())
    // return;`, and then posts its signal; the commands behind that signal don't ask again.

    /// A battle is being entered: neither end is marked, and no wound has earned a coin.
    void BeginBattle() {
        m_IsLevelOver = m_IsBattleOver = IsWinDue = false;
        DungeonCoins = 0;
    }
    /// A level's map is being built: its end isn't marked.
    void BeginLevel() { m_IsLevelOver = false; }
    /// Marks the level as cleared or timed out, stops the wave clock, and hides a special level's count-down. False,
    /// and nothing done, when the level or the battle is over already.
    bool EndLevel();
    /// Marks the battle's final outcome, and stops the wave clock and the count-down. False, and nothing done, when it
    /// has one already.
    bool EndBattle();
    bool IsLevelOver() const { return m_IsLevelOver; }
    bool IsBattleOver() const { return m_IsBattleOver; }

    /// The server's plan of the run; null when there is none. Changes inside it aren't saved.
    Protocol::StageRecord* CurStageReocrd() const { return _CurStageReocrd.get(); }
    /// Also writes the run file, or deletes it for null.
    void SetCurStageReocrd(std::shared_ptr<Protocol::StageRecord> record);
    /// Makes the run file match the record. Errors are logged.
    void SaveConfig();
    void ReadConfig();
    /// Points `m_StageGateRecord` at that level's entry of the record; false, and nothing done, when there is none.
    bool SelectGate(int level);
    /// The first entry of the current gate with that entity id; null without one.
    const Protocol::StageGateMonster* FindGateMonster(int entityId) const;
    /// The run record's values read 0 or empty without a record.
    int MaxRollFreeTime() const;
    int GetVideoRewardCount() const;
    /// A new list, for scripts.
    std::shared_ptr<LumoFramework::RewardInfoList> GetVideoReward() const;

    ::StageWorldData& GetStageWorldData() const;
    /// The row of `CurrentChapter`, or null; not logged.
    const StageData* GetCurrentConfigData() const;
    /// The type of `CurrentChapter`. A missing row is logged and counts as `Normal`.
    StageType CurrentStageType() const;
    /// The type of `SceneLevelData`; `eNormalLevel` without a row.
    StageLevelType CurrentLevelType() const;
    /// The world of `UnlockChapter`, at least 1.
    int GetCurrentWorld() const;

    /// The stage being played. Setting a `Normal` one also sets `CurrentNormalChapter`.
    int CurrentChapter() const;
    void SetCurrentChapter(int stageId);
    int CurrentNormalChapter() const;
    void SetCurrentNormalChapter(int stageId);
    /// From 0.
    int CurrentLevel() const;
    void SetCurrentLevel(int level);
    /// The player's frontier: the highest stage, and the highest level reached in it.
    int UnlockChapter() const;
    void SetUnlockChapter(int stageId);
    int UnlockLevel() const;
    void SetUnlockLevel(int level);
    /// The level is cleared and its door is open.
    bool LevelFinish() const;
    void SetLevelFinish(bool finished);
    /// No battle is in progress.
    bool BattleFinish() const;
    void SetBattleFinish(bool finished);
    /// The server has taken this run's report already.
    bool HasRevNormalBattleReport() const;
    void SetHasRevNormalBattleReport(bool answered);
    /// Names the run in analytics.
    std::string StageMark() const;
    void SetStageMark(std::string_view mark);
    int ExpLevel() const;
    void SetExpLevel(int level);
    /// Within `ExpLevel`.
    int CurExperience() const;
    void SetCurExperience(int experience);
    /// The level-ups for which the player hasn't picked a skill yet.
    int SkillPicksOwed() const;
    void SetSkillPicksOwed(int picks);
    /// The last level that began with a choice which the player has made; -1 for none. A resumed run begins its levels
    /// again, but not their choices.
    int SkillChoiceLevel() const;
    void SetSkillChoiceLevel(int level);
    /// Adds to `CurExperience`, and answers the sum.
    int CalculateExp(int exp);
    /// The coins picked up. Setting it raises `BattleGoldChange`, then `PlayerUpdateDropCoinSignal`.
    int CurGold() const;
    void SetCurGold(int gold);
    int SkillPoolLevel() const;
    void SetSkillPoolLevel(int level);
    // Scripts count these: ads for re-rolls and at the master, re-rolls, free re-rolls.
    int CurGameWatchAdTime() const;
    void SetCurGameWatchAdTime(int times);
    int CurMasterWatchAdTime() const;
    void SetCurMasterWatchAdTime(int times);
    int CurRollSkillTime() const;
    void SetCurRollSkillTime(int times);
    int CurRollFreeTime() const;
    void SetCurRollFreeTime(int times);
    // Scripts write these for analytics.
    std::string TankRecordString() const;
    void SetTankRecordString(std::string_view text);
    std::string EquipRecordString() const;
    void SetEquipRecordString(std::string_view text);
    std::string TankAttrRecordString() const;
    void SetTankAttrRecordString(std::string_view text);

    /// Starts the wave clock anew, at `time` seconds of scaled time.
    void MakeRoundCDTime(int time);
    /// One second of the wave clock; at 0 it calls the next wave.
    void RoundTimer();
    void ClearRoundTimer();
    /// Has the top bar prepare the stage's count-down, which ends in `BattleTimeOut`.
    void MakeGameTimer();
    /// Ends the battle as its mode does when time is up, unless it is over already.
    void BattleTimeOut();
    void TalentChapterFinfish();
    /// In whole seconds.
    int TrialTimeLeft() const { return TrialTimeLeftMs / 1000; }
    /// The coins that the wounds of the living enemies have earned. Sets `DungeonCoins` to 0.
    int CalcuDungeonCoins();
    std::string GetCurBossStageAttackHP() const { return std::to_string(CurBossStageAttackHP); }

    /// An ability has started.
    void OnAttack(const Entity& entity, AbilityType abilityType);
    /// `attacker` may be null.
    void OnBeHit(const Entity& entity, const Entity* attacker, const DamageResult& result);
    void AddCombatData(const Entity& entity, const DamageResult& result, bool isAttacker);
    /// The entry of one of the player's tanks, made when there is none.
    CombatData& HeroCombatDataOf(int actorId);
    /// Empties the statistics of both sides' tanks.
    void ClearDamageRecord();
    // The statistics as analytics takes them.
    std::string HerosCurHealth() const;
    std::string GetBeHitData() const;
    std::string GetHeroCombatData() const;
    std::string GetOppositeHeroCombatData() const;
    std::string GetAverageFPS() const;
    /// Each tank's largest hit, for the report.
    std::vector<Protocol::BattleDamageInfo> GetHeroDamageInfos() const;
    /// Actor ids.
    std::vector<int> GetSelfTankList() const;
    std::vector<int> GetOtherTankList() const;
    /// The best tank's figure, at least 0. `type`: 1 damage dealt, 2 damage taken, 3 healing given.
    std::int64_t GetMaxCombatValue(int type, bool isSelf) const;
    /// Each tank's share of damage and healing, for developers.
    std::string GetDamangeInfo() const;

    /// The row of the level being played; null before the first.
    const ::SceneLevelData* SceneLevelData = nullptr;
    /// What the server planned for this level; it keeps the whole record alive. Null before the first level.
    std::shared_ptr<const Protocol::StageGateRecord> m_StageGateRecord;
    /// The `MapResource` of the map that stands. Whoever removes the map empties this.
    std::string m_CurMapResName;
    /// Seconds left, for a bottom bar.
    float BattleDurationTime = 0;
    int HeroCount = 0;
    /// Entity ids, of the current level.
    std::vector<int> KilledEnemyList;
    std::vector<int> KilledTrapList;
    /// `HerosCurHealth` at the start of the level.
    std::string BeginBattleHp;
    /// Scaled game time at the start of the level, and of the battle.
    double CurLevelStartTime = 0;
    double CurWordStartTime = 0;
    /// The walkable graph fits the current map.
    bool ScanAStarFinished = false;
    bool IsPVPCombat = false;
    /// The damage dealt to a talent boss, and its top bar's multiplier.
    std::int64_t CurBossStageAttackHP = 0;
    float CurBossStageAttackRatio = 1;
    /// The record's stage id when its map was built.
    int BattlingChapter = 0;
    /// 1 in a resumed run.
    int orRC = 0;
    /// The new tanks of a resumed run are getting its skills back. Whatever buffs do to their health meanwhile was done
    /// when the skills were picked, and doesn't count again.
    bool IsTeamRestored = false;
    /// The tank of a test drive; -1 once used.
    int TestTankID = 0;
    /// The index of the current wave, and the number of waves whose creation has finished.
    int BattleRound = 0;
    int CreateRoundEnemyFinshCont = 0;
    /// Seconds: the wait before the next wave, and what is left on the wave clock.
    int NextRoundCD = 0;
    int RoundTime = 0;
    /// 1 when every enemy fell in time.
    int UpShootWinOrFail = 0;
    /// In percent: that a special level's barrier leaves an enemy, and that it leaves a skill.
    float DropEnemyRate = 0;
    float DropRLSkillRate = 0;
    /// The heroes are being made again after a revive.
    bool IsReborn = false;
    /// The chapter is won, and `Outcome::ChapterFinish` is about to say so.
    bool IsWinDue = false;
    Engine::Vec3 HeroRebornPos;
    /// The level's boss, for scripts.
    const ActorBusinessData* bossData = nullptr;
    const MonsterBusinessData* bossMonsterData = nullptr;
    int BossActorID = 0;
    /// By entity id: the rune that an enemy drops, and the enemies that drop health.
    LumoFramework::OrderedMap<int, int> RuneEnemyDict;
    std::vector<int> BloodEnemyList;
    bool IsTrialTimeOut = false;
    /// An arena fight has ended: `PvpBattleEvent(1)` for a win, 0 for a loss.
    ScriptIntEvent PvpBattleEvent;
    /// A tank of the arena's team panel was tapped: its id.
    ScriptIntEvent PvpExitBattleEvent;
    /// What is left of the count-down; the top bar keeps it up to date.
    int TrialTimeLeftMs = 0;
    /// How often the main hero set off in this level.
    int ControlTimes = 0;
    /// By the attacker's actor id, for this level.
    LumoFramework::OrderedMap<int, EntityHitData> BeHitData;
    /// `CalcuDungeonCoins` at a coin trial's time-out.
    int DungeonCoins = 0;
    /// By actor id, for the whole run.
    CombatDatas HeroCombatDatas;
    CombatDatas OppositeHeroCombatDatas;
    /// The level's frame rates, one for each `UpdateFPSTime` seconds.
    std::vector<float> FPSList;
    float UpdateFPSTime = 1;
    /// The running sample: its frames, and its unscaled seconds so far and to go.
    int FramesCount = 0;
    float AccumTime = 0;
    float LeftTime = 0;

private:
    /// Null for an entity that is no tank of either side.
    CombatData* CombatDataOf(const Entity& entity);

    std::shared_ptr<Protocol::StageRecord> _CurStageReocrd;
    bool m_IsLevelOver = false;
    bool m_IsBattleOver = false;
};
