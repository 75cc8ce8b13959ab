/*
 * Picks the device implementation once per process, by whether the Android class can be found, and
 * hands out the same object from then on.
 */
#include "services/device/CommonDeviceUtils.h"

#include "engine/core/Immortal.h"
#include "services/device/AndroidDeviceUtils.h"
#include "services/device/EditorDeviceUtils.h"

using namespace Engine;

BaseDeviceUtils& CommonDeviceUtils::deviceUtils() {
    static const bool isAndroid = Android::FindClass(AndroidDeviceUtils::nativeInfoClassName) != nullptr;
    if (isAndroid)
        return Immortal<AndroidDeviceUtils>();
    return Immortal<EditorDeviceUtils>();
}
