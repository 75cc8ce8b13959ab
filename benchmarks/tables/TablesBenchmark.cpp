/*
 * Times the parsing of a generated table and the lookup of records by id, each beside a `_Bare`
 * benchmark that serves as its yardstick. Both of a pair work on equal input, so the gap between
 * their times is the cost of the table code.
 */
#include "tables/lookups/ActorLookups.h"
#include "tables/records/Table.h"
#include "tables/records/TableSource.h"
#include "tests/support/Allocations.h"

#include <benchmark/benchmark.h>
#include <fmt/core.h>

#include <random>

namespace {

// Row 30 gets chapter 10101, actor 2010 and, as a multiple of ten, a pool of three; row 31 leaves
// its pool empty.
std::string MonsterFile(int rows) {
    std::string source = "ID\tChapter\tActorId\tLv\tBeahvior\tBuffID\tBarrierMonsterPool\n";
    for (int id = 0; id < rows; ++id)
        source += fmt::format("{0}\t{1}\t{2}\t7\tEnemy_{2}\t3001\t{3}\n", id, 10100 + id / 20, 2000 + id % 20,
                              id % 10 == 0 ? "2001|2002|2003" : "");
    return CompileTable("Monster", source);
}

void ParseTable(benchmark::State& state) {
    const std::string file = MonsterFile(static_cast<int>(state.range()));
    main::Table table;
    for (auto _ : state) {
        tabtoy::TableReader reader(file);
        table.Deserialize(reader);
        // Timed along with the parsing, as the whole loop body is.
        table.ResetData();
    }
    state.counters["MB"] = file.size() / 1e6;
}

/// Reads each byte of the same file once.
void ParseTable_Bare(benchmark::State& state) {
    const std::string file = MonsterFile(static_cast<int>(state.range()));
    for (auto _ : state) {
        unsigned sum = 0;
        for (const unsigned char byte : file)
            sum += byte;
        // Without this the compiler could drop the loop, since nothing else uses the sum.
        benchmark::DoNotOptimize(sum);
    }
}

// Two sizes, to show that the time is linear.
BENCHMARK(ParseTable)->Arg(20'000)->Arg(200'000);
BENCHMARK(ParseTable_Bare)->Arg(20'000)->Arg(200'000);

constexpr int LookupRows = 2'000;

/// Asks `find` for one id per iteration, in an order that can't be predicted.
void AskForIds(benchmark::State& state, auto find) {
    std::array<int, 4096> ids;
    // Default seed, so both lookups get the same ids in each run.
    std::minstd_rand random;
    // Stays within 0 to 1999, which both callers fill; they dereference the result unchecked.
    for (int& id : ids)
        id = static_cast<int>(random() % LookupRows);
    std::size_t next = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(find(ids[next++ % ids.size()]));
    // Counted on one extra call after the loop, so that counting doesn't add to the time.
    state.counters["allocations"] = AllocationsOf([&] { benchmark::DoNotOptimize(find(ids[0])); });
}

void LookUpById(benchmark::State& state) {
    tabtoy::RecordList<main::Actor> records;
    for (int id = 0; id < LookupRows; ++id)
        records.push_back({.ID = id});
    const ActorBusinessDataList actors(records);
    AskForIds(state, [&](int id) { return actors.Get(id)->Radius; });
}

void LookUpById_Bare(benchmark::State& state) {
    std::unordered_map<int, int> radii;
    for (int id = 0; id < LookupRows; ++id)
        radii[id] = 0;
    AskForIds(state, [&](int id) { return radii.find(id)->second; });
}

BENCHMARK(LookUpById);
BENCHMARK(LookUpById_Bare);

} // namespace
