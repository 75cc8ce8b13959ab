#pragma once

#include "engine/core/Asset.h"

/// The settings asset. It ships in a bundle, so an update can change it.
class TankSettings : public Engine::Asset {
public:
    static void Describe(Engine::TypeBuilder<TankSettings>& type);
    /// Through the resource module; null, with an error line, when it is missing or something else.
    static std::shared_ptr<TankSettings> Load();

    /// Sent at login, and built into the URL of the resources.
    std::string Version;
    /// The app's build number, for the scripts.
    int BundleVersionCode = 0;
    /// Follows the app version in the login's version.
    int ResourceVersion = 0;
    /// Selects the debug servers, and switches on logging and the debug console.
    bool DebugMode = false;
    bool IsProfile = false;
    /// The addresses of the login service.
    std::string DebugAndroidServerUrl;
    std::string DebugIosServerUrl;
    std::string AndroidServerUrl;
    std::string IosServerUrl;

    /// When not empty, the login address in place of the asset's: the program's `--server`.
    static inline std::string ChosenServerUrl;
};
