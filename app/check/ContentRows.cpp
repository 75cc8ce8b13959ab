/*
 * Brings tables, JSON, chapters, scripts and asset names into one form: rows grouped by kind,
 * whose cells are lists of texts under a column name. A check can then compare values without
 * knowing where they came from, as a number in a table and one in a script both end as the same
 * digits. Each `Add` method only appends, and gives its rows a place that tells a reader where to
 * look.
 */
#include "app/check/ContentRows.h"

#include "battle/world/QMChapterData.h"
#include "engine/core/Value.h"
#include "framework/util/Split.h"

#include <fmt/core.h>

#include <regex>

using namespace Engine;

namespace {

using Texts = std::vector<std::string>;

template <class T>
Texts TextsOf(const T& single) {
    return {fmt::format("{0}", single)};
}

// The compiler prefers this overload for vectors, as it is the more specialised one. An empty list
// gives a cell without texts.
template <class T>
Texts TextsOf(const std::vector<T>& list) {
    Texts texts;
    for (const T& element : list)
        texts.push_back(fmt::format("{0}", element));
    return texts;
}

// Reads the field at the column's offset. The casts check nothing, so the record must belong to
// the table that the column describes. A type without a case of its own is read as a list of
// strings, so a new field type needs a case here.
Texts CellOf(const void* record, const tabtoy::Column& column) {
    using tabtoy::FieldType;
    const void* cell = static_cast<const char*>(record) + column.Offset;
    switch (column.Type) {
    case FieldType::Int32: return TextsOf(*static_cast<const int*>(cell));
    case FieldType::Float: return TextsOf(*static_cast<const float*>(cell));
    case FieldType::String: return TextsOf(*static_cast<const std::string*>(cell));
    case FieldType::Int32List: return TextsOf(*static_cast<const std::vector<int>*>(cell));
    case FieldType::FloatList: return TextsOf(*static_cast<const std::vector<float>*>(cell));
    default: return *static_cast<const Texts*>(cell);
    }
}

// The macro calls `take` for each table, and the one with the right name adds its records; an
// unknown name gives an empty list. Each table has its own record type, hence the untyped
// pointers. They point into `tables` and hold only while its lists stay unchanged.
std::vector<const void*> RecordsIn(const main::Table& tables, std::string_view tableName) {
    std::vector<const void*> records;
    const auto take = [&](std::string_view name, const auto& list) {
        if (name == tableName)
            for (const auto& record : list)
                records.push_back(&record);
    };
#define TAKE(table, ...) take(#table, tables.table);
    TABLE_SET(TAKE, TAKE)
#undef TAKE
    return records;
}

} // namespace

void ContentRows::AddTable(const main::Table& tables, std::string_view tableName, const std::string& file) {
    const std::span<const tabtoy::Column> columns = main::Table::ColumnsOf(tableName);
    std::vector<Row>& rows = m_ByKind[std::string(tableName)];
    for (const void* record : RecordsIn(tables, tableName)) {
        Row& row = rows.emplace_back();
        // The first column serves as the row's key in messages, as in "file, ID 12", so it must
        // hold a value.
        row.Place = fmt::format("{0}, {1} {2}", file, columns[0].Name, CellOf(record, columns[0]).front());
        for (const tabtoy::Column& column : columns)
            row.Cells.emplace(column.Name, CellOf(record, column));
    }
}

// Tests each map for four shapes, then walks all its members, so a shape is found at any depth and
// one map can give rows of several kinds. A component's or task's name becomes the kind, while
// children and transitions have fixed ones. Plain values end the walk.
void ContentRows::AddJson(const Value& json, const std::string& file) {
    if (const ValueList* list = json.AsList())
        for (const Value& element : *list)
            AddJson(element, file);
    const ValueMap* map = json.AsMap();
    if (!map)
        return;
    if (const Value* components = FindEntry(*map, "components"); components && components->AsMap())
        for (const auto& [name, members] : *components->AsMap())
            AddMembers(name.ToString(), members, file);
    if (const Value *task = FindEntry(*map, "task"), *fields = FindEntry(*map, "fields"); task && fields)
        AddMembers(task->ToString(), *fields, file);
    if (const Value* children = FindEntry(*map, "children"); children && children->AsList())
        for (const Value& child : *children->AsList())
            AddMembers("Child", child, file);
    if (FindEntry(*map, "trigger"))
        AddMembers("Transition", json, file);
    for (const auto& [name, member] : *map)
        AddJson(member, file);
}

