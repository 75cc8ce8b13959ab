/*
 * Starts the social service and forwards events and purchases to it. `Init` either begins the
 * start, which ends in `InitCallback`, or just activates a service that is already running. The
 * log methods ask the service itself whether it has started, so no flag is kept here.
 */
#include "services/analytics/FacebookManager.h"

#include "engine/core/Log.h"
#include "engine/platform/SocialService.h"

using namespace Engine;

void FacebookManager::Init() {
    SocialService& service = SocialService::Get();
    if (!service.IsInitialized())
        return service.Init(InitCallback, OnHideMotor);
    Log::Info("-------- Activate to Initialize the Facebook SDK");
    service.ActivateApp();
}

// Being called back doesn't mean success, so the state is checked again. The activation event is
// sent only on this path, not when `Init` finds the service running.
void FacebookManager::InitCallback() {
    SocialService& service = SocialService::Get();
    if (!service.IsInitialized())
        return Log::Info("-------- Failed to Initialize the Facebook SDK");
    service.ActivateApp();
    service.LogAppEvent("fb_mobile_activate_app", std::nullopt, nullptr);
    Log::Info("-------- Suc to Initialize the Facebook SDK");
}

void FacebookManager::OnHideMotor(bool isGameShown) {
    // The lines speak of the service's screen, which is hidden while the game shows.
    Log::Info(isGameShown ? "------ Facebook Hide -----" : "------ Facebook Shown -----");
}

void FacebookManager::LogEvent(std::string_view eventName, const TextPairs* parameters) {
    SocialService& service = SocialService::Get();
    if (!service.IsInitialized())
        return;
    // The map is a local, so that it outlives the call that gets its address. Null parameters stay
    // null instead of becoming an empty map.
    const ValueMap map = parameters ? ToValueMap(*parameters) : ValueMap();
    service.LogAppEvent(eventName, std::nullopt, parameters ? &map : nullptr);
}

void FacebookManager::LogPurchase(float price, std::string_view currencyCode, const ValueMap& parameters) {
    if (SocialService::Get().IsInitialized())
        SocialService::Get().LogPurchase(price, currencyCode, parameters);
}
