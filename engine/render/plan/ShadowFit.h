#pragma once

#include "engine/render/DrawList.h"

namespace Engine {

/// The part of the world that a shadow map covers.
struct ShadowFit {
    /// The corners of the space in which shadows may be seen.
    using Corners = std::array<Vec3, 8>;

    /// What a camera sees within `distance`.
    static Corners SeenBy(const Camera& camera, float distance);
    /// All of that clip space.
    static Corners SeenThrough(const Mat4& viewProjection);

    /// As small as it can be for the casters whose shadows may be seen; none when there are no such. It changes in
    /// whole pixels and rarely in size, so that the shadows' edges don't crawl.
    static std::optional<ShadowFit> For(std::span<const DrawList::Item* const> casters, const Corners& seen,
                                        Vec3 lightDirection, int resolution);

    /// From the world to the map's clip space.
    Mat4 ViewProjection;
    /// The side of one of the map's pixels, in world units.
    float PixelSize = 0;

    friend bool operator==(const ShadowFit&, const ShadowFit&) = default;
};

} // namespace Engine
