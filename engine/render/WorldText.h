#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/TextLayout.h"

namespace Engine {

/// Draws a text in the world, upright and seen from −z, aligned in a box that is centred on its object.
/// Fields: "Text", "Font", "FontSize" (world units), "Alignment", "LineSpacing", "Width" (0: no wrapping),
/// "FaceCamera".
class WorldText : public Renderer {
public:
    static void Describe(TypeBuilder<WorldText>& type);

    const std::string& Text() const { return m_Text; }
    void SetText(std::string_view text);
    /// Null for the built-in one.
    const std::shared_ptr<Font>& GetFont() const { return m_Font; }
    void SetFont(std::shared_ptr<Font> font);
    float FontSize() const { return m_FontSize; }
    void SetFontSize(float size);
    /// See `TextStyle`.
    float LineSpacing() const { return m_LineSpacing; }
    void SetLineSpacing(float spacing);

    const TextLayout& Layout();

private:
    void Draw(DrawList& list) override;
    void Invalidate() { m_Arranged = false; }

    std::string m_Text;
    std::shared_ptr<Font> m_Font;
    float m_FontSize = 0.5f;
    float m_LineSpacing = 0;
    float m_Width = 0;
    TextAlignment m_Alignment = TextAlignment::Center;
    bool m_FaceCamera = false;
    bool m_Arranged = false;
    TextLayout m_Layout;
    Geometry m_Geometry;
};

} // namespace Engine
