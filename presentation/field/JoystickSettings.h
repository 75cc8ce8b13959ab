#pragma once

/// The player's two joystick settings, kept in the preferences as whole percents. The settings dialog inherits these.
struct JoystickSettings {
    /// The stick's scale.
    static float joystickSize();
    static void SetJoystickSize(float size);
    /// The joystick's opacity, from 0 to 1.
    static float joystickAlpha();
    static void SetJoystickAlpha(float alpha);
};
