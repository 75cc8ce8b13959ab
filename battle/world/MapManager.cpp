/*
 * Sorts grids into areas by scene id, and works the level's exit through scene objects, passing
 * over those that the map lacks.
 */
#include "battle/world/MapManager.h"

#include "battle/entities/Teleport.h"
#include "battle/state/GuideSteps.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameNode.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Scene.h"

using namespace Engine;

namespace {

// Makes the scene's area on its first grid; later grids join it.
void AddTo(std::map<int, MapArea>& areas, const MapGrid& grid) {
    MapArea& area = areas[grid.SceneID];
    area.AreaID = grid.SceneID;
    area.AddGrid(grid);
}

} // namespace

MapGrid::MapGrid(int sceneId, int areaId, std::string_view position, std::string_view size)
    : SceneID(sceneId), AreaID(areaId), Pos(CommonUtility::GetVec3ByString(position)),
      Size(CommonUtility::GetVec3ByString(size)) {}

void MapManager::SetGameDoor(bool close) {
    // Done before the door is looked for, so that a map without one still has its wall switched.
    if (const SceneObject* wall = Scene::Find("Wall1"))
        if (const Transform* bar = wall->GetTransform().FindDescendant("Wall1_door"))
            bar->GetObject().SetActive(close);

    const SceneObject* door = GameNode::GetTeleport();
    if (!door)
        return;
    if (Animator* animator = door->GetComponentInChildren<Animator>())
        animator->Play(close ? "Idle" : "Open");
    // Until the tutorial is done, the sign's children are hidden on opening and shutting alike;
    // nothing here shows them again.
    if (GuideSteps::IsTutorialDone())
        return;
    if (const Transform* sign = door->GetTransform().FindDescendant("Door_Next"))
        for (int i = 0; i < sign->ChildCount(); ++i)
            sign->GetChild(i).GetObject().SetActive(false);
}

void MapManager::SetTeleportEnable(bool enable) {
    // Adds the portal if the door lacks it, even when disarming.
    if (SceneObject* door = GameNode::GetTeleport())
        door->GetOrAddComponent<Teleport>().Enable = enable;
}

void MapManager::AddMapGridInfo(const MapGrid& grid) {
    AddTo(m_MapAreas, grid);
}

void MapManager::AddBattleGridInfo(const MapGrid& grid) {
    AddTo(m_BattleAreas, grid);
}
