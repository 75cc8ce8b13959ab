#pragma once

#include "battle/world/Vec2Int.h"
#include "engine/core/Asset.h"
#include "engine/tilemap/BoolMap.h"

namespace Engine {
class SceneObject;
class Sprite;
class Template;
} // namespace Engine

namespace QMC {

enum class EntityType { Enemy, Teammate };
enum class NPCType { None, Trap, Box };

/// Where an enemy or ally starts.
struct EntityData {
    /// The template that an enemy is made from.
    std::string TemplateName() const;

    /// Only for previews: the battle finds the template by `id`.
    std::shared_ptr<Engine::Template> Source;
    /// The actor id.
    int id = 0;
    /// The entity id that it gets, by which the server's drops find it.
    int serialId = 0;
    int x = 0;
    int y = 0;
    bool isBoss = false;
    bool noGenerateId = false;
    EntityType entityType = EntityType::Enemy;
};

/// Where an obstacle, trap or box stands. Its cell counts as occupied.
struct NPCData {
    /// With none, nothing is placed.
    std::shared_ptr<Engine::Template> Source;
    int id = 0;
    int serialId = 0;
    NPCType type = NPCType::None;
    int x = 0;
    int y = 0;
    /// What `Preview` placed last, and under which object.
    Engine::Handle<Engine::SceneObject> target;
    Engine::Handle<Engine::SceneObject> npcLayer;
};

} // namespace QMC

/// What stands on the map in one level, or comes in one wave of it.
struct QMCLevelData {
    using Tile = std::shared_ptr<Engine::Sprite>;

    int GetEntityCount(QMC::EntityType type) const;
    /// The object "Npc_layer", found or made, and hung under the map: its children are placed as if cells were square.
    Engine::SceneObject& GetLevelLayer();
    /// The cells of `NpcList`, and those of `tileMap`.
    Engine::BoolMap GetNpcMap(int width, int height) const;
    Engine::BoolMap ConvertToTileMap(int width, int height) const;
    /// Puts the NPCs and the water into the scene; with `previewEnemy` also the templates of `EntityList`.
    void Preview(int mapWidth, int mapHeight, bool previewEnemy, bool isIngame);

    /// The level's number, and the wave's.
    int Id = 0;
    int group = 0;
    Engine::Handle<Engine::SceneObject> levelLayer;
    std::vector<QMC::EntityData> EntityList;
    std::vector<QMC::NPCData> NpcList;
    /// The water's pictures, each for a quarter of a cell: half a unit wide.
    Tile northEdgeTile, southEdgeTile, eastEdgeTile, westEdgeTile;
    Tile northEastExteriorCornerTile, northWestExteriorCornerTile;
    Tile southEastExteriorCornerTile, southWestExteriorCornerTile;
    Tile northEastInteriorCornerTile, northWestInteriorCornerTile;
    Tile southEastInteriorCornerTile, southWestInteriorCornerTile;
    Tile fillTile;
    /// The cells of water.
    std::vector<Vec2Int> tileMap;
};

/// The placements of all levels of a stage: the asset "asset_" + `StageData::BattleResource`, a file ending in
/// ".asset". Every member but "class" may be left out:
///
///     { "class": "QMChapterData", "Id": 10101,
///       "fillTile": {"asset": "png_WaterFill"},    // any of the thirteen tiles: for all levels that don't name theirs
///       "listLevel": [
///         { "Id": 0 },
///         { "Id": 1, "group": 0,                    // a level of waves has one entry for each, with groups from 0
///           "EntityList": [
///             [2001, 8, 14],                        // short for {"id": 2001, "x": 8, "y": 14}
///             {"id": 3001, "x": 11, "y": 18, "isBoss": true, "serialId": 100050},
///             {"id": 4001, "x": 11, "y": 7, "entityType": "Teammate"} ],
///           "NpcList": [
///             {"template": {"asset": "prefab_Spikes"}, "id": 6001, "type": "Trap", "x": 9, "y": 10} ],
///           "tileMap": [ [7, 9], [12, 9, 3, 2] ] }  // water: a cell, or x, y, width and height
///       ] }
///
/// An entry may also draw what it places: "plan" is a list of rows, north first, whose lower left character is the cell
/// (5, 5). The chapter's "legend" tells what each character but "." stands for: "water", an NPC (it has a "template")
/// or an entity.
///
///     "legend": { "g": {"id": 2001}, "#": {"template": {"asset": "prefab_Stone"}}, "~": "water" }
///
/// Cells are those of the level's tile map. Placements without a "serialId" get the free ones from 100001 on, counted
/// anew for each level number: through its groups in the file's order, in each the entities before the NPCs.
class QMChapterData : public Engine::Asset {
public:
    static constexpr int FirstSerialId = 100001;

    static void Describe(Engine::TypeBuilder<QMChapterData>& type);
    /// Throws for a member that is unknown or doesn't fit.
    static std::shared_ptr<QMChapterData> Decode(const Engine::AssetSource& source);

    /// The first such entry, or null.
    QMCLevelData* GetLevelData(int level, int group);
    /// All groups of that level.
    std::vector<QMCLevelData*> GetLevelDatas(int level);

    int Id = 0;
    std::vector<QMCLevelData> listLevel;
};
