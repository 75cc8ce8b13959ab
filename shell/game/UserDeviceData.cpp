#include "shell/game/UserDeviceData.h"

#include "engine/core/Describe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "shell/game/Services.h"

using namespace LumoFramework;

namespace {

std::string KeptOrAsked(std::string_view key, std::string (IDeviceUtils::*ask)()) {
    if (UPlayerPrefs::GetString(key).empty())
        UPlayerPrefs::SetString(key, (InjectorFactory::Get<IDeviceUtils>().*ask)());
    return UPlayerPrefs::GetString(key);
}

} // namespace

void UserDeviceData::Describe(Engine::TypeBuilder<UserDeviceData>& type) {
    type.Base<BaseBusinessObject>()
        .Property("m_DeviceID", &UserDeviceData::m_DeviceID)
        .Property("m_TimeZone", &UserDeviceData::m_TimeZone)
        .Property("m_Country", &UserDeviceData::m_Country)
        .Property("m_DeviceModel", &UserDeviceData::m_DeviceModel)
        .Property("m_Language", &UserDeviceData::m_Language)
        .Property("m_Sysver", &UserDeviceData::m_Sysver);
}

std::string UserDeviceData::m_DeviceID() const {
    return KeptOrAsked(PrefsConst::User_Device_ID, &IDeviceUtils::GetDeviceID);
}

std::string UserDeviceData::m_TimeZone() const {
    return KeptOrAsked(PrefsConst::User_Time_Zone, &IDeviceUtils::GetTimeZone);
}

std::string UserDeviceData::m_Country() const {
    return UPlayerPrefs::GetString(PrefsConst::User_Device_Country);
}

std::string UserDeviceData::m_DeviceModel() const {
    return UPlayerPrefs::GetString(PrefsConst::User_Device_Model);
}

std::string UserDeviceData::m_Language() const {
    return UPlayerPrefs::GetString(PrefsConst::User_Device_Lang);
}

std::string UserDeviceData::m_Sysver() const {
    return UPlayerPrefs::GetString(PrefsConst::User_Device_SysVer);
}
