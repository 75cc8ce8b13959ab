/*
 * Checks the grid of a map: conversion between cells and world positions, occupied cells, rings of
 * free cells, path search, the decoding of a chapter and the objects made for a level. The tests
 * share one Quiltmap, which is given a tile asset for its playable field and a chapter for its
 * placements. Occupancy comes from both, and rings and paths leave out the occupied cells. Cells
 * and paths are compared as text, so their order is checked as well.
 */
#include "battle/world/Quiltmap.h"

#include "battle/world/GameNode.h"
#include "battle/world/LayerManager.h"
#include "battle/world/PathFindingManager.h"
#include "battle/world/QMChapterData.h"
#include "engine/EngineTypes.h"
#include "engine/physics/Collider.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Template.h"
#include "tests/support/Allocations.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace Engine;
using testing::ElementsAre;

namespace {

/// "x,y" for each, apart by blanks.
std::string TextOf(const std::vector<Vec2Int>& cells) {
    std::string text;
    for (const Vec2Int& cell : cells)
        text += fmt::format("{}{},{}", text.empty() ? "" : " ", cell.x, cell.y);
    return text;
}

// Offers a field of 5 by 5 cells without a chapter; tests that need placements add them with
// SetLevel.
class Map : public testing::Test {
protected:
    Map() {
        RegisterEngineTypes();
        GameNode::SetQmCreator(&m_Map);
        SetField(5, 5);
    }

    /// Playable from (1, 1).
    void SetField(int width, int height) {
        std::string text = "origin 1 1\n[legend]\n. Pa_Inside\n[map]\n";
        for (int row = 0; row < height; ++row)
            text += std::string(width, '.') + '\n';
        m_Map.SetQmcAsset(TileMapAsset::Decode({.Bytes = text}));
    }
    /// Templates and sprites are made up as they are named.
    static std::shared_ptr<QMChapterData> Chapter(const std::string& json) {
        // A "prefab_" name gives an empty template called by the rest of the name. Other names
        // give a sprite of one pixel that keeps the name, by which a test can tell afterwards
        // which sprite was placed.
        const auto find = [](std::string_view name) -> std::shared_ptr<Asset> {
            if (name.starts_with("prefab_"))
                return Template::FromText(name.substr(7), "{}");
            auto sprite = std::make_shared<Sprite>(Picture(1, 1));
            sprite->SetName(std::string(name));
            return sprite;
        };
        return QMChapterData::Decode({.Bytes = json, .FindAsset = find});
    }
    // The members go into a second level without an Id, which is the one found for level 0; level
    // 1 is an empty level to switch to. Chapter members are put before "listLevel", so a text
    // passed for them must end with a comma. The reference belongs to the map's chapter and ends
    // with the next call.
    QMCLevelData& SetLevel(const std::string& members, const std::string& chapterMembers = "") {
        m_Map.chapterData = Chapter("{" + chapterMembers + R"("listLevel": [{"Id": 1}, {)" + members + "}]}");
        m_Map.curLevel = 0;
        return *m_Map.levelData();
    }
    // The remaining arguments are handed on as they are, so both forms of GetRoundEmptyCells can
    // be called, with and without the distance from the rim.
    std::string Ring(Vec2Int centre, int min, int max, auto... rest) {
        return TextOf(m_Map.GetRoundEmptyCells(m_Map.GetWorldPosition(centre), min, max, rest...));
    }
    // Goes through world positions and turns the points back into cells. An empty text means that
    // there is no way.
    std::string Way(Vec2Int from, Vec2Int to, AStarPathType type, bool fly = false) {
        std::vector<Vec2Int> cells;
        for (const Vec3& point : m_Paths.FindPath(m_Map.GetWorldPosition(from), m_Map.GetWorldPosition(to), type, fly))
            cells.push_back(m_Map.GetCellPosition(point));
        return TextOf(cells);
    }

