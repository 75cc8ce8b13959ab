/*
 * Prepares the map for the current level in three steps: it selects the level's data, builds the
 * map or keeps the one that stands, and then sets up door, bounds and camera. Execute reaches the
 * last step, MakaData, either directly when the map is kept or through the builder's MapReady
 * callback. A missing record, gate, row or map ends in Abort, which throws, so the steps after it
 * don't run.
 */
#include "battle/world/BattleCreateMapCommand.h"

#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/GameNode.h"
#include "battle/world/MapManager.h"
#include "battle/world/Quiltmap.h"
#include "engine/render/WorldText.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Text.h"
#include "framework/commands/CommandChannel.h"
#include "framework/resources/LoadIfKnown.h"
#include "presentation/field/CameraFollow.h"
#include "protocol/Stage.pb.h"
#include "tables/Tables.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// Ends the build and its sequence. Leaving the battle takes the cover off, and shows the home screen.
[[noreturn]] void Abort(const std::string& error) {
    // Posted first, as nothing after the throw would run.
    Post<BattleFinishSignal>();
    throw std::runtime_error(error);
}

// Reusing the scene's builder is what lets Execute find a map that is already built.
Quiltmap& FindOrCreateBuilder() {
    Quiltmap* found = Scene::FindComponent<Quiltmap>();
    return found ? *found : SceneObject::Create("Quiltmap").AddComponent<Quiltmap>();
}

const SceneLevelData* FindLevelRow(const BattleManager& battle, int level) {
    return Tables::Get<WorldBusinesssData>().GetSceneLevel(battle.CurrentChapter(), level);
}

/// Points the battle's state at the stage, gate and row of the level to build.
void SelectLevel(BattleManager& battle) {
    const Protocol::StageRecord* record = battle.CurStageReocrd();
    if (!record) {
        constexpr char NoRecord[] = "m_BattleManager.CurStageReocrd is null";
        LoggerHelper::Error(NoRecord);
        Abort(NoRecord);
    }

    // The chapter has to be set before the row is looked up, since FindLevelRow reads it from the
    // battle.
    battle.SetCurrentChapter(record->stageid());
    battle.BattlingChapter = record->stageid();
    if (battle.CurrentStageType() == StageType::TalentChapter)
        battle.SetCurrentLevel(1);

    // Read after the talent chapter's reset to level 1, so that gate and row belong to the same
    // level.
    const int level = battle.CurrentLevel();
    if (!battle.SelectGate(level)) {
        LoggerHelper::Log("m_BattleManager.CurrentLevel is outofrange");
        Abort(fmt::format("m_BattleManager.CurrentLevel:{0}m_BattleManager.CurStageReocrd.StageId:{1}"
                          "m_BattleManager.CurStageReocrd.GateList:{2}",
                          level, record->stageid(), record->gatelist_size()));
    }

    battle.SceneLevelData = FindLevelRow(battle, level);
    if (!battle.SceneLevelData)
        Abort(fmt::format("The table StageLevel has no row for level {0} of stage {1}", level, record->stageid()));
}

/// Shows over the door the level's number, or in its place the sign of the start or of a boss ahead.
void InitLevelNum(const Transform& root, const BattleManager& battle) {
    // The label can be a world text or a UI text, so both are tried. It shows the gate's id, not
    // CurrentLevel.
    if (const Transform* number = root.FindDescendant("LevelNum")) {
        const std::string gateId = std::to_string(battle.m_StageGateRecord->gateid());
        if (auto* text = number->GetComponent<WorldText>())
            text->SetText(gateId);
        if (auto* text = number->GetComponent<Text>())
            text->SetText(gateId);
    }

    const SceneLevelData* next = FindLevelRow(battle, battle.CurrentLevel() + 1);
    const bool isBossNext = next && static_cast<StageLevelType>(next->LevelType) == StageLevelType::eBossLevel;
    // Level 0 shows the start sign even if a boss follows. At level 4, a row for level 5 of type
    // eBossLevel gives the boss sign; another type, or no row, gives the number.
    const std::string_view shown = battle.CurrentLevel() == 0 ? "DoorIcon_Start"
                                   : isBossNext               ? "DoorIcon_Boss"
                                                              : "LevelNum";
    // Sets all three signs, so that one left on from the previous level goes off when the map is
    // kept.
    for (const std::string_view name : {"LevelNum", "DoorIcon_Start", "DoorIcon_Boss"})
        if (const Transform* sign = root.FindDescendant(name))
            sign->GetObject().SetActive(name == shown);
}

} // namespace

