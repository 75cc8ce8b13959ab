#pragma once

#include "engine/render/Renderer.h"

namespace Engine {

/// What lines and trails share: a band along points. Its material's texture spans it once, x along it and y across.
/// Fields: "StartWidth", "EndWidth", "Colors" (from start to end), "Flat" (it lies level instead of facing the camera).
class Ribbon : public Renderer {
public:
    static void Describe(TypeBuilder<Ribbon>& type);

    // In world units, whatever the object's scale.
    float StartWidth() const { return m_StartWidth; }
    void SetStartWidth(float width) { m_StartWidth = width; }
    float EndWidth() const { return m_EndWidth; }
    void SetEndWidth(float width) { m_EndWidth = width; }
    /// Multiplies both widths.
    float WidthMultiplier() const { return m_WidthMultiplier; }
    void SetWidthMultiplier(float multiplier) { m_WidthMultiplier = multiplier; }

protected:
    struct Knot {
        /// In the world.
        Vec3 Position;
        /// From 0 at the start to 1 at the end.
        float Share;
    };

    /// Appends the points that the band runs through.
    virtual void GetKnots(std::vector<Knot>& knots) const = 0;

private:
    void Draw(DrawList& list) final;

    float m_StartWidth = 0.2f;
    float m_EndWidth = 0.2f;
    float m_WidthMultiplier = 1;
    bool m_Flat = false;
    std::vector<Color> m_Colors;
    Geometry m_Geometry;
};

} // namespace Engine
