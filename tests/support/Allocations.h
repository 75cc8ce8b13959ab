#pragma once

#include <cstddef>

/// How often the calling thread has used `operator new` so far.
std::size_t AllocationCount();

/// How often `work` uses `operator new`.
template <class Work>
std::size_t AllocationsOf(Work&& work) {
    const std::size_t before = AllocationCount();
    work();
    return AllocationCount() - before;
}
