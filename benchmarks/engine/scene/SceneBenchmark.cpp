/*
 * Times the stepping of components and the instantiating of templates, each beside a `_Bare` twin
 * in plain C++. A twin does similar work on as many objects, so the gap between the two shows what
 * the engine adds.
 */
#include "engine/core/Describe.h"
#include "engine/core/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

struct Mover : Component {
    static void Describe(TypeBuilder<Mover>& type) {
        type.Base<Component>().Field("Speed", &Mover::Speed).Field("Leader", &Mover::Leader);
    }
    void OnFixedStep(float deltaTime) override { Distance += Speed * deltaTime; }

    float Speed = 1, Distance = 0;
    // Gives each part a reference to be restored when the template is instantiated, besides its
    // plain number.
    Handle<Transform> Leader;
};

struct BareMover {
    virtual ~BareMover() = default;
    // Virtual, so the bare loop pays for an indirect call per object too.
    virtual void Step(float deltaTime) { Distance += Speed * deltaTime; }
    float Speed = 1, Distance = 0;
};

void Step10000Components(benchmark::State& state) {
    for (int i = 0; i < 10000; ++i)
        SceneObject::Create("mover").AddComponent<Mover>();
    // Takes the new components through their first step before the timing.
    Loop::FixedSteps();
    for (auto _ : state)
        Loop::FixedSteps();
    Scene::Clear();
    Loop::Frames();
}
BENCHMARK(Step10000Components);

void Step10000Components_Bare(benchmark::State& state) {
    std::vector<std::unique_ptr<BareMover>> movers(10000);
    for (auto& mover : movers)
        mover = std::make_unique<BareMover>();
    for (auto _ : state) {
        for (const auto& mover : movers)
            mover->Step(0.02f);
        // Makes the compiler treat the distances as read, or it might drop the steps that write
        // them.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(Step10000Components_Bare);

// One iteration makes 1000 tanks of a root and 9 parts, 10,000 objects in all.
void Instantiate1000Of10Objects(benchmark::State& state) {
    Register<Mover>();
    std::string children;
    // Puts a comma before each part but the first, as JSON allows none at the end.
    for (int i = 0; i < 9; ++i)
        children += std::string(i ? "," : "") + R"({"name": "Part", "components": {"Mover": {"Leader": {"ref": ""}}}})";
    const auto tank = Template::FromText("Tank", R"({"components": {"Mover": {}}, "children": [)" + children + "]}");
    for (auto _ : state) {
        for (int i = 0; i < 1000; ++i)
            tank->Instantiate();
        // Removing the tanks isn't timed, but has to happen in each iteration, or they would pile
        // up and the scene would grow.
        state.PauseTiming();
        Scene::Clear();
        Loop::Frames();
        state.ResumeTiming();
    }
}
BENCHMARK(Instantiate1000Of10Objects);

/// A plain deep copy of a tree with as much in it.
struct BareNode {
    std::string Name = "Part";
    Mat4 World;
    BareMover Mover;
    std::vector<std::unique_ptr<BareNode>> Children;

    std::unique_ptr<BareNode> Copy() const {
        // The list starts empty because unique pointers can't be copied; the loop then copies each
        // child with all below it.
        auto copy = std::make_unique<BareNode>(BareNode{Name, World, Mover, {}});
        for (const auto& child : Children)
            copy->Children.push_back(child->Copy());
        return copy;
    }
};

void Instantiate1000Of10Objects_Bare(benchmark::State& state) {
    BareNode tank;
    for (int i = 0; i < 9; ++i)
        tank.Children.push_back(std::make_unique<BareNode>());
    std::vector<std::unique_ptr<BareNode>> copies;
    for (auto _ : state) {
        for (int i = 0; i < 1000; ++i)
            copies.push_back(tank.Copy());
        state.PauseTiming();
        // Keeps the vector's capacity, so only the first iteration has to grow it.
        copies.clear();
        state.ResumeTiming();
    }
}
BENCHMARK(Instantiate1000Of10Objects_Bare);

} // namespace
