/*
 * Starts the analytics service and its crash reports, then forwards events to it. `Init` only asks
 * for the dependencies; its callback configures the service and at last raises the flag that
 * `LogFirebaseEvent` tests. If the dependencies are not available, the flag stays down and events
 * are dropped for good unless `Init` is called again.
 */
#include "services/analytics/FirebaseManager.h"

#include "engine/core/Log.h"
#include "framework/util/AppConst.h"
#include "services/device/CommonDeviceUtils.h"

#include <fmt/core.h>

using namespace Engine;
using namespace LumoFramework;

void FirebaseManager::Init() {
    using Status = AnalyticsService::DependencyStatus;
    // The switch is the main thread's, so it is read here.
    AnalyticsService::Get().CheckDependencies([isDebug = AppConst::DebugMode](Status status) {
        if (status == Status::Available)
            InitializeFirebase(isDebug);
        else
            Log::Error(
                fmt::format("Could not resolve all Firebase dependencies: {0}", AnalyticsService::NameOf(status)));
    });
}

void FirebaseManager::InitializeFirebase(bool isDebug) {
    AnalyticsService& service = AnalyticsService::Get();
    if (isDebug)
        service.EnableDebugLog();
    FirebaseApp = &service.DefaultApp();
    service.SetCollectionEnabled(true);
    service.SetUserProperty(AnalyticsService::SignUpMethodProperty, "Google");
    service.SetSessionTimeout(std::chrono::minutes(30));
    // The crash reports carry this device id as their user, not the player's account.
    const std::string deviceId = CommonDeviceUtils::deviceUtils().GetDeviceID();
    service.SetCrashReportsEnabled(true);
    service.SetCrashReportUser(deviceId);
    s_IsFirebaseInitialized = true;
}

void FirebaseManager::LogFirebaseEvent(std::string_view eventName, const TextPairs* values) {
    if (!s_IsFirebaseInitialized)
        return;
    if (!values || values->empty())
        return AnalyticsService::Get().LogEvent(eventName);
    // The list is shared by all calls, so two calls must not overlap. Clearing it keeps the last
    // event's parameters out of this one.
    s_TempParameters.clear();
    for (const auto& [key, text] : *values)
        s_TempParameters.push_back({key, text.value_or("")});
    AnalyticsService::Get().LogEvent(eventName, s_TempParameters);
}
