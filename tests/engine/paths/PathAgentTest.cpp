/*
 * Drives agents over a scanned map and checks where they go, how fast, and when they search, turn,
 * stop and avoid each other. A test places its obstacles, scans the map, sends agents off with
 * Send and then advances fixed steps, in which searching and moving take place. Positions are read
 * back through Where after the steps. The later tests add local avoidance, alone in pairs and then
 * in a crowd on a random map.
 */
#include "engine/paths/PathAgent.h"

#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/paths/Ground.h"
#include "engine/paths/LocalAvoidance.h"
#include "engine/physics/Physics.h"
#include "tests/engine/paths/Field.h"
#include "tests/support/Allocations.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

PathAgent& Send(Vec3 from, Vec3 to, std::string graph = "Land") {
    SceneObject& object = SceneObject::Create("Tank");
    object.GetTransform().SetPosition(from);
    // The graph is chosen before the first step, and so before the first search.
    object.AddComponent<PathSeeker>().GraphMask = {graph};
    auto& agent = object.AddComponent<PathAgent>();
    // Many numbers below rest on this speed: at 4 per second a fixed step of 0.02 seconds covers
    // 0.08.
    agent.MaxSpeed = 4;
    agent.Radius = 0.4f;
    agent.SetDestination(to);
    return agent;
}

Vec3 Where(const PathAgent& agent) {
    return agent.GetTransform().Position();
}

TEST(PathAgent, DrivesRoundAWallThroughAGapOfOneCellWhileAFlierGoesOver) {
    // The two walls cover x 5 to 15 and 16 to 18 and leave a gap one unit wide at the far side.
    // They must stand before the scan to be part of the graph.
    AddObstacle({10, 15}, {10, 1.23f});
    AddObstacle({17, 15}, {2, 1.23f});
    ScanDefaultMap();
    PathAgent& tank = Send({7, 0.1f, 10}, {7, 0, 20});
    tank.ConstrainInsideGraph = true;
    PathAgent& flier = Send({7, 2, 10}, {7, 0, 20}, "Fly");

    // The way through the gap is about 20 long, and 300 steps are enough for 24.
    for (int step = 0; step < 300; ++step) {
        Loop::FixedSteps();
        ASSERT_FALSE(Physics::OverlapsAny(Convex::Sphere(Where(tank), 0.25f))) << step;
        // The flier's graph does not count walls as obstacles, so it flies straight on and never
        // leaves x 7.
        ASSERT_EQ(Where(flier).x, 7);
    }
    EXPECT_TRUE(tank.ReachedDestination());
    EXPECT_TRUE(flier.ReachedDestination());
    // Agents keep their own height, although both destinations lie at height 0.
    EXPECT_EQ(Where(tank).y, 0.1f);
    EXPECT_EQ(Where(flier).y, 2);
}

TEST(PathAgent, WithoutAMaskItKeepsToTheFirstGraphEvenWhenItStartsAgainstAWall) {
    AddObstacle({10, 15}, {4, 1.23f});
    ScanDefaultMap();
    // The wall begins at z 14.385, so the start is closer to it than the 0.4 that erosion takes
    // away, and lies on no walkable node.
    PathAgent& tank = Send({10, 0, 14}, {10, 0, 18});
    // With no mask the first graph, Land, must be used. Fly would lead straight through the wall.
    tank.GetComponent<PathSeeker>()->GraphMask.clear();
    for (int step = 0; step < 200; ++step) {
        Loop::FixedSteps();
        ASSERT_FALSE(Physics::OverlapsAny(Convex::Sphere(Where(tank), 0.1f))) << step;
    }
    EXPECT_TRUE(tank.ReachedDestination());
}

TEST(PathAgent, ADestinationThatIsNotANumberGivesNoPath) {
    ScanDefaultMap();
    const PathAgent& agent = Send({11, 0, 10}, {NAN, 0, 20});
    Loop::FixedSteps();
    EXPECT_TRUE(agent.RemainingPath().empty());
    // The position must stay exact: a single calculation with the missing number would spread to
    // it.
    EXPECT_EQ(Where(agent), Vec3(11, 0, 10));
}

