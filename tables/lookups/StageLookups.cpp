/*
 * Loads stage and level rows into keyed lookups, and reads the experience that a level needs.
 */
#include "tables/lookups/StageLookups.h"

void StageWorldData::SetStageData(const tabtoy::RecordList<main::Stage>& records) {
    // Nothing is cleared first, so loading the same stages twice throws.
    for (const main::Stage& record : records)
        m_StageDatas.Add(record);
}

void WorldBusinesssData::SetSceneLevelData(const tabtoy::RecordList<main::StageLevel>& records) {
    m_ByLevel.Clear();
    m_SceneLevelList.Clear();
    // The inner `Add` runs first, so a taken id throws before its row is indexed.
    for (const main::StageLevel& record : records)
        m_ByLevel.Add(PairKey(record.Chapter, record.Level), m_SceneLevelList.Add(record));
}

int StageLevelUpDataList::GetNeedExp(int level) const {
    const StageLevelUpData* row = m_DataList.Find(level);
    return row ? row->StageExp : 0;
}
