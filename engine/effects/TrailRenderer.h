#pragma once

#include "engine/animation/Animated.h"
#include "engine/effects/Ribbon.h"

namespace Engine {

/// A band along the way that its object has come, starting at the object. Disabled, it forgets the way, so that a
/// pooled object draws none from where it was parked. Fields: "Time" (the scaled seconds that a point lasts),
/// "MinDistance".
class TrailRenderer : public Ribbon, private Animated {
public:
    static void Describe(TypeBuilder<TrailRenderer>& type);

    void Clear() { m_Marks.clear(); }
    int PointCount() const { return static_cast<int>(m_Marks.size()); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Mark {
        Vec3 Position;
        float Age = 0;
    };

    void Animate(float deltaTime) override;
    void DropExpired();
    void GetKnots(std::vector<Knot>& knots) const override;

    float m_Time = 0.5f;
    /// Between two points, in world units.
    float m_MinDistance = 0.15f;
    /// The oldest first.
    std::vector<Mark> m_Marks;
};

} // namespace Engine
