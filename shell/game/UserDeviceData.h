#pragma once

#include "framework/mvc/BaseBusinessObject.h"

/// The device record, kept in the preferences. Id and time zone are asked of the device at their first reading; the
/// others are empty until a script sets their preference.
class UserDeviceData : public LumoFramework::BaseBusinessObject {
public:
    static void Describe(Engine::TypeBuilder<UserDeviceData>& type);

    std::string m_DeviceID() const;
    std::string m_TimeZone() const;
    std::string m_Country() const;
    std::string m_DeviceModel() const;
    std::string m_Language() const;
    std::string m_Sysver() const;
};
