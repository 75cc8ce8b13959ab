// Prints each benchmark's time and counters. One named X that has a twin named X_Bare (the library or plain loop that
// it wraps) is printed with the ratio of the two.

#include "engine/core/CoreTypes.h"
#include "engine/scene/SceneTypes.h"

#include <benchmark/benchmark.h>
#include <fmt/core.h>

#include <algorithm>

namespace {

class RatioReporter : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override { m_Runs.insert(m_Runs.end(), runs.begin(), runs.end()); }

    void Finalize() override {
        for (const Run& run : m_Runs) {
            if (run.error_occurred) {
                fmt::print("{0:<48} failed: {1}\n", run.benchmark_name(), run.error_message);
                continue;
            }
            fmt::print("{0:<48}{1:>14.3f} µs", run.benchmark_name(), Microseconds(run));
            if (const Run* bare = BareTwin(run))
                fmt::print("  {0:.2f} × bare", Microseconds(run) / Microseconds(*bare));
            for (const auto& [name, counter] : run.counters)
                fmt::print("  {0} {1:g}", name, counter.value);
            fmt::print("\n");
        }
    }

private:
    static double Microseconds(const Run& run) {
        return run.GetAdjustedRealTime() / benchmark::GetTimeUnitMultiplier(run.time_unit) * 1e6;
    }

    const Run* BareTwin(const Run& run) const {
        const auto twin = std::ranges::find_if(m_Runs, [&](const Run& other) {
            return other.run_name.function_name == run.run_name.function_name + "_Bare" &&
                   other.run_name.args == run.run_name.args;
        });
        return twin == m_Runs.end() ? nullptr : &*twin;
    }

    std::vector<Run> m_Runs;
};

} // namespace

int main(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    Engine::RegisterCoreTypes();
    Engine::RegisterSceneTypes();
    RatioReporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
}
