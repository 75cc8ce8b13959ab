#include "protocol/Messages.h"
#include "protocol/Stage.pb.h"

#include <benchmark/benchmark.h>

namespace {

/// 50 levels of 60 enemies with two drops each: about 70 kB.
std::string LargeRecord() {
    Protocol::StageRecord record;
    for (int level = 1; level <= 50; ++level) {
        Protocol::StageGateRecord& gate = *record.add_gatelist();
        gate.set_gateid(level);
        for (int id = 1; id <= 60; ++id) {
            Protocol::StageGateMonster& monster = *gate.add_monsterlist();
            monster.set_id(id);
            monster.set_exp(10 * level);
            monster.set_gold(5 * level);
            for (const int item : {1, 10451}) {
                Protocol::RewardInfo& reward = *monster.add_rewardlist();
                reward.set_rewardid(item);
                reward.set_rewardnum(level);
            }
        }
    }
    return Protocol::Encode(record);
}

void DecodeStageRecord(benchmark::State& state) {
    const std::string bytes = LargeRecord();
    for (auto _ : state) {
        Protocol::StageRecord record;
        benchmark::DoNotOptimize(Protocol::Decode(record, bytes));
    }
    state.counters["bytes"] = static_cast<double>(bytes.size());
}
BENCHMARK(DecodeStageRecord);

void DecodeStageRecord_Bare(benchmark::State& state) {
    const std::string bytes = LargeRecord();
    for (auto _ : state) {
        Protocol::StageRecord record;
        benchmark::DoNotOptimize(record.ParseFromString(bytes));
    }
}
BENCHMARK(DecodeStageRecord_Bare);

} // namespace
