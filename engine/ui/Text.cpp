/*
 * Holds a string, a font and a style, and arranges them into glyph positions only when someone
 * asks for the layout. Setters and rectangle changes end in Changed, which drops the arrangement
 * and, if the size follows the text, queues a layout pass. That pass measures the text and resizes
 * the rectangle; drawing and Reach then share one arrangement through Layout.
 */
#include "engine/ui/Text.h"

#include "engine/core/Describe.h"

namespace Engine {

void Text::Describe(TypeBuilder<Text>& type) {
    // Makes an accessor that returns a reference into m_Style, so style settings can be described
    // like direct members.
    const auto style = [](auto member) { return [member](Text& text) -> auto& { return text.m_Style.*member; }; };
    type.Base<Graphic>()
        .Field("Text", &Text::m_Text, &Text::SetText)
        .Field("Font", &Text::m_Font, &Text::SetFont)
        .Field("FontSize", style(&TextStyle::Size), &Text::Changed)
        .Field("Alignment", style(&TextStyle::Alignment), &Text::Changed)
        .Field("LineSpacing", style(&TextStyle::LineSpacing), &Text::Changed)
        .Field("Wrap", style(&TextStyle::Wrap), &Text::Changed)
        .Field("Marks", style(&TextStyle::Marks), &Text::Changed)
        .Field("FitWidth", &Text::m_FitWidth, &Text::Changed)
        .Field("FitHeight", &Text::m_FitHeight, &Text::Changed)
        .Property("PreferredSize", &Text::PreferredSize);
}

void Text::SetText(std::string_view text) {
    if (text == m_Text)
        return;
    m_Text = text;
    Changed();
}

void Text::SetFont(std::shared_ptr<Font> font) {
    m_Font = std::move(font);
    Changed();
}

void Text::SetFontSize(float size) {
    m_Style.Size = size;
    Changed();
}

void Text::SetAlignment(TextAlignment alignment) {
    m_Style.Alignment = alignment;
    Changed();
}

void Text::SetLineSpacing(float spacing) {
    m_Style.LineSpacing = spacing;
    Changed();
}

void Text::SetFit(bool width, bool height) {
    m_FitWidth = width;
    m_FitHeight = height;
    Changed();
}

Vec2 Text::PreferredSize() const {
    return TextLayout::Measure(*GetFont(), m_Text, UsedStyle(), GetRectTransform().Size().x);
}

const TextLayout& Text::Layout() {
    // The flag is set in the same step that tests it, so further calls reuse m_Layout until
    // Changed clears it.
    if (!std::exchange(m_IsArranged, true))
        m_Layout.Arrange(*GetFont(), m_Text, UsedStyle(), GetRectTransform().GetRect());
    return m_Layout;
}

void Text::OnLayout() {
    RectTransform& rect = GetRectTransform();
    const Vec2 needed = PreferredSize();
    // A side that doesn't follow the text keeps its present size.
    rect.SetSize({m_FitWidth ? needed.x : rect.Size().x, m_FitHeight ? needed.y : rect.Size().y});
}

void Text::Draw(Geometry& geometry, Color tint) {
    geometry.AddText(Layout(), GetColor() * tint, ShownMaterial().get());
}

Rect Text::Reach() {
    const Rect rect = GetRectTransform().GetRect();
    // Text may run over its rectangle, so the overrun is added on every side. Text 120 wide in a
    // rectangle of 100 adds 20 left and right, plus a margin that grows with the font size.
    const Vec2 overrun = glm::max(Layout().Size() - rect.Size(), Vec2(0)) + m_Style.Size * Font::Spread;
    return {rect.x - overrun.x, rect.y - overrun.y, rect.width + 2 * overrun.x, rect.height + 2 * overrun.y};
}

void Text::Changed() {
    m_IsArranged = false;
    MarkChanged();
    if (m_FitWidth || m_FitHeight)
        RequestLayout();
}

TextStyle Text::UsedStyle() const {
    TextStyle style = m_Style;
    // Wrapping at the present width would keep a text from ever asking for more, so a width that
    // follows the text turns it off.
    style.Wrap = style.Wrap && !m_FitWidth;
    return style;
}

} // namespace Engine
