// Runs every benchmark a few times, in a shuffled order, and prints the processor time and the counters of its quickest
// run: other programs can only slow it. One named X that has a twin named X_Bare (the library or plain loop that it
// wraps) is printed with the ratio of the two.

#include "engine/core/CoreTypes.h"
#include "engine/core/Log.h"
#include "engine/core/System.h"
#include "engine/scene/SceneTypes.h"

#include <benchmark/benchmark.h>
#include <fmt/core.h>

#include <algorithm>
#include <map>
#include <unistd.h>

namespace {

/// Why the run failed; null when it didn't. Before 1.8 the library had other names for it.
template <class Run>
const std::string* Failure(const Run& run) {
    if constexpr (requires { run.skip_message; })
        return run.skipped ? &run.skip_message : nullptr;
    else
        return run.error_occurred ? &run.error_message : nullptr;
}

class RatioReporter : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return true; }

    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            if (run.run_type != Run::RT_Iteration)
                continue;
            Run& kept = m_Quickest.try_emplace({run.family_index, run.per_family_instance_index}, run).first->second;
            if (Failure(run) || (!Failure(kept) && Microseconds(run) < Microseconds(kept)))
                kept = run;
        }
    }

    void Finalize() override {
        for (const auto& [place, run] : m_Quickest) {
            const std::string name =
                run.run_name.function_name + (run.run_name.args.empty() ? "" : "/") + run.run_name.args;
            if (const std::string* failure = Failure(run)) {
                fmt::print("{0:<40} failed: {1}\n", name, *failure);
                m_HasFailed = true;
                continue;
            }
            fmt::print("{0:<40}{1:>14.3f} µs", name, Microseconds(run));
            if (const Run* bare = BareTwin(run))
                fmt::print("  {0:.2f} × bare", Microseconds(run) / Microseconds(*bare));
            for (const auto& [counterName, counter] : run.counters)
                fmt::print("  {0} {1:.{2}g}", counterName, counter.value, counter.value < 1000 ? 3 : 7);
            fmt::print("\n");
        }
    }

    bool HasFailed() const { return m_HasFailed; }

private:
    /// A benchmark that times only a part of its loop reports that part's processor time as its manual time.
    static double Microseconds(const Run& run) {
        const bool isManual = run.run_name.time_type.ends_with("manual_time");
        return (isManual ? run.GetAdjustedRealTime() : run.GetAdjustedCPUTime()) /
               benchmark::GetTimeUnitMultiplier(run.time_unit) * 1e6;
    }

    const Run* BareTwin(const Run& run) const {
        for (const auto& [place, other] : m_Quickest)
            if (other.run_name.function_name == run.run_name.function_name + "_Bare" &&
                other.run_name.args == run.run_name.args && !Failure(other))
                return &other;
        return nullptr;
    }

    /// In the order of their registration.
    std::map<std::pair<std::int64_t, std::int64_t>, Run> m_Quickest;
    bool m_HasFailed = false;
};

} // namespace

int main(int argc, char** argv) {
    // Before the caller's own options, which so take their place.
    std::string defaults[] = {"--benchmark_repetitions=5", "--benchmark_enable_random_interleaving=true",
                              "--benchmark_min_time=0.1"};
    std::vector<char*> arguments{argv[0]};
    for (std::string& option : defaults)
        arguments.push_back(option.data());
    arguments.insert(arguments.end(), argv + 1, argv + argc);
    int count = static_cast<int>(arguments.size());
    benchmark::Initialize(&count, arguments.data());

    Engine::Log::SetSink([](Engine::LogLevel level, std::string_view text, const Engine::Object* context) {
        if (level != Engine::LogLevel::Info)
            Engine::Log::Print(level, text, context);
    });
    Engine::RegisterCoreTypes();
    Engine::RegisterSceneTypes();
    // Those that start the game must neither read the player's settings nor change them.
    const auto profile = std::filesystem::temp_directory_path() / fmt::format("tarn-bench-{0}", getpid());
    std::filesystem::create_directories(profile);
    Engine::System::SetPersistentFolder(profile);

    RatioReporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
    std::filesystem::remove_all(profile);
    return reporter.HasFailed() ? 1 : 0;
}
