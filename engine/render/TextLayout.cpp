/*
 * Cuts UTF-8 text into characters, breaks these into lines and places their glyphs in a box.
 * `Arrange` and `Measure` share one path: `Paragraphs::Of` reads the characters with the colours
 * of their marks, breaks the lines and adds up the size; `Arrange` then walks the lines and sets
 * the glyphs down. The working memory is one shared instance that the next call overwrites, so a
 * result must be used up before another layout starts.
 */
#include "engine/render/TextLayout.h"

#include "engine/core/Immortal.h"
#include "engine/core/Utf8.h"

namespace Engine {

namespace {

/// So that rounding can't break a line in a box that was sized to fit it.
constexpr float WidthSlack = 1.0001f;
constexpr int BlanksInTab = 4;

struct Character {
    char32_t Code;
    const Glyph* Shape;
    /// In the units of the box.
    float Advance;
    std::optional<Color> Marked;
};

struct Line {
    std::size_t Begin, End;
    /// Without blanks at its end.
    float Width;
};

/// Takes a mark off the text's beginning, if there is one. `opened` is its colour, or none for a closing mark.
bool TakeMark(std::string_view& text, std::optional<Color>& opened) {
    // The size counts the closing zero, so the search sees 20 characters where the longest mark
    // has 19. The limit keeps a lone '<' from scanning the whole text.
    constexpr std::size_t Longest = sizeof("<color=\"#RRGGBBAA\">");
    const std::size_t end = text.starts_with('<') ? text.substr(0, Longest).find('>') : text.npos;
    if (end == text.npos)
        return false;
    std::string_view inside = text.substr(1, end - 1);
    if (inside.starts_with("color="))
        inside.remove_prefix(6);
    if (inside.size() > 2 && inside.front() == '"' && inside.back() == '"')
        inside = inside.substr(1, inside.size() - 2);
    opened = Color::Parse(inside);
    // Neither a colour nor the closing mark: the text stays untouched, so `Read` takes the '<' as
    // an ordinary character.
    if (!opened && inside != "/color")
        return false;
    text.remove_prefix(end + 1);
    return true;
}

bool IsBlank(char32_t code) {
    return code == ' ' || code == '\t' || code == 0x3000;
}

/// Of the scripts that are written without blanks.
bool IsWide(char32_t code) {
    return (code >= 0x2E80 && code <= 0x9FFF) || (code >= 0xF900 && code <= 0xFFEF) ||
           (code >= 0x20000 && code <= 0x3FFFF);
}

bool MayBreakBetween(char32_t before, char32_t after) {
    constexpr std::u32string_view NeverFirst = U"，。！？、：；）》」』】”’…%,.!?:;)", NeverLast = U"（《「『【“‘(";
    if (IsBlank(after))
        return false;
    if (IsBlank(before))
        return true;
    // "well-known" may break after its hyphen, while "-5" stays whole.
    if (before == '-')
        return after > '9';
    return (IsWide(before) || IsWide(after)) && NeverFirst.find(after) == NeverFirst.npos &&
           NeverLast.find(before) == NeverLast.npos;
}

/// A text cut into characters and lines. One serves all layouts, so that its memory is used again.
struct Paragraphs {
    static const Paragraphs& Of(const Font& font, std::string_view text, const TextStyle& style, float width) {
        Paragraphs& shared = Immortal<Paragraphs>();
        shared.Read(font, text, style);
        shared.Break(style.Wrap ? width * WidthSlack : std::numeric_limits<float>::infinity());
        // With a line height of 1.2, size 32 and spacing 10, lines stand (1.2 + 0.1) × 32 = 41.6
        // apart. Two of them are 38.4 + 41.6 = 80 high, as spacing counts only between lines.
        shared.LineStep = (font.LineHeight() + style.LineSpacing / 100) * style.Size;
        shared.Size = {};
        for (const Line& line : shared.Lines)
            shared.Size.x = std::max(shared.Size.x, line.Width);
        if (!shared.Lines.empty())
            shared.Size.y = font.LineHeight() * style.Size + shared.LineStep * (shared.Lines.size() - 1);
        return shared;
    }

