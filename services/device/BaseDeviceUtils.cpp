/*
 * Uses the same test for blank ids as the user's device data.
 */
#include "services/device/BaseDeviceUtils.h"

#include "shell/game/UserDeviceData.h"

bool BaseDeviceUtils::IsStringNullEmptyOrAllZero(std::string_view text) {
    return UserDeviceData::IsBlankId(text);
}
