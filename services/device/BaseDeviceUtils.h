#pragma once

#include <string>

/// What the game can ask of the device that it runs on. `GetDeviceID` is for any thread.
class BaseDeviceUtils {
public:
    virtual ~BaseDeviceUtils() = default;

    /// Never empty. A login needs nothing else, so treat it as a secret.
    virtual std::string GetDeviceID() = 0;
    virtual std::string GetTimeZone() = 0;
    virtual void GoRateApp(const std::string& url) = 0;
    virtual bool IsWifiOpen() = 0;
    virtual bool IsAirplaneMode() = 0;
    virtual bool AnyConnectActived() = 0;
    virtual void SetWifiState(bool state) = 0;
    virtual int GetNetWorkType() = 0;
    virtual void OpenSettingPanel() = 0;
    virtual bool PermissionGranted(const std::string& permission) = 0;
    virtual void RequestPermission(const std::string& permission) = 0;
    virtual void GetLog() = 0;
    virtual std::string GetCountryName() = 0;
    virtual void ShowAdTool() = 0;

    /// Whether it has nothing but zeros and hyphens, as the id of a device that hides its own.
    static bool IsStringNullEmptyOrAllZero(std::string_view text);

protected:
    /// What `GetTimeZone` answers when the device doesn't.
    std::string defaultTimezone;
};
