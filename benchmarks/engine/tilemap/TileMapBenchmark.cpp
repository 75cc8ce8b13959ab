/*
 * Times the whole way from a level's text to its built map, decoding included, and one frame after
 * it.
 */
#include "engine/core/Loop.h"
#include "engine/tilemap/TileMapGenerator.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

/// A level of the usual 13 by 17 cells, with 32 walls and 16 cells of water.
void ReadAndBuildALevel(benchmark::State& state) {
    std::string text = "[legend]\n# Rim\n. In\nW In Walls\n~ In Pond\n"
                       "[build]\nfloor In\nedge Rim\nwall Walls\nwater Pond\n[map]\n###############\n";
    // The 8 odd rows hold 4 walls and 2 cells of water each, which makes 32 and 16.
    for (int row = 0; row < 17; ++row)
        text += row % 2 ? "#..WW.~~..WW..#\n" : "#.............#\n";
    text += "###############\n";

    auto& generator = SceneObject::Create("Map").AddComponent<TileMapGenerator>();
    for (auto _ : state) {
        generator.SetAsset(TileMapAsset::Decode({"Level", text}));
        generator.RunBuildLayers();
        Loop::Frames();
    }
}
BENCHMARK(ReadAndBuildALevel);

} // namespace
