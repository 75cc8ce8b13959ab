#pragma once

#include "engine/platform/Android.h"

namespace com::qorvelsdk::sdk {

/// The attribution bridge's way to the SDK's Android class and its one object. Errors of that side reach the caller.
class QorvelAndroid {
public:
    static void qorvelSdkInit(const Engine::Android::InstancePtr& activity, const std::string& appId,
                              const std::string& appKey, const std::string& signWay, bool isDebug);

    /// The class, for its static methods.
    static const Engine::Android::Instance& qorvelSDKLogical();
    /// The SDK's object, which is obtained once.
    static const Engine::Android::Instance& qorvelSdk();
};

/// The attribution bridge's log.
struct Utils {
    static void Log(std::string_view msg);
    /// Replaces the missing texts by empty ones.
    static void null2Empty(std::vector<std::optional<std::string>>& texts);

    static inline bool isLog = true;
};

} // namespace com::qorvelsdk::sdk
