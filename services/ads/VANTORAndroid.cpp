/*
 * Holds the references to the SDK's classes and starts the SDK through them. Each reference is a
 * function-local static, looked up on first use and then kept; if the lookup throws, the next call
 * tries again.
 */
#include "services/ads/VANTORAndroid.h"

#include "engine/core/Log.h"
#include "services/ads/VANTOR.h"
#include "services/ads/VantorListener.h"
#include "services/analytics/QorvelAndroid.h"

using namespace Engine::Android;

const Instance& VANTORAndroid::vantorApi() {
    static const InstancePtr api = GetClass("com.vantor.www.VANTOR");
    return *api;
}

const Instance& VANTORAndroid::VANTORSDKLogicalApi() {
    static const InstancePtr api = GetClass("com.vantor.www.logical.VANTORSDKLogical");
    return *api;
}

const InstancePtr& VANTORAndroid::currentActivity() {
    static const InstancePtr activity = CurrentActivity();
    return activity;
}

void VANTORAndroid::init(const std::string& appId, bool isDebug) {
    // Both versions go in before `init`, and the listener after it; a throw at one step skips the
    // later ones.
    VANTORSDKLogicalApi().Call("setMotorSDKVer", VANTOR::sdkVer);
    VANTORSDKLogicalApi().Call("setMotorVer", EngineVersion);
    vantorApi().Call("init", currentActivity(), appId, isDebug);
    VANTORSDKLogicalApi().Call("setMotorVantorListener", std::make_shared<VantorListener>());
}

void VANTORAndroid::addCacheFinishedListener(InstancePtr listener) {
    vantorApi().Call("setVantorAdListener", std::move(listener));
}

void VANTORUtils::showToast(const std::string& message) {
    static const InstancePtr Motor2AndroidApi = GetClass("com.vantor.www.utils.Motor2Android");
    // Logged before the call, so the text is there even if the toast fails, and whatever `isLog`
    // says.
    Engine::Log::Info(message);
    Motor2AndroidApi->Call("showToast", message);
}

void VANTORUtils::Log(std::string_view message) {
    if (isLog)
        Engine::Log::Info(message);
}

void VANTORUtils::null2Empty(std::vector<std::optional<std::string>>& texts) {
    com::qorvelsdk::sdk::Utils::null2Empty(texts);
}
