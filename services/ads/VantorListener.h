#pragma once

#include "engine/platform/Android.h"

// The objects that the ad SDK's threads call.

/// Parses each callback's JSON for its slot of `VANTOR`; without a slot the callback is dropped.
struct VantorListener : Engine::Android::Instance {
    VantorListener();
};

/// Carries one height to the main thread.
struct GetBannerHeightCallback : Engine::Android::Instance {
    explicit GetBannerHeightCallback(std::function<void(int height)> callback);
};
