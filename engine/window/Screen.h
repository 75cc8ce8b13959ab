#pragma once

#include "engine/core/Math.h"

namespace Engine {

/// The picture's size and the device's display settings. Screen points are in pixels from the lower left corner.
class Screen {
public:
    static constexpr int DefaultWidth = 720;
    static constexpr int DefaultHeight = 1280;
    // Sleep time-outs that aren't seconds.
    static constexpr int NeverSleep = -1;
    static constexpr int SystemSleep = -2;

    /// The ways of holding the device that the picture turns to.
    struct Rotations {
        bool Portrait = true;
        bool PortraitUpsideDown = true;
        bool LandscapeLeft = false;
        bool LandscapeRight = false;

        friend bool operator==(const Rotations&, const Rotations&) = default;
    };

    static int Width() { return s_Width; }
    static int Height() { return s_Height; }
    static Vec2 Size() { return Vec2(s_Width, s_Height); }
    /// For the window, and for tests. At least 1 × 1.
    static void SetSize(int width, int height) {
        s_Width = width > 1 ? width : 1;
        s_Height = height > 1 ? height : 1;
    }

    /// Draws the picture at that size and stretches it over the window. A window that changes its shape keeps this
    /// width, unless it has fewer pixels itself.
    static void SetResolution(int width, int height) {
        SetSize(width, height);
        s_MostWidth = s_Width;
    }
    /// The size of the picture that is shown on so many pixels.
    static glm::ivec2 ResolutionFor(glm::ivec2 pixels) {
        return s_MostWidth > 0 && pixels.x > s_MostWidth ? pixels * s_MostWidth / pixels.x : pixels;
    }

    /// Frames a second that the window keeps to; 0 or less: as many as the display shows.
    static int TargetFrameRate() { return s_TargetFrameRate; }
    static void SetTargetFrameRate(int rate) { s_TargetFrameRate = rate; }

    /// Without a landscape rotation, a wide window shows an upright picture between two bars.
    static Rotations AutoRotations() { return s_Rotations; }
    static void SetAutoRotations(Rotations rotations) { s_Rotations = rotations; }

    /// `NeverSleep` holds the screen saver off.
    static int SleepTimeout() { return s_SleepTimeout; }
    static void SetSleepTimeout(int timeout) { s_SleepTimeout = timeout; }

private:
    static inline int s_Width = DefaultWidth;
    static inline int s_Height = DefaultHeight;
    /// 0 for no limit.
    static inline int s_MostWidth = 0;
    static inline int s_TargetFrameRate = -1;
    static inline int s_SleepTimeout = SystemSleep;
    static Rotations s_Rotations;
};

inline Screen::Rotations Screen::s_Rotations;

} // namespace Engine
