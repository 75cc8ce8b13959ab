#pragma once

#include "services/device/BaseDeviceUtils.h"

#include <mutex>

/// The answers of a desktop, which has no Android class to ask.
class EditorDeviceUtils : public BaseDeviceUtils {
public:
    /// The text of "info.txt" in the persistent folder, which is given a GUID while it is missing or empty.
    std::string GetDeviceID() override;
    std::string GetTimeZone() override { return "Asia/Shanghai"; }
    void GoRateApp(const std::string& url) override;
    bool IsWifiOpen() override { return true; }
    bool IsAirplaneMode() override { return false; }
    bool AnyConnectActived() override { return true; }
    void SetWifiState(bool state) override;
    int GetNetWorkType() override { return 0; }
    void OpenSettingPanel() override;
    bool PermissionGranted(const std::string&) override { return true; }
    void RequestPermission(const std::string& permission) override;
    void GetLog() override {}
    std::string GetCountryName() override { return "CN"; }
    void ShowAdTool() override {}

private:
    /// The analytics' start asks from its own thread, and both must come to the same id.
    std::mutex m_IdLock;
    /// The id of this run, while the file can't be read or written.
    std::string m_UnsavedId;
};
