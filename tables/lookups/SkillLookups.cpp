/*
 * Groups the rows that share a key, so that one `Get` answers a whole list in file order. Repeated
 * keys are expected here and don't throw. An unknown key gives null, not an empty list, and a list
 * that is found has at least one row.
 */
#include "tables/lookups/SkillLookups.h"

SkillTimeLineBusinessDataList::SkillTimeLineBusinessDataList(const tabtoy::RecordList<main::SkillTimeLine>& records) {
    for (const main::SkillTimeLine& record : records)
        m_DataList[record.SkillTimeLineID].emplace_back(record);
}

const std::vector<SkillTimeLineBusinessData>* SkillTimeLineBusinessDataList::Get(int timeLineId) const {
    const auto found = m_DataList.find(timeLineId);
    return found == m_DataList.end() ? nullptr : &found->second;
}

PassiveSkillPoolBusinessDataList::PassiveSkillPoolBusinessDataList(
    const tabtoy::RecordList<main::PassiveSkillPool>& records) {
    // Pool 3 at level 2 is filed under 3 * 2^32 + 2, so swapping the two ids asks for another
    // list.
    for (const main::PassiveSkillPool& record : records)
        m_SkillPoolDataList[PairKey(record.PoolID, record.Lv)].emplace_back(record);
}

const std::vector<PassiveSkillPoolBusinessData>* PassiveSkillPoolBusinessDataList::Get(int poolId, int level) const {
    const auto found = m_SkillPoolDataList.find(PairKey(poolId, level));
    return found == m_SkillPoolDataList.end() ? nullptr : &found->second;
}
