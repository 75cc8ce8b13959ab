#include "engine/render/gl/FlatPainter.h"

#include "engine/render/Font.h"

#include <algorithm>

namespace Engine {

namespace {

constexpr const char* Source = R"(
PASSED vec2 vUv;
PASSED vec4 vTint;
flat PASSED float vEdge;

#ifdef VERTEX
layout(location = 0) in vec4 aPosition;
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aTint;
layout(location = 3) in float aEdge;

void main() {
    gl_Position = aPosition;
    vUv = aUv;
    vTint = aTint;
    vEdge = aEdge;
}
#elif defined(MASKED)
uniform vec4 uHole; // its centre and half its sides, in the space that vUv is in
out vec4 color;

void main() {
    vec2 beyond = abs(vUv - uHole.xy) - uHole.zw;
    bool inHole = max(beyond.x, beyond.y) < 0.0;
    color = inHole ? vec4(0.0) : vTint;
}
#else
uniform sampler2D uFlat;
uniform float uSpread; // the way over which a glyph's alpha runs from 0 to 1, in texture coordinates
out vec4 color;

void main() {
    vec4 texel = texture(uFlat, vUv);
    vec2 across = dFdx(vUv), up = dFdy(vUv);
    float steepness = uSpread * inversesqrt(max(0.5 * (dot(across, across) + dot(up, up)), 1e-16));
    float glyph = clamp((texel.a - vEdge) * max(steepness, 0.5 / max(vEdge, 0.01)) + 0.5, 0.0, 1.0);
    color = vTint * (vEdge > 0.0 ? vec4(glyph) : texel);
}
#endif
)";

glm::ivec4 ScissorOf(Rect clip, const Mat4& toClip, glm::ivec2 targetSize) {
    Vec2 low(1), high(-1);
    for (const Vec2& corner : {clip.Min(), clip.Max(), Vec2(clip.x, clip.Max().y), Vec2(clip.Max().x, clip.y)}) {
        const Vec4 seen = toClip * Vec4(corner, 0, 1);
        const Vec2 point = glm::clamp(Vec2(seen) / std::max(seen.w, 1e-6f), -1.0f, 1.0f);
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    if (!(clip.width > 0 && clip.height > 0))
        high = low;
    return glm::round((Vec4(low, high) + 1.0f) / 2.0f * Vec4(targetSize, targetSize));
}

/// On the sheet, coordinates outside a texture would show its neighbours.
bool StaysInside(const Geometry::PackedVertex& vertex) {
    return std::max(std::abs(vertex.Uv.x - 0.5f), std::abs(vertex.Uv.y - 0.5f)) < 0.501f;
}

} // namespace

FlatPainter::FlatPainter(TextureStore& textures, int& drawCalls)
    : m_Textures(textures), m_DrawCalls(drawCalls), m_Plain(Source), m_Masked(Source, "#define MASKED\n") {
    glBindVertexArray(m_Layout);
    glBindBuffer(GL_ARRAY_BUFFER, m_VertexBuffer);
    Gl::Attribute(0, 4, GL_FLOAT, sizeof(ClipVertex), offsetof(ClipVertex, Position));
    Gl::Attribute(1, 2, GL_FLOAT, sizeof(ClipVertex), offsetof(ClipVertex, Uv));
    Gl::Attribute(2, 4, GL_UNSIGNED_BYTE, sizeof(ClipVertex), offsetof(ClipVertex, Tint));
    Gl::Attribute(3, 1, GL_FLOAT, sizeof(ClipVertex), offsetof(ClipVertex, Edge));
}

void FlatPainter::Add(const DrawList::Item& item, const Mat4& viewProjection, glm::ivec2 targetSize) {
    const Mat4 toClip = viewProjection * item.Placed.ToWorld;
    std::size_t firstVertex = 0, firstIndex = 0;
    for (const Geometry::Run& run : item.Flat->Runs()) {
        const auto vertices = item.Flat->Vertices().subspan(firstVertex, run.VertexCount);
        const auto indices = item.Flat->Indices().subspan(firstIndex, run.IndexCount);
        firstVertex += run.VertexCount;
        firstIndex += run.IndexCount;
        if (run.Cover.WasSet() && !run.Cover)
            continue;

        State state;
        if (run.Look && run.Look->GetShader() == Shader::RectMask)
            state.Mask = run.Look.Get();
        if (run.Clip)
            state.Scissor = ScissorOf(*run.Clip, toClip, targetSize);
        const Rect uv = ChooseTexture(run, vertices, state);
        if (state != m_State)
            Flush();
        m_State = state;

        for (const std::uint32_t index : indices)
            m_Indices.push_back(static_cast<std::uint32_t>(m_Vertices.size()) + index);
        Gather(run, vertices, uv, toClip, item.Placed.Tint);
    }
}

Rect FlatPainter::ChooseTexture(const Geometry::Run& run, std::span<const Geometry::PackedVertex> vertices,
                                State& state) {
    state.Texture = m_Textures.Sheet();
    const Texture* texture = run.Cover.Get();
    if (!texture)
        return {m_Textures.White().x, m_Textures.White().y, 0, 0};
    if (!TextureStore::FitsSheet(*texture) || !std::ranges::all_of(vertices, StaysInside)) {
        state.Texture = m_Textures.Single(*texture);
        return {0, 0, 1, 1};
    }
    if (const std::optional<Rect> place = m_Textures.PlaceOnSheet(*texture))
        return *place;
    Flush();
    m_Textures.RenewSheet();
    return m_Textures.PlaceOnSheet(*texture).value();
}

void FlatPainter::Gather(const Geometry::Run& run, std::span<const Geometry::PackedVertex> vertices, Rect uv,
                         const Mat4& toClip, Color tint) {
    const Material* material = run.Look.Get();
    if (material)
        tint = tint * material->GetColor(ShaderNames::Get().Color);
    const bool additive = material && material->GetBlend() == Blend::Additive;
    for (const Geometry::PackedVertex& vertex : vertices) {
        const Color color = vertex.Tint.ToColor() * tint;
        m_Vertices.push_back(
            {toClip * Vec4(vertex.Position, 1), m_State.Mask ? Vec2(vertex.Position) : uv.Min() + vertex.Uv * uv.Size(),
             Pixel::From({color.r * color.a, color.g * color.a, color.b * color.a, additive ? 0 : color.a}), run.Edge});
    }
}

void FlatPainter::Flush() {
    if (m_Indices.empty())
        return;
    if (const Material* mask = m_State.Mask) {
        const ShaderNames& names = ShaderNames::Get();
        m_Masked.Use();
        m_Masked.Set("uHole", Vec4(Vec2(mask->GetVector(names.Center)), mask->GetFloat(names.SliderX),
                                   mask->GetFloat(names.SliderY)));
    } else {
        m_Plain.Use();
        m_Plain.Set("uSpread", 2.0f * Font::SpreadPixels / m_Textures.SheetSide());
        Gl::Bind(Gl::Unit::Flat, m_State.Texture);
    }
    if (const std::optional<glm::ivec4>& box = m_State.Scissor) {
        glEnable(GL_SCISSOR_TEST);
        glScissor(box->x, box->y, box->z - box->x, box->w - box->y);
    }
    glDisable(GL_CULL_FACE);
    glBindVertexArray(m_Layout);
    Gl::Fill<ClipVertex>(GL_ARRAY_BUFFER, m_VertexBuffer, m_Vertices, GL_STREAM_DRAW);
    Gl::Fill<std::uint32_t>(GL_ELEMENT_ARRAY_BUFFER, m_IndexBuffer, m_Indices, GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(m_Indices.size()), GL_UNSIGNED_INT, nullptr);
    ++m_DrawCalls;
    glDisable(GL_SCISSOR_TEST);
    m_Vertices.clear();
    m_Indices.clear();
}

} // namespace Engine
