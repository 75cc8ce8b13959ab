/*
 * Times the collecting of a scene's meshes, the drawing of them off screen and the layout of a
 * text. The first two share the `Battle` scene, which lasts as long as its object does, while the
 * text needs no scene.
 */
#include "engine/core/Loop.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Quality.h"
#include "engine/render/TextLayout.h"
#include "engine/scene/Scene.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

/// A floor with 300 walls, 60 actors and 2,000 bullets, all in view.
struct Battle {
    // Without the floor that makes 300 + 60 + 2000 = 2360 things, the number in the benchmarks'
    // names.
    Battle() {
        Viewer.SetOrthographic(true);
        Viewer.SetOrthographicSize(14);
        Viewer.GetTransform().SetPosition({0, 20, -12});
        Viewer.GetTransform().LookAt({});
        Add(1, Primitive::Plane, {40, 1, 40}, false);
        Add(300, Primitive::Box, Vec3(0.6f), true);
        Add(60, Primitive::RoundedBox, Vec3(1), true);
        Add(2000, Primitive::Sphere, Vec3(0.2f), false);
    }
    ~Battle() {
        Scene::Clear();
        Loop::Frames();
    }

    static void Add(int count, Primitive shape, Vec3 size, bool castsShadow) {
        for (int i = 0; i < count; ++i) {
            auto& renderer = SceneObject::Create("thing").AddComponent<MeshRenderer>();
            renderer.SetShape(shape, size);
            renderer.SetCastsShadow(castsShadow);
            // Sines spread the things over x from -7 to 7 and z from -14 to 14, alike in every
            // run. Each call counts from 0 again, so the first thing of each kind lies at the
            // origin and the second at about (6.94, 5.06).
            renderer.GetTransform().SetPosition({7 * std::sin(i * 1.7f), 0, 14 * std::sin(i * 0.37f)});
        }
    }

    // Made before the constructor's body runs, which sets the camera up through this reference.
    Camera& Viewer = SceneObject::Create("camera").AddComponent<Camera>();
};

void Collect2360Meshes(benchmark::State& state) {
    const Battle battle;
    DrawList list;
    for (auto _ : state)
        list.Collect(&battle.Viewer);
}
BENCHMARK(Collect2360Meshes);

/// At each quality level. Without a graphics card this measures the software renderer.
void Draw2360Meshes(benchmark::State& state) {
    const Battle battle;
    Quality::SetLevel(static_cast<int>(state.range(0)));
    Display display(Display::Kind::OffScreen);
    // One draw ahead of the timing, so that work done only the first time isn't measured.
    display.Draw();
    for (auto _ : state)
        display.Draw();
    // Comes from the last draw alone, which will do as the scene stays the same.
    state.counters["calls"] = display.LastCount().Calls;
}
BENCHMARK(Draw2360Meshes)->DenseRange(0, 2)->MeasureProcessCPUTime();

void LayOut500Characters(benchmark::State& state) {
    std::string text;
    // Without the colour tags a round has 25 characters, spaces included, and 20 rounds make 500.
    for (int i = 0; i < 20; ++i)
        text += "Tanks fire <#FFE600>alone</color> 坦克自动开火。 ";
    TextLayout layout;
    for (auto _ : state)
        layout.Arrange(*Font::Default(), text, {}, {0, 0, 600, 900});
}
BENCHMARK(LayOut500Characters);

} // namespace
