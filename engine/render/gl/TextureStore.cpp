/*
 * Packs small pictures onto one shared sheet and gives others a texture of their own.
 * `PlaceOnSheet` remembers each place by the source's id, and `Add` reserves room on a shelf, then
 * uploads the picture with a margin at three sizes. When it returns nothing, the sheet is full:
 * `RenewSheet` empties it, and every place handed out before becomes invalid. Pictures are
 * multiplied by alpha on the way in, so that filtering and halving don't mix in the colours of
 * transparent pixels.
 */
#include "engine/render/gl/TextureStore.h"

#include <algorithm>

namespace Engine {

namespace {

constexpr int FirstSheetSide = 2048;
constexpr int LargestSheetSide = 4096;
constexpr int LargestOnSheet = 512;
/// The sheet and its copies of half and a quarter the size.
constexpr int SheetLevels = 3;
// Heights from 33 to 48 all become 48 and can share a shelf. As a multiple of 4 it also keeps the
// shelves' bottoms on whole pixels at a quarter of the size.
constexpr int ShelfStep = 16;

int RoundUp(int value, int step) {
    return (value + step - 1) / step * step;
}

/// Multiplied by alpha and moved by `margin` into a picture of `size`, which its edge pixels fill.
Picture Prepared(const Picture& picture, glm::ivec2 size, int margin) {
    Picture prepared(size.x, size.y);
    if (picture.Pixels.empty())
        return prepared;
    for (int y = 0; y < size.y; ++y) {
        for (int x = 0; x < size.x; ++x) {
            const Pixel from =
                picture.At(std::clamp(x - margin, 0, picture.Width - 1), std::clamp(y - margin, 0, picture.Height - 1));
            // Adding 127 rounds to the nearest: 200 at alpha 128 gives 25727 / 255, which is 100.
            const auto scaled = [&](int part) { return static_cast<std::uint8_t>((part * from.a + 127) / 255); };
            prepared.At(x, y) = {scaled(from.r), scaled(from.g), scaled(from.b), from.a};
        }
    }
    return prepared;
}

// Averages squares of four pixels, where the added 2 rounds to the nearest. Both sides should be
// even, since an odd last row or column is left out.
Picture Halved(const Picture& picture) {
    Picture half(picture.Width / 2, picture.Height / 2);
    for (int y = 0; y < half.Height; ++y) {
        for (int x = 0; x < half.Width; ++x) {
            const Pixel *lower = &picture.At(2 * x, 2 * y), *upper = lower + picture.Width;
            for (const auto part : {&Pixel::r, &Pixel::g, &Pixel::b, &Pixel::a})
                half.At(x, y).*part = static_cast<std::uint8_t>(
                    (lower[0].*part + lower[1].*part + upper[0].*part + upper[1].*part + 2) / 4);
        }
    }
    return half;
}

} // namespace

TextureStore::TextureStore() {
    RenewSheet();
}

bool TextureStore::FitsSheet(const Texture& texture) {
    return std::max(texture.Width(), texture.Height()) <= LargestOnSheet;
}

// A failure isn't remembered, so the same texture can be tried again once the sheet is renewed.
std::optional<Rect> TextureStore::PlaceOnSheet(const Texture& texture) {
    const std::uint64_t id = Handle(&texture.Source()).Id();
    if (const auto known = m_Places.find(id); known != m_Places.end())
        return known->second;
    const std::optional<Rect> place = Add(texture.Pixels());
    if (place)
        m_Places.emplace(id, *place);
    return place;
}

void TextureStore::RenewSheet() {
    // Doubles from 2048 to 4096. At the largest size the storage stays as it is, and forgetting
    // the shelves lets new pictures overwrite the old.
    if (m_SheetSide < LargestSheetSide) {
        m_SheetSide = std::max(FirstSheetSide, m_SheetSide * 2);
        Gl::Bind(Gl::Unit::Flat, m_Sheet);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, SheetLevels - 1);
        for (int level = 0; level < SheetLevels; ++level)
            glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, m_SheetSide >> level, m_SheetSide >> level, 0, GL_RGBA,
                         GL_UNSIGNED_BYTE, nullptr);
    }
    m_Shelves.clear();
    m_Places.clear();
    // On an empty sheet it gets the first corner, so the white pixel lies at (`Margin`, `Margin`)
    // after every renewal.
    Add(Picture(1, 1, {255, 255, 255, 255}));
}

// Uploads a source once and then returns the same texture until `Tidy` drops it, so later changes
// to its pixels don't show.
GLuint TextureStore::Single(const Texture& texture) {
    const Handle source(&texture.Source());
    const auto [entry, isNew] = m_Singles.try_emplace(source.Id());
    if (isNew) {
        entry->second.Source = source;
        const Picture picture = Prepared(texture.Pixels(), {texture.Width(), texture.Height()}, 0);
        Gl::Bind(Gl::Unit::Flat, entry->second.Name);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, picture.Width, picture.Height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     picture.Pixels.data());
        glGenerateMipmap(GL_TEXTURE_2D);
    }
    return entry->second.Name;
}

void TextureStore::Tidy() {
    // An entry goes when its handle no longer leads to a source.
    std::erase_if(m_Singles, [](const auto& entry) { return !entry.second.Source; });
}

// Looks for a shelf of exactly this rounded height with enough width left, or else starts one on
// top of the last. Room on shelves of other heights isn't used, so it can return nothing before
// the sheet is covered. `size.x` must not exceed the sheet's side.
std::optional<glm::ivec2> TextureStore::Reserve(glm::ivec2 size) {
    const int height = RoundUp(size.y, ShelfStep);
    auto shelf = std::ranges::find_if(
        m_Shelves, [&](const Shelf& s) { return s.Height == height && s.Used + size.x <= m_SheetSide; });
    if (shelf == m_Shelves.end()) {
        const int bottom = m_Shelves.empty() ? 0 : m_Shelves.back().Bottom + m_Shelves.back().Height;
        if (bottom + height > m_SheetSide)
            return {};
        shelf = m_Shelves.insert(shelf, {bottom, height, 0});
    }
    // Gives the old end of the row and moves it on: with 100 used, a width of 40 starts at 100 and
    // leaves 140.
    return glm::ivec2(std::exchange(shelf->Used, shelf->Used + size.x), shelf->Bottom);
}

std::optional<Rect> TextureStore::Add(const Picture& picture) {
    // The margin, filled with the edge pixels, keeps neighbours from bleeding in when filtered. It
    // has to be a multiple of 4, or widths and corners would not be whole pixels at a quarter of
    // the size.
    const glm::ivec2 size(RoundUp(picture.Width, Margin) + 2 * Margin, RoundUp(picture.Height, Margin) + 2 * Margin);
    const std::optional<glm::ivec2> corner = Reserve(size);
    if (!corner)
        return {};
    Gl::Bind(Gl::Unit::Flat, m_Sheet);
    Picture copy = Prepared(picture, size, Margin);
    for (int level = 0; level < SheetLevels; ++level) {
        if (level > 0)
            copy = Halved(copy);
        glTexSubImage2D(GL_TEXTURE_2D, level, corner->x >> level, corner->y >> level, copy.Width, copy.Height, GL_RGBA,
                        GL_UNSIGNED_BYTE, copy.Pixels.data());
    }
    // The place leaves out the margin and is a share of the sheet's side: on a side of 2048, 64
    // pixels are 0.03125. It thus holds for this side only.
    const float pixel = 1.0f / m_SheetSide;
    return Rect{(corner->x + Margin) * pixel, (corner->y + Margin) * pixel, picture.Width * pixel,
                picture.Height * pixel};
}

} // namespace Engine
