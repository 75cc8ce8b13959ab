#include "app/GameSetup.h"
#include "engine/assets/SceneLoader.h"
#include "engine/core/Loop.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestContent.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

TEST(Battlefield, TheTankGetsRoundTheWallsToEveryFlagAndBeginsAgain) {
    constexpr LayerMask Obstacles = Layers::Bit(Layers::Wall) | Layers::Bit(Layers::Edge) | Layers::Bit(Layers::Water);
    const LogCapture log;
    TestContent content;
    content.AddSample().Pack();
    RegisterGameTypes();
    ASSERT_TRUE(SceneLoader::Load("battlefield"));
    const Transform& tank = Scene::Find("Tank")->GetTransform();

    for (const char* name : {"Flag1", "Flag2", "Flag3", "Flag4", "Flag1"}) {
        SCOPED_TRACE(name);
        const Vec3 flag = Scene::Find(name)->GetTransform().Position(), straight = flag - tank.Position();
        ASSERT_TRUE(Physics::Raycast({tank.Position() + AxisUp * 0.5f, straight}, glm::length(straight), Obstacles))
            << "the map should stand in the way";
        for (int frame = 0; glm::distance(tank.Position(), flag) > 0.3f; ++frame) {
            ASSERT_LT(frame, 15 * 60);
            const Vec3 before = tank.Position();
            Loop::Advance();
            ASSERT_LT(glm::distance(before, tank.Position()), 0.1f);
            ASSERT_FALSE(Physics::OverlapsAny(Convex::Sphere(tank.Position(), 0.25f), Obstacles)) << "frame " << frame;
        }
    }
    EXPECT_EQ(log.Errors(), std::vector<std::string>());
}

} // namespace
