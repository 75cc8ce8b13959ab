/*
 * Lays a text out only when needed and draws it. The setters, and the fields described with
 * `Invalidate`, clear `m_Arranged`; the next `Layout` call, from `Draw` or from outside, then
 * arranges anew, and until another change the same glyph places serve again. The geometry is built
 * afresh for each draw.
 */
#include "engine/render/WorldText.h"

#include "engine/core/Describe.h"

namespace Engine {

void WorldText::Describe(TypeBuilder<WorldText>& type) {
    type.Base<Renderer>()
        .Field("Text", &WorldText::m_Text, &WorldText::Invalidate)
        .Field("Font", &WorldText::m_Font, &WorldText::Invalidate)
        .Field("FontSize", &WorldText::m_FontSize, &WorldText::Invalidate)
        .Field("Alignment", &WorldText::m_Alignment, &WorldText::Invalidate)
        .Field("LineSpacing", &WorldText::m_LineSpacing, &WorldText::Invalidate)
        .Field("Width", &WorldText::m_Width, &WorldText::Invalidate)
        .Field("FaceCamera", &WorldText::m_FaceCamera);
}

void WorldText::SetText(std::string_view text) {
    m_Text = text;
    Invalidate();
}

void WorldText::SetFont(std::shared_ptr<Font> font) {
    m_Font = std::move(font);
    Invalidate();
}

void WorldText::SetFontSize(float size) {
    m_FontSize = size;
    Invalidate();
}

void WorldText::SetLineSpacing(float spacing) {
    m_LineSpacing = spacing;
    Invalidate();
}

const TextLayout& WorldText::Layout() {
    if (!std::exchange(m_Arranged, true)) {
        const TextStyle style{m_FontSize, m_Alignment, m_LineSpacing, m_Width > 0};
        // With `Width` 4 the box spans -2 to 2. It has no height, so a top alignment hangs the
        // text below the origin and a bottom one stands it above.
        m_Layout.Arrange(m_Font ? *m_Font : *Font::Default(), m_Text, style, {-m_Width / 2, 0, m_Width, 0});
    }
    return m_Layout;
}

void WorldText::Draw(DrawList& list) {
    // Its own material comes first, then the font's; with neither it stays null.
    Material* material = GetMaterial() || !m_Font ? GetMaterial() : m_Font->GetMaterial().get();
    m_Geometry.Clear();
    m_Geometry.AddText(Layout(), GetColor(), material);
    // The colour is the face's alone, and is in the geometry already.
    list.Add(m_Geometry, Placement(list, m_FaceCamera), SortingOrder());
}

} // namespace Engine
