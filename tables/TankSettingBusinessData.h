#pragma once

#include "framework/mvc/BaseBusinessObject.h"

/// The versions from the settings asset, for the login and the scripts; kept under `ModelConst::SETTING_DATA`.
class TankSettingBusinessData : public LumoFramework::BaseBusinessObject {
public:
    static void Describe(Engine::TypeBuilder<TankSettingBusinessData>& type);

    TankSettingBusinessData(std::string version, int bundleVersionCode, int resourceVersion)
        : Version(std::move(version)), BundleVersionCode(bundleVersionCode), ResourceVersion(resourceVersion) {}

    std::string Version;
    /// The app's build number.
    int BundleVersionCode;
    int ResourceVersion;
};
