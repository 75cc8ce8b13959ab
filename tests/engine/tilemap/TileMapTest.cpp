/*
 * Takes drawn maps the whole way from text to scene: Read decodes a drawing into an asset, and
 * Built hands it to a new generator, runs the blueprint layers and then the build layers. The
 * asset tests look at layer grids and at the position given in each error. The generator tests
 * probe the scene itself with downward rays, lookups by name and handles, which shows what a later
 * build keeps and what it replaces.
 */
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/tilemap/TileMapGenerator.h"

#include <gmock/gmock.h>

using namespace Engine;

namespace {

// The drawing is 5 by 3 and the origin shifts it by 4, so its last row is y = 4 and its first
// column x = 4, and the map measures 9 by 7. A letter may stand for several layers: W is in
// Pa_Inside and in Walls, while _ is in none.
constexpr std::string_view Yard = R"(// A yard.
origin 4 4
[legend]
_
# Rim
. Pa_Inside
W Pa_Inside Walls
~ Pa_Inside Pond
P Pa_Inside Start
D Door
[build]
floor   Pa_Inside
edge    Rim
wall    Walls  color=#FF0000 height=2
water   Pond
barrier Door
object  Start  name=Player_BornPostion
object  Door   template=prefab_Door yaw=90
[map]
_#D#_
#.WW#
#P.~#
)";

std::shared_ptr<TileMapAsset> Read(std::string_view text) {
    const auto find = [](std::string_view name) {
        // A null result stands for an unknown template, which the last of the error cases relies
        // on.
        return name == "prefab_Door" ? Template::FromText("Door", R"({"children": [{"name": "DoorAni"}]})") : nullptr;
    };
    return TileMapAsset::Decode({"Map", text, find});
}

TileMapGenerator& Built(std::string_view text) {
    auto& generator = SceneObject::Create("Map").AddComponent<TileMapGenerator>();
    generator.SetAsset(Read(text));
    generator.RunBlueprintLayers();
    generator.RunBuildLayers();
    return generator;
}

/// The topmost collider over a cell.
std::optional<RaycastHit> HitOver(int x, int y) {
    // Cells are 1 wide in x but 1.23 deep in z, and 0.5 aims at the middle: cell (5, 4) is probed
    // at x = 5.5, z = 5.535. The ray starts above the tallest colliders expected here, which end
    // at 20.
    return Physics::Raycast({{x + 0.5f, 50, (y + 0.5f) * 1.23f}, -AxisUp});
}

TEST(TileMapAsset, TheDrawingBecomesLayersWithNorthUp) {
    TileMapGenerator& generator = Built(Yard);
    EXPECT_EQ(generator.GetAsset()->MapWidth, 9);
    EXPECT_EQ(generator.GetAsset()->MapHeight, 7);
    EXPECT_EQ(generator.LayerMap("Pa_Inside").Rectangles(), std::vector<CellRect>({{5, 4, 3, 2}}));
    EXPECT_TRUE(generator.LayerMap("Door")[6][6]);
    EXPECT_EQ(generator.LayerMap("Lava"), BoolMap(9, 7));
    EXPECT_THAT(TileMapAsset::TemplatesOf(Yard), testing::ElementsAre("prefab_Door"));
}

TEST(TileMapAsset, AMapMayBeOnlyACellSize) {
    // The \r of the line ending must not become part of the number.
    const auto map = Read("cellSize 2\r\n");
    EXPECT_EQ(map->CellSize, 2);
    EXPECT_TRUE(map->MapBlueprintLayers.empty());
}

TEST(TileMapAsset, ErrorsNameLineAndColumn) {
    const std::string legend = "[legend]\n. A\n";
    const std::pair<std::string, const char*> cases[] = {
        {"size 3", "line 1, column 1: expected"},
        {"\ncellSize nan", "line 2, column 10: \"nan\" is not a number"},
        {"origin 1 -1", "line 1, column 10: \"-1\" is not a number"},
        {legend + " . B", "line 3, column 2: '.' is in the legend already"},
        {legend + "ab B", "line 3, column 1: a line of the legend"},
        {legend + "[map]\n...\n.x.", "line 5, column 2: 'x' is not in the legend"},
        {legend + "[map]\n...\n..", "line 5, column 3: this row has 2 cells"},
        {legend + "[map]\n...\n....", "line 5, column 4: this row has 4 cells"},
        {legend + "[map]\n. .", "line 4, column 2: a blank"},
        {legend + "[map]\n" + std::string(513, '.'), "line 4, column 1: a drawing has at most"},
        {legend + "[build]\nroof A", "line 4, column 1: \"roof\" is none of"},
        {legend + "[build]\nwall", "line 4, column 1: \"wall\" needs"},
        {legend + "[build]\nwall B", "line 4, column 6: the legend above has no layer \"B\""},
        {legend + "[build]\nwall A height", "line 4, column 8: expected OPTION=VALUE"},
        {legend + "[build]\nwall A yaw=3", "line 4, column 8: \"wall\" has no option \"yaw\""},
        {legend + "[build]\nwall A color=red", "line 4, column 14: \"red\" is not a colour"},
        {legend + "[build]\nobject A template=prefab_X", "line 4, column 19: there is no template"},
    };
    for (const auto& test : cases)
        EXPECT_THAT([&] { Read(test.first); }, testing::ThrowsMessage<ContentError>(testing::StartsWith(test.second)));
}

