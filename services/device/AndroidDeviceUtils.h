#pragma once

#include "engine/platform/Android.h"
#include "services/device/BaseDeviceUtils.h"

/// Asks an Android class that ships with the app. An error there is logged, and answered with a harmless value.
class AndroidDeviceUtils : public BaseDeviceUtils {
public:
    static constexpr char nativeInfoClassName[] = "com.motor.nativeinfo.NativeInfo";

    /// Throws when the class is missing.
    AndroidDeviceUtils();

    /// The advertising id, else the Android id, else a GUID that is new at each call.
    std::string GetDeviceID() override;
    std::string GetTimeZone() override;
    void GoRateApp(const std::string& url) override;
    bool IsWifiOpen() override;
    bool IsAirplaneMode() override;
    bool AnyConnectActived() override;
    void SetWifiState(bool state) override;
    int GetNetWorkType() override;
    void OpenSettingPanel() override;
    bool PermissionGranted(const std::string& permission) override;
    void RequestPermission(const std::string& permission) override;
    void GetLog() override;
    /// This query and the next throw: the class has nothing for them.
    std::string GetCountryName() override;
    void ShowAdTool() override;

    /// The one query whose error reaches the caller.
    static std::int64_t GetVersionCode();
    static bool IsExpansionAPKFileExist(int versionCode);

private:
    static const Engine::Android::Instance& NativeInfo();
    template <class Result, class... Arguments>
    static Result Ask(Result fallback, std::string_view method, const Arguments&... arguments);

    static inline Engine::Android::InstancePtr nativeInfo;
};
