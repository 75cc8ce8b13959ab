#pragma once

#include "engine/render/DrawList.h"

namespace Engine {

/// The part of the world that a shadow map covers.
struct ShadowFit {
    /// As small as it can be for the casters whose shadows the list's camera may see within `distance`; none when there
    /// are no such. It changes in whole pixels and rarely in size, so that the shadows' edges don't crawl.
    static std::optional<ShadowFit> For(const DrawList& list, Vec3 lightDirection, float distance, int resolution);

    /// From the world to the map's clip space.
    Mat4 ViewProjection;
    /// The side of one of the map's pixels, in world units.
    float PixelSize = 0;
};

} // namespace Engine
