/*
 * Times signals, pooled commands, object pools and timers of the framework. Each benchmark
 * prepares its state and then hands one unit of work to Measure, which warms it up, times it and
 * reports allocations per iteration. The command channel is a singleton, so a mapping made there
 * isn't tied to the benchmark that made it, while the pools and the timers' manager are locals.
 */
#include "benchmarks/support/Measure.h"
#include "engine/core/Loop.h"
#include "engine/scene/Template.h"
#include "framework/commands/CommandChannel.h"
#include "framework/pools/ObjectPoolManager.h"
#include "framework/timers/TimersManager.h"
#include "tests/support/Allocations.h"

#include <benchmark/benchmark.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

struct HitSignal : Signal<int, Vec3> {};
struct SoundSignal : Signal<std::string> {};

struct Counter : Object {
    void OnHit(int damage, const Vec3&) { Sum += damage; }
    void OnTimer() { ++Sum; }
    std::int64_t Sum = 0;
};

// Only touches the text, so that the way of the argument from PostCommand to here is what is
// timed.
struct SoundCommand : SignalCommand {
    void Execute() override {
        const auto& [name] = Arguments<SoundSignal>();
        benchmark::DoNotOptimize(name.data());
    }
};

/// Times `work` once it is warm, and counts its allocations.
template <class Work>
void Measure(benchmark::State& state, Work work) {
    // These calls aren't timed or counted, so one-time growth of pools and buffers stays out of
    // the result.
    for (int i = 0; i < 3; ++i)
        work();
    // The count spans the whole loop and is divided by the iterations: 500 allocations in 1,000
    // iterations are reported as 0.5.
    const std::size_t before = AllocationCount();
    for (auto _ : state)
        work();
    const std::size_t allocations = AllocationCount() - before;
    state.counters["allocations"] = Each(allocations);
}

void PostSignalToThreeListeners(benchmark::State& state) {
    Counter counters[3];
    for (Counter& counter : counters)
        InjectorFactory::ToSingleton<HitSignal>()->AddListener({&counter, &Counter::OnHit});
    Measure(state, [] { CommandChannel::GetInstance().PostCommand<HitSignal>(5, {1, 2, 3}); });
}
BENCHMARK(PostSignalToThreeListeners);

void PostPooledCommand(benchmark::State& state) {
    CommandChannel& channel = CommandChannel::GetInstance();
    channel.SignalMapper().Map<SoundSignal>().To<SoundCommand>().Pooled();
    Measure(state, [&] { channel.PostCommand<SoundSignal>("ogg_sfx_ButtonClick"); });
}
BENCHMARK(PostPooledCommand);

/// Among 50 other pools, as in a battle.
void SpawnAndDespawn(benchmark::State& state, const char* name) {
    const auto asset = Template::FromText("Bullet", R"({"children": [{"name": "Body"}, {"name": "Trail"}]})");
    Transform* prefab = &asset->Root().GetTransform();
    ObjectPoolManager pools;
    for (int i = 0; i < 50; ++i)
        pools.PreloadInstances("prefab_Other" + std::to_string(i), prefab, 10);
    // As bullets do, the oldest of those alive goes first.
    std::vector<Transform*> alive(state.range(0));
    for (Transform*& instance : alive)
        instance = pools.Spawn(name, prefab);
    std::size_t oldest = 0;
    Measure(state, [&] {
        // Goes round `alive` as a ring: with 100 instances, call 0 replaces slot 0, call 99 slot
        // 99, and call 100 slot 0 again, which by then holds the oldest. The reference puts the
        // new instance into the slot just freed, so the number alive stays the same.
        Transform*& instance = alive[oldest++ % alive.size()];
        pools.Despawn(instance);
        instance = pools.Spawn(name, prefab, {1, 2, 3});
    });
}
BENCHMARK_CAPTURE(SpawnAndDespawn, template, "prefab_Bullet_Linear")->Arg(100)->Arg(10000);
BENCHMARK_CAPTURE(SpawnAndDespawn, effect, "prefab_FX_CoinCollect")->Arg(100)->Arg(10000);

void FrameOf10000Timers(benchmark::State& state) {
    TimersManager timers;
    std::vector<Counter> counters(10000);
    // The intervals run from 0.1 to 1.09 seconds, 100 timers to each, so that they don't all come
    // due in the same frame.
    for (std::size_t i = 0; i < counters.size(); ++i)
        TimersManager::SetLoopableTimer(0.1f + 0.01f * static_cast<float>(i % 100), {&counters[i], &Counter::OnTimer});
    Measure(state, [&] {
        Loop::Frames();
        timers.Execute(Time::DeltaTime());
    });
}
BENCHMARK(FrameOf10000Timers);

} // namespace
