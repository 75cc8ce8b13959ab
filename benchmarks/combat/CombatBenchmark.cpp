// The fight's own classes at the `DesignLoad`, beside the engine's bare `Storm` of as many bullets.

#include "benchmarks/support/Measure.h"
#include "benchmarks/support/Storm.h"
#include "combat/bullets/BulletManager.h"
#include "engine/core/Log.h"
#include "tests/support/Allocations.h"
#include "tests/support/game/DesignLoad.h"

#include <fmt/core.h>

using namespace Engine;

namespace {

/// A step of the storm, in the quickest of a few runs. It needs the scene to itself.
double MeasureStorm() {
    constexpr int Runs = 10, Steps = 200;
    Storm::Build();
    double quickest = std::numeric_limits<double>::max();
    for (int run = 0; run < Runs; ++run) {
        const double start = ThreadSeconds();
        Loop::FixedSteps(Steps);
        quickest = std::min(quickest, (ThreadSeconds() - start) / Steps);
    }
    Scene::Clear();
    // The frames' clock catches up with the steps', or whatever is timed across the two would last too long.
    Loop::Frames(Storm::WarmUpSteps + Runs * Steps, Time::FixedDeltaTime);
    return quickest;
}

struct Fight {
    static Fight& Get() {
        Log::SetSink([](LogLevel level, std::string_view text, const Object*) {
            if (level >= LogLevel::Error)
                fmt::print(stderr, "{0}\n", text);
        });
        static Fight& fight = *new Fight;
        return fight;
    }

    const double StormSeconds = MeasureStorm();
    DesignLoad Load;
};

/// What a benchmark's timed work has taken in all.
struct Cost {
    void Add(benchmark::State& state, auto work) {
        const double start = ThreadSeconds();
        Allocations += AllocationsOf(work);
        const double taken = ThreadSeconds() - start;
        state.SetIterationTime(taken);
        Seconds += taken;
    }

    double Seconds = 0;
    std::size_t Allocations = 0;
};

/// The time is the fixed step's. The frame, with the bullets that are replaced, has a counter of its own; the
/// allocations are those of both.
void CombatStep(benchmark::State& state) {
    DesignLoad& load = Fight::Get().Load;
    const int patternBullets = static_cast<int>(state.range(0));
    load.SetActing(true);
    load.WarmUp(patternBullets);
    load.Hits = 0;
    Cost step;
    double frameSeconds = 0;
    std::size_t bullets = 0;
    for (auto _ : state) {
        bullets += static_cast<std::size_t>(DesignLoad::Bullets().ZorBulletCount());
        step.Add(state, [] { Loop::FixedSteps(); });
        const double start = ThreadSeconds();
        step.Allocations += AllocationsOf([&] {
            DesignLoad::Frame();
            load.TopUp(patternBullets);
        });
        frameSeconds += ThreadSeconds() - start;
    }
    state.counters = {{"BulletStorms", Each(step.Seconds / Fight::Get().StormSeconds)},
                      {"allocations", Each(step.Allocations)},
                      {"bullets", Each(bullets)},
                      {"frame µs", Each(frameSeconds * 1e6)},
                      {"hits", Each(load.Hits)}};
}
BENCHMARK(CombatStep)->Arg(2000)->Arg(10000)->Iterations(300)->Repetitions(3)->UseManualTime();

/// The load once nobody fires, and the texts and effects of earlier runs are gone.
DesignLoad& QuietLoad() {
    DesignLoad& load = Fight::Get().Load;
    load.SetActing(false);
    DesignLoad::Bullets().OnEnterNextLevel();
    DesignLoad::Run(4);
    return load;
}

/// The whole frame in which the volley leaves, and the next, in which its sounds start.
void VolleyOf500(benchmark::State& state) {
    DesignLoad& load = QuietLoad();
    const auto twoFrames = [] { Loop::Frames(2, Time::FixedDeltaTime); };
    load.StartVolley();
    twoFrames();
    Cost volley;
    std::size_t bullets = 0;
    for (auto _ : state) {
        DesignLoad::Bullets().OnEnterNextLevel();
        load.StartVolley();
        volley.Add(state, twoFrames);
        bullets += static_cast<std::size_t>(DesignLoad::Bullets().ZorBulletCount());
        Loop::FixedSteps(); // a step for each frame
    }
    state.counters = {{"allocations", Each(volley.Allocations)}, {"bullets", Each(bullets)}};
}
BENCHMARK(VolleyOf500)->Iterations(100)->UseManualTime();

void Clearing2000(benchmark::State& state) {
    DesignLoad& load = QuietLoad();
    const auto fill = [&] {
        while (DesignLoad::Bullets().ZorBulletCount() < DesignLoad::PatternBullets) {
            load.StartVolley();
            DesignLoad::Frame();
        }
    };
    const auto clear = [] { DesignLoad::Bullets().OnEnterNextLevel(); };
    fill();
    clear(); // the first time, the pool's lists grow
    Cost clearing;
    for (auto _ : state) {
        fill();
        clearing.Add(state, clear);
    }
    state.counters["allocations"] = Each(clearing.Allocations);
}
BENCHMARK(Clearing2000)->Iterations(30)->UseManualTime();

} // namespace