// Only texts and whole numbers become cells; fractions, lists and nested maps are left out. The
// row is there even when no member is kept.
void ContentRows::AddMembers(const std::string& kind, const Value& members, const std::string& file) {
    if (!members.AsMap())
        return;
    Row& row = m_ByKind[kind].emplace_back(fmt::format("{0}, {1}", file, kind));
    for (const auto& [name, member] : *members.AsMap())
        if (member.If<std::string>() || member.If<std::int64_t>())
            row.Cells.emplace(name.ToString(), Texts{member.ToString()});
}

void ContentRows::AddLevels(const QMChapterData& chapter, const main::Stage& stage, const main::Table& tables,
                            const std::string& file) {
    // An actor that isn't in the table gets type 0, so its enemy row is still added.
    const auto typeOf = [&](int actorId) {
        const auto actor = std::ranges::find(tables.Actor, actorId, &main::Actor::ID);
        return actor == tables.Actor.end() ? 0 : actor->ActorType;
    };
    for (const QMCLevelData& level : chapter.listLevel) {
        const std::string place = fmt::format("{0}, level {1}", file, level.Id);
        // Levels beyond the stage's last give no "Drawn" row: with a `MaxLevel` of 10, level 10
        // has one and level 11 hasn't. The enemies below are listed for both.
        if (level.Id <= stage.MaxLevel)
            m_ByKind["Drawn"].push_back({place, {{"Chapter", TextsOf(stage.ID)}, {"Level", TextsOf(level.Id)}}});
        for (const QMC::EntityData& placed : level.EntityList)
            if (placed.entityType == QMC::EntityType::Enemy)
                m_ByKind["Enemy"].push_back({place,
                                             {{"Chapter", TextsOf(stage.ID)},
                                              {"ActorId", TextsOf(placed.id)},
                                              {"ActorType", TextsOf(typeOf(placed.id))},
                                              {"Template", {placed.TemplateName()}}}});
    }
}

// Searches the source line by line for fixed spellings, and takes the first group of each match as
// the cell. `CommonUtil.Text(120)` gives the Text "120", but `CommonUtil.Text(100 + i)` gives
// nothing, as a comma or bracket must follow the digits. The patterns are static, so they are
// compiled once for all scripts.
void ContentRows::AddScript(std::string_view source, const std::string& file) {
    // What goes on with ".." or "+" is only the beginning of a name or of a sum.
    static const struct {
        std::string Column;
        std::regex Spelling;
        /// Only the files of that place have such rows. Elsewhere the same words may mean anything.
        std::string_view Place = {};
    } spellings[] = {
        {"Text", std::regex(R"-((?:CommonUtil\.Text|LanguageManager\.Get)\((\d+)[,)])-")},
        {"Asset", std::regex(R"-("((?:prefab|ogg|asset|png|mat)_\w+)"(?!\s*\.\.))-")},
        {"Sprite", std::regex(R"-(Panel\.Sprite\("(\w+)"\))-")},
        {"Text", std::regex(R"-(\b(?:Name|Role|Rules|Speech|Summary) = (\d+))-"), "scripts/Data/"},
        {"Sprite", std::regex(R"-(\bIcon = "(\w+)"(?!\s*\.\.))-"), "scripts/Data/"},
        {"Stage", std::regex(R"-(\bStage = (\d+))-"), "scripts/Data/"},
        {"Tank", std::regex(R"-(\bId = (\d+))-"), "scripts/Data/TankDataList.lua"},
    };
    int number = 0;
    for (std::string_view line : LumoFramework::Split(source, '\n')) {
        ++number;
        // Drops a Lua comment. Without one `find` gives `npos`, and `substr` keeps the whole line.
        line = line.substr(0, line.find("--"));
        // A spelling without a `Place` fits every file, since an empty text is found at position
        // 0.
        for (const auto& [column, spelling, place] : spellings)
            for (std::cregex_iterator match(line.begin(), line.end(), spelling), end;
                 match != end && file.find(place) != file.npos; ++match)
                m_ByKind["Script"].push_back({fmt::format("{0}:{1}", file, number), {{column, {match->str(1)}}}});
    }
}

// The cell holds the view name with its prefix, such as "prefab_" or "asset_", which is also how
// the "Asset" spelling above finds names in scripts.
void ContentRows::AddAsset(const std::string& viewName, const std::string& file) {
    m_ByKind["Asset"].push_back({file, {{"Name", {viewName}}}});
}
