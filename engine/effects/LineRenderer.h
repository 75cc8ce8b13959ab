#pragma once

#include "engine/effects/Ribbon.h"

namespace Engine {

/// A band through given points: a beam, a link. A new life of a pooled object begins with the points and the width
/// multiplier of its template, also in a copy of a line that was in use.
/// Fields: "Points", "WorldSpace" (else they are local).
class LineRenderer : public Ribbon {
public:
    static void Describe(TypeBuilder<LineRenderer>& type);

    std::span<const Vec3> Points() const { return m_Points; }
    void SetPoints(std::span<const Vec3> points);
    int PointCount() const { return static_cast<int>(m_Points.size()); }
    /// New points lie at the origin.
    void SetPointCount(int count) { m_Points.resize(count > 0 ? static_cast<std::size_t>(count) : 0); }
    /// Throws for an index out of range.
    void SetPoint(int index, Vec3 point) { m_Points.at(static_cast<std::size_t>(index)) = point; }

protected:
    void OnAwake() override;
    void OnEnable() override;

private:
    void GetKnots(std::vector<Knot>& knots) const override;

    std::vector<Vec3> m_Points;
    bool m_WorldSpace = true;
    std::uint32_t m_PointsLife = 0;
    /// What each life begins with: noted when the first line is created, and handed on to its copies.
    std::optional<std::vector<Vec3>> m_FirstPoints;
    float m_FirstMultiplier = 1;
};

} // namespace Engine
