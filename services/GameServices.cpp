/*
 * Passes the shell's calls on to the managers of the single SDKs and keeps no state itself.
 * Start-up comes in two calls, one for analytics and support, the other for purchasing and ads.
 * Device queries return what CommonDeviceUtils gives, and log calls hand their arguments unchanged
 * to GameAnalyze. The server's channel and pay answers go on to the attribution and store code.
 */
#include "services/GameServices.h"

#include "framework/core/InjectorFactory.h"
#include "protocol/Pay.pb.h"
#include "services/ads/VantorManager.h"
#include "services/analytics/FacebookManager.h"
#include "services/analytics/FirebaseManager.h"
#include "services/analytics/GameAnalyze.h"
#include "services/analytics/QorvelAttributeBusinessData.h"
#include "services/analytics/QorvelManager.h"
#include "services/device/CommonDeviceUtils.h"
#include "services/store/PayVerdict.h"
#include "services/store/PurchaseManager.h"
#include "services/support/HelpManager.h"

using namespace LumoFramework;

void GameServices::InitSdks() {
    FirebaseManager::Init();
    FacebookManager::Init();
    QorvelManager::Init();
    HelpManager::Init();
}

void GameServices::InitStoreAndAds() {
    // Without a PurchaseManager in the injector the store is left out, and the ads still start.
    if (auto* purchases = InjectorFactory::Find<PurchaseManager>())
        purchases->InitializePurchasing();
    VantorManager::Init();
}

std::string GameServices::GetDeviceID() {
    return CommonDeviceUtils::deviceUtils().GetDeviceID();
}

std::string GameServices::GetTimeZone() {
    return CommonDeviceUtils::deviceUtils().GetTimeZone();
}

void GameServices::LogconnectLoginServer() {
    GameAnalyze::LogconnectLoginServer();
}

void GameServices::LogconnectLoginServerResult(Text orSuccess, Text failReason, Text duration) {
    GameAnalyze::LogconnectLoginServerResult(orSuccess, failReason, duration);
}

void GameServices::LogconnectGameServer() {
    GameAnalyze::LogconnectGameServer();
}

void GameServices::LogconnectGameServerResult(Text stepID, Text duration) {
    GameAnalyze::LogconnectGameServerResult(stepID, duration);
}

void GameServices::LogconnectGameServerErrorCode(Text errorCode) {
    GameAnalyze::LogconnectGameServerErrorCode(errorCode);
}

void GameServices::LoguserLogin(Text orRelogin) {
    GameAnalyze::LoguserLogin(orRelogin);
}

void GameServices::SetOnAttributeListener() {
    QorvelManager::SetOnAttributeListener();
}

void GameServices::OnChannelResult(const Protocol::ChannelResult& result) {
    // Only the grade is handed on; nothing else of the answer is read here.
    QorvelAttributeBusinessData::TakeChannelAnswer(result.grade());
}

void GameServices::OnPayResult(const Protocol::PayResult& verdict) {
    TakePayVerdict(verdict);
}