    // The component belongs to its scene object; the fixture only refers to it.
    Quiltmap& m_Map = SceneObject::Create("Quiltmap").AddComponent<Quiltmap>();
    PathFindingManager m_Paths;
};

TEST_F(Map, CellsAreDeeperThanWideAndCutTowardsZero) {
    // Cut towards zero, -0.5 falls into cell 0; rounding down would give -1.
    EXPECT_EQ(m_Map.GetCellPosition({-0.5f, 0, -0.5f}), Vec2Int(0, 0));
    // A cell is 1 wide and 1.23 deep: 3 / 1.23 is about 2.4, so the row is 2. The height is
    // ignored.
    EXPECT_EQ(m_Map.GetCellPosition({2.99f, 7, 3}), Vec2Int(2, 2));
    // The centre of the cell: 2.5 across and 2.5 * 1.23 = 3.075 in depth.
    EXPECT_LT(glm::distance(m_Map.GetWorldPosition({2, 2}), Vec3(2.5f, 0, 3.075f)), 1e-6f);
    EXPECT_EQ(m_Map.PlayableRect(), (Rect{1, 1, 5, 5}));
    // A layer that doesn't exist gives a rectangle of one cell at the origin.
    EXPECT_EQ(m_Map.GetMapRectFromBlueprintLayer("Unknown"), (Rect{0, 0, 1, 1}));
    EXPECT_TRUE(m_Map.CheckInMap(Vec2Int(5, 1)));
    EXPECT_FALSE(m_Map.CheckInMap(Vec2Int(6, 1)));
}

TEST_F(Map, NpcsAndWaterOccupyTheirCellsInTheirLevelOnly) {
    EXPECT_TRUE(m_Map.CheckPosEmpty(Vec2Int(2, 2))) << "without a level";
    // The second NPC stands outside the map, which must do no harm.
    SetLevel(R"("NpcList": [[1, 2, 2], [1, 99, -1]], "tileMap": [[3, 2]])");
    // An NPC, then water, then two cells outside the field, which count as occupied too.
    for (const Vec2Int& cell : {Vec2Int(2, 2), {3, 2}, {-1, 2}, {2, 99}})
        EXPECT_FALSE(m_Map.CheckPosEmpty(cell)) << TextOf({cell});
    // Of the eight neighbours the row below lies outside, and (2, 2) and (3, 2) are taken.
    EXPECT_EQ(Ring({2, 1}, 0, 1, false), "1,1 1,2 3,1");
    m_Map.curLevel = 1;
    EXPECT_TRUE(m_Map.CheckPosEmpty(Vec2Int(2, 2)));
    // Added directly to the list after the cell was already asked for, so an answer kept from
    // before would be wrong.
    m_Map.levelData()->tileMap.emplace_back(2, 2);
    EXPECT_FALSE(m_Map.CheckPosEmpty(Vec2Int(2, 2))) << "a placement was added";
}

TEST_F(Map, RingsLeaveOutTheInnerSquareAndWhatIsTooNearTheRim) {
    // The inner distance itself is left out, so 0 drops the centre, and 1 to 1 leaves nothing. The
    // cells come column by column.
    EXPECT_EQ(Ring({3, 3}, 0, 1, true), "2,2 2,3 2,4 3,2 3,4 4,2 4,3 4,4");
    EXPECT_EQ(Ring({3, 3}, 1, 1, true), "");
    // The centre needs an inner distance of -1 and the flag as well.
    EXPECT_EQ(Ring({3, 3}, -1, 0, true), "3,3");
    EXPECT_EQ(Ring({3, 3}, -1, 0, false), "");
    // Column 2 starts 1 from the left rim, less than the 1.1 asked for, while row 2 starts 1.23
    // from the lower one. So column 2 is left out and row 2 stays.
    EXPECT_EQ(Ring({2, 2}, 0, 1, 1.1f, false), "3,2 3,3");

    // An asset without tiles sets no limits, and even a cell far away counts as empty. The
    // distance from the rim still cuts the ring: column 18 and row 22 are missing.
    m_Map.SetQmcAsset(TileMapAsset::Decode({.Bytes = "cellSize 1"}));
    EXPECT_TRUE(m_Map.CheckPosEmpty(Vec2Int(-4, 99)));
    EXPECT_EQ(Ring({17, 21}, 0, 1, 9.0f, false), "16,20 16,21 17,20");
}

TEST_F(Map, ASearchTakesTheFirstOfEqualWays) {
    using enum AStarPathType;
    EXPECT_EQ(Way({2, 2}, {2, 2}, All), "2,2");
    EXPECT_EQ(Way({1, 1}, {2, 2}, All), "1,1 2,2");
    // Going by (2, 1) would be just as short; the step to (1, 2) is found first and kept.
    EXPECT_EQ(Way({1, 1}, {2, 2}, CrossShape), "1,1 1,2 2,2");
    // A diagonal step never changes whether x + y is even. The start has 2 and the target 3, so it
    // can't be reached.
    EXPECT_EQ(Way({1, 1}, {2, 1}, XShape), "");
    // The start is outside the field and its straight neighbours are too, so the diagonal one is
    // taken in spite of the shape.
    EXPECT_EQ(Way({0, 0}, {1, 1}, CrossShape), "0,0 1,1") << "without a neighbour of its shape any will do";
    // From here no neighbour lies inside the field.
    EXPECT_EQ(Way({9, 9}, {1, 1}, All), "");

    SetLevel(R"("tileMap": [[2, 1, 1, 2]])");
    // The water covers (2, 1) and (2, 2), so the way has to go round by row 3.
    EXPECT_EQ(Way({1, 1}, {3, 1}, CrossShape), "1,1 1,2 1,3 2,3 3,3 3,2 3,1");
    // The target itself is water, which a walker can't enter and a flyer can.
    EXPECT_EQ(Way({1, 1}, {2, 2}, All), "");
    EXPECT_EQ(Way({1, 1}, {2, 2}, All, /*fly=*/true), "1,1 2,2");
    // The same search has run above, so the storage it needs is already there.
    EXPECT_EQ(AllocationsOf([&] { m_Paths.FindPath(Vec2Int(1, 1), Vec2Int(3, 1), CrossShape, false); }), 0u);
}

TEST_F(Map, AChapterNumbersItsPlacementsAndRefusesWhatItDoesNotKnow) {
    // Numbers are shared by the groups of one Id. The second group asks for 100002, so the first
    // skips it and gives 100001 and 100003 to its entities, which leaves 100004 for the trap and
    // 100005 for the last entity. Level 2 starts again at 100001.
    const auto chapter = Chapter(R"({"listLevel": [
        {"Id": 1, "EntityList": [[7, 2, 3], {"id": 8, "entityType": "Teammate"}], "NpcList": [{"type": "Trap"}]},
        {"Id": 1, "group": 1, "EntityList": [{"serialId": 100002}, [7, 1, 1]]},
        {"Id": 2, "EntityList": [[7, 1, 1]]}]})");
    std::vector<int> serialIds;
    for (const QMCLevelData& level : chapter->listLevel)
        for (const QMC::EntityData& entity : level.EntityList)
            serialIds.push_back(entity.serialId);
    EXPECT_THAT(serialIds, ElementsAre(100001, 100003, 100002, 100005, 100001));
    EXPECT_EQ(chapter->GetLevelData(1, 0)->GetEntityCount(QMC::EntityType::Teammate), 1);
    EXPECT_EQ(chapter->GetLevelDatas(1).size(), 2u);
    EXPECT_EQ(chapter->GetLevelData(2, 1), nullptr);

    // An unknown list, an unknown member of an entity and a placement with too few numbers must
    // all be refused, so that a mistake in the content isn't passed over.
    for (const char* level : {R"("Enemies": [])", R"("EntityList": [{"boss": true}])", R"("tileMap": [[1]])"})
        EXPECT_THROW(SetLevel(level), ContentError) << level;
}

