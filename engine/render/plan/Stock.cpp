/*
 * Turns meshes and textures into supplies for the painter and remembers under which id, or where
 * on the shared sheet, each of them went. A lookup returns the remembered place or queues a supply
 * in `m_Needed` and notes it. Pictures for the sheet run through `AddToSheet`: `Reserve` finds the
 * space, `Prepared` makes the pixels, and a `SheetPiece` carries them. When `Gathered` finds no
 * space it raises `m_IsFull`; `MakeRoom` then empties the sheet, and planning the frame again
 * fills it anew.
 */
#include "engine/render/plan/Stock.h"

#include <algorithm>
#include <utility>

namespace Engine {

namespace {

constexpr int FirstSheetSide = 2048;
constexpr int LargestSheetSide = 4096;
// Compared with a texture's longer side before any halving.
constexpr int LargestOnSheet = 512;
constexpr int ShelfStep = 16;
/// Round each picture on the sheet, so that a sample at its edge takes nothing from a neighbour.
constexpr int Margin = 2;

// For positive steps and values from 0 up: 17 with step 16 gives (17 + 15) / 16 * 16 = 32, while
// 16 stays 16.
int RoundUp(int value, int step) {
    return (value + step - 1) / step * step;
}

// Averages blocks of 2 by 2 pixels, the 2 added before the division rounding to nearest. An odd
// last row or column would be dropped, so `Prepared` passes sizes that divide evenly.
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

// Each new pixel mixes four old ones with weights 9, 3, 3 and 1 out of 16. New column 4 lies in
// old column 2 and leans to column 1; column 5 leans to column 3. At the border the clamp makes a
// pixel its own neighbour.
Picture Doubled(const Picture& picture) {
    Picture twice(picture.Width * 2, picture.Height * 2);
    // A new pixel lies in one old one, and a quarter of the way to that one's neighbour.
    const auto neighbour = [](int at, int size) { return std::clamp(at / 2 + (at % 2 ? 1 : -1), 0, size - 1); };
    for (int y = 0; y < twice.Height; ++y) {
        for (int x = 0; x < twice.Width; ++x) {
            const int otherX = neighbour(x, picture.Width), otherY = neighbour(y, picture.Height);
            for (const auto part : {&Pixel::r, &Pixel::g, &Pixel::b, &Pixel::a}) {
                const auto row = [&](int at) {
                    return 3 * (picture.At(x / 2, at).*part) + picture.At(otherX, at).*part;
                };
                twice.At(x, y).*part = static_cast<std::uint8_t>((3 * row(y / 2) + row(otherY) + 8) / 16);
            }
        }
    }
    return twice;
}

// Rounds up before dividing, so that each halving meets an even size. A width of 50 with 2
// halvings and margin 2 becomes 52, then 13, then 17.
glm::ivec2 PreparedSize(const Picture& picture, int halvings, int margin) {
    const int step = 1 << halvings;
    return glm::ivec2(RoundUp(picture.Width, step), RoundUp(picture.Height, step)) / step + 2 * margin;
}

/// Multiplied by alpha, halved so often, and with a margin that its edge pixels fill.
Picture Prepared(const Picture& picture, int halvings, int margin) {
    // The picture is built at full size with the margin scaled up too, so that the halvings bring
    // both down together: 17 << 2 = 68 pixels, of which the first 8 are margin.
    const glm::ivec2 size = PreparedSize(picture, halvings, margin) << halvings;
    const int shift = margin << halvings;
    Picture prepared(size.x, size.y);
    // An empty picture is skipped, since the clamps below would get an upper bound of -1 under
    // their lower bound of 0.
    for (int y = 0; y < size.y && !picture.Pixels.empty(); ++y) {
        for (int x = 0; x < size.x; ++x) {
            const Pixel from =
                picture.At(std::clamp(x - shift, 0, picture.Width - 1), std::clamp(y - shift, 0, picture.Height - 1));
            // Alpha goes in before the halving, so that the colour of clear pixels doesn't bleed
            // into the averages.
            const auto scaled = [&](int part) { return static_cast<std::uint8_t>((part * from.a + 127) / 255); };
            prepared.At(x, y) = {scaled(from.r), scaled(from.g), scaled(from.b), from.a};
        }
    }
    for (int i = 0; i < halvings; ++i)
        prepared = Halved(prepared);
    return prepared;
}

Vec2 HalvedSize(const Picture& picture, int halvings) {
    return Vec2(picture.Width, picture.Height) / static_cast<float>(1 << halvings);
}

/// The box round what can be seen of a prepared picture, as shares of the `size` inside its margin.
Rect InkedPart(const Picture& prepared, Vec2 size) {
    constexpr int Faintest = 3;
    // Starts inside out, so that the first visible pixel sets both corners. If there is none, both
    // end up clamped to 1 and the box has no size.
    Vec2 low(prepared.Width, prepared.Height), high(0);
    for (int y = 0; y < prepared.Height; ++y) {
        for (int x = 0; x < prepared.Width; ++x) {
            if (prepared.At(x, y).a >= Faintest) {
                low = glm::min(low, Vec2(x, y));
                high = glm::max(high, Vec2(x + 1, y + 1));
            }
        }
    }
    low = glm::clamp((low - float{Margin}) / size, 0.0f, 1.0f);
    high = glm::clamp((high - float{Margin}) / size, low, Vec2(1));
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

} // namespace

Stock::Stock() {
    RenewSheet();
}

SupplyId Stock::Of(Mesh& mesh) {
    StockedMesh& stocked = m_Meshes[Handle(&mesh).Id()];
    // Id 0 marks an entry just made by the lookup; real ids start at 1, because `m_LastId` is
    // raised before use. A changed mesh gets a new id, and its old one is reported gone.
    if (stocked.Id != 0 && stocked.Version == mesh.Version())
        return stocked.Id;
    if (stocked.Id != 0)
        m_Needed.Items.emplace_back(Supplies::Gone{stocked.Id});
    stocked = {&mesh, mesh.Version(), ++m_LastId};
    m_Needed.Items.emplace_back(Supplies::Solid{
        stocked.Id, {mesh.Vertices().begin(), mesh.Vertices().end()}, {mesh.Indices().begin(), mesh.Indices().end()}});
    return stocked.Id;
}

// The place is remembered only once there is one, so a texture that found no room is tried again
// after `MakeRoom`.
Stock::Place Stock::Gathered(const Texture& texture, int halvings) {
    StockedTexture& entry = EntryOf(texture);
    std::optional<Place>& place = entry.OnSheet[halvings];
    if (place)
        return *place;
    if (std::max(texture.Width(), texture.Height()) > LargestOnSheet)
        return Single(texture, halvings);
    place = AddToSheet(texture.Pixels(), halvings);
    // The sheet has already been renewed for this frame, so asking for room again could go on
    // forever. The single texture is noted as the sheet place and stays so until the next
    // `RenewSheet`.
    if (!place && m_MadeRoom)
        place = Single(texture, halvings);
    m_IsFull |= !place;
    return place.value_or(m_White);
}

// Running out of room here doesn't raise `m_IsFull`; the caller gets none, and the next call tries
// again.
std::optional<Stock::Place> Stock::Filtered(const Texture& texture, int halvings) {
    std::optional<Place>& place = EntryOf(texture).Filtered[halvings];
    if (!place && std::max(texture.Width(), texture.Height()) <= LargestOnSheet)
        place = AddToSheet(texture.Pixels(), halvings, /*doubled=*/true);
    return place;
}

Stock::Place Stock::Single(const Texture& texture, int halvings) {
    std::optional<Place>& place = EntryOf(texture).Singles[halvings];
    if (!place) {
        Picture picture = Prepared(texture.Pixels(), halvings, 0);
        // The share of the prepared picture that is really covered, such as 12.5 / 13 for a width
        // of 50 halved twice.
        const Vec2 used = HalvedSize(texture.Pixels(), halvings) / Vec2(picture.Width, picture.Height);
        place = {++m_LastId, {0, 0, used.x, used.y}};
        m_Needed.Items.emplace_back(Supplies::SingleTexture{m_LastId, std::move(picture)});
    }
    return *place;
}

// Only meshes and single textures are reported gone. The space of a dead texture on the sheet
// stays taken until `RenewSheet`.
void Stock::Tidy() {
    m_MadeRoom = false;
    std::erase_if(m_Meshes, [&](const auto& entry) {
        if (!entry.second.Source)
            m_Needed.Items.emplace_back(Supplies::Gone{entry.second.Id});
        return !entry.second.Source;
    });
    std::erase_if(m_Textures, [&](const auto& entry) {
        if (entry.second.Source)
            return false;
        for (const std::optional<Place>& single : entry.second.Singles)
            if (single)
                m_Needed.Items.emplace_back(Supplies::Gone{single->Cover});
        return true;
    });
}

// Setting `m_MadeRoom` makes `Gathered` fall back to singles until the next `Tidy`, so the
// repeated plan can't run full again.
bool Stock::MakeRoom() {
    if (!std::exchange(m_IsFull, false))
        return false;
    RenewSheet();
    m_MadeRoom = true;
    return true;
}

// Textures with the same source share one entry, and thereby their places.
Stock::StockedTexture& Stock::EntryOf(const Texture& texture) {
    const Handle source(&texture.Source());
    StockedTexture& entry = m_Textures[source.Id()];
    entry.Source = source;
    return entry;
}

// The sheet supply must be queued before its pieces, and the shelves cleared before the white spot
// is added. Singles are kept, as they don't lie on the sheet.
void Stock::RenewSheet() {
    m_SheetSide = std::clamp(m_SheetSide * 2, FirstSheetSide, LargestSheetSide);
    m_Needed.Items.emplace_back(Supplies::Sheet{m_SheetSide});
    m_Shelves.clear();
    for (auto& [id, entry] : m_Textures)
        entry.OnSheet = entry.Filtered = {};
    m_White = AddToSheet(Picture(1, 1, {255, 255, 255, 255}), 0).value();
    // With no extent, all coordinates fall on one point, and the white margin round it keeps
    // filtered samples white.
    m_White.Uv.width = m_White.Uv.height = 0;
}

// Shelves take only pictures of their own rounded height: one of 36 rows goes on a shelf of 48. A
// new shelf doesn't check the width, so callers must keep it within the sheet; the widest here is
// (512 + 2) * 2 = 1028.
std::optional<glm::ivec2> Stock::Reserve(glm::ivec2 size) {
    const int height = RoundUp(size.y, ShelfStep);
    auto shelf = std::ranges::find_if(
        m_Shelves, [&](const Shelf& s) { return s.Height == height && s.Used + size.x <= m_SheetSide; });
    if (shelf == m_Shelves.end()) {
        const int bottom = m_Shelves.empty() ? 0 : m_Shelves.back().Bottom + m_Shelves.back().Height;
        if (bottom + height > m_SheetSide)
            return {};
        shelf = m_Shelves.insert(shelf, {bottom, height, 0});
    }
    return glm::ivec2(std::exchange(shelf->Used, shelf->Used + size.x), shelf->Bottom);
}

std::optional<Stock::Place> Stock::AddToSheet(const Picture& picture, int halvings, bool doubled) {
    const int factor = doubled ? 2 : 1;
    // A doubled picture gets half the margin first, which the doubling brings back to `Margin`, so
    // the offsets below hold for both kinds. Reserving comes first, so that no pixels are worked
    // on in vain.
    const std::optional<glm::ivec2> corner = Reserve(PreparedSize(picture, halvings, Margin / factor) * factor);
    if (!corner)
        return {};
    Picture prepared = Prepared(picture, halvings, Margin / factor);
    const Vec2 size = HalvedSize(picture, halvings) * static_cast<float>(factor);
    const float side = static_cast<float>(m_SheetSide);
    Place place{0, {(corner->x + Margin) / side, (corner->y + Margin) / side, size.x / side, size.y / side}};
    if (doubled) {
        prepared = Doubled(prepared);
        place.Inked = InkedPart(prepared, size);
    }
    m_Needed.Items.emplace_back(Supplies::SheetPiece{*corner, std::move(prepared)});
    return place;
}

} // namespace Engine
