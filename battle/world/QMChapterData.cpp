/*
 * Reads a chapter's JSON into levels with their placements, water and tiles. `Decode` first
 * collects the chapter's own members, because the tiles and the legend apply to all levels and may
 * follow them in the file. It then reads each level on top of a copy of the common tiles, and
 * numbers the placements last. The type descriptions registered by `Describe` do the filling of
 * single placements, so they have to exist before any level is read. Anything unfit ends the
 * decoding with an exception.
 */
#include "battle/world/QMChapterData.h"

#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Template.h"

#include <fmt/core.h>

#include <map>
#include <set>

using namespace Engine;

namespace {

/// The most cells that one rectangle of water may span either way.
constexpr int LargestPool = 256;

// Takes the key from the member's own name, so renaming a member also changes the word that files
// must use.
#define TILE(name) {#name, &QMCLevelData::name}
constexpr std::pair<std::string_view, QMCLevelData::Tile QMCLevelData::*> Tiles[] = {TILE(northEdgeTile),
                                                                                     TILE(southEdgeTile),
                                                                                     TILE(eastEdgeTile),
                                                                                     TILE(westEdgeTile),
                                                                                     TILE(northEastExteriorCornerTile),
                                                                                     TILE(northWestExteriorCornerTile),
                                                                                     TILE(southEastExteriorCornerTile),
                                                                                     TILE(southWestExteriorCornerTile),
                                                                                     TILE(northEastInteriorCornerTile),
                                                                                     TILE(northWestInteriorCornerTile),
                                                                                     TILE(southEastInteriorCornerTile),
                                                                                     TILE(southWestInteriorCornerTile),
                                                                                     TILE(fillTile)};
#undef TILE

/// The short form of a placement lists its first three fields.
template <class Placement>
TypeBuilder<Placement>& DescribePlacement(TypeBuilder<Placement>& type) {
    // Returns the builder, so that each kind of placement can chain its own fields after the
    // shared ones.
    return type.Field("id", &Placement::id)
        .Field("x", &Placement::x)
        .Field("y", &Placement::y)
        .Field("serialId", &Placement::serialId)
        .Field("template", &Placement::Source);
}

void DescribePlacements() {
    // These strings are the words that a file uses for "entityType" and an NPC's "type".
    DescribeEnum<QMC::EntityType>({{"Enemy", QMC::EntityType::Enemy}, {"Teammate", QMC::EntityType::Teammate}});
    DescribeEnum<QMC::NPCType>(
        {{"None", QMC::NPCType::None}, {"Trap", QMC::NPCType::Trap}, {"Box", QMC::NPCType::Box}});
    Describe<QMC::EntityData>([](TypeBuilder<QMC::EntityData>& type) {
        DescribePlacement(type)
            .Field("isBoss", &QMC::EntityData::isBoss)
            .Field("noGenerateId", &QMC::EntityData::noGenerateId)
            .Field("entityType", &QMC::EntityData::entityType);
    });
    Describe<QMC::NPCData>(
        [](TypeBuilder<QMC::NPCData>& type) { DescribePlacement(type).Field("type", &QMC::NPCData::type); });
}

template <class Placement>
std::vector<Placement> ReadPlacements(const Value& list) {
    std::vector<Placement> placements;
    for (const Value& item : ValueAs<ValueList>(list)) {
        // Made with its defaults before it is filled, so fields that the file leaves out keep
        // them.
        Placement& placement = placements.emplace_back();
        // Only a list of exactly three is the short form: [2001, 8, 14] gives id 2001 at (8, 14).
        // Everything else is read as a map.
        if (const ValueList* brief = item.AsList(); brief && brief->size() == 3)
            TypeOf<Placement>().Fill(&placement, {{"id", (*brief)[0]}, {"x", (*brief)[1]}, {"y", (*brief)[2]}});
        else
            TypeOf<Placement>().Fill(&placement, ValueAs<ValueMap>(item));
    }
    return placements;
}

// Spreads the rectangles into single cells: [12, 9, 3, 2] gives six, with x from 12 to 14 and y 9
// or 10. Cells that overlap are listed twice, which does no harm once they are set in a `BoolMap`.
std::vector<Vec2Int> ReadWater(const Value& list) {
    std::vector<Vec2Int> cells;
    for (std::vector<int>& pool : ValueAs<std::vector<std::vector<int>>>(list)) {
        // A single cell is a rectangle of 1 by 1: [7, 9] becomes [7, 9, 1, 1].
        if (pool.size() == 2)
            pool.resize(4, 1);
        // The limit is checked before the loops, which keeps one entry to at most 256 * 256 =
        // 65536 cells. A width or height of 0 adds none.
        if (pool.size() != 4 || pool[2] > LargestPool || pool[3] > LargestPool)
            throw ContentError("an entry of \"tileMap\" is [x, y] or [x, y, width, height]");
        for (int x = 0; x < pool[2]; ++x)
            for (int y = 0; y < pool[3]; ++y)
                cells.emplace_back(pool[0] + x, pool[1] + y);
    }
    return cells;
}

/// Throws when `name` is no tile either.
void ReadTile(QMCLevelData& level, const std::string& name, const Value& value) {
    // Serves the chapter and the levels alike. Both come here with names they don't know
    // themselves, so this is also where a misspelt member is reported.
    for (const auto& [tileName, member] : Tiles) {
        if (tileName == name) {
            level.*member = ValueAs<QMCLevelData::Tile>(value);
            return;
        }
    }
    throw ContentError(fmt::format("there is no member \"{0}\"", name));
}

/// Adds what the legend says each character of the drawing stands for.
void ReadPlan(QMCLevelData& level, const std::vector<std::string>& rows, const ValueMap& legend) {
    constexpr Vec2Int LowerLeft{5, 5};
    for (std::size_t row = 0; row < rows.size(); ++row) {
        for (std::size_t column = 0; column < rows[row].size(); ++column) {
            // A mark is one byte, so the legend's keys have to be single ASCII characters.
            const std::string_view mark = std::string_view(rows[row]).substr(column, 1);
            if (mark == ".")
                continue;
            const Value* meaning = FindEntry(legend, mark);
            if (!meaning)
                throw ContentError(fmt::format("the legend has no \"{0}\"", mark));
            // Rows run from north to south while y grows to the north, hence the reversal. With
            // three rows, the first lies at y = 5 + 3 - 1 - 0 = 7 and the last at y = 5.
            const Vec2Int cell = LowerLeft + Vec2Int(column, rows.size() - 1 - row);
            if (*meaning == Value("water")) {
                level.tileMap.push_back(cell);
                continue;
            }
            // A copy, since the same legend entry is used again for other cells and mustn't
            // collect their coordinates.
            auto fields = ValueAs<ValueMap>(*meaning);
            fields.insert(fields.end(), {{"x", cell.x}, {"y", cell.y}});
            // The "template" alone decides the kind, so a legend entry for an entity can't name
            // one.
            if (FindEntry(fields, "template"))
                TypeOf<QMC::NPCData>().Fill(&level.NpcList.emplace_back(), fields);
            else
                TypeOf<QMC::EntityData>().Fill(&level.EntityList.emplace_back(), fields);
        }
    }
}

void ReadLevel(QMCLevelData& level, const Value& stored, const ValueMap& legend) {
    std::vector<std::string> plan;
    for (const auto& [key, value] : ValueAs<ValueMap>(stored)) {
        const std::string name = key.ToString();
        if (name == "Id")
            level.Id = ValueAs<int>(value);
        else if (name == "group")
            level.group = ValueAs<int>(value);
        else if (name == "EntityList")
            level.EntityList = ReadPlacements<QMC::EntityData>(value);
        else if (name == "NpcList")
            level.NpcList = ReadPlacements<QMC::NPCData>(value);
        else if (name == "tileMap")
            level.tileMap = ReadWater(value);
        else if (name == "plan")
            plan = ValueAs<std::vector<std::string>>(value);
        else
            ReadTile(level, name, value);
    }
    // Has to wait for the loop's end: "EntityList", "NpcList" and "tileMap" replace their lists,
    // and would wipe out what the plan had added if they came later in the file.
    ReadPlan(level, plan, legend);
}

// Collects pointers to the ids of all entries that share a level number, then fills in those that
// are 0. The pointers hold because no list grows in the meantime.
void NumberPlacements(std::vector<QMCLevelData>& levels) {
    std::map<int, std::vector<int*>> serialIdsByLevel;
    for (QMCLevelData& level : levels) {
        for (QMC::EntityData& entity : level.EntityList)
            serialIdsByLevel[level.Id].push_back(&entity.serialId);
        for (QMC::NPCData& npc : level.NpcList)
            serialIdsByLevel[level.Id].push_back(&npc.serialId);
    }
    for (const auto& [level, serialIds] : serialIdsByLevel) {
        // Ids given in the file are gathered before any is handed out, so a generated one can't
        // clash with one that appears further down.
        std::set<int> taken = {0};
        for (const int* serialId : serialIds)
            taken.insert(*serialId);
        int next = QMChapterData::FirstSerialId;
        // `next` also moves on after an assignment, so no number is given twice. Ids of 0, 100001
        // and 0 become 100002, 100001 and 100003.
        for (int* serialId : serialIds)
            for (; *serialId == 0; ++next)
                if (!taken.contains(next))
                    *serialId = next;
    }
}

} // namespace

