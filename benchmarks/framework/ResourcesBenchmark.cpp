/*
 * Times the MD5 digest of files and the look-up of an asset whose bundle is loaded, each with a
 * bare twin. Resources() sets up its content once for the process, and both benchmarks of the
 * manager use that same one. Measure times a load and then counts the allocations of one more.
 */
#include "engine/core/Files.h"
#include "framework/resources/download/MD5Tool.h"
#include "tests/support/Allocations.h"
#include "tests/support/TestContent.h"

#include <benchmark/benchmark.h>
#include <fmt/core.h>
#include <openssl/evp.h>

using namespace Engine;
using namespace LumoFramework;

namespace {

// 25 files of 4,000,000 bytes are the 100 MB of the names; each file gets a digest of its own.
constexpr std::size_t BundleCount = 25;
constexpr std::size_t BundleSize = 4'000'000;

void DigestOf100MB(benchmark::State& state) {
    const TempFolder folder;
    for (std::size_t i = 0; i < BundleCount; ++i)
        WriteFile(folder / std::to_string(i), std::string(BundleSize, 'x'));
    for (auto _ : state)
        for (std::size_t i = 0; i < BundleCount; ++i)
            benchmark::DoNotOptimize(MD5Tool::GetFileMD5(folder / std::to_string(i)));
}
// A fixed count, as a single iteration already covers 100 MB.
BENCHMARK(DigestOf100MB)->Iterations(3);

/// The library on bytes in memory.
void DigestOf100MB_Bare(benchmark::State& state) {
    const std::string bytes(BundleSize, 'x');
    unsigned char digest[EVP_MAX_MD_SIZE];
    for (auto _ : state)
        for (std::size_t i = 0; i < BundleCount; ++i)
            benchmark::DoNotOptimize(EVP_Digest(bytes.data(), bytes.size(), digest, nullptr, EVP_md5(), nullptr));
}
BENCHMARK(DigestOf100MB_Bare)->Iterations(3);

// Asset 1500 lies in bundle 1500 % 30 = 0, together with 99 others.
constexpr std::string_view Wanted = "bytes_Asset_1500";

/// 3,000 assets in 30 bundles, the wanted one's loaded.
ResourcesManager& Resources() {
    // Static like the reference below, because the manager goes on using this content after the
    // function returns.
    static TestContent content;
    static ResourcesManager& resources = []() -> ResourcesManager& {
        for (int i = 0; i < 3000; ++i)
            content.Add(fmt::format("bundles/bundle{0}/Asset_{1}.txt", i % 30, i), "text");
        return content.Launch();
    }();
    // Repeated in each call, so that the bundle is loaded before the caller starts its timing.
    resources.LoadAssetSync<TextAsset>(Wanted);
    return resources;
}

// The extra call comes after the loop, when everything is warm. It is a single one, so its count
// needs no division by the iterations.
void Measure(benchmark::State& state, const auto& load) {
    for (auto _ : state)
        load();
    state.counters["allocations"] = static_cast<double>(AllocationsOf(load));
}

void AssetFromLoadedBundle(benchmark::State& state) {
    // The capture calls Resources() when the lambda is made, which keeps the set-up out of the
    // timed loop.
    Measure(state,
            [&resources = Resources()] { benchmark::DoNotOptimize(resources.LoadAssetSync<TextAsset>(Wanted)); });
}
BENCHMARK(AssetFromLoadedBundle);

/// One look-up by text among as many.
void AssetFromLoadedBundle_Bare(benchmark::State& state) {
    TextMap<std::shared_ptr<TextAsset>> assets;
    for (int i = 0; i < 3000; ++i)
        assets[fmt::format("bytes_Asset_{0}", i)] = std::make_shared<TextAsset>("text");
    // Copies the pointer, so raising and lowering its reference count is timed too. The key is
    // surely there, as 1500 is below 3000, so the result of find needs no check.
    Measure(state, [&] { benchmark::DoNotOptimize(std::shared_ptr(assets.find(Wanted)->second)); });
}
BENCHMARK(AssetFromLoadedBundle_Bare);

void AssetFromLoadedBundleAsync(benchmark::State& state) {
    Measure(state, [&resources = Resources()] {
        resources.LoadAssetAsync<Asset>(Wanted, false,
                                        [](std::shared_ptr<Asset> asset) { benchmark::DoNotOptimize(asset); });
        // Gives the manager its turn within the same iteration; otherwise requests could pile up
        // from one to the next.
        resources.Execute(0);
    });
}
BENCHMARK(AssetFromLoadedBundleAsync);

} // namespace
