/*
 * Builds the pair indexes of the star and attribute tables and answers the monster queries by
 * scanning rows. The base constructor fills `m_DataList` before a constructor body here runs, so
 * the loops see finished rows. The indexes and the answers are pointers into deques, not copies.
 */
#include "tables/lookups/ActorLookups.h"

// "tank" and "prefab_tank" both give "prefab_tank"; an empty path gives the bare prefix.
std::string ModelOf(const ActorBusinessData& actor) {
    constexpr std::string_view prefix = "prefab_";
    return actor.ModelPath.starts_with(prefix) ? actor.ModelPath : std::string(prefix) + actor.ModelPath;
}

ActorStarBusinessDataList::ActorStarBusinessDataList(const tabtoy::RecordList<main::ActorStar>& records)
    : Lookup(records) {
    // Two rows with the same actor and star don't throw, unlike two with the same `ID`: the
    // earlier one in the file wins.
    for (const ActorStarBusinessData& row : m_DataList.InFileOrder())
        m_ByStar.Add(PairKey(row.ActorID, row.Star), row);
}

ActorAttrBusinessDataList::ActorAttrBusinessDataList(const tabtoy::RecordList<main::ActorAttr>& records)
    : Lookup(records) {
    for (const ActorAttrBusinessData& row : m_DataList.InFileOrder())
        m_ByLevel.Add(PairKey(row.ActorUpgradeAttrID, row.Level), row);
}

const MonsterBusinessData* MonsterBusinessDataList::GetByActorId(int chapter, int actorId) const {
    for (const MonsterBusinessData& row : m_DataList.InFileOrder())
        if (row.Chapter == chapter && row.ActorId == actorId)
            return &row;
    return nullptr;
}

std::vector<const MonsterBusinessData*> MonsterBusinessDataList::GetByChapter(int chapter) const {
    std::vector<const MonsterBusinessData*> rows;
    for (const MonsterBusinessData& row : m_DataList.InFileOrder())
        if (row.Chapter == chapter)
            rows.push_back(&row);
    return rows;
}

// Growing a deque at its end moves no element, so pointers that `GetBossStageData` gave out before
// stay valid. Repeated IDs are not checked, and a second call with the same records doubles every
// stage.
void MonsterBusinessDataList::SetBossStageDatas(const tabtoy::RecordList<main::BossStage>& records) {
    for (const main::BossStage& record : records)
        m_BossStageDatas.emplace_back(record);
}

std::vector<const BossStageData*> MonsterBusinessDataList::GetBossStageData(int chapter, int actorId) const {
    std::vector<const BossStageData*> rows;
    for (const BossStageData& row : m_BossStageDatas)
        if (row.ActorId == actorId && row.StageId == chapter)
            rows.push_back(&row);
    return rows;
}
