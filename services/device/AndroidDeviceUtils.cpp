/*
 * Puts the game's device questions to one Android class. Most queries go through Ask, which makes
 * the call under a guard and falls back to a value that the caller chose; calls without an answer
 * use the guard directly. They share one static handle to the class, filled by the constructor or
 * at first use. GetDeviceID takes another path, through AskId, and leaves that handle alone.
 */
#include "services/device/AndroidDeviceUtils.h"

#include "engine/core/Guid.h"
#include "engine/core/System.h"
#include "framework/util/AppConst.h"
#include "framework/util/LoggerHelper.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

// Looks the class up at each call, because GetDeviceID may run on any thread and the shared handle
// has no lock. An error leaves the id empty, which the caller takes as a reason to try the next
// source.
std::string AskId(std::string_view method) {
    std::string id;
    LoggerHelper::Guard([&] {
        id = Android::GetClass(AndroidDeviceUtils::nativeInfoClassName)->Call(method).As<std::string>();
        if (AppConst::DebugMode)
            LoggerHelper::LogFormat("GetAndroidID:{0}", id);
    });
    return id;
}

} // namespace

AndroidDeviceUtils::AndroidDeviceUtils() {
    nativeInfo = Android::GetClass(nativeInfoClassName);
}

// Static queries can come before any instance has been constructed, hence the second place that
// fills the handle. A lookup that throws leaves it null, so the next call tries again.
const Android::Instance& AndroidDeviceUtils::NativeInfo() {
    if (!nativeInfo)
        nativeInfo = Android::GetClass(nativeInfoClassName);
    return *nativeInfo;
}

template <class Result, class... Arguments>
Result AndroidDeviceUtils::Ask(Result fallback, std::string_view method, const Arguments&... arguments) {
    // The assignment comes last, so an error in the lookup, the call or the conversion leaves the
    // caller's value in place. Its type also picks the conversion: -1 asks for an int.
    LoggerHelper::Guard([&] { fallback = NativeInfo().Call(method, arguments...).template As<Result>(); });
    return fallback;
}

std::string AndroidDeviceUtils::GetDeviceID() {
    std::string id = AskId("getGoogleAdID");
    // An advertising id of "00000000-0000-0000-0000-000000000000" is blank in this test, just as
    // an empty one is, and leads on to the Android id.
    if (IsStringNullEmptyOrAllZero(id))
        id = AskId("getAndroidID");
    if (IsStringNullEmptyOrAllZero(id))
        id = NewGuid();
    if (AppConst::DebugMode)
        LoggerHelper::LogFormat("device id:{0}", id);
    return id;
}

std::string AndroidDeviceUtils::GetTimeZone() {
    return Ask(defaultTimezone, "getTimeZone");
}

void AndroidDeviceUtils::GoRateApp(const std::string&) {
    // Guard answers false when the call failed, and only then is the store page opened, by the
    // app's own identifier; the address passed in is not used.
    if (!LoggerHelper::Guard([] { NativeInfo().Call("OpenAppRate"); }))
        System::OpenUrl(fmt::format("market://details?id={0}", System::AppIdentifier));
}

bool AndroidDeviceUtils::IsWifiOpen() {
    return Ask(/*fallback=*/true, "isWifiEnable");
}

bool AndroidDeviceUtils::IsAirplaneMode() {
    return Ask(/*fallback=*/false, "isAirplaneModeOn");
}

bool AndroidDeviceUtils::AnyConnectActived() {
    return Ask(/*fallback=*/true, "isNetworkConnected");
}

void AndroidDeviceUtils::SetWifiState(bool state) {
    LoggerHelper::Guard([state] { NativeInfo().Call("setWifiState", state); });
}

int AndroidDeviceUtils::GetNetWorkType() {
    return Ask(/*fallback=*/-1, "getNetworkActiveType");
}

void AndroidDeviceUtils::OpenSettingPanel() {
    LoggerHelper::Guard([] { NativeInfo().Call("openSettingPanel"); });
}

bool AndroidDeviceUtils::PermissionGranted(const std::string& permission) {
    return Ask(/*fallback=*/true, "permissionGranted", permission);
}

void AndroidDeviceUtils::RequestPermission(const std::string& permission) {
    LoggerHelper::Guard([&] { NativeInfo().Call("requestPermission", permission); });
}

void AndroidDeviceUtils::GetLog() {
    LoggerHelper::Log("android deveice utils:GetLog");
    LoggerHelper::Guard([] { NativeInfo().Call("getLog"); });
}

std::string AndroidDeviceUtils::GetCountryName() {
    throw std::logic_error("GetCountryName is not implemented on Android");
}

void AndroidDeviceUtils::ShowAdTool() {
    throw std::logic_error("ShowAdTool is not implemented on Android");
}

std::int64_t AndroidDeviceUtils::GetVersionCode() {
    return NativeInfo().Call("getAppVersionCode").As<std::int64_t>();
}

bool AndroidDeviceUtils::IsExpansionAPKFileExist(int versionCode) {
    return Ask(/*fallback=*/true, "IsExpansionAPKFileExist", versionCode);
}
