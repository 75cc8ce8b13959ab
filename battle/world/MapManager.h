#pragma once

#include "battle/world/GameLogic.h"
#include "framework/core/IModule.h"

#include <map>

/// A box-shaped area of a scene.
struct MapGrid {
    MapGrid(int sceneId, int areaId, float x, float y, float z, float sizeX, float sizeY, float sizeZ)
        : SceneID(sceneId), AreaID(areaId), Pos(x, y, z), Size(sizeX, sizeY, sizeZ) {}
    /// Both texts are written like "1&2&3".
    MapGrid(int sceneId, int areaId, std::string_view position, std::string_view size);
    /// From a table row of scene areas.
    template <class Row>
        requires requires(const Row& row) { row.AreaPos; }
    explicit MapGrid(const Row& row) : MapGrid(row.SceneID, row.AreaID, row.AreaPos, row.AreaSize) {}

    struct Bounds {
        Engine::Vec3 Center, Size;
    };
    Bounds bounds() const { return {Pos, Size}; }
    float MinWith() const { return Pos.x - Size.x * 0.5f; }
    float MaxWith() const { return Pos.x + Size.x * 0.5f; }
    float MinHight() const { return Pos.z - Size.z * 0.5f; }
    float MaxHight() const { return Pos.z + Size.z * 0.5f; }

    int SceneID;
    int AreaID;
    /// The centre.
    Engine::Vec3 Pos;
    Engine::Vec3 Size;
};

/// The areas of one scene.
struct MapArea {
    /// The first grid of each area id stays.
    void AddGrid(const MapGrid& grid) { m_Grids.try_emplace(grid.AreaID, grid); }

    /// The scene's id.
    int AreaID = 0;
    std::map<int, MapGrid> m_Grids;
};

/// The module that knows the bounds of the level, and works its door.
class MapManager : public LumoFramework::IModule {
public:
    /// In world units: x for the first two, z for the others.
    float Left() const { return MapRect.x; }
    float Right() const { return MapRect.x + MapRect.width; }
    float Top() const { return (MapRect.y + MapRect.height) * GameLogic::Hight_Fix; }
    float Bottom() const { return MapRect.y * GameLogic::Hight_Fix; }

    /// Shuts or opens the exit: the wall across it, and the door's animation.
    void SetGameDoor(bool close);
    /// Arms or disarms the door's portal, if the map has a door.
    void SetTeleportEnable(bool enable);

    void AddMapGridInfo(const MapGrid& grid);
    void AddBattleGridInfo(const MapGrid& grid);

    /// The playable area, as `Quiltmap::GetMapRectFromBlueprintLayer` gives it.
    Engine::Rect MapRect;
    /// By scene id. The battle itself reads none of these three.
    std::map<int, MapArea> m_MapAreas;
    std::map<int, MapArea> m_BattleAreas;
    std::optional<MapGrid> m_CurGrid;
};
