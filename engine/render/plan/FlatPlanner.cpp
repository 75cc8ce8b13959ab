/*
 * Turns flat items into clip-space vertices, indices and draw calls in the view's flat batch. An
 * item is split into runs, and a textured run of quads into single quads, so that each can take
 * its own reduced copy. A piece is transformed and dropped if out of view. Otherwise its texel
 * density decides the place of its texture, and its look decides whether it extends the last call.
 * The look must be complete before a call is sought, and the call found before the indices are
 * added, because a new call starts at the current index count.
 */
#include "engine/render/plan/FlatPlanner.h"

#include "engine/render/Font.h"

#include <algorithm>

namespace Engine {

namespace {

/// A texture is halved only where it would flicker, which keeps small text sharp.
constexpr float MostTexelsPerPixel = 2.55f;
/// For fewer sprites in a row, another draw call costs more than their filter.
constexpr int SmallestSwarm = 8;

// Projects all four corners, because the transform may turn the rectangle, and takes the box
// around them. On a target of 800 by 600, a low of (-0.5, -1) and a high of (0.5, 1) give 200, 0,
// 600, 600.
glm::ivec4 ScissorOf(Rect clip, const Mat4& toClip, glm::ivec2 targetSize) {
    Vec2 low(1), high(-1);
    for (const Vec2& corner : {clip.Min(), clip.Max(), Vec2(clip.x, clip.Max().y), Vec2(clip.Max().x, clip.y)}) {
        const Vec4 seen = toClip * Vec4(corner, 0, 1);
        const Vec2 point = glm::clamp(Vec2(seen) / std::max(seen.w, 1e-6f), -1.0f, 1.0f);
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    // Taking minimum and maximum would turn a negative size into a real area, so an empty clip is
    // collapsed to a point here.
    if (!(clip.width > 0 && clip.height > 0))
        high = low;
    return glm::round((Vec4(low, high) + 1.0f) / 2.0f * Vec4(targetSize, targetSize));
}

/// On the sheet, coordinates outside a texture would show its neighbours.
bool StaysInside(const FlatVertex& vertex) {
    return std::max(std::abs(vertex.Uv.x - 0.5f), std::abs(vertex.Uv.y - 0.5f)) < 0.501f;
}

// The size is tested first, so `vertices[0]` is not read from an empty span.
bool IsPlainQuad(std::span<const FlatVertex> vertices) {
    const auto isLikeFirst = [&](const FlatVertex& vertex) {
        return vertex.Tint == vertices[0].Tint && vertex.Position.w == vertices[0].Position.w;
    };
    return vertices.size() == 4 && std::ranges::all_of(vertices, isLikeFirst);
}

/// Shrinks a parallelogram that shows a whole texture to that part of it: clear pixels cost as much as any.
void CutDown(std::span<FlatVertex> quad, Rect part) {
    static const Vec2 Whole[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    const Vec4 origin = quad[0].Position, up = quad[1].Position - origin, across = quad[3].Position - origin;
    // How far the third corner is from where a parallelogram would have it. The positions below
    // are rebuilt from two sides alone, which would distort any other shape.
    const Vec2 skew = quad[2].Position - (origin + up + across);
    if (!std::ranges::equal(quad, Whole, {}, &FlatVertex::Uv) || glm::dot(skew, skew) > 1e-8f)
        return;
    for (FlatVertex& corner : quad) {
        // The coordinates change first, since the position is computed from the new ones. With a
        // part from (0.25, 0) to (0.75, 1), the corner at (1, 1) moves to three quarters of the
        // way across.
        corner.Uv = part.Min() + corner.Uv * part.Size();
        corner.Position = origin + across * corner.Uv.x + up * corner.Uv.y;
    }
}

/// Whether all lie beyond the same side of the view.
bool IsOutOfView(std::span<const FlatVertex> vertices) {
    // One bit for each side, kept while all vertices so far lie beyond it. A corner beyond the
    // left (1) and another beyond the top (8) leave 0, as the shape between them may still cross
    // the view.
    int sides = 0b1111;
    for (const FlatVertex& vertex : vertices) {
        const Vec4& at = vertex.Position;
        sides &= (at.x < -at.w) | (at.x > at.w) << 1 | (at.y < -at.w) << 2 | (at.y > at.w) << 3;
    }
    return sides != 0;
}

/// Along the screen's axis on which they are denser; 0 for a triangle without an area.
float TexelsPerPixel(const FlatVertex& a, const FlatVertex& b, const FlatVertex& c, Vec2 texels, Vec2 pixels) {
    const auto onScreen = [&](const FlatVertex& vertex) {
        return Vec2(vertex.Position) * (0.5f / std::max(vertex.Position.w, 1e-6f)) * pixels;
    };
    const Vec2 origin = onScreen(a), toB = onScreen(b) - origin, toC = onScreen(c) - origin;
    const float area = std::abs(toB.x * toC.y - toB.y * toC.x);
    // Written as a negation so that an area that is not a number also ends here, before the
    // division.
    if (!(area > 1e-3f))
        return 0;
    const Vec2 uvB = (b.Uv - a.Uv) * texels, uvC = (c.Uv - a.Uv) * texels;
    // The texel steps for one pixel along x and along y, still multiplied by the area. If 64
    // texels cover 32 pixels each way, they are 2048 long and the area is 1024, which gives 2.
    const Vec2 across = uvB * toC.y - uvC * toB.y, up = uvC * toB.x - uvB * toC.x;
    return std::sqrt(std::max(glm::dot(across, across), glm::dot(up, up))) / area;
}

// Each six indices must stay within their own four vertices: indices 6 to 11 may name vertices 4
// to 7 only. `AddRun` relies on this when it cuts the run into quads.
bool IsQuads(std::span<const std::uint32_t> indices, std::size_t vertexCount) {
    if (indices.size() * 2 != vertexCount * 3 || vertexCount % 4 != 0)
        return false;
    for (std::size_t i = 0; i < indices.size(); ++i)
        if (indices[i] / 4 != i / 6)
            return false;
    return true;
}

// Alpha is cleared for additive blending after the colour was multiplied by it, so a fading
// additive sprite still gets darker.
Pixel Premultiplied(Pixel own, Vec4 tint, bool additive) {
    const Vec4 color = Vec4(own.r, own.g, own.b, own.a) * (tint / 255.0f);
    return Pixel::From({color.r * color.a, color.g * color.a, color.b * color.a, additive ? 0 : color.a});
}

} // namespace

void FlatPlanner::Add(const DrawList::Item& item) {
    const ShaderNames& names = ShaderNames::Get();
    const Mat4 toClip = m_View.Seen.ViewProjection * item.Placed.ToWorld;
    std::size_t firstVertex = 0, firstIndex = 0;
    for (const Geometry::Run& run : item.Flat->Runs()) {
        const auto vertices = item.Flat->Vertices().subspan(firstVertex, run.VertexCount);
        const auto indices = item.Flat->Indices().subspan(firstIndex, run.IndexCount);
        // Advanced before anything can skip the run, or the runs after it would read the wrong
        // vertices.
        firstVertex += run.VertexCount;
        firstIndex += run.IndexCount;
        if (run.Cover.WasSet() && !run.Cover)
            continue;

        const Material* material = run.Look.Get();
        const Color tint = material ? item.Placed.Tint * material->GetColor(names.Color) : item.Placed.Tint;
        if (tint.a <= 0)
            continue;
        FlatLook look;
        if (material && material->GetShader() == Shader::RectMask)
            look.Hole = Vec4(Vec2(material->GetVector(names.Center)), material->GetFloat(names.SliderX),
                             material->GetFloat(names.SliderY));
        if (run.Clip)
            look.Scissor = ScissorOf(*run.Clip, toClip, m_Size);
        const bool additive = material && material->GetBlend() == Blend::Additive;
        AddRun({run, toClip, {tint.r, tint.g, tint.b, tint.a}, additive, look}, vertices, indices);
    }
}

void FlatPlanner::AddRun(Piece piece, Vertices vertices, Indices indices) {
    // Particles and glyphs share a run whatever their sizes.
    if (vertices.size() == 4 || !piece.Run.Cover || !IsQuads(indices, vertices.size()))
        return AddPiece(piece, vertices, indices, 0);
    for (std::uint32_t first = 0; first < vertices.size(); first += 4)
        AddPiece(piece, vertices.subspan(first, 4), indices.subspan(first / 4 * 6, 6), first);
}

// Writes the vertices straight into the batch and takes them back if none can be seen. `vertices`
// must not be empty, as the first tint is read at once.
void FlatPlanner::AddPiece(const Piece& piece, Vertices vertices, Indices indices, std::uint32_t first) {
    FlatBatch& batch = m_View.Flats;
    const auto start = static_cast<std::uint32_t>(batch.Vertices.size());
    const Texture* texture = piece.Look.Hole ? nullptr : piece.Run.Cover.Get();
    const Vec2 white = m_Stock.White().Uv.Min();
    Pixel own = vertices.front().Tint, tint = Premultiplied(own, piece.Tint, piece.Additive);
    for (const Geometry::PackedVertex& vertex : vertices) {
        if (vertex.Tint != own) {
            own = vertex.Tint;
            tint = Premultiplied(own, piece.Tint, piece.Additive);
        }
        // A mask carries positions here, to be compared with its hole. Without a texture, the
        // white spot lets plain shapes share calls with sprites on the sheet.
        const Vec2 uv = texture ? vertex.Uv : piece.Look.Hole ? Vec2(vertex.Position) : white;
        batch.Vertices.push_back({piece.ToClip * Vec4(vertex.Position, 1), uv, {1, 0}, tint});
    }
    // Taken after the last `push_back`, which may move the vector's storage.
    const std::span<FlatVertex> added = std::span(batch.Vertices).subspan(start);
    if (IsOutOfView(added))
        return batch.Vertices.resize(start);

    FlatLook look = piece.Look;
    if (texture) {
        // The first triangle with an area stands for all: of nine slices it is a corner, which isn't stretched.
        float density = 0;
        for (std::size_t i = 0; i < indices.size() && density == 0; i += 3)
            density = TexelsPerPixel(added[indices[i] - first], added[indices[i + 1] - first],
                                     added[indices[i + 2] - first], Vec2(texture->Width(), texture->Height()), m_Size);
        // Comes after the density was measured, because it replaces the texture coordinates which
        // that needs.
        Cover(*texture, piece.Run.Edge, added, density, look);
    } else {
        m_Swarm = 0;
    }
    CallFor(look).IndexCount += static_cast<std::uint32_t>(indices.size());
    // Indices are made relative to the piece, then to the batch: with `first` 4 and `start` 100,
    // index 6 becomes 102.
    for (const std::uint32_t index : indices)
        batch.Indices.push_back(start + index - first);
}

void FlatPlanner::Cover(const Texture& texture, float edge, std::span<FlatVertex> vertices, float texelsPerPixel,
                        FlatLook& look) {
    int halvings = 0;
    // Each halving doubles the density that is accepted. At 6 texels a pixel, 2.55 and 5.1 are too
    // few and 10.2 is enough, so it takes two halvings if that many are allowed.
    while (halvings < Stock::MostHalvings && texelsPerPixel > MostTexelsPerPixel * static_cast<float>(1 << halvings))
        ++halvings;
    const bool staysInside = std::ranges::all_of(vertices, StaysInside);
    const bool isFine = texelsPerPixel > MostTexelsPerPixel / 2;
    // One piece that doesn't qualify starts the count again. The first eight of a row are drawn
    // with a filter, and from the ninth on the prefiltered copy is asked for.
    m_Swarm = m_Frugal && isFine && edge == 0 && staysInside && IsPlainQuad(vertices) ? m_Swarm + 1 : 0;
    std::optional<Stock::Place> place = m_Swarm > SmallestSwarm ? m_Stock.Filtered(texture, halvings) : std::nullopt;
    look.Unfiltered = place.has_value();
    if (place)
        CutDown(vertices, place->Inked);
    else
        place = staysInside ? m_Stock.Gathered(texture, halvings) : m_Stock.Single(texture, halvings);

    Vec2 ramp(1, 0);
    if (edge > 0) {
        // From clear to solid within one pixel; but never so gently that the glyph's box shows.
        const float steepness =
            std::max(2 * Font::SpreadPixels / std::max(texelsPerPixel, 0.01f), 0.5f / std::max(edge, 0.01f));
        // The added part puts a texel equal to `edge` at one half. An edge of 0.5 with a steepness
        // of 4 gives (4, -1.5): 0.375 becomes 0 and 0.625 becomes 1.
        ramp = {steepness, 0.5f - edge * steepness};
    }
    for (FlatVertex& vertex : vertices) {
        // Until here the coordinates are the texture's own, which `StaysInside` and `CutDown`
        // depend on.
        vertex.Uv = place->Uv.Min() + vertex.Uv * place->Uv.Size();
        vertex.Ramp = ramp;
    }
    look.Cover = place->Cover;
}

FlatCall& FlatPlanner::CallFor(const FlatLook& look) {
    std::vector<FlatCall>& calls = m_View.Flats.Calls;
    const auto meshCalls = static_cast<std::uint32_t>(m_View.Blended.Calls.size());
    // A blended mesh added in between also ends the call; otherwise later flat geometry would be
    // drawn before that mesh.
    if (calls.empty() || calls.back().Look != look || calls.back().MeshCallsBefore != meshCalls)
        calls.push_back({look, static_cast<std::uint32_t>(m_View.Flats.Indices.size()), 0, meshCalls});
    return calls.back();
}

} // namespace Engine
