/*
 * Times a frame in which 1000 animators, sharing one controller, move, turn and scale their
 * models.
 */
#include "engine/animation/Animator.h"
#include "engine/core/Json.h"
#include "engine/core/Loop.h"
#include "engine/scene/Scene.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

void Animate1000Tanks(benchmark::State& state) {
    // The track's target "Model" is the name of the child that each tank gets below, and the two
    // have to match.
    const auto controller = std::make_shared<AnimatorController>(ParseJson(R"({
        "clips": {"Run": {"loop": true, "tracks": [{"target": "Model",
            "position": [[0, [0, 0, 0]], [0.2, [0, 1, 0]], [0.4, [0, 0, 0]]],
            "rotation": [[0, [0, 0, 0]], [0.4, [0, 360, 0]]], "scale": [[0, [1, 1, 1]], [0.4, [2, 2, 2]]]}]}},
        "states": {"run": "Run", "idle": null},
        "transitions": [{"to": "idle", "trigger": "die"}, {"from": "idle", "to": "run", "if": "move"}]})"));
    for (int i = 0; i < 1000; ++i) {
        SceneObject& tank = SceneObject::Create("Tank");
        SceneObject::Create("Model", &tank.GetTransform());
        tank.AddComponent<Animator>().SetController(controller);
    }
    // One frame before the timing keeps the animators' first update out of the result.
    Loop::Frames();
    for (auto _ : state)
        Loop::Frames();
    // The scene is shared by the benchmarks, so the tanks have to go before the next one starts.
    Scene::Clear();
    Loop::Frames();
}
BENCHMARK(Animate1000Tanks);

} // namespace
