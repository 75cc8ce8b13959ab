#pragma once

#include "tables/records/ActorRecords.h"
#include "tables/records/BulletRecords.h"
#include "tables/records/MetaRecords.h"
#include "tables/records/ShotRecords.h"
#include "tables/records/SkillRecords.h"
#include "tables/records/StageRecords.h"
#include "tables/records/TableSet.h"

#include <unordered_map>

namespace main {

/// The master table: for each table of `TABLE_SET` a record list of its name (`Actor`) and, for most, an index by the
/// first column (`ActorByID`). `TableConfigManager` fills it at start-up, the look-ups copy from it, and the language
/// step empties it.
class Table {
public:
    Table() = default;
    Table(const Table&) = delete;
    Table& operator=(const Table&) = delete;

    /// Appends the records of every section of one file; sections of unknown tables are skipped. After a
    /// `tabtoy::TableError` the records before the failure stay.
    void Deserialize(tabtoy::TableReader& reader);
    /// Adds the records of that table, or of all for the empty name, to the indexes; of equal keys the later wins.
    void IndexData(std::string_view tabName);
    /// Empties every list and index and gives their memory back.
    void ResetData();

    /// Empty when there is no such table.
    static std::span<const tabtoy::Column> ColumnsOf(std::string_view tabName);

#define TABLE_LIST(table) tabtoy::RecordList<main::table> table;
#define TABLE_LIST_AND_INDEX(table, key) TABLE_LIST(table) std::unordered_map<int, const main::table*> table##By##key;
    TABLE_SET(TABLE_LIST_AND_INDEX, TABLE_LIST)
#undef TABLE_LIST_AND_INDEX
#undef TABLE_LIST

    std::unordered_map<std::string, const main::Global*> GlobalByType;
};

} // namespace main
