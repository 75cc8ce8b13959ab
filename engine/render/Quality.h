#pragma once

#include "engine/core/Asset.h"

namespace Engine {

/// What the picture may cost at one quality level. Stored as JSON of these fields.
class RenderSettings : public Asset {
public:
    static void Describe(TypeBuilder<RenderSettings>& type);

    /// The main camera's pixels as a share of the screen's along each side, from 0.25 to 1. Overlays have all.
    float RenderScale = 1;
    /// Samples a pixel, for smooth edges; 1 for none.
    int Samples = 4;
    /// The side of the shadow map in pixels; 0 for no shadows.
    int ShadowResolution = 2048;
    /// How far from the camera shadows are drawn, in world units.
    float ShadowDistance = 60;
    bool SoftShadows = true;
};

/// The quality level: 0 low, 1 medium, 2 high, which is the default. A change shows in the next frame.
class Quality {
public:
    static constexpr int LevelCount = 3;

    static int Level();
    /// Throws for a level that doesn't exist.
    static void SetLevel(int level);
    /// Gives a level other settings than its built-in ones; null brings those back.
    static void SetSettings(int level, std::shared_ptr<RenderSettings> settings);
    /// The present level's settings.
    static const RenderSettings& Settings();
};

} // namespace Engine
