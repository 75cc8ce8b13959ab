/*
 * Checks how text is broken into lines, aligned, coloured by marks and read from damaged UTF-8,
 * mostly with the default font. Arranged lays text out in a roomy box unless told otherwise, and
 * WidthOf measures with the same font, so the line-breaking cases need no glyph sizes of their
 * own.
 */
#include "engine/render/TextLayout.h"
#include "tests/engine/render/Staging.h"
#include "tests/support/Allocations.h"

using namespace Engine;

namespace {

TextLayout Arranged(std::string_view text, TextStyle style = {}, Rect box = {0, 0, 1000, 400}) {
    TextLayout layout;
    layout.Arrange(*Font::Default(), text, style, box);
    return layout;
}

float WidthOf(std::string_view text) {
    return TextLayout::Measure(*Font::Default(), text, {}).x;
}

} // namespace

TEST(TextLayout, BreaksLinesWhereAReaderWould) {
    // Room is a text whose width the box gets. Trailing spaces cause no break, and a word too long
    // for the box is split, eight letters at three a line giving three lines. A final line break
    // opens one more, empty line. The Chinese full stop may not begin a line, so it takes the
    // character before it along. With no room at all, a line still holds one character.
    const struct {
        std::string_view Text, Room, LongestLine;
        int Lines;
    } cases[] = {
        {"one two three", "one two thr", "one two", 2},
        {"one two", "one two", "one two", 1},
        {"one      ", "one", "one", 1},
        {"oooooooo", "ooo", "ooo", 3},
        {"a\n\nlong\r\n", "long long", "long", 4},
        {"坦克大战", "坦克大", "坦克大", 2},
        {"坦克大。", "坦克大", "坦克", 2},
        {"WW", "", "W", 2},
        {"", "one", "", 0},
    };
    for (const auto& c : cases) {
        // The box has no height, which must not limit the number of lines.
        const TextLayout layout = Arranged(c.Text, {}, {0, 0, WidthOf(c.Room), 0});
        EXPECT_EQ(layout.LineCount(), c.Lines) << c.Text;
        EXPECT_FLOAT_EQ(layout.Size().x, WidthOf(c.LongestLine)) << c.Text;
    }
    EXPECT_EQ(Arranged("one two three", {.Wrap = false}, {}).LineCount(), 1);
}

TEST(TextLayout, AlignmentAndSpacingMoveTheGlyphs) {
    const auto firstAt = [](TextAlignment alignment) {
        return Vec3(Arranged("Hi", {.Alignment = alignment}).Glyphs()[0].Box.Min(), 0);
    };
    // The room left over around the text. Centring moves the glyph by half of it and the lower
    // right corner by all of it, downward being negative because y points up.
    const Vec3 free(Vec2(1000, 400) - Arranged("Hi").Size(), 0), topLeft = firstAt(TextAlignment::TopLeft);
    EXPECT_GT(topLeft.y, 360);
    EXPECT_THAT(firstAt(TextAlignment::Center) - topLeft, IsAt(free * Vec3(0.5f, -0.5f, 0)));
    EXPECT_THAT(firstAt(TextAlignment::BottomRight) - topLeft, IsAt(free * Vec3(1, -1, 0)));
    // Line spacing is in hundredths of the size: 25 at size 40 adds 10 between the two lines.
    EXPECT_NEAR(Arranged("a\nb", {.Size = 40, .LineSpacing = 25}).Size().y - Arranged("a\nb", {.Size = 40}).Size().y,
                10, 1e-3);
}

TEST(TextLayout, MarksNestAndWhatIsNoMarkIsShown) {
    // A closing mark returns to the colour before it, so d is red again. The surplus one at the
    // end changes nothing and is not shown.
    const TextLayout layout = Arranged("a<color=#FF0000>b<#00FF00>c</color>d</color></color>e");
    std::vector<std::optional<Color>> colors;
    for (const TextLayout::PlacedGlyph& glyph : layout.Glyphs())
        colors.push_back(glyph.Marked);
    const Color red{1, 0, 0}, green{0, 1, 0};
    EXPECT_THAT(colors, testing::ElementsAre(std::nullopt, red, green, red, std::nullopt));

    EXPECT_EQ(TextLayout::WithoutMarks("1<2 <#FF0000>x</color> <#12> <"), "1<2 x <#12> <");
    // With marks switched off, the nine characters of the mark are glyphs themselves.
    EXPECT_EQ(Arranged("<#FF0000>", {.Marks = false}).Glyphs().size(), 9u);
}

TEST(TextLayout, DamagedTextKeepsItsSoundCharacters) {
    // A sequence cut short gives one replacement character, however many of its bytes are there,
    // and the sound letter after it survives.
    EXPECT_FLOAT_EQ(WidthOf("a\xE5\x9Dz\xFF\xE5"), WidthOf("a\uFFFDz\uFFFD\uFFFD"));
}

TEST(TextLayout, LayingOutAgainAllocatesNothing) {
    const std::string_view text = "Gold <#FFE600>金币</color> 1200";
    TextLayout layout = Arranged(text);
    // The second run reuses the storage that the first one left in the layout, even though the box
    // differs.
    EXPECT_EQ(AllocationsOf([&] { layout.Arrange(*Font::Default(), text, {}, {0, 0, 900, 9}); }), 0u);
}

TEST(Font, CoversChineseAndNamesItsPlainMaterial) {
    const auto font = Decoded<Font>(R"({"class": "Font"})");
    EXPECT_TRUE(font->HasCharacter(U'坦'));
    EXPECT_NEAR(font->GetGlyph(U'坦').Advance, 1, 0.01);
    EXPECT_EQ(font->GetMaterial()->Name(), "Sample Material");
    EXPECT_THROW(Font("Bad", std::make_shared<TextAsset>("no font")), ContentError);
}
