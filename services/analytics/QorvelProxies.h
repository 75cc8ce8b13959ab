#pragma once

#include "engine/platform/Android.h"
#include "services/analytics/QorvelListeners.h"

// The objects that the SDK's threads call. Each puts the call of its listener, if it has one, on the bridge's list.

struct QorvelAttributeCallback : Engine::Android::Instance {
    explicit QorvelAttributeCallback(std::shared_ptr<QvOnattributeChangedListener> listener);
};

struct QorvelHttpCallback : Engine::Android::Instance {
    explicit QorvelHttpCallback(std::shared_ptr<QvHttpCallback> callback);
};

struct IGetDeviceInfoCallback : Engine::Android::Instance {
    explicit IGetDeviceInfoCallback(DeviceInfoAction callback);
};