TEST_F(Map, SettingALevelUpPlacesNpcsWithBoxesAndMergesTheWater) {
    // Seven cells of water, given as a block of 3 by 2 and a single cell. The last NPC has no
    // template, and setting the level up must cope with that.
    QMCLevelData& level = SetLevel(R"("tileMap": [[1, 1, 3, 2], [1, 3]], "NpcList": [
        {"template": {"asset": "prefab_Rock"}, "x": 4, "y": 5}, {"template": {"asset": "prefab_Big_SawTrap"}}, {}])");
    level.Preview(6, 6, /*previewEnemy=*/false, /*isIngame=*/true);

    const SceneObject& rock = *level.NpcList[0].target;
    // The object is named by its serial number, which was given on decoding.
    EXPECT_EQ(rock.Path(), "Quiltmap/TileWorld/Npc_layer/100001");
    EXPECT_LT(glm::distance(rock.GetTransform().Position(), m_Map.GetWorldPosition({4, 5})), 1e-5f);
    EXPECT_EQ(rock.GetComponent<BoxCollider>()->Size(), Vec3(1, 1.5f, 1));
    // The template with SawTrap in its name gets no box, unlike the rock.
    EXPECT_EQ(level.NpcList[1].target->GetComponent<BoxCollider>(), nullptr);

    std::vector<Rect> pools;
    for (const Transform* child : level.GetLevelLayer().GetTransform().Children()) {
        if (child->GetObject().Layer() != LayerManager::WaterLayerId)
            continue;
        const Vec3 centre = child->LocalPosition(), size = child->GetComponent<BoxCollider>()->Size();
        // A Rect serves here as four numbers, the centre and the size, not a corner and the size.
        // They are local to the layer and count in cells, without the depth of 1.23: the block
        // from (1, 1) has its centre at 1 + 3 / 2 = 2.5 and 1 + 2 / 2 = 2.
        pools.push_back({centre.x, centre.z, size.x, size.z});
    }
    EXPECT_THAT(pools, ElementsAre(Rect{2.5f, 2, 3, 2}, Rect{1.5f, 3.5f, 1, 1}));
}

