/*
 * Fits a square shadow map to what the view and the casters have in common, as seen along the
 * light. Both are boxed in the light's space; their overlap in x and y gives the map its place,
 * and the casters alone give it its depth. Size and corner are then rounded, to keep the map
 * steady while the camera moves.
 */
#include "engine/render/gl/ShadowFit.h"

#include "engine/render/Camera.h"

#include <glm/ext/matrix_clip_space.hpp>

namespace Engine {

namespace {

/// The map's side takes only these many values from one power of two to the next.
constexpr float SizesInOctave = 3;
/// Room for the soft edge and for moving the map to whole pixels, as a share of its side.
constexpr float Slack = 1.05f;

struct Box {
    void Enclose(Vec3 center, Vec3 half = {}) {
        Low = glm::min(Low, center - half);
        High = glm::max(High, center + half);
    }

    // Starts inside out, so that the first thing enclosed sets both corners.
    Vec3 Low{std::numeric_limits<float>::max()};
    Vec3 High{std::numeric_limits<float>::lowest()};
};

Box ViewBox(const Camera& camera, const Mat4& toLight, float distance) {
    Box box;
    for (const float depth : {camera.Near(), std::min(camera.Far(), distance)})
        for (int corner = 0; corner < 4; ++corner)
            box.Enclose(toLight * Vec4(camera.ViewportToWorldPoint(Vec3(corner % 2, corner / 2, depth)), 1));
    return box;
}

Box CasterBox(const DrawList& list, const Mat4& toLight) {
    Box box;
    for (const DrawList::Item* caster : list.ShadowCasters()) {
        const Mat4 placement = toLight * caster->Placed.ToWorld;
        const Vec3 half = (caster->Solid->Max() - caster->Solid->Min()) / 2.0f;
        // The columns' absolute values give the turned box's half size without visiting its eight
        // corners: (1, 2, 3) after a quarter turn about z becomes (2, 1, 3).
        box.Enclose(placement * Vec4(caster->Solid->Min() + half, 1), glm::abs(placement[0]) * half.x +
                                                                          glm::abs(placement[1]) * half.y +
                                                                          glm::abs(placement[2]) * half.z);
    }
    return box;
}

} // namespace

std::optional<ShadowFit> ShadowFit::For(const DrawList& list, Vec3 lightDirection, float distance, int resolution) {
    if (list.ShadowCasters().empty())
        return {};
    const Mat4 toLight = glm::mat4_cast(glm::conjugate(LookRotation(lightDirection)));
    const Box view = ViewBox(*list.GetCamera(), toLight, distance), casters = CasterBox(list, toLight);
    // Shadows fall along z, so x and y alone decide whether one may be seen. A caster in front of
    // the view's box or behind it still counts.
    const Vec2 low = glm::max(view.Low, casters.Low), high = glm::min(view.High, casters.High);
    if (!(low.x < high.x && low.y < high.y))
        return {};

    const float needed = std::max(high.x - low.x, high.y - low.y) * Slack;
    // Rounds up to the next third of an octave: a need of 10.5 gives 2^(11/3), about 12.7.
    const float side = std::exp2(std::ceil(std::log2(needed) * SizesInOctave) / SizesInOctave),
                pixel = side / resolution;
    const Vec2 corner = glm::floor((low + high - side) / 2.0f / pixel) * pixel;
    // Surfaces beyond the far end need no room, as the mesh shader clamps their depth to 1.
    const Mat4 projection =
        glm::orthoLH_NO(corner.x, corner.x + side, corner.y, corner.y + side, casters.Low.z - 1, casters.High.z + 1);
    return ShadowFit{projection * toLight, pixel};
}

} // namespace Engine
