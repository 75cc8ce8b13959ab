/*
 * Turns a list of points into the knots along which Ribbon draws its band. SetPoints and SetPoint
 * fill the list, OnAwake notes its first state, OnEnable brings that state back when Life() has
 * changed, and GetKnots hands the points over in world space.
 */
#include "engine/effects/LineRenderer.h"

#include "engine/core/Describe.h"
#include "engine/scene/Transform.h"

namespace Engine {

void LineRenderer::Describe(TypeBuilder<LineRenderer>& type) {
    type.Base<Ribbon>()
        .Field("Points", &LineRenderer::m_Points)
        .Field("WorldSpace", &LineRenderer::m_WorldSpace)
        .Field("FirstPoints", &LineRenderer::m_FirstPoints)
        .Field("FirstMultiplier", &LineRenderer::m_FirstMultiplier)
        .Property("PointCount", &LineRenderer::PointCount, &LineRenderer::SetPointCount)
        .Method("SetPoint", &LineRenderer::SetPoint);
}

void LineRenderer::SetPoints(std::span<const Vec3> points) {
    // Copied forwards, so that they may be a part of its own.
    m_Points.resize(std::max(m_Points.size(), points.size()));
    for (std::size_t i = 0; i < points.size(); ++i)
        m_Points[i] = points[i];
    m_Points.resize(points.size());
}

void LineRenderer::OnAwake() {
    m_PointsLife = Life();
    // A noted list without points counts too, since the optional is then set.
    if (m_FirstPoints)
        return;
    m_FirstPoints = m_Points;
    m_FirstMultiplier = WidthMultiplier();
}

void LineRenderer::OnEnable() {
    Ribbon::OnEnable();
    if (std::exchange(m_PointsLife, Life()) == Life())
        return;
    m_Points = *m_FirstPoints;
    SetWidthMultiplier(m_FirstMultiplier);
}

// Share first holds the running length, then is divided by the total: points at 0, 3 and 4 on a
// line get 0, 0.75 and 1. The vector must come in empty.
void LineRenderer::GetKnots(std::vector<Knot>& knots) const {
    float length = 0;
    for (const Vec3& point : m_Points) {
        const Vec3 position = m_WorldSpace ? point : GetTransform().TransformPoint(point);
        length += knots.empty() ? 0 : glm::distance(knots.back().Position, position);
        knots.push_back({position, length});
    }
    for (Knot& knot : knots)
        knot.Share = length > 0 ? knot.Share / length : 0;
}

} // namespace Engine
