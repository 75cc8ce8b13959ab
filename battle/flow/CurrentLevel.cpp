/*
 * Answers what the commands ask about the level being played, from the stage row in BattleManager
 * and the nodes of the scene, and also stretches the map and opens the door. It keeps no state of
 * its own, so each call follows a change of stage or level at once.
 */
#include "battle/flow/CurrentLevel.h"

#include "battle/state/BattleManager.h"
#include "battle/world/GameNode.h"
#include "battle/world/MapManager.h"
#include "battle/world/QMChapterData.h"
#include "battle/world/Quiltmap.h"
#include "engine/scene/SceneObject.h"
#include "framework/core/InjectorFactory.h"
#include "framework/resources/ResourcesManager.h"
#include "tables/Tables.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

std::shared_ptr<QMChapterData> CurrentLevel::LoadChapter() {
    const auto& battle = Battle();
    const StageData* stage = battle.GetCurrentConfigData();
    if (!stage) {
        Tables::LogMissingRow(main::Stage::TableName, battle.CurrentChapter());
        return nullptr;
    }
    // A BattleResource of "ch3" loads "asset_ch3".
    const std::string name = "asset_" + stage->BattleResource;
    auto chapter = InjectorFactory::Get<ResourcesManager>().LoadAssetSync<QMChapterData>(name);
    if (!chapter)
        LoggerHelper::ErrorFormat("The placements {0} can't be loaded", name);
    return chapter;
}

Vec3 CurrentLevel::PointOf(const QMC::EntityData& placement) {
    // A cell is one unit wide, and its y becomes the depth of the world. The cell (3, 4) has its
    // middle at x 3.5 and z 4.5 times Hight_Fix.
    return {placement.x + 0.5f, 0, (placement.y + 0.5f) * GameLogic::Hight_Fix};
}

Transform* CurrentLevel::Layer() {
    const Quiltmap* builder = GameNode::QmCreator();
    QMCLevelData* level = builder ? builder->levelData() : nullptr;
    // A level that the asset lacks was set up from its first one, which the builder doesn't know of.
    return level ? &level->GetLevelLayer().GetTransform() : GameNode::NPCRoot();
}

int CurrentLevel::SkillPoolStore() {
    const StageData* stage = Battle().GetCurrentConfigData();
    return stage ? stage->SkillPoolStore : 0;
}

void CurrentLevel::StretchMap() {
    // The depth is scaled by the factor that PointOf uses. Change one without the other, and
    // spawned entities no longer stand on their cells.
    if (Quiltmap* builder = GameNode::QmCreator())
        builder->WorldRoot().SetLocalScale({1, 1, GameLogic::Hight_Fix});
}

void CurrentLevel::OpenWayOut() {
    // The flag also keeps BattleCreateSubHeroCommand from placing allies in this level.
    Battle().SetLevelFinish(true);
    InjectorFactory::Get<MapManager>().SetGameDoor(/*close=*/false);
}