TEST_F(Map, TheWatersTilesFollowItsShore) {
    // Each tile's sprite is named by one letter, which later marks its place in the picture.
    const std::pair<const char*, char> tiles[] = {{"fill", '~'},
                                                  {"northEdge", 'n'},
                                                  {"southEdge", 's'},
                                                  {"eastEdge", 'e'},
                                                  {"westEdge", 'w'},
                                                  {"northWestExteriorCorner", '1'},
                                                  {"northEastExteriorCorner", '2'},
                                                  {"southWestExteriorCorner", '3'},
                                                  {"southEastExteriorCorner", '4'},
                                                  {"northWestInteriorCorner", 'A'},
                                                  {"northEastInteriorCorner", 'B'},
                                                  {"southWestInteriorCorner", 'C'},
                                                  {"southEastInteriorCorner", 'D'}};
    std::string sprites;
    for (const auto& [name, mark] : tiles)
        sprites += fmt::format(R"("{}Tile": {{"asset": "{}"}}, )", name, mark);
    // A cross of two bars that share the cell (1, 1), and a single cell at (3, 0) that touches the
    // cross only at a corner.
    QMCLevelData& level = SetLevel(R"("tileMap": [[0, 1, 3, 1], [1, 0, 1, 3], [3, 0]])", sprites);
    level.Preview(4, 3, /*previewEnemy=*/false, /*isIngame=*/true);

    // A cell is drawn with 2 by 2 tiles, so 4 by 3 cells make 8 by 6 letters. The first line is
    // the north, hence the 5 minus twice z below.
    std::vector<std::string> picture(6, std::string(8, '.'));
    for (const Transform* child : level.GetLevelLayer().GetTransform().Children())
        if (const auto* tile = child->GetComponent<SpriteRenderer>())
            picture[5 - static_cast<int>(child->LocalPosition().z * 2)]
                   [static_cast<int>(child->LocalPosition().x * 2)] = tile->GetSprite()->Name()[0];
    // Where the bars cross, the four tiles are interior corners, named by the side the water goes
    // on to: D, the south-east one, is at the north-west. The cell at the lower right keeps its
    // own four exterior corners, since touching at a corner doesn't join waters. No '~' appears,
    // because no tile here has water all round.
    EXPECT_THAT(picture, ElementsAre("..12....", //
                                     "..we....", //
                                     "1nDCn2..", //
                                     "3sBAs4..", //
                                     "..we..12", //
                                     "..34..34"));
}

} // namespace
