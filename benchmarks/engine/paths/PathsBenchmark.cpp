// The default map of 65 by 104 nodes, with three long walls that force a zigzag and 18 single blocks.

#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/paths/LocalAvoidance.h"
#include "engine/paths/PathAgent.h"
#include "engine/scene/Scene.h"
#include "tests/engine/paths/Field.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

// Clears the scene first, so each benchmark here starts without the obstacles and agents of the
// one before.
PathScanner& MakeMap() {
    Scene::Clear();
    // A fixed seed makes `RandomPoint` give the same series in each run, so that results can be
    // compared.
    Random::Seed(1);
    for (int wall = 0; wall < 3; ++wall) {
        // The walls lie at z of about 10.5, 15.4 and 20.3, and their x changes between 10 and 13,
        // which moves the gap to the other side.
        const float z = 1.23f * (8.5f + 4 * wall);
        AddObstacle({wall % 2 ? 13 : 10, z}, {10, 1.23f});
        for (int block = 0; block < 6; ++block)
            AddObstacle({6.5f + 2 * block, z + 2.46f}, {1, 1.23f});
    }
    return ScanDefaultMap();
}

Vec3 RandomPoint(float minZ = 6, float maxZ = 27) {
    return {Random::Range(5.0f, 18.0f), 0, Random::Range(minZ, maxZ)};
}

void PathFromEndToEnd(benchmark::State& state) {
    GridGraph& land = MakeMap().Graphs()[0];
    std::vector<Vec3> path;
    // Starts at z 6 to 8 and ends at 25 to 27, so a path has to get past all three walls. The
    // vector is reused from search to search.
    for (auto _ : state)
        land.FindPath(RandomPoint(6, 8), RandomPoint(25, 27), path);
    // The length of the last path found, not an average.
    state.counters["corners"] = path.size();
}
BENCHMARK(PathFromEndToEnd);

void NearestNodeOfBothGraphs(benchmark::State& state) {
    const PathScanner& scanner = MakeMap();
    for (auto _ : state)
        benchmark::DoNotOptimize(scanner.Nearest(RandomPoint()));
}
BENCHMARK(NearestNodeOfBothGraphs);

void ScanOfBothGraphs(benchmark::State& state) {
    PathScanner& scanner = MakeMap();
    for (auto _ : state)
        scanner.Scan();
}
BENCHMARK(ScanOfBothGraphs);

void StepOf60AvoidingAgents(benchmark::State& state) {
    const GridGraph& land = MakeMap().Graphs()[0];
    std::vector<PathAgent*> agents;
    for (int i = 0; i < 60; ++i) {
        SceneObject& object = SceneObject::Create("Tank");
        // A random point may lie in a wall, so the agent starts from the nearest point of the
        // graph.
        object.GetTransform().SetPosition(*land.NearestPoint(RandomPoint()));
        object.AddComponent<LocalAvoidance>();
        object.AddComponent<PathSeeker>().GraphMask = {"Land"};
        agents.push_back(&object.AddComponent<PathAgent>());
    }
    std::size_t step = 0;
    for (auto _ : state) {
        // One agent in turn gets a new goal at each step, so any one of them is sent elsewhere
        // every 60 steps.
        agents[step++ % agents.size()]->SetDestination(RandomPoint());
        Loop::FixedSteps();
    }
}
BENCHMARK(StepOf60AvoidingAgents);

} // namespace
