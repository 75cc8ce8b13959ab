#pragma once

#include <benchmark/benchmark.h>

#include <ctime>

/// The processor time that a clock has counted; unlike the time of day, it doesn't grow while other programs run.
inline double SecondsOf(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

/// Of the calling thread: what a benchmark with `UseManualTime` reports.
inline double ThreadSeconds() {
    return SecondsOf(CLOCK_THREAD_CPUTIME_ID);
}

/// Of all threads together.
inline double ProcessSeconds() {
    return SecondsOf(CLOCK_PROCESS_CPUTIME_ID);
}

/// A counter that is printed as `total` over the iterations, fraction included.
inline benchmark::Counter Each(auto total) {
    return {static_cast<double>(total), benchmark::Counter::kAvgIterations};
}
