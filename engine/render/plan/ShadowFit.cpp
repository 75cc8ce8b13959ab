/*
 * Fits an orthographic shadow map around the casters, as seen along the light. The visible corners
 * and the casters' bounds are both brought into the light's space, where their overlap gives the
 * map's place and size.
 */
#include "engine/render/plan/ShadowFit.h"

#include "engine/render/Camera.h"

#include <glm/ext/matrix_clip_space.hpp>

namespace Engine {

namespace {

/// The map's side takes only these many values from one power of two to the next.
constexpr float SizesInOctave = 3;
/// Room for the soft edge and for moving the map to whole pixels, as a share of its side.
constexpr float Slack = 1.05f;

// Starts inside out, so the first point sets both ends. Without casters it stays so, and `For`
// finds no overlap.
struct Box {
    void Enclose(Vec3 center, Vec3 half = {}) {
        Low = glm::min(Low, center - half);
        High = glm::max(High, center + half);
    }

    Vec3 Low{std::numeric_limits<float>::max()};
    Vec3 High{std::numeric_limits<float>::lowest()};
};

Box CasterBox(std::span<const DrawList::Item* const> casters, const Mat4& toLight) {
    Box box;
    for (const DrawList::Item* caster : casters) {
        const Mat4 placement = toLight * caster->Placed.ToWorld;
        const Vec3 half = (caster->Solid->Max() - caster->Solid->Min()) / 2.0f;
        // The absolute axes, weighted by the half sides, give the box around the turned box. A
        // cube with half sides of 1, turned by 45 degrees about z, reaches 1.41 in x and y.
        box.Enclose(placement * Vec4(caster->Solid->Min() + half, 1), glm::abs(placement[0]) * half.x +
                                                                          glm::abs(placement[1]) * half.y +
                                                                          glm::abs(placement[2]) * half.z);
    }
    return box;
}

} // namespace

ShadowFit::Corners ShadowFit::SeenBy(const Camera& camera, float distance) {
    Corners corners;
    for (int i = 0; i < 8; ++i)
        corners[i] = camera.ViewportToWorldPoint(
            Vec3(i % 2, i / 2 % 2, i < 4 ? camera.Near() : std::min(camera.Far(), distance)));
    return corners;
}

ShadowFit::Corners ShadowFit::SeenThrough(const Mat4& viewProjection) {
    const Mat4 toWorld = glm::inverse(viewProjection);
    Corners corners;
    for (int i = 0; i < 8; ++i) {
        const Vec4 corner = toWorld * Vec4(Vec3(i % 2, i / 2 % 2, i / 4) * 2.0f - 1.0f, 1);
        // Needed for a perspective projection, where w differs between corners.
        corners[i] = corner / corner.w;
    }
    return corners;
}

std::optional<ShadowFit> ShadowFit::For(std::span<const DrawList::Item* const> casters, const Corners& seen,
                                        Vec3 lightDirection, int resolution) {
    const Mat4 toLight = glm::mat4_cast(glm::conjugate(LookRotation(lightDirection)));
    Box view;
    for (const Vec3& corner : seen)
        view.Enclose(toLight * Vec4(corner, 1));
    const Box all = CasterBox(casters, toLight);
    // Depth is left out of the overlap, because a caster outside the visible depths can still
    // throw its shadow into them.
    const Vec2 low = glm::max(view.Low, all.Low), high = glm::min(view.High, all.High);
    if (!(low.x < high.x && low.y < high.y))
        return {};

    const float needed = std::max(high.x - low.x, high.y - low.y) * Slack;
    // Rounds up to the next third of an octave: 10 becomes 10.08, and the next sizes are 12.7 and
    // 16.
    const float side = std::exp2(std::ceil(std::log2(needed) * SizesInOctave) / SizesInOctave),
                pixel = side / resolution;
    // Centres the map, then moves its corner to a multiple of its pixel.
    const Vec2 corner = glm::floor((low + high - side) / 2.0f / pixel) * pixel;
    const Mat4 projection =
        glm::orthoLH_NO(corner.x, corner.x + side, corner.y, corner.y + side, all.Low.z - 1, all.High.z + 1);
    return ShadowFit{projection * toLight, pixel};
}

} // namespace Engine
