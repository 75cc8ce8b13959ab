/*
 * Answers questions about the device from the stored preferences. The id and the time zone are
 * asked of IGameServices when the store has none, then kept there; the other values are only read.
 */
#include "shell/game/UserDeviceData.h"

#include "engine/core/Describe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "shell/game/IGameServices.h"

using namespace LumoFramework;

// These are properties over getters, so reading m_DeviceID by name can also write to the
// preferences.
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
    // Only a blank id is replaced, so the services are asked once and later calls return the
    // stored id.
    if (IsBlankId(UPlayerPrefs::GetString(PrefsConst::User_Device_ID))) {
        UPlayerPrefs::SetString(PrefsConst::User_Device_ID, InjectorFactory::Get<IGameServices>().GetDeviceID());
        UPlayerPrefs::Save(); // the account hangs on it, and the device may not give the same one again
    }
    return UPlayerPrefs::GetString(PrefsConst::User_Device_ID);
}

std::string UserDeviceData::m_TimeZone() const {
    // A stored zone wins over the device's present one. Unlike the id it isn't saved at once,
    // since it can be asked for again.
    if (UPlayerPrefs::GetString(PrefsConst::User_Time_Zone).empty())
        UPlayerPrefs::SetString(PrefsConst::User_Time_Zone, InjectorFactory::Get<IGameServices>().GetTimeZone());
    return UPlayerPrefs::GetString(PrefsConst::User_Time_Zone);
}

// This getter and the three below fill nothing in: they return whatever the preferences hold under
// their key.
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
