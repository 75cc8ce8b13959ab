/*
 * Turns the sprite into flat geometry around the object's own origin on each draw, nine slices if
 * it has a border and a plain rectangle if not, and queues that in the draw list.
 */
#include "engine/render/SpriteRenderer.h"

#include "engine/core/Describe.h"

namespace Engine {

void SpriteRenderer::Describe(TypeBuilder<SpriteRenderer>& type) {
    type.Base<Renderer>()
        .Field("Sprite", &SpriteRenderer::m_Sprite)
        .Field("Size", &SpriteRenderer::m_Size)
        .Field("FaceCamera", &SpriteRenderer::m_FaceCamera);
}

void SpriteRenderer::Draw(DrawList& list) {
    if (!m_Sprite)
        return;
    // A sprite of 200 × 50 UI units without a set size becomes 2 × 0.5, with its lower left corner
    // at (-1, -0.25).
    const Vec2 size = m_Size == Vec2() ? m_Sprite->Size() / Sprite::UnitsPerWorldUnit : m_Size;
    const Rect rect{-size.x / 2, -size.y / 2, size.x, size.y};
    m_Geometry.Clear();
    if (m_Sprite->HasBorder())
        m_Geometry.AddSliced(rect, {}, *m_Sprite, GetMaterial(), 1 / Sprite::UnitsPerWorldUnit);
    else
        m_Geometry.AddRect(rect, {}, m_Sprite.get(), GetMaterial());
    DrawFlat(list, m_Geometry, Placement(list, m_FaceCamera));
}

} // namespace Engine
