/*
 * Times fixed steps of the loop with 100 agents that have all been given the same decoded
 * behaviour tree.
 */
#include "engine/core/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/trees/Task.h"
#include "engine/trees/TreeOwner.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

struct IsCalm : ConditionTask {
    bool OnCheck() override {
        // The key is built at the first check only, so later checks don't pay for the name.
        static const BlackboardKey Alarm("Alarm");
        return !Board().Get<bool>(Alarm);
    }
};

struct Step : ActionTask {
    void OnUpdate() override { EndAction(true); }
};

/// The worst case: every node is reset and executed in every tick.
void Tick100TreesOf20Nodes(benchmark::State& state) {
    Register<IsCalm, Step>();
    std::string text = R"({"root": {"node": "Sequence", "children": [{"task": "Step"})";
    // The root and its first Step make 2 nodes, and six groups of 3 follow: 2 + 6 × 3 = 20.
    for (int i = 0; i < 6; ++i)
        text += R"(, {"node": "Sequence", "dynamic": true, "children": [{"task": "IsCalm"}, {"task": "Step"}]})";
    const auto tree = BehaviourTree::Decode({"Busy", text + "]}}", {}});
    for (int i = 0; i < 100; ++i) {
        TreeOwner& owner = SceneObject::Create("agent").AddComponent<TreeOwner>();
        owner.SetTree(tree);
        // While it is false, IsCalm succeeds and each group goes on to its Step.
        owner.Board().Add<bool>("Alarm");
        owner.Start();
    }
    for (auto _ : state)
        Loop::FixedSteps();
    Scene::Clear();
}
BENCHMARK(Tick100TreesOf20Nodes);

} // namespace
