/*
 * Times frames full of particles or trails, including the collecting of what is to be drawn.
 */
#include "engine/core/Loop.h"
#include "engine/effects/EffectTypes.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

/// Measures a frame of `count` moving instances, with the making of their triangles.
void RunFrames(benchmark::State& state, int count, std::string_view json) {
    // Has to precede the template, whose JSON refers to the components by their registered names.
    RegisterEffectTypes();
    Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    camera.GetTransform().SetPosition({0, 0, -40});
    Transform& carrier = SceneObject::Create("carrier").GetTransform();
    const auto effect = Template::FromText("Effect", json);
    for (int i = 0; i < count; ++i)
        effect->Instantiate({5, 0, 0}, {}, &carrier);

    DrawList list;
    const auto frame = [&] {
        // The instances sit 5 units off the carrier's axis, so turning it sweeps them round a
        // circle and gives the trails some length.
        carrier.SetRotation(AngleAxis(3, AxisForward) * carrier.Rotation());
        Loop::Frames();
        list.Collect(&camera);
    };
    // Fills the systems before the timing. At 60 frames a second, 70 frames would last about 1.17
    // s, longer than a particle's life of 1 s.
    for (int i = 0; i < 70; ++i)
        frame();
    for (auto _ : state)
        frame();
    Scene::Clear();
    Loop::Frames();
}

void Run10000Particles(benchmark::State& state) {
    // 100 systems, each with 100 particles a second that live for 1 s, level off at 10,000.
    RunFrames(state, 100, R"({"components": {"ParticleSystem": {"Loop": true, "Rate": 100, "Lifetime": [1, 1]}}})");
}
BENCHMARK(Run10000Particles);

void Run500Trails(benchmark::State& state) {
    RunFrames(state, 500, R"({"components": {"TrailRenderer": {"Time": 0.25}}})");
}
BENCHMARK(Run500Trails);

} // namespace
