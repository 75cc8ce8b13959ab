/*
 * Posts signals that run the commands for building a level's map and for scanning it for paths,
 * then checks the bounds, the start, the gate and the path graphs. Each signal is mapped to its
 * command followed by a counter, so the counter tells whether a sequence went through. A build
 * reads its stage record and level from the BattleManager, which the fixture's Build fills before
 * it posts. Failures come back as exceptions from the post.
 */
#include "battle/entities/Teleport.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "battle/world/BattleCreateMapCommand.h"
#include "battle/world/BattleScanAStarPath.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameNode.h"
#include "battle/world/MapManager.h"
#include "battle/world/Quiltmap.h"
#include "engine/paths/PathScanner.h"
#include "engine/render/WorldText.h"
#include "engine/scene/Scene.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "protocol/Stage.pb.h"
#include "tests/support/game/Arena.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

struct BuildSignal : Signal<> {};
struct ScanSignal : Signal<> {};

// Never set back to 0, while the tests compare it with totals of their own; each of them therefore
// counts on being the first to run in its process.
int finishedSequences = 0;

// Comes last in both sequences, so it runs only after the command before it has released.
struct CountCommand : SignalCommand {
    void Execute() override {
        ++finishedSequences;
        Release();
    }
};

// Provides a small room with a gate, a stage of five levels and the two mapped sequences.
class MapBuild : public Arena {
protected:
    static constexpr int Stage = 900010;

    void SetUp() override {
        // The gate's parts are named as Shown looks for them; the tests tell from these which ones
        // a level has switched on.
        AddAsset("TestGate.prefab", R"({"children": [
            {"name": "DoorAni", "children": [{"name": "Door_Next", "children": [{"name": "NextArrow"}]}]},
            {"name": "LevelNum", "components": {"WorldText": {}}}, {"name": "DoorIcon_Start"}, {"name": "DoorIcon_Boss"},
            {"name": "Wall1", "children": [{"name": "Wall1_door"}]}]})");
        // Four cells wide and three high from (5, 5). The last line of the map is its lowest row,
        // so P, the start, lies at (6, 5) and D, the exit, at (6, 7).
        AddAsset("TestRoom.tilemap", "origin 5 5\n[legend]\n. Pa_Inside\nP Pa_Inside Start\nD Pa_Inside Exit\n"
                                     "[build]\nfloor Pa_Inside\nobject Start name=Player_BornPostion\n"
                                     "object Exit name=Gate template=prefab_TestGate\n[map]\n.D..\n....\n.P..\n");
        AddRow("Stage", "ID=900010 Type=1 MaxLevel=4");
        // Levels 0 to 2 share one room, so going from one to the next needs no new map. Level 3
        // has another map and is of type 4, and level 4 names a map that doesn't exist.
        const char* levels[] = {"LevelType=2 MapResource=TestRoom", "LevelType=1 MapResource=TestRoom",
                                "LevelType=1 MapResource=TestRoom", "LevelType=4 MapResource=TestField",
                                "LevelType=1 MapResource=Nowhere"};
        for (int level = 0; level < 5; ++level)
            AddRow("StageLevel", fmt::format("ID=90001{0} Chapter=900010 Level={0} {1}", level, levels[level]));
        StartWithoutField();
        auto& mapper = CommandChannel::GetInstance().SignalMapper();
        mapper.Map<BuildSignal>().To<BattleCreateMapCommand>().To<CountCommand>().InSequence();
        mapper.Map<ScanSignal>().To<BattleScanAStarPath>().To<CountCommand>().InSequence();
    }

    static void Build(int level, int stage = Stage) {
        auto record = std::make_shared<Protocol::StageRecord>();
        record->set_stageid(stage);
        // Six gates with the ids 10 to 15, one more than there are level rows: level 5 has a gate
        // but no row, and level 6 has neither.
        for (int gate = 0; gate < 6; ++gate)
            record->add_gatelist()->set_gateid(gate + 10);
        Battle().SetCurStageReocrd(record);
        Battle().SetCurrentLevel(level);
        Post<BuildSignal>();
    }
    /// The gate's objects that are switched on.
    static std::string Shown() {
        std::string shown;
        for (const char* name : {"LevelNum", "DoorIcon_Start", "DoorIcon_Boss", "Wall1_door", "NextArrow"})
            if (Scene::Find(name))
                shown += std::string(name) + ' ';
        return shown;
    }
};

