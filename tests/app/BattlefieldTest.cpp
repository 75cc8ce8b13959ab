/*
 * Builds a scene from a text tile map, scans the path graph over it and sends a tank from flag to
 * flag. Each leg first proves by a ray that the straight way is blocked, then steps frames until
 * the tank arrives, checking its stride and its distance from the obstacles on the way. The map,
 * the flag prefab and the scene are packed before the scene is loaded by name.
 */
#include "app/GameSetup.h"
#include "engine/assets/SceneLoader.h"
#include "engine/core/Loop.h"
#include "engine/paths/PathAgent.h"
#include "engine/paths/PathScanner.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestContent.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

/// Four flags, with walls and water between each and the next.
constexpr char Map[] = R"(origin 4 4

[legend]
#  Rim
.  Pa_Inside
W  Pa_Inside Walls
~  Pa_Inside Pond
1  Pa_Inside Flag1
2  Pa_Inside Flag2
3  Pa_Inside Flag3
4  Pa_Inside Flag4

[build]
edge    Rim
floor   Pa_Inside
wall    Walls
water   Pond
object  Flag1      template=prefab_TestFlag name=Flag1
object  Flag2      template=prefab_TestFlag name=Flag2
object  Flag3      template=prefab_TestFlag name=Flag3
object  Flag4      template=prefab_TestFlag name=Flag4

[map]
###############
#.............#
#...........2.#
#.3...WWW.....#
#..WW.....~~~~#
#..WW.....~~~~#
#.....WWW...~~#
#~~...........#
#~~~..........#
#~~~~..WWWW...#
#.........W...#
#.......1.W...#
#WWW......W...#
#....WWWWWW...#
#.............#
#..W......~~..#
#.4W......~~..#
#..W..........#
###############
)";

constexpr char Field[] = R"({"children": [
  {"components": {"TileMapGenerator": {"Asset": {"asset": "asset_TestField"}, "BuildOnAwake": true}}},
  {"template": "prefab_AStar"},
  {"name": "Tank", "layer": 11, "position": [11.5, 0, 7.5], "components": {
    "CapsuleCollider": {"Center": [0, 1.5, 0], "Radius": 0.39, "Height": 3},
    "PathSeeker": {"GraphMask": ["Land"]},
    "PathAgent": {"MaxSpeed": 3, "SlowdownDistance": 1, "ConstrainInsideGraph": true}}}]})";

TEST(Battlefield, TheGamesPathGraphLeadsATankRoundTheWallsOfATileMap) {
    constexpr LayerMask Obstacles = Layers::Bit(Layers::Wall) | Layers::Bit(Layers::Edge) | Layers::Bit(Layers::Water);
    const LogCapture log;
    TestContent content;
    content.AddSample()
        .Add("bundles/test/TestFlag.prefab", "{}")
        .Add("bundles/test/TestField.tilemap", Map)
        .Add("scenes/field.scene", Field)
        .Pack();
    RegisterGameTypes();
    ASSERT_TRUE(SceneLoader::Load("field"));
    // The generator builds on waking, so the scan waits until the scene is loaded and a frame has
    // run; a graph scanned earlier could miss the walls.
    Loop::Advance();
    PathScanner::Active()->Scan();
    const Transform& tank = Scene::Find("Tank")->GetTransform();

    // Flag1 comes again at the end, so that the way back to it from Flag4 is driven too.
    for (const char* name : {"Flag1", "Flag2", "Flag3", "Flag4", "Flag1"}) {
        SCOPED_TRACE(name);
        const Vec3 flag = Scene::Find(name)->GetTransform().Position(), straight = flag - tank.Position();
        ASSERT_TRUE(Physics::Raycast({tank.Position() + AxisUp * 0.5f, straight}, glm::length(straight), Obstacles))
            << "the map should stand in the way";
        tank.GetComponent<PathAgent>()->SetDestination(flag);
        // A leg may take 900 frames. With frames of a sixtieth of a second, MaxSpeed 3 gives a
        // stride of 0.05, so the limit of 0.1 leaves some room but catches a jump.
        for (int frame = 0; glm::distance(tank.Position(), flag) > 0.3f; ++frame) {
            ASSERT_LT(frame, 15 * 60);
            const Vec3 before = tank.Position();
            Loop::Advance();
            ASSERT_LT(glm::distance(before, tank.Position()), 0.1f);
            // The sphere is smaller than the tank's capsule of radius 0.39, so brushing along a
            // wall passes and driving into it fails.
            ASSERT_FALSE(Physics::OverlapsAny(Convex::Sphere(tank.Position(), 0.25f), Obstacles)) << "frame " << frame;
        }
    }
    EXPECT_EQ(log.Errors(), std::vector<std::string>());
}

} // namespace
