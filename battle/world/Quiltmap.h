#pragma once

#include "battle/world/Vec2Int.h"
#include "engine/tilemap/TileMapGenerator.h"

class QMChapterData;
struct QMCLevelData;

/// Builds the level's map and answers every question about its cells: `GameNode::QmCreator`.
///
/// A level's map is the `TileMapAsset` "asset_" + `SceneLevelData::MapResource`. Keep its `cellSize` at 1, which
/// placements and bounds take for granted. The battle looks in it for:
///
/// - The blueprint layer "Pa_Inside". The rectangle round it is the playable area, which the walkable graph covers.
/// - An object "Player_BornPostion", where the heroes start.
/// - In a level with an exit, an object "DoorAni", which gets the portal. Its `Animator` has the states "Idle" (shut)
///   and "Open". Anywhere below its parent lie "LevelNum" (a `WorldText` or `Text`), "DoorIcon_Start" and
///   "DoorIcon_Boss"; below itself "Door_Next", whose children are hidden in the tutorial.
/// - An object "Wall1" with a descendant "Wall1_door", which is active while the door is shut, to keep the hero off it.
///
/// All but the first may be missing. The map's own walls and pools stop movement and the walkable graph, but only the
/// level's NPCs and water (`QMCLevelData`) make a cell occupied: drops, blinks and `PathFindingManager` know no others.
class Quiltmap : public Engine::TileMapGenerator {
public:
    static constexpr char PlayableLayer[] = "Pa_Inside";
    /// The playable area of a map without blueprint layers.
    static constexpr Engine::Rect DefaultRect{5, 5, 13, 17};

    static void Describe(Engine::TypeBuilder<Quiltmap>& type);

    /// Null until one is set.
    const std::shared_ptr<Engine::TileMapAsset>& qmcAsset() const { return GetAsset(); }
    void SetQmcAsset(std::shared_ptr<Engine::TileMapAsset> asset) { SetAsset(std::move(asset)); }
    /// The entry of `chapterData` for `curLevel` and `curGroup`, or null.
    QMCLevelData* levelData() const;

    /// Round that layer's cells: the corner in cells, the size in world units before the depth stretch.
    Engine::Rect GetMapRectFromBlueprintLayer(std::string_view layerName) const;
    /// The rectangle of `PlayableLayer`, worked out once.
    const Engine::Rect& PlayableRect() const { return Survey().Playable; }
    /// Cut towards zero.
    Vec2Int GetCellPosition(Engine::Vec3 position) const;
    /// The cell's centre, on the ground.
    Engine::Vec3 GetWorldPosition(Vec2Int cell) const;

    bool CheckInMap(Vec2Int cell) const { return PlayableRect().Contains(Engine::Vec2(cell)); }
    bool CheckInMap(Engine::Vec3 position) const { return CheckInMap(GetCellPosition(position)); }
    /// Whether the cell lies on the map and holds neither an NPC nor water. Always, without blueprint layers.
    bool CheckPosEmpty(Vec2Int cell) const;
    bool CheckPosEmpty(Engine::Vec3 position) const { return CheckPosEmpty(GetCellPosition(position)); }

    /// The free playable cells that are more than `min` and at most `max` cells from that of `position`, column by
    /// column. That cell itself needs a negative `min` and `containPos`. Valid until the next such question.
    const std::vector<Vec2Int>& GetRoundEmptyCells(Engine::Vec3 position, int min, int max, bool containPos) const;
    /// The empty cells round a point, without those nearer than `radius` to the playable area's rim.
    const std::vector<Vec2Int>& GetRoundEmptyCells(Engine::Vec3 position, int min, int max, float radius,
                                                   bool containPos) const;

    /// The stage's placements, and which of its entries stands; -1 for no level.
    std::shared_ptr<QMChapterData> chapterData;
    int curLevel = -1;
    int curGroup = 0;

private:
    /// What is worked out once for a map and a level, and again when the level's placements get more or fewer.
    struct Surveyed {
        std::shared_ptr<Engine::TileMapAsset> Map;
        std::shared_ptr<QMChapterData> Chapter;
        const QMCLevelData* Level = nullptr;
        std::size_t PlacementCount = 0;
        Engine::Rect Playable = DefaultRect;
        Engine::BoolMap Occupied;
    };

    bool HasBlueprint() const { return qmcAsset() && !qmcAsset()->MapBlueprintLayers.empty(); }
    float CellSize() const { return qmcAsset() ? qmcAsset()->CellSize : 1; }
    const Surveyed& Survey() const;

    mutable Surveyed m_Surveyed;
    mutable std::vector<Vec2Int> m_Ring;
};
