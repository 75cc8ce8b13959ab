#pragma once

#include "battle/state/BattleStatistics.h"
#include "battle/state/SavedRun.h"
#include "engine/core/Event.h"
#include "framework/core/IModule.h"
#include "framework/core/InjectorFactory.h"

struct ActorBusinessData;
struct MonsterBusinessData;
struct SceneLevelData;

/// An event with one number that scripts listen to: `event:AddListener(f)`, `RemoveListener`, `RemoveAllListeners`,
/// `Invoke`.
struct ScriptIntEvent : Engine::Object, Engine::Event<int> {
    static void Describe(Engine::TypeBuilder<ScriptIntEvent>& type);
};

/// The module that holds the battle in progress. All names are on this one object, as scripts know them; those of the
/// saved run and of the statistics are declared in their own headers.
class BattleManager : public LumoFramework::IModule, public SavedRun, public BattleStatistics {
public:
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
        m_IsLevelOver = m_IsBattleOver = IsWinDue = IsReported = HasWaitedForResult = false;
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
    /// Whether the player is in that stage's battle. A run that is only saved doesn't count.
    bool IsFighting(int stageId) const;

    /// The team has fallen, and the player's answer to the revive, or the new tanks, are still to come.
    bool IsReviveOnOffer() const;

    /// The type of `SceneLevelData`; `eNormalLevel` without a row.
    StageLevelType CurrentLevelType() const;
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

    /// The row of the level being played; null before the first.
    const ::SceneLevelData* SceneLevelData = nullptr;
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
    /// The battle's report has been sent.
    bool IsReported = false;
    /// The player wanted to leave, and stayed for a result that was on its way.
    bool HasWaitedForResult = false;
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
    /// `CalcuDungeonCoins` at a coin trial's time-out.
    int DungeonCoins = 0;

private:
    bool m_IsLevelOver = false;
    bool m_IsBattleOver = false;
};

inline BattleManager& Battle() {
    return LumoFramework::InjectorFactory::Get<BattleManager>();
}
