/*
 * Draws a band along the knots that a derived class supplies through GetKnots. Draw drops knots
 * that coincide with their neighbour, finds the way to the band's edge at each one left, and joins
 * them by quads whose width and colour follow Share.
 */
#include "engine/effects/Ribbon.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/effects/Gradient.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"

#include <glm/ext/matrix_transform.hpp>

namespace Engine {

namespace {

/// A sharp corner widens the band by at most this factor.
constexpr float LongestMitre = 2;
constexpr float SamePlace = 1e-4f;

/// From a knot to the band's edge, for a band of width 2. At an end, one of the two ways is zero.
Vec3 Sideways(Vec3 wayIn, Vec3 wayOut, Vec3 normal) {
    const Vec3 before = Normalized(glm::cross(wayIn, normal)), after = Normalized(glm::cross(wayOut, normal));
    const Vec3 between = Normalized(before + after);
    // The two sides cancel out where the band turns straight back, which leaves no middle
    // direction.
    if (between == Vec3())
        return before;
    // Lengthens the middle direction so that the band keeps its width round a corner: at a right
    // angle the dot is about 0.71 and the length 1.41. The last term stops this at LongestMitre.
    return between / std::max({glm::dot(between, before), glm::dot(between, after), 1 / LongestMitre});
}

} // namespace

void Ribbon::Describe(TypeBuilder<Ribbon>& type) {
    type.Base<Renderer>()
        .Field("StartWidth", &Ribbon::m_StartWidth)
        .Field("EndWidth", &Ribbon::m_EndWidth)
        .Field("WidthMultiplier", &Ribbon::m_WidthMultiplier)
        .Field("Colors", &Ribbon::m_Colors)
        .Field("Flat", &Ribbon::m_Flat);
}

void Ribbon::Draw(DrawList& list) {
    auto& knots = Immortal<std::vector<Knot>>();
    knots.clear();
    GetKnots(knots);
    // Neighbours in one place would give a way without length, from which Sideways gets no
    // direction.
    knots.erase(
        std::ranges::unique(
            knots, [](const Knot& a, const Knot& b) { return glm::distance(a.Position, b.Position) < SamePlace; })
            .begin(),
        knots.end());
    if (knots.size() < 2)
        return;

    const Vec3 origin = knots.front().Position, normal = m_Flat ? AxisUp : list.GetCamera()->GetTransform().Forward();
    Texture* texture = GetMaterial() ? GetMaterial()->GetTexture().get() : nullptr;
    m_Geometry.Clear();
    std::array<Vertex, 4> quad;
    for (std::size_t i = 0; i < knots.size(); ++i) {
        const auto& [position, share] = knots[i];
        const Vec3 wayIn = position - knots[i > 0 ? i - 1 : i].Position,
                   wayOut = knots[std::min(i + 1, knots.size() - 1)].Position - position;
        const Vec3 side =
            Sideways(wayIn, wayOut, normal) * glm::mix(m_StartWidth, m_EndWidth, share) * m_WidthMultiplier / 2.0f;
        const Color color = GradientAt(m_Colors, share);
        // The far edge of the previous quad becomes the near edge of this one, swapped so that the
        // corners go round in order. The first knot only prepares an edge.
        quad = {quad[3],
                quad[2],
                {position - origin + side, color, {share, 1}},
                {position - origin - side, color, {share, 0}}};
        if (i > 0)
            m_Geometry.AddQuad(quad, texture, GetMaterial());
    }
    DrawFlat(list, m_Geometry, glm::translate(Mat4(1), origin));
}

} // namespace Engine
