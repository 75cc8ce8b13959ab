#pragma once

#include "tables/lookups/Lookup.h"
#include "tables/records/StageRecords.h"

TABLE_ROW(StageData, main::Stage, ID, Type, WorldId, OrderShow, Preview1, Preview2, BattleResource, NextStageID,
          MaxLevel, Power, ReviveNum, LowReviveItem, HighReviveItem, FirstAward, Award, SkillPoolStore, ModelUpDown,
          ModelBIgSmall, Bgm, StageCountdown, WaveUI, WaveCDUI, StarThreshold);

/// The stages. Registered empty before any table is read, and filled when its table arrives.
class StageWorldData : public LumoFramework::BaseBusinessObject {
public:
    static void Describe(Engine::TypeBuilder<StageWorldData>& type);

    /// Adds the stages. Throws at an id that is taken, keeping the stages before it.
    void SetStageData(const tabtoy::RecordList<main::Stage>& records);
    /// Null when there is none.
    const StageData* GetStageData(int stageId) const { return m_StageDatas.Find(stageId); }

private:
    KeyedRows<StageData> m_StageDatas;
};

TABLE_ROW(SceneLevelData, main::StageLevel, ID, Chapter, Level, LevelType, WaveCD, MapResource, AtkRatio, HpRatio,
          Experience, NpcAppear, NpcAppearPer, GoldPackage, DropPackage, BossSlowMotion, BossBgm, RuneNum, RunePool,
          RunePer, BloodBagNum, MonsterRepeat, SpecialTime);

/// The levels of all stages. Registered empty before any table is read, and filled when its table arrives.
class WorldBusinesssData : public LumoFramework::BaseBusinessObject {
public:
    /// Replaces the levels. Throws at an id that is taken, keeping the levels before it.
    void SetSceneLevelData(const tabtoy::RecordList<main::StageLevel>& records);
    /// The first such row, or null.
    const SceneLevelData* GetSceneLevel(int chapter, int level) const {
        return m_ByLevel.Find(PairKey(chapter, level));
    }

private:
    KeyedRows<SceneLevelData> m_SceneLevelList;
    FirstRowBy<std::uint64_t, SceneLevelData> m_ByLevel;
};

TABLE_ROW(StageLevelUpData, main::StageLevelUp, ID, StageExp);

class StageLevelUpDataList : public LumoFramework::BaseBusinessObject {
public:
    explicit StageLevelUpDataList(const tabtoy::RecordList<main::StageLevelUp>& records) : m_DataList(records) {}

    /// The experience that a run needs at that level; 0 for a level that the table lacks.
    int GetNeedExp(int level) const;

private:
    KeyedRows<StageLevelUpData> m_DataList;
};