// Id 3001 gives "prefab_Boss_3001" for a boss and "prefab_Monster_3001" otherwise.
std::string QMC::EntityData::TemplateName() const {
    return fmt::format("prefab_{0}_{1}", isBoss ? "Boss" : "Monster", id);
}

void QMChapterData::Describe(TypeBuilder<QMChapterData>& type) {
    type.Name("QMC.QMChapterData").Base<Asset>().Property("Id", &QMChapterData::Id);
    DescribePlacements();
}

std::shared_ptr<QMChapterData> QMChapterData::Decode(const AssetSource& source) {
    TypeOf<QMChapterData>(); // describes the placements
    auto chapter = std::make_shared<QMChapterData>();
    QMCLevelData commonTiles;
    ValueList levels;
    ValueMap legend;
    // References to assets are resolved over the whole document first, so the readers below meet
    // them already replaced.
    for (const auto& [key, value] : ValueAs<ValueMap>(ResolveAssets(ParseJson(source.Bytes), source))) {
        const std::string name = key.ToString();
        if (name == "Id")
            chapter->Id = ValueAs<int>(value);
        else if (name == "listLevel")
            levels = ValueAs<ValueList>(value);
        else if (name == "legend")
            legend = ValueAs<ValueMap>(value);
        else if (name != "class")
            ReadTile(commonTiles, name, value);
    }

    for (const Value& level : levels) {
        try {
            // The entry starts as a copy of the common tiles, and the level's own tiles then
            // overwrite some of them. It is added before it is read, so the size in the message
            // below is the failing entry's number, counted from 1.
            ReadLevel(chapter->listLevel.emplace_back(commonTiles), level, legend);
        } catch (const std::exception& error) {
            throw ContentError(fmt::format("entry {0} of \"listLevel\": {1}", chapter->listLevel.size(), error.what()));
        }
    }
    // Needs all levels read, since the groups of one level share a single run of numbers.
    NumberPlacements(chapter->listLevel);
    return chapter;
}

// Points into `listLevel`, so the result is valid only until that list is changed.
QMCLevelData* QMChapterData::GetLevelData(int level, int group) {
    for (QMCLevelData& entry : listLevel)
        if (entry.Id == level && entry.group == group)
            return &entry;
    return nullptr;
}

// In the file's order, and empty when the level has no entry. The pointers are bound to
// `listLevel` as in `GetLevelData`.
std::vector<QMCLevelData*> QMChapterData::GetLevelDatas(int level) {
    std::vector<QMCLevelData*> entries;
    for (QMCLevelData& entry : listLevel)
        if (entry.Id == level)
            entries.push_back(&entry);
    return entries;
}