TEST(PathAgent, SlowsDownInProportionAndStopsAtItsDistance) {
    ScanDefaultMap();
    PathAgent& agent = Send({7, 0, 10}, {7, 0, 20});
    agent.SlowdownDistance = 4;
    agent.EndReachedDistance = 2;
    int moves = 0, steps = 0;
    agent.OnMove.Add([&] { ++moves; });
    for (; !agent.ReachedDestination() && steps < 500; ++steps) {
        const float left = 20 - Where(agent).z;
        Loop::FixedSteps();
        // Top speed and slowdown distance are both 4, so within the last 4 units the speed equals
        // the distance left: 3 units give a speed of 3.
        ASSERT_NEAR(agent.Velocity().z, std::min(left, 4.0f), 1e-3f);
    }
    Loop::FixedSteps(20);
    EXPECT_NEAR(Where(agent).z, 18, 0.05f);
    // The 20 extra steps after the arrival must not report a move, or the count would run ahead of
    // the steps.
    EXPECT_EQ(moves, steps);

    // The new goal is only 1 unit away, already within the end distance of 2. Even so, the arrival
    // is withdrawn until the agent has dealt with the new goal.
    agent.SetDestination({7, 0, 19});
    EXPECT_FALSE(agent.ReachedDestination());
    Loop::FixedSteps(10);
    EXPECT_TRUE(agent.ReachedDestination());
}

TEST(PathAgent, SearchesAtOnceAndThenEveryIntervalWhileSearchingIsOn) {
    ScanDefaultMap();
    PathAgent& agent = Send({7, 0, 10}, {7, 0, 20});
    // Standing still keeps the path from being used up, so its last point shows which destination
    // the latest search knew.
    agent.Moving = false;
    const auto goalAfter = [&](float x, int steps) {
        agent.SetDestination({x, 0, 20});
        Loop::FixedSteps(steps);
        return agent.RemainingPath().back().x;
    };
    EXPECT_EQ(goalAfter(8, 1), 8);
    // The first step searched and the next nine do not, so the old goal remains. The step after
    // them completes the interval of ten and finds the new one.
    EXPECT_EQ(goalAfter(9, 9), 8);
    EXPECT_EQ(goalAfter(9, 1), 9);

    agent.SetSearching(false);
    EXPECT_EQ(goalAfter(10, 30), 9);
    agent.SetSearching(true);
    // Switching searching on again brings a search in the very next step, without waiting for the
    // interval.
    EXPECT_EQ(goalAfter(11, 1), 11);

    agent.SetSearching(false);
    agent.SetSearching(true);
    // Takes back the search that switching on has just asked for, so the following step still
    // shows the goal 11.
    agent.GetComponent<PathSeeker>()->CancelCurrentPathRequest();
    EXPECT_EQ(goalAfter(12, 1), 11);
    EXPECT_EQ(Where(agent), Vec3(7, 0, 10));
}

TEST(PathAgent, TurnsItsBodyOrElseItsRootUnlessToldNotTo) {
    ScanDefaultMap();
    PathAgent& plain = Send({7, 0, 10}, {17, 0, 10});
    PathAgent& tank = Send({7, 0, 12}, {17, 0, 12});
    // The body is added after the agent, but before the first step, and must still be found. It
    // turns in place of the root, whose rotation stays untouched.
    const Transform& body = SceneObject::Create("Body", &tank.GetTransform()).GetTransform();
    PathAgent& trap = Send({7, 0, 14}, {17, 0, 14});
    trap.Rotates = false;
    Loop::FixedSteps(20);
    EXPECT_NEAR(plain.GetTransform().EulerAngles().y, 90, 0.1f);
    EXPECT_NEAR(body.EulerAngles().y, 90, 0.1f);
    EXPECT_EQ(tank.GetTransform().Rotation(), Quat());
    EXPECT_EQ(trap.GetTransform().Rotation(), Quat());
}

TEST(PathAgent, StandsStillWithoutAScannerAndAfterPooling) {
    // There is no graph yet. The agent keeps its destination and sets off by itself once a map has
    // been scanned.
    PathAgent& agent = Send({7, 0, 10}, {7, 0, 20});
    Loop::FixedSteps(10);
    EXPECT_EQ(Where(agent).z, 10);

    ScanDefaultMap();
    Loop::FixedSteps(10);
    const Vec3 pooledAt = Where(agent);
    EXPECT_GT(pooledAt.z, 10);
    // With searching off the agent cannot fetch a new path, so any movement after it is switched
    // on again would come from a path left over from before.
    agent.SetSearching(false);
    agent.GetObject().SetActive(false);
    agent.GetObject().SetActive(true);
    Loop::FixedSteps(10);
    EXPECT_EQ(Where(agent), pooledAt);
}

