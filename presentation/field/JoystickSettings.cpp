/*
 * Converts between the fractions callers use and the whole percents stored, so a stored 60 reads
 * as 0.6. The defaults are read from VariableJoystick at each call.
 */
#include "presentation/field/JoystickSettings.h"

#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "presentation/field/VariableJoystick.h"

using namespace LumoFramework;

namespace {

float ReadPercent(std::string_view key, int usual) {
    return static_cast<float>(UPlayerPrefs::GetInt(key, usual)) / 100;
}

/// Truncates.
void WritePercent(std::string_view key, float share) {
    UPlayerPrefs::SetInt(key, static_cast<int>(share * 100));
}

} // namespace

float JoystickSettings::joystickSize() {
    return ReadPercent(PrefsConst::User_Setting_JS_Size, VariableJoystick::m_JoySize);
}

void JoystickSettings::SetJoystickSize(float size) {
    WritePercent(PrefsConst::User_Setting_JS_Size, size);
}

float JoystickSettings::joystickAlpha() {
    // The clamp applies to the opacity alone: a stored 130 reads as 1 here, while as a size it
    // reads as 1.3.
    return std::clamp(ReadPercent(PrefsConst::User_Setting_JS_Alpha, VariableJoystick::m_JoyAlpha), 0.0f, 1.0f);
}

void JoystickSettings::SetJoystickAlpha(float alpha) {
    WritePercent(PrefsConst::User_Setting_JS_Alpha, alpha);
}