void BattleCreateMapCommand::Execute() {
    LoggerHelper::Log("cmd:BattleCreateMapCommand");
    BattleManager& battle = Battle();
    battle.ScanAStarFinished = false;
    battle.SetHasRevNormalBattleReport(false);
    battle.BeginLevel();
    GameNode::EnsureAstar();
    Quiltmap& builder = FindOrCreateBuilder();
    // MakaData reads the bounds through QmCreator, so the builder must be set on both paths.
    GameNode::SetQmCreator(&builder);
    SelectLevel(battle);

    const std::string& mapName = battle.SceneLevelData->MapResource;
    // The name alone isn't enough: it is stored before the map is loaded and built, so it can
    // match although that build failed.
    if (mapName == battle.m_CurMapResName && builder.IsBuilt())
        return MakaData();

    battle.m_CurMapResName = mapName;
    const auto map = LoadIfKnown<TileMapAsset>("asset_" + mapName);
    if (!map)
        Abort(fmt::format("There is no map \"asset_{0}\"", mapName));
    builder.SetQmcAsset(map);
    // The listeners are added before the runs, as a build that completes within the call would
    // otherwise go unheard.
    builder.BlueprintComplete.Add({this, &BattleCreateMapCommand::BlueprintMapReady});
    builder.BuildComplete.Add({this, &BattleCreateMapCommand::MapReady});
    builder.RunBlueprintLayers(/*preview=*/false);
    builder.RunBuildLayers(/*forceFullRebuild=*/true);
}

void BattleCreateMapCommand::BlueprintMapReady(TileMapGenerator& builder) {
    builder.BlueprintComplete.Remove({this, &BattleCreateMapCommand::BlueprintMapReady});
    LoggerHelper::Log("Blueprint ready");
}

void BattleCreateMapCommand::MapReady(TileMapGenerator& builder) {
    // The builder outlives this build, so a listener left on it would be called again for the next
    // map.
    builder.BuildComplete.Remove({this, &BattleCreateMapCommand::MapReady});
    LoggerHelper::Log("Build complete");
    MakaData();
}

void BattleCreateMapCommand::MakaData() {
    BattleManager& battle = Battle();
    MapManager& map = InjectorFactory::Get<MapManager>();
    GameLogic::GameState = GameLogic::EGameState::Gaming;
    GameNode::FindMarkers();
    if (const SceneObject* door = GameNode::GetTeleport()) {
        // Searching from the door's parent also finds signs that are placed beside the door.
        const Transform* frame = door->GetTransform().Parent();
        InitLevelNum(frame ? *frame : door->GetTransform(), battle);
    }

    if (battle.CurrentLevelType() == StageLevelType::eFirstLevel) {
        if (battle.CurrentChapter() == StageIds::Tutorial)
            battle.SetLevelFinish(true);
        map.SetTeleportEnable(true);
    }
    // Must follow the block above: the tutorial's first level has just been marked finished there,
    // so its door opens.
    map.SetGameDoor(/*close=*/!battle.LevelFinish());
    map.MapRect = GameNode::QmCreator()->PlayableRect();
    if (CameraFollow* rig = GameNode::GetCameraFollow())
        rig->MapFinish();
    // Called here and not in Execute, because a fresh build gets here through MapReady.
    Release();
}
