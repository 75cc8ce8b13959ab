#pragma once

#include "battle/state/RunMessages.h"
#include "battle/state/StageType.h"

#include <memory>
#include <string>
#include <vector>

namespace Engine {
template <class T>
class TypeBuilder;
}
namespace LumoFramework {
struct RewardInfoList;
}

class BattleManager;
class StageWorldData;
struct StageData;

/// Where the run stands, as far as it outlives a restart: the server's plan, which lies in the run file, and the
/// progress, which is read from the preferences each time.
class SavedRun {
public:
    /// The names that scripts see on the manager.
    static void Describe(Engine::TypeBuilder<BattleManager>& type);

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
    /// The ids of the level's NPCs whose panels the player hasn't closed yet. A resumed run finds them there again.
    std::vector<int> WaitingNpcs() const;
    void SetWaitingNpcs(const std::vector<int>& npcIds);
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

    /// What the server planned for this level; it keeps the whole record alive. Null before the first level.
    std::shared_ptr<const Protocol::StageGateRecord> m_StageGateRecord;

protected:
    SavedRun() = default;

private:
    std::shared_ptr<Protocol::StageRecord> _CurStageReocrd;
};
