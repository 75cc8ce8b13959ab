#pragma once

#include "engine/render/Font.h"

namespace Engine {

enum class TextAlignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

struct TextStyle {
    /// The height of the em square, in the units of the box.
    float Size = 32;
    TextAlignment Alignment = TextAlignment::Center;
    /// Added between lines, in hundredths of the size.
    float LineSpacing = 0;
    /// Whether lines break at the box's width: at blanks, between Chinese characters, and in a word only when it must
    /// be.
    bool Wrap = true;
    /// Whether `<color=#RRGGBB>`, `<#RRGGBB>` (both also with alpha) and `</color>` are marks, or shown as they are.
    bool Marks = true;

    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

/// The places of a text's glyphs in a box; what doesn't fit runs over its edges. Keep one with each text: laying out
/// again uses the same memory.
class TextLayout {
public:
    struct PlacedGlyph {
        Rect Box;
        Handle<Texture> Distances;
        /// The colour of the mark that it stands in, which takes the place of the text's but for its alpha.
        std::optional<Color> Marked;
    };

    /// `text` is UTF-8; a damaged sequence shows as U+FFFD. The font must be kept while the layout is drawn.
    void Arrange(const Font& font, std::string_view text, const TextStyle& style, Rect box);
    /// The `Size` that the text would have in a box of that width.
    static Vec2 Measure(const Font& font, std::string_view text, const TextStyle& style,
                        float width = std::numeric_limits<float>::infinity());
    /// The text without its marks.
    static std::string WithoutMarks(std::string_view text);

    /// The visible ones, in reading order.
    std::span<const PlacedGlyph> Glyphs() const { return m_Glyphs; }
    /// The width of the longest line and the height of all lines; zero for an empty text.
    Vec2 Size() const { return m_Size; }
    int LineCount() const { return m_LineCount; }
    float FontSize() const { return m_FontSize; }

private:
    std::vector<PlacedGlyph> m_Glyphs;
    Vec2 m_Size;
    int m_LineCount = 0;
    float m_FontSize = 0;
};

} // namespace Engine
