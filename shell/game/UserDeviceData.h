#pragma once

#include "framework/mvc/BaseBusinessObject.h"

/// The device record, kept in the preferences. Id and time zone are asked of the device at their first reading; the
/// others are empty until a script sets their preference.
class UserDeviceData : public LumoFramework::BaseBusinessObject {
public:
    static void Describe(Engine::TypeBuilder<UserDeviceData>& type);

    /// Whether it has nothing but zeros and hyphens. Every device that hides its id would share that account.
    static bool IsBlankId(std::string_view id) { return id.find_first_not_of("0-") == std::string_view::npos; }

    std::string m_DeviceID() const;
    std::string m_TimeZone() const;
    std::string m_Country() const;
    std::string m_DeviceModel() const;
    std::string m_Language() const;
    std::string m_Sysver() const;
};