TEST_F(MapBuild, SetsTheStartTheBoundsAndTheDoorOfEachLevel) {
    Build(0);
    // A handle and not a plain pointer, because later builds may destroy the gate.
    const Handle<SceneObject> door = GameNode::GetTeleport();
    const MapManager& map = InjectorFactory::Get<MapManager>();
    // The columns run from 5 to 5 + 4 = 9 and the rows from 5 to 5 + 3 = 8; rows are 1.23 deep.
    EXPECT_EQ(Vec4(map.Left(), map.Right(), map.Bottom(), map.Top()), Vec4(5, 9, 5 * 1.23f, 8 * 1.23f));
    EXPECT_EQ(GameNode::QmCreator()->GetCellPosition(GameNode::PlayerBronPos->Position()), Vec2Int(6, 5));
    EXPECT_EQ(Shown(), "DoorIcon_Start Wall1_door NextArrow ");
    EXPECT_TRUE(door->GetComponent<Teleport>()->Enable);

    // The level is left finished, so that the next build has to reset this; IsLevelOver is checked
    // after it.
    Battle().EndLevel();
    Battle().SetLevelFinish(true);
    Build(1);
    EXPECT_EQ(GameNode::GetTeleport(), door.Get()) << "the map is kept";
    EXPECT_FALSE(Battle().IsLevelOver());
    EXPECT_EQ(Shown(), "LevelNum NextArrow ");
    // The number shown is the gate's id, 1 + 10, and not the level.
    EXPECT_EQ(Scene::Find("LevelNum")->GetComponent<WorldText>()->Text(), "11");

    // Set before the build, which then leaves the arrow off.
    UPlayerPrefs::SetBool("Newbie_Battle_1", false);
    Build(2);
    // Level 2 has the same type and map as level 1, but the level after it is of type 4; its door
    // shows the boss icon instead of a number.
    EXPECT_EQ(Shown(), "DoorIcon_Boss ");

    Build(3);
    // The other map has no exit, so the gate of the old one must not be found any more.
    EXPECT_EQ(GameNode::GetTeleport(), nullptr);
    EXPECT_EQ(map.MapRect, (Rect{5, 5, 13, 17}));
    EXPECT_EQ(finishedSequences, 4);
}

TEST_F(MapBuild, AMapThatWasRemovedIsBuiltAgain) {
    Build(0);
    // Removes the built objects but leaves the map's asset set. The next build asks for that same
    // map and must notice that its objects are gone.
    for (const BuildLayer& layer : GameNode::QmCreator()->qmcAsset()->MapBuildLayers)
        GameNode::QmCreator()->DestroyLayerObjects(layer.Id);
    Build(0);
    EXPECT_NE(GameNode::GetTeleport(), nullptr);
}

TEST_F(MapBuild, OneThatFailsLeavesTheBattleAndSpoilsNoLaterOne) {
    int left = 0;
    SignalOf<BattleFinishSignal>().AddListener([&] { ++left; });
    const auto failsWith = [](const char* text) { return ThrowsMessage<std::runtime_error>(HasSubstr(text)); };
    // Posts without Build, so that no record is set. Each of the four cases fails at a later
    // stage: no record, no gate, no level row, no map.
    EXPECT_THAT([] { Post<BuildSignal>(); }, failsWith("m_BattleManager.CurStageReocrd is null"));
    EXPECT_THAT([] { Build(6); },
                failsWith("m_BattleManager.CurrentLevel:6m_BattleManager.CurStageReocrd.StageId:900010"
                          "m_BattleManager.CurStageReocrd.GateList:6"));
    EXPECT_THAT([] { Build(5); }, failsWith("StageLevel"));
    EXPECT_THAT([] { Build(4); }, failsWith("asset_Nowhere"));
    // Each failure also raises the signal that leaves the battle, once.
    EXPECT_EQ(left, 4);
    const SceneObject& cover = GameNode::GetUILoadingDialog()->GetObject();
    // The loading cover must go away after a failure too, or it would hide what comes next.
    EXPECT_TRUE(RunUntil([&] { return !cover.ActiveSelf(); }));
    EXPECT_EQ(Battle().CurStageReocrd(), nullptr);

    Build(0);
    // Only this build reached the counter; the failed sequences were cut off before it and don't
    // block a new one.
    EXPECT_EQ(finishedSequences, 1);
}

TEST_F(MapBuild, TheScanFitsTheGraphsAndWaitsForAPauseToEnd) {
    Build(0);
    GameLogic::SetPause(true);
    GameLogic::SetPause(true);
    Post<ScanSignal>();
    Run(1);
    // The build and the scan. The command releases its sequence without waiting for the scan,
    // whose end shows in ScanAStarFinished alone.
    EXPECT_EQ(finishedSequences, 2);
    EXPECT_FALSE(Battle().ScanAStarFinished);

    // A single resume after the two pauses is enough here for the scan to finish within two steps.
    GameLogic::SetPause(false);
    Steps(2);
    EXPECT_TRUE(Battle().ScanAStarFinished);
    for (const GridGraph& graph : PathScanner::Active()->Graphs()) {
        // The centre of the room: (5 + 9) / 2 = 7 across and (5 + 8) / 2 = 6.5 rows of 1.23 in
        // depth.
        EXPECT_EQ(graph.Center, Vec3(7, 0, 6.5f * 1.23f));
        EXPECT_EQ(Vec2Int(graph.Nodes().Width(), graph.Nodes().Depth()), Vec2Int(20, 18));
    }
    // The point lies left of the room, whose edge is at 5; the nearest place to stand is 0.4
    // inside it.
    EXPECT_NEAR(CommonUtility::GetNearestPostion({0, 0, 8}).x, 5.4f, 0.01f) << "two nodes in from the border";
}

} // namespace