TEST(TileMapGenerator, EachKindGetsItsCollidersOnStretchedCells) {
    Built(Yard);
    // A wall cell is floor as well, so the ray has to meet the wall's top at 2 before the floor at
    // 0.
    const struct {
        int X, Y, Layer;
        float Top;
        const char* Tag;
    } cases[] = {{5, 5, Layers::Floor, 0, "Terrain"},
                 {7, 5, Layers::Wall, 2, "Terrain"},
                 {8, 4, Layers::Edge, 20, "Terrain"},
                 {7, 4, Layers::Water, 1, ""},
                 {6, 6, Layers::VWall, 20, ""}};
    for (const auto& test : cases) {
        const RaycastHit hit = HitOver(test.X, test.Y).value();
        EXPECT_EQ(hit.Collider->GetObject().Layer(), test.Layer);
        EXPECT_EQ(hit.Collider->GetObject().Tag(), test.Tag);
        EXPECT_NEAR(hit.Point.y, test.Top, 1e-4f);
    }
    EXPECT_FALSE(HitOver(4, 6));
    // The two W cells must share one collider: 2 wide, 2 high as the height option says, and one
    // row of 1.23 deep.
    EXPECT_LT(glm::distance(HitOver(6, 5)->Collider->GetBounds().Size(), Vec3(2, 2, 1.23f)), 1e-4f);

    EXPECT_EQ(Scene::Find("Player_BornPostion")->GetTransform().Position(), Vec3(5.5f, 0, 4.5f * 1.23f));
    EXPECT_NEAR(Scene::Find("Door/DoorAni")->GetTransform().EulerAngles().y, 90, 1e-2f);
}

TEST(TileMapGenerator, WhenABuildCompletesOnlyTheNewMapStandsUnderTheSameRoot) {
    TileMapGenerator& generator = Built(Yard);
    const Handle<Transform> root = &generator.WorldRoot();
    const Handle<SceneObject> npcs = &SceneObject::Create("Npc_layer", root.Get());
    generator.SetAsset(nullptr);
    EXPECT_THROW(generator.RunBuildLayers(), std::logic_error);

    generator.SetAsset(Read("cellSize 2\n[legend]\nP S\n[build]\nobject S name=Player_BornPostion\n[map]\nP"));
    std::string story;
    generator.BlueprintComplete.Add([&](TileMapGenerator&) { story += "blueprint "; });
    generator.BuildComplete.Add([&](TileMapGenerator& builder) {
        story += "build";
        // The event must cope with a handler that empties its list while it is being called.
        builder.BuildComplete.Clear();
        EXPECT_FALSE(Scene::Find("DoorAni"));
        EXPECT_EQ(Scene::Find("Player_BornPostion")->GetTransform().Position(), Vec3(1, 0, 1.23f));
    });
    generator.RunBlueprintLayers();
    // Although no forced build is asked for, the objects of the former asset must go. The object
    // that the test itself put under the root must stay.
    generator.RunBuildLayers(false);
    EXPECT_EQ(story, "blueprint build");
    EXPECT_EQ(root.Get(), &generator.WorldRoot());
    EXPECT_TRUE(npcs);
}

TEST(TileMapGenerator, LayersAreDestroyedAtOnceAndOnlyAForcedBuildReplacesTheRest) {
    TileMapGenerator& generator = Built(Yard);
    const TileMapAsset& map = *generator.GetAsset();
    const Handle<SceneObject> door = Scene::Find("DoorAni");
    generator.DestroyLayerObjects(map.MapBuildLayers[1].Id);
    EXPECT_FALSE(HitOver(8, 4));
    // Only the destroyed edge layer is built again; the door handle still holds, which shows that
    // the finished layers were left alone.
    generator.RunBuildLayers(false);
    EXPECT_TRUE(HitOver(8, 4));
    EXPECT_TRUE(door);

    generator.RunBlueprintLayers(true);
    generator.RunBuildLayers();
    EXPECT_FALSE(door);
    for (const BuildLayer& layer : map.MapBuildLayers)
        generator.DestroyLayerObjects(layer.Id);
    EXPECT_EQ(generator.WorldRoot().ChildCount(), std::ssize(map.MapBlueprintLayers));
    for (const BlueprintLayer& layer : map.MapBlueprintLayers)
        generator.DestroyLayerObjects(layer.Id);
    EXPECT_EQ(generator.WorldRoot().ChildCount(), 0);
}

} // namespace
