/*
 * Times the decoding of one large protocol message, once into Lua tables and once into the
 * generated C++ class. Both benchmarks take their bytes from LargeRecord before the loop starts,
 * so the two results compare the decoders on equal input.
 */
#include "engine/core/Files.h"
#include "engine/script/Modules.h"
#include "engine/script/ScriptState.h"
#include "protocol/Messages.h"
#include "protocol/Stage.pb.h"
#include "tests/support/TestContent.h"

#include <benchmark/benchmark.h>

using namespace Engine;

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

/// Into the tables that a script reads.
void PbDecode(benchmark::State& state) {
    ScriptState lua(std::make_shared<ScriptFileReader>());
    // Has to come before the script below, whose `require "pb"` finds the module through it.
    lua.PreloadModule("pb", ScriptModules::OpenPb);
    lua.DoString("schemas = {} function AddSchema(name, text) schemas[name] = text end");
    // Hands over every schema under its bare file name, because pb.load asks the callback for
    // imported files by name.
    for (const auto& file : std::filesystem::recursive_directory_iterator(TestContent::SourceFolder() / "protocol"))
        if (file.path().extension() == ".proto")
            lua.GetFunction("AddSchema")->Call(file.path().filename().string(), ReadFile(file.path()));
    // Becomes a Lua string once, so the loop doesn't pay for passing the bytes in.
    lua.SetGlobal("bytes", LargeRecord());
    lua.SetGlobal("message", Protocol::StageRecord::descriptor()->full_name());
    // Decode returns nothing, so no result is converted for C++. The tables it drops are garbage,
    // and collecting them falls into the timed loop.
    lua.DoString(R"(local pb = require "pb"
        pb.load(schemas["Stage.proto"], "Stage.proto", function(name) return schemas[name] end)
        function Decode() pb.decode(message, bytes) end)");
    const ScriptFunctionPtr decode = lua.GetFunction("Decode");
    for (auto _ : state)
        decode->Call();
}
BENCHMARK(PbDecode);

/// Into the generated class.
void PbDecode_Bare(benchmark::State& state) {
    const std::string bytes = LargeRecord();
    for (auto _ : state) {
        // A new record in each iteration, so making and freeing its contents is timed, as it is
        // for the script's tables.
        Protocol::StageRecord record;
        benchmark::DoNotOptimize(record.ParseFromString(bytes));
    }
}
BENCHMARK(PbDecode_Bare);

} // namespace
