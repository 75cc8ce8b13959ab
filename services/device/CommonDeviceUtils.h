#pragma once

#include "services/device/BaseDeviceUtils.h"

struct CommonDeviceUtils {
    /// Made at the first call, from any thread: the Android ones where their class exists, else the desktop's.
    static BaseDeviceUtils& deviceUtils();
};
