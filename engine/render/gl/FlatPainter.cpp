/*
 * Draws batches of flat triangles with one of three shader variants. `Begin` uploads a batch's
 * vertices and indices once; `Draw` then picks the program by the call's look and draws its range
 * of the indices, so a batch must be begun before its calls are drawn. Blending and the depth test
 * stay as the caller set them.
 */
#include "engine/render/gl/FlatPainter.h"

namespace Engine {

namespace {

// Positions must be clip coordinates already. The masked variant reads `vUv` as a place and cuts
// out the box with centre `uHole.xy` and half size `uHole.zw`. The plain one scales and shifts the
// texel by the ramp, so (1, 0) leaves it unchanged.
constexpr const char* FlatSource = R"(
#ifdef UNFILTERED
noperspective PASSED vec2 vUv;
flat PASSED vec4 vTint;
#else
PASSED vec2 vUv;
PASSED vec4 vTint;
#endif
flat PASSED vec2 vRamp;

#ifdef VERTEX
layout(location = 0) in vec4 aPosition;
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aTint;
layout(location = 3) in vec2 aRamp;

void main() {
    gl_Position = aPosition;
    vUv = aUv;
    vTint = aTint;
    vRamp = aRamp;
}
#elif defined(MASKED)
uniform vec4 uHole;
out vec4 color;

void main() {
    vec2 beyond = abs(vUv - uHole.xy) - uHole.zw;
    bool inHole = max(beyond.x, beyond.y) < 0.0;
    color = inHole ? vec4(0.0) : vTint;
}
#elif defined(UNFILTERED)
uniform sampler2D uUnfiltered;
out vec4 color;

void main() {
    color = vTint * texture(uUnfiltered, vUv);
}
#else
uniform sampler2D uFlat;
out vec4 color;

void main() {
    color = vTint * clamp(texture(uFlat, vUv) * vRamp.x + vRamp.y, 0.0, 1.0);
}
#endif
)";

} // namespace

FlatPainter::FlatPainter(const Store& store, PaintCount& count)
    : m_Store(store), m_Count(count), m_Plain(FlatSource), m_Masked(FlatSource, "#define MASKED\n"),
      m_Unfiltered(FlatSource, "#define UNFILTERED\n") {
    glBindVertexArray(m_Layout);
    glBindBuffer(GL_ARRAY_BUFFER, m_VertexBuffer);
    // Attributes remember the buffer that is bound now, so `Begin` can replace its content without
    // describing the layout again.
    Gl::Attribute(0, 4, GL_FLOAT, sizeof(FlatVertex), offsetof(FlatVertex, Position));
    Gl::Attribute(1, 2, GL_FLOAT, sizeof(FlatVertex), offsetof(FlatVertex, Uv));
    Gl::Attribute(2, 4, GL_UNSIGNED_BYTE, sizeof(FlatVertex), offsetof(FlatVertex, Tint));
    Gl::Attribute(3, 2, GL_FLOAT, sizeof(FlatVertex), offsetof(FlatVertex, Ramp));
}

void FlatPainter::Begin(const FlatBatch& batch) {
    if (batch.Calls.empty())
        return;
    // The vertex array keeps the index buffer's binding, so it must be bound before the indices
    // are filled.
    glBindVertexArray(m_Layout);
    Gl::Fill<FlatVertex>(GL_ARRAY_BUFFER, m_VertexBuffer, batch.Vertices, GL_STREAM_DRAW);
    Gl::Fill<std::uint32_t>(GL_ELEMENT_ARRAY_BUFFER, m_IndexBuffer, batch.Indices, GL_STREAM_DRAW);
}

void FlatPainter::Draw(const FlatCall& call) {
    if (call.Look.Hole) {
        m_Masked.Use();
        m_Masked.Set("uHole", *call.Look.Hole);
    } else if (call.Look.Unfiltered) {
        m_Unfiltered.Use();
        Gl::Bind(Gl::Unit::Unfiltered, m_Store.TextureOf(call.Look.Cover));
    } else {
        m_Plain.Use();
        Gl::Bind(Gl::Unit::Flat, m_Store.TextureOf(call.Look.Cover));
    }
    if (call.Look.Scissor)
        Gl::Scissor(*call.Look.Scissor);
    glDisable(GL_CULL_FACE);
    glBindVertexArray(m_Layout);
    // The start is an offset in bytes: a first index of 6 becomes 24.
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(call.IndexCount), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(call.FirstIndex * sizeof(std::uint32_t)));
    m_Count.AddCall(static_cast<int>(call.IndexCount / 3));
    // Left on, the box would also clip later draws, clears and blits.
    glDisable(GL_SCISSOR_TEST);
}

} // namespace Engine
