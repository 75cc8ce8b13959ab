/*
 * Turns rectangles, sliced sprites, laid-out text and loose triangles into one vertex list and one
 * index list, cut into runs of equal look. The adding methods prepare corners and indices in the
 * caller's space; `Append` applies the transform, packs the tints and decides whether the last run
 * can go on. The transform is used up at that moment while the clip is kept in the run, so both
 * must be set before the shapes they are meant for.
 */
#include "engine/render/Geometry.h"

#include "engine/core/Assert.h"
#include "engine/render/TextLayout.h"

#include <algorithm>
#include <array>

namespace Engine {

namespace {

constexpr std::uint32_t QuadIndices[] = {0, 1, 2, 2, 3, 0};
/// Nearer to the spread, a glyph would be cut off by its picture's edge.
constexpr float WidestGrowth = 0.14f;
/// How far the smoothing of a small glyph reaches beyond its edge, in the pixels of its picture.
constexpr float SoftEdgePixels = 1.5f;

// The corners go up one side and down the other, so 0 and 2 are the ends of the diagonal that both
// triangles of `QuadIndices` share.
std::array<Vertex, 4> CornersOf(Rect rect, Rect uv = {0, 0, 1, 1}) {
    const Vec2 low = rect.Min(), high = rect.Max();
    return {{{{low, 0}, {}, uv.Min()},
             {{low.x, high.y, 0}, {}, {uv.x, uv.Max().y}},
             {{high, 0}, {}, uv.Max()},
             {{high.x, low.y, 0}, {}, {uv.Max().x, uv.y}}}};
}

/// The four lines that cut one side into slices.
std::array<float, 4> Cuts(float begin, float length, float first, float last) {
    // Borders that don't fit shrink by the same factor: with a length of 10 and borders of 8 and
    // 12, `fit` is 0.5 and the cuts lie at 0, 4, 4 and 10 from `begin`. Without borders it is 0,
    // which avoids dividing by zero.
    const float fit = first + last > 0 ? std::clamp(length / (first + last), 0.0f, 1.0f) : 0;
    return {begin, begin + first * fit, begin + length - last * fit, begin + length};
}

} // namespace

void Geometry::Clear() {
    m_Runs.clear();
    m_Vertices.clear();
    m_Indices.clear();
    m_Transform = Mat4(1);
    m_Clip.reset();
}

void Geometry::AddTriangles(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices, Texture* texture,
                            Material* material, Color tint) {
    // Checked before anything is appended, so a throw leaves the geometry as it was.
    if (indices.size() % 3 != 0 ||
        std::ranges::any_of(indices, [&](std::uint32_t index) { return index >= vertices.size(); }))
        throw std::out_of_range("The indices make no triangles of these vertices");
    if (!indices.empty())
        Append(vertices, indices, texture, material, tint, 0);
}

void Geometry::AddQuad(std::span<const Vertex, 4> corners, Texture* texture, Material* material) {
    Append(corners, QuadIndices, texture, material, {}, 0);
}

void Geometry::AddRect(Rect rect, Color color, Texture* texture, Material* material, Rect uv) {
    Append(CornersOf(rect, uv), QuadIndices, texture, material, color, 0);
}

void Geometry::AddSliced(Rect rect, Color color, Sprite& sprite, Material* material, float borderScale) {
    const Vec4 border = sprite.Border() * borderScale;
    const Rect inner = sprite.InnerUv();
    const auto xs = Cuts(rect.x, rect.width, border.x, border.z), ys = Cuts(rect.y, rect.height, border.y, border.w);
    const float us[] = {0, inner.x, inner.Max().x, 1}, vs[] = {0, inner.y, inner.Max().y, 1};

    std::array<Vertex, 16> vertices;
    for (std::uint32_t i = 0; i < 16; ++i)
        vertices[i] = {{xs[i % 4], ys[i / 4], 0}, {}, {us[i % 4], vs[i / 4]}};
    // Corners lie four to a row, so slice 4, the middle one, starts at corner 5 and gets 5, 9, 10,
    // 10, 6, 5.
    static constexpr auto Slices = [] {
        std::array<std::uint32_t, 54> indices{};
        auto next = indices.begin();
        for (std::uint32_t slice = 0; slice < 9; ++slice)
            for (const std::uint32_t corner : {0, 4, 5, 5, 1, 0})
                *next++ = slice / 3 * 4 + slice % 3 + corner;
        return indices;
    }();
    Append(vertices, Slices, &sprite, material, color, 0);
}

void Geometry::AddText(const TextLayout& text, Color color, Material* material) {
    // Each layer goes over the whole text, so that no outline covers a neighbour's face.
    const auto addLayer = [&](Color layerColor, float growth, Vec2 offset, bool takesMarks) {
        // The alpha spans twice the spread, so growth lowers the edge from 0.5: a growth of 0.14
        // gives 0.5 - 0.14 / (1/3) = 0.08.
        const float edge = 0.5f - std::clamp(growth, -WidestGrowth, WidestGrowth) / (2 * Font::Spread);
        // The margin of a glyph's picture, as far as this layer leaves it empty.
        const float empty = std::max(2 * edge * Font::SpreadPixels - SoftEdgePixels, 0.0f);
        for (const TextLayout::PlacedGlyph& glyph : text.Glyphs()) {
            Color tint = takesMarks && glyph.Marked ? *glyph.Marked : layerColor;
            // The text's own alpha fades each layer. The face's `layerColor` is `color` itself, so
            // its alpha is left out there rather than counted twice.
            tint.a = color.a * (glyph.Marked ? glyph.Marked->a : 1) * (takesMarks ? 1 : layerColor.a);
            const Texture* picture = glyph.Distances.Get();
            // An edge of 0.5 trims 9 - 1.5 = 7.5 pixels from each side; an edge of 0.08 trims
            // nothing.
            const Vec2 cut =
                picture ? std::min<float>(empty, Font::SpreadPixels) / Vec2(picture->Width(), picture->Height())
                        : Vec2();
            const Rect uv{cut.x, cut.y, 1 - 2 * cut.x, 1 - 2 * cut.y};
            // The quad shrinks by the same share as its texture coordinates, so the picture keeps
            // its place and scale.
            const Vec2 low = glyph.Box.Min() + offset + cut * glyph.Box.Size(), size = uv.Size() * glyph.Box.Size();
            Append(CornersOf({low.x, low.y, size.x, size.y}, uv), QuadIndices, glyph.Distances, material, tint, edge);
        }
    };
    if (!material)
        return addLayer(color, 0, {}, true);

    const ShaderNames& names = ShaderNames::Get();
    const float dilation = material->GetFloat(names.FaceDilate), outline = material->GetFloat(names.OutlineWidth);
    if (material->Has(names.ShadowColor))
        addLayer(material->GetColor(names.ShadowColor), dilation + outline,
                 Vec2(material->GetVector(names.ShadowOffset)) * text.FontSize(), false);
    if (outline > 0)
        addLayer(material->GetColor(names.OutlineColor, {0, 0, 0, 1}), dilation + outline, {}, false);
    addLayer(color, dilation, {}, true);
}

void Geometry::Append(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices, Handle<Texture> texture,
                      Material* material, Color tint, float edge) {
    const Handle<Material> look = material;
    const Run* last = m_Runs.empty() ? nullptr : &m_Runs.back();
    if (!last || last->Cover.Id() != texture.Id() || last->Look.Id() != look.Id() || last->Clip != m_Clip ||
        last->Edge != edge)
        m_Runs.push_back({texture, look, m_Clip, edge});

    // Fetched anew, since `push_back` may have moved the runs and left `last` dangling.
    Run& run = m_Runs.back();
    // `VertexCount` must not grow before this loop is done: a second quad in a run gets 4, 5, 6,
    // 6, 7, 4.
    for (const std::uint32_t index : indices) {
        TARN_ASSERT(index < vertices.size(), index, vertices.size());
        m_Indices.push_back(run.VertexCount + index);
    }
    for (const Vertex& vertex : vertices)
        m_Vertices.push_back({m_Transform * Vec4(vertex.Position, 1), vertex.Uv, Pixel::From(vertex.Tint * tint)});
    run.VertexCount += static_cast<std::uint32_t>(vertices.size());
    run.IndexCount += static_cast<std::uint32_t>(indices.size());
}

} // namespace Engine