TEST(PathAgent, AgentsPassEachOtherWhenTheyAvoidEachOthersLayer) {
    ScanDefaultMap();
    // The agents are on layer 2. The mask 3 contains it (1 + 2) and the mask 1 does not, so only
    // the first pair keeps its distance.
    for (const int avoided : {3, 1}) {
        PathAgent &north = Send({11, 0, 10}, {11, 0, 20}), &south = Send({11, 0, 20}, {11, 0, 10});
        for (PathAgent* agent : {&north, &south}) {
            auto& avoidance = agent->GetObject().AddComponent<LocalAvoidance>();
            avoidance.Layer = 2;
            avoidance.AvoidedLayers = avoided;
        }
        float nearest = 10;
        const auto drive = [&](int steps) {
            // Measures before each step, so the starting positions count as well.
            for (; steps > 0; --steps, Loop::FixedSteps())
                nearest = std::min(nearest, GroundDistance(Where(north), Where(south)));
        };
        // The first two steps may allocate while paths and buffers are set up. The 200 that follow
        // include repeated searches and must not.
        drive(2);
        EXPECT_EQ(AllocationsOf([&] { drive(200); }), 0u);
        EXPECT_EQ(nearest > 0.6f, avoided == 3) << nearest;
        EXPECT_TRUE(north.ReachedDestination() && south.ReachedDestination());
    }
}

TEST(PathAgent, NobodyInACrowdGetsStuckOrLeavesTheGraphOfARandomMap) {
    Random::Seed(5);
    // Puts each obstacle in the middle of a random cell, 1 wide and 1.23 deep. Several may fall on
    // the same cell.
    for (int i = 0; i < 55; ++i)
        AddObstacle({Random::Range(5, 18) + 0.5f, (Random::Range(5, 22) + 0.5f) * 1.23f}, {1, 1.23f});
    GridGraph& land = ScanDefaultMap().Graphs()[0];
    const auto somewhere = [] { return Vec3(Random::Range(5.0f, 18.0f), 0, Random::Range(6.0f, 27.0f)); };

    std::vector<PathAgent*> crowd;
    for (std::vector<Vec3> path; crowd.size() < 30;) {
        // Random points may lie inside obstacles, so the agent is sent between the ends of a path
        // that was found, which are walkable and connected.
        land.FindPath(somewhere(), somewhere(), path);
        PathAgent& agent = Send(path.front(), path.back());
        agent.MaxSpeed = Random::Range(2.0f, 8.0f);
        agent.ConstrainInsideGraph = true;
        // Half of the crowd avoids others and half does not, so both kinds have to get along.
        if (crowd.size() % 2)
            agent.GetObject().AddComponent<LocalAvoidance>();
        crowd.push_back(&agent);
    }
    for (int step = 0; step < 1500 && !crowd.empty(); ++step) {
        Loop::FixedSteps();
        for (PathAgent* agent : crowd) {
            ASSERT_TRUE(land.IsWalkable(Where(*agent)));
            // Stops an agent that has arrived before it is dropped from the list, as nothing looks
            // after it from then on.
            agent->Moving = !agent->ReachedDestination();
        }
        std::erase_if(crowd, std::mem_fn(&PathAgent::ReachedDestination));
    }
    EXPECT_EQ(crowd.size(), 0u);
}

TEST(PathAgent, AgentsOnOneSpotArePushedApartWhateverBecameOfAThird) {
    ScanDefaultMap();
    // This agent has no valid position. Its distance to the others is not a number either, and
    // must not find its way into their movement.
    Send(Vec3(NAN), {}).GetObject().AddComponent<LocalAvoidance>();
    // Both start on the same spot with the same goal, so their positions give no direction in
    // which to part.
    PathAgent &a = Send({11, 0, 10}, {11, 0, 20}), &b = Send({11, 0, 10}, {11, 0, 20});
    a.GetObject().AddComponent<LocalAvoidance>();
    b.GetObject().AddComponent<LocalAvoidance>();
    Loop::FixedSteps(50);
    EXPECT_GT(GroundDistance(Where(a), Where(b)), 0.6f);
}

} // namespace
