/*
 * Describes the settings asset's fields to the type registry and loads the asset by its fixed
 * name.
 */
#include "shell/game/TankSettings.h"

#include "engine/core/Describe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/resources/LoadIfKnown.h"

using namespace LumoFramework;

void TankSettings::Describe(Engine::TypeBuilder<TankSettings>& type) {
    // ChosenServerUrl is left out, as it is static and comes from the program, not from the asset.
    type.Base<Asset>()
        .Field("Version", &TankSettings::Version)
        .Field("BundleVersionCode", &TankSettings::BundleVersionCode)
        .Field("ResourceVersion", &TankSettings::ResourceVersion)
        .Field("DebugMode", &TankSettings::DebugMode)
        .Field("IsProfile", &TankSettings::IsProfile)
        .Field("DebugAndroidServerUrl", &TankSettings::DebugAndroidServerUrl)
        .Field("DebugIosServerUrl", &TankSettings::DebugIosServerUrl)
        .Field("AndroidServerUrl", &TankSettings::AndroidServerUrl)
        .Field("IosServerUrl", &TankSettings::IosServerUrl);
}

std::shared_ptr<TankSettings> TankSettings::Load() {
    auto settings = LoadIfKnown<TankSettings>("asset_TankSettings");
    // A failed load is only logged; the null still goes back to the caller, who must test it
    // before reading a field.
    if (!settings)
        LoggerHelper::Error("The settings asset asset_TankSettings can't be loaded");
    return settings;
}
