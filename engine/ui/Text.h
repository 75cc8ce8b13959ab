#pragma once

#include "engine/render/TextLayout.h"
#include "engine/ui/Graphic.h"

namespace Engine {

/// A text in its rectangle; see `TextStyle` for its settings and marks. Unless told to, it catches no touches.
class Text : public Graphic {
public:
    static void Describe(TypeBuilder<Text>& type);

    Text() { SetCatchesRays(false); }

    /// UTF-8.
    const std::string& GetText() const { return m_Text; }
    void SetText(std::string_view text);
    /// The built-in font, unless set. Changing it leaves the material.
    const std::shared_ptr<Font>& GetFont() const { return m_Font ? m_Font : Font::Default(); }
    void SetFont(std::shared_ptr<Font> font);
    /// The text's own material, or else its font's.
    const std::shared_ptr<Material>& ShownMaterial() const {
        return GetMaterial() ? GetMaterial() : GetFont()->GetMaterial();
    }

    const TextStyle& Style() const { return m_Style; }
    float FontSize() const { return m_Style.Size; }
    void SetFontSize(float size);
    void SetAlignment(TextAlignment alignment);
    float LineSpacing() const { return m_Style.LineSpacing; }
    void SetLineSpacing(float spacing);

    /// Whether the element's width and height follow the text's, from the next layout pass on.
    void SetFit(bool width, bool height);
    /// What the text needs: in its present width, unless the width follows the text.
    Vec2 PreferredSize() const;
    /// Arranged again only after a change.
    const TextLayout& Layout();

protected:
    void OnRectChanged() override { Changed(); }
    void OnLayout() override;
    void Draw(Geometry& geometry, Color tint) override;
    Rect Reach() override;

private:
    void Changed();
    TextStyle UsedStyle() const;

    std::string m_Text;
    std::shared_ptr<Font> m_Font;
    TextStyle m_Style;
    bool m_FitWidth = false;
    bool m_FitHeight = false;
    bool m_IsArranged = false;
    TextLayout m_Layout;
};

} // namespace Engine
