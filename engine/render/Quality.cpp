/*
 * Keeps the chosen quality level and two sets of settings for each level: built-in ones, and those
 * given to replace them. `Settings` looks both up at each call, so a change of either kind counts
 * from the next call on.
 */
#include "engine/render/Quality.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"

#include <fmt/core.h>

#include <array>

namespace Engine {

namespace {

struct Levels {
    Levels() {
        RenderSettings &low = BuiltIn[0], &medium = BuiltIn[1];
        // Only departures from the defaults of `RenderSettings` are set; the highest level is
        // those defaults.
        low.RenderScale = 0.75f;
        low.Samples = medium.Samples = 1;
        low.ShadowResolution = 0;
        medium.ShadowResolution = 1024;
    }

    std::array<RenderSettings, Quality::LevelCount> BuiltIn;
    std::array<std::shared_ptr<RenderSettings>, Quality::LevelCount> Given;
    int Chosen = Quality::LevelCount - 1;
};

int Checked(int level) {
    if (level < 0 || level >= Quality::LevelCount)
        throw std::out_of_range(fmt::format("There is no quality level {0}", level));
    return level;
}

} // namespace

void RenderSettings::Describe(TypeBuilder<RenderSettings>& type) {
    type.Base<Asset>()
        .Field("RenderScale", &RenderSettings::RenderScale)
        .Field("Samples", &RenderSettings::Samples)
        .Field("ShadowResolution", &RenderSettings::ShadowResolution)
        .Field("ShadowDistance", &RenderSettings::ShadowDistance)
        .Field("SoftShadows", &RenderSettings::SoftShadows);
}

int Quality::Level() {
    return Immortal<Levels>().Chosen;
}

void Quality::SetLevel(int level) {
    // `Checked` throws before the assignment, so a bad level leaves the present one as it was.
    Immortal<Levels>().Chosen = Checked(level);
}

void Quality::SetSettings(int level, std::shared_ptr<RenderSettings> settings) {
    Immortal<Levels>().Given[Checked(level)] = std::move(settings);
}

const RenderSettings& Quality::Settings() {
    const Levels& levels = Immortal<Levels>();
    // Given settings are shared, not copied: keep the reference no longer than they stay in place.
    return levels.Given[levels.Chosen] ? *levels.Given[levels.Chosen] : levels.BuiltIn[levels.Chosen];
}

} // namespace Engine