    void Read(const Font& font, std::string_view text, const TextStyle& style) {
        Characters.clear();
        OpenMarks.clear();
        while (!text.empty()) {
            // Marks nest: a closing one brings back the colour around it, and one too many is
            // swallowed without effect.
            if (std::optional<Color> opened; style.Marks && TakeMark(text, opened)) {
                if (opened)
                    OpenMarks.push_back(*opened);
                else if (!OpenMarks.empty())
                    OpenMarks.pop_back();
                continue;
            }
            const char32_t code = Utf8::Take(text).value_or(Utf8::Replacement);
            // Drops '\r' among others, so "\r\n" counts as one line break.
            if (code < ' ' && code != '\n' && code != '\t')
                continue;
            const Glyph& glyph = font.GetGlyph(code < ' ' ? U' ' : code);
            Characters.push_back({code, &glyph, glyph.Advance * style.Size * (code == '\t' ? BlanksInTab : 1),
                                  OpenMarks.empty() ? std::nullopt : std::optional(OpenMarks.back())});
        }
    }

    void Break(float width) {
        Lines.clear();
        if (Characters.empty())
            return;
        // With `<=`, a text that ends in a line feed gets an empty last line: "a\n" gives 0 to 1
        // and 2 to 2.
        for (std::size_t begin = 0; begin <= Characters.size();) {
            const Line& line = Lines.emplace_back(LineFrom(begin, width));
            // A line feed is skipped, but a wrapped line ends at a character that the next line
            // still needs.
            const bool wrapped = line.End < Characters.size() && Characters[line.End].Code != '\n';
            begin = wrapped ? line.End : line.End + 1;
        }
    }

    Line LineFrom(std::size_t begin, float width) const {
        Line line{begin, begin, 0};
        std::optional<Line> atLastBreak;
        for (float pen = 0; line.End < Characters.size() && Characters[line.End].Code != '\n'; ++line.End) {
            const Character& next = Characters[line.End];
            // Copied before `next` counts, so it holds the end and width to fall back to when a
            // later character doesn't fit.
            if (line.End > begin && MayBreakBetween(Characters[line.End - 1].Code, next.Code))
                atLastBreak = line;
            pen += next.Advance;
            // Blanks move the pen but can't cause a break, so they hang over the edge instead of
            // opening the next line.
            if (IsBlank(next.Code))
                continue;
            // The first character stays even when it is too wide; an empty line here would make
            // `Break` loop forever.
            if (pen > width && line.End > begin)
                return atLastBreak.value_or(line);
            line.Width = pen;
        }
        return line;
    }

    std::vector<Character> Characters;
    std::vector<Color> OpenMarks;
    std::vector<Line> Lines;
    float LineStep = 0;
    Vec2 Size;
};

} // namespace

void TextLayout::Arrange(const Font& font, std::string_view text, const TextStyle& style, Rect box) {
    const Paragraphs& paragraphs = Paragraphs::Of(font, text, style, box.width);
    m_Size = paragraphs.Size;
    m_LineCount = static_cast<int>(paragraphs.Lines.size());
    m_FontSize = style.Size;
    m_Glyphs.clear();

    // The shares of the free room that lie to the left of a line and above the text.
    const float left = static_cast<int>(style.Alignment) % 3 * 0.5f;
    // Alignments count in rows of three: `Right` is 5, so 5 % 3 puts all the free room on the left
    // and 5 / 3 puts half of it above.
    const float above = static_cast<int>(style.Alignment) / 3 * 0.5f;
    float baseLine = box.Max().y - (box.height - m_Size.y) * above - font.Ascent() * style.Size;
    for (const Line& line : paragraphs.Lines) {
        float pen = box.x + (box.width - line.Width) * left;
        for (std::size_t i = line.Begin; i < line.End; ++i) {
            const Character& character = paragraphs.Characters[i];
            if (const Glyph& glyph = *character.Shape; glyph.Distances) {
                const Vec2 low = Vec2(pen, baseLine) + glyph.Box.Min() * style.Size,
                           size = glyph.Box.Size() * style.Size;
                m_Glyphs.push_back({{low.x, low.y, size.x, size.y}, glyph.Distances.get(), character.Marked});
            }
            pen += character.Advance;
        }
        baseLine -= paragraphs.LineStep;
    }
}

Vec2 TextLayout::Measure(const Font& font, std::string_view text, const TextStyle& style, float width) {
    return Paragraphs::Of(font, text, style, width).Size;
}

// Going byte by byte is enough, since '<' can't occur inside a longer UTF-8 sequence.
std::string TextLayout::WithoutMarks(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        if (std::optional<Color> opened; TakeMark(text, opened))
            continue;
        plain += text.front();
        text.remove_prefix(1);
    }
    return plain;
}

} // namespace Engine
