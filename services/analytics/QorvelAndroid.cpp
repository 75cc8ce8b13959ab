/*
 * Reaches the SDK's Java side through one cached class handle for static calls and one cached
 * object for the rest. Initialisation goes through the class and ends by fetching the object.
 */
#include "services/analytics/QorvelAndroid.h"

#include "engine/core/Log.h"
#include "services/analytics/QorvelSdk.h"

using namespace Engine::Android;

namespace com::qorvelsdk::sdk {

void QorvelAndroid::qorvelSdkInit(const InstancePtr& activity, const std::string& appId, const std::string& appKey,
                                  const std::string& signWay, bool isDebug) {
    qorvelSDKLogical().Call("setMotorSDKVer", QorvelSdk::sdkVer);
    qorvelSDKLogical().Call("setMotorVer", EngineVersion);
    qorvelSDKLogical().Call("init", activity, appId, appKey, signWay, isDebug);
    // Throws when the SDK yields no object, so the caller doesn't go on to mark the SDK as
    // initialised.
    qorvelSdk();
}

const Instance& QorvelAndroid::qorvelSDKLogical() {
    static const InstancePtr logical = GetClass("com.qorvelsdk.www.logical.QORVELSDKLogical");
    return *logical;
}

const Instance& QorvelAndroid::qorvelSdk() {
    static InstancePtr sdk;
    // Tested on each call, so an empty result isn't kept and the next call asks again.
    if (!sdk)
        sdk = qorvelSDKLogical().Call("getInstance").As<InstancePtr>();
    if (!sdk)
        throw Error("The attribution SDK has no instance");
    return *sdk;
}

void Utils::Log(std::string_view msg) {
    if (isLog)
        Engine::Log::Info(msg);
}

void Utils::null2Empty(std::vector<std::optional<std::string>>& texts) {
    for (std::optional<std::string>& text : texts)
        text = text.value_or("");
}

} // namespace com::qorvelsdk::sdk
