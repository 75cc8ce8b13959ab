/*
 * Changes a picture in place by drawing screen-filling triangles over it. A blur shrinks it to a
 * half and then a quarter, passes the result back and forth between `m_Quarter` and `m_Between`,
 * and lays it over the picture. The tint comes after and multiplies what is there. The depth test
 * and culling are left off, so what draws next must set what it needs.
 */
#include "engine/render/gl/EffectPainter.h"

namespace Engine {

namespace {

/// One step of a full blur, as a share of the picture's width.
constexpr float WidestStep = 1.0f / 160;
/// Below this much blur the sharp picture shows through, since even the reduced copy alone is blurred.
constexpr float OpaqueBlur = 0.25f;

// Vertices 0, 1 and 2 land at (-1, -1), (3, -1) and (-1, 3), which covers the whole target. The
// blur's weights add up to 0.2270 + 2 × (0.3162 + 0.0703) = 1, so brightness is kept.
constexpr const char* Source = R"(
PASSED vec2 vUv;

#ifdef VERTEX
void main() {
    vUv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(vUv * 2.0 - 1.0, 0.0, 1.0);
}
#else
uniform sampler2D uScreen;
uniform vec2 uStep;
uniform vec4 uColor;
out vec4 color;

vec4 Pair(float steps) {
    return texture(uScreen, vUv + uStep * steps) + texture(uScreen, vUv - uStep * steps);
}

void main() {
#if defined(BLUR)
    color = texture(uScreen, vUv) * 0.2270 + Pair(1.3846) * 0.3162 + Pair(3.2308) * 0.0703;
#elif defined(COPY)
    color = vec4(texture(uScreen, vUv).rgb, 1.0) * uColor;
#else
    color = uColor;
#endif
}
#endif
)";

} // namespace

EffectPainter::EffectPainter(PaintCount& count)
    : m_Count(count), m_Blur(Source, "#define BLUR\n"), m_Copy(Source, "#define COPY\n"), m_Fill(Source) {}

void EffectPainter::Apply(const ScreenEffect& effect, const Gl::Target& picture) {
    if (effect.Blur > 0)
        Blur(effect.Blur, picture);
    if (effect.Tint == Color())
        return;
    m_Fill.Use();
    m_Fill.Set("uColor", Color{effect.Tint.r, effect.Tint.g, effect.Tint.b});
    glEnable(GL_BLEND);
    glBlendFunc(GL_DST_COLOR, GL_ZERO);
    Cover(picture);
    // Puts back the blending for premultiplied colours, which the last step of `Blur` counts on.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void EffectPainter::Blur(float amount, const Gl::Target& picture) {
    m_Half.Resize(picture.Size() / 2);
    m_Quarter.Resize(picture.Size() / 4);
    m_Between.Resize(picture.Size() / 4);
    picture.CopyTo(m_Half);
    m_Half.CopyTo(m_Quarter);

    glDisable(GL_BLEND);
    m_Blur.Use();
    for (const float reach : {1.0f, 0.6f}) {
        // At amount 1 on 1600 × 900, the first step is 1600 / 160 = 10 pixels across; the ratio in
        // the upright pass makes it 10 pixels there too.
        const float step = amount * reach * WidestStep;
        Gl::Bind(Gl::Unit::Screen, m_Quarter.ColorTexture());
        m_Blur.Set("uStep", Vec2(step, 0));
        Cover(m_Between);
        Gl::Bind(Gl::Unit::Screen, m_Between.ColorTexture());
        m_Blur.Set("uStep", Vec2(0, step * picture.Size().x / picture.Size().y));
        Cover(m_Quarter);
    }

    // An amount of 0.1 lays the copy on at 0.1 / 0.25 = 40 %; from 0.25 on it replaces the
    // picture.
    Gl::Switch(GL_BLEND, amount < OpaqueBlur);
    Gl::Bind(Gl::Unit::Screen, m_Quarter.ColorTexture());
    m_Copy.Use();
    m_Copy.Set("uColor", Vec4(std::min(amount / OpaqueBlur, 1.0f)));
    Cover(picture);
}

void EffectPainter::Cover(const Gl::Target& target) {
    target.Use();
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    // The core profile needs a vertex array bound, even though the shader reads only
    // `gl_VertexID`.
    glBindVertexArray(m_NoInputs);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    m_Count.AddCall(1);
}

} // namespace Engine
