#pragma once

#include "engine/platform/Android.h"

/// The ad bridge's way to the SDK's Android classes, whose errors reach the caller. Main thread only.
class VANTORAndroid {
public:
    /// The SDK's entry, and its bridge logic.
    static const Engine::Android::Instance& vantorApi();
    static const Engine::Android::Instance& VANTORSDKLogicalApi();
    static const Engine::Android::InstancePtr& currentActivity();

    /// Starts the SDK, and gives it a `VantorListener`.
    static void init(const std::string& appId, bool isDebug);
    static void addCacheFinishedListener(Engine::Android::InstancePtr listener);
};

/// The ad bridge's log and toasts.
struct VANTORUtils {
    static void showToast(const std::string& message);
    static void Log(std::string_view message);
    /// Replaces the missing texts by empty ones.
    static void null2Empty(std::vector<std::optional<std::string>>& texts);

    static inline bool isLog = true;
};
