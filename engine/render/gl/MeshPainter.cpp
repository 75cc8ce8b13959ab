/*
 * Draws batches of instanced meshes with variants of one shader, each compiled when first needed.
 * `Begin` sets the view and brings the shadow map up to date; the draws after it choose a variant
 * by the call's shading and cover, and send the call's instances. The view's number ties these
 * together: a variant whose number differs gets its uniforms set again. `Begin` must precede the
 * draws, and the caller has to put its own target in use between the two.
 */
#include "engine/render/gl/MeshPainter.h"

#include "engine/core/Assert.h"

#include <fmt/core.h>

namespace Engine {

namespace {

// The light is worked out for each vertex, which leaves a software renderer little to do for each pixel.
constexpr const char* MeshSource = R"(
#if !DEPTH_ONLY
PASSED vec4 vShade; // the colour without the sun
PASSED vec3 vSun;   // what the sun adds
PASSED vec2 vUv;
PASSED vec3 vShadowPoint;
PASSED float vFacing;
#endif

#ifdef VERTEX
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec2 aUv;
layout(location = 3) in vec4 aTint;
layout(location = 4) in mat4 iToWorld;
layout(location = 8) in vec4 iTint;
layout(location = 9) in float iPower;
layout(location = 10) in vec4 iTiling;
uniform mat4 uViewProjection, uToShadows;
uniform vec4 uEye, uToSun, uSun, uSky;
uniform float uShadowPixel;

void main() {
    vec4 world = iToWorld * vec4(aPosition, 1.0);
#if DEPTH_ONLY
    gl_Position = uToShadows * world;
#else
    gl_Position = uViewProjection * world;
    vec3 x = iToWorld[0].xyz, y = iToWorld[1].xyz, z = iToWorld[2].xyz;
    vec3 normal = normalize(mat3(cross(y, z), cross(z, x), cross(x, y)) * aNormal * dot(cross(x, y), z));
    vec4 tint = aTint * iTint;
    float flash = clamp(iPower * 0.14, 0.0, 1.0); // mild, since whoever is aimed at flashes all the time
    vFacing = dot(normal, normalize(uEye.xyz - world.xyz * uEye.w));
    vUv = aUv * iTiling.xy + iTiling.zw;
    // Lifted off its surface, so that the surface doesn't shade itself.
    vec3 lifted = world.xyz + normal * uShadowPixel * (SOFT == 1 ? 3.2 : 1.5);
    vShadowPoint = (uToShadows * vec4(lifted, 1.0)).xyz * 0.5 + 0.5;
#if LIT
    float rim = 1.0 - clamp(vFacing, 0.0, 1.0);
    vec3 shade = tint.rgb * uSky.rgb * (0.88 + 0.12 * normal.y) + rim * rim * rim * 0.08 * (1.0 - abs(normal.y));
    vSun = tint.rgb * uSun.rgb * max(dot(normal, uToSun.xyz), 0.0) * (1.0 - flash);
#else
    vec3 shade = tint.rgb;
    vSun = vec3(0.0);
#endif
    vShade = vec4(mix(shade, vec3(1.0), flash), min(tint.a, 1.0));
#endif
}
#elif DEPTH_ONLY
void main() {}
#else
uniform sampler2D uCover;
uniform sampler2DShadow uShadows;
uniform float uShadowStrength, uShadowStep, uAdditive;
out vec4 color;

float Sunlight(vec2 offset) {
    return texture(uShadows, vec3(vShadowPoint.xy + offset * uShadowStep, min(vShadowPoint.z, 1.0)));
}

void main() {
    float sun = 1.0;
#if SHADOWED && SOFT
    sun = 0.0;
    for (int i = 0; i < 9; ++i)
        sun += Sunlight(vec2(i % 3 - 1, i / 3 - 1) * 1.6) / 9.0;
#elif SHADOWED
    sun = Sunlight(vec2(0.0));
#endif
    color = vec4(vShade.rgb + vSun * mix(1.0, sun, uShadowStrength), 1.0) * vShade.a;
#if RIM
    float rim = 1.0 - clamp(vFacing, 0.0, 1.0);
    color *= min(0.12 + 1.4 * rim * rim, 1.0);
#endif
#if COVERED
    color *= texture(uCover, vUv);
#endif
    color.a *= 1.0 - uAdditive;
}
#endif
)";

} // namespace

void MeshPainter::Begin(const Outlook& outlook, const ShadowPlan& shadows) {
    ++m_View;
    m_Outlook = &outlook;
    m_Shadows = &shadows;
    // The map is compared with what it was drawn from, not with the last view, so views with equal
    // shadows share it. Without a fit the old map stays, and `Draw` leaves out the `Shadowed` bit.
    if (shadows.Fit && shadows != m_Mapped)
        DrawShadowMap();
}

void MeshPainter::Draw(const MeshBatch& batch) {
    for (const MeshCall& call : batch.Calls)
        Draw(batch, call);
}

void MeshPainter::Draw(const MeshBatch& batch, const MeshCall& call) {
    TARN_ASSERT(call.FirstInstance + call.InstanceCount <= batch.Instances.size(), call.FirstInstance);
    int features = call.Shading == Shader::Lit ? Lit : call.Shading == Shader::Rim ? Rim : 0;
    // Tested before `Covered` is added, so a lit mesh with a cover gets shadows too: with soft
    // ones its variant is 1 + 8 + 16 + 4 = 29.
    if (features == Lit && m_Shadows->Fit)
        features |= m_Shadows->Soft ? Shadowed | Soft : Shadowed;
    // Here 0 means no texture, whereas `TextureOf` would give the sheet for it.
    if (call.Cover != 0) {
        features |= Covered;
        Gl::Bind(Gl::Unit::Cover, m_Store.TextureOf(call.Cover));
    }
    // The shader's colour is already multiplied by its alpha. A 1 here turns that alpha to 0, so
    // that the blend function set by `Painter` adds the colour and keeps all of what lies below.
    // It changes from call to call, so it can't be among the uniforms that `Use` sets once for a
    // view.
    Use(features).Set("uAdditive", call.Additive ? 1.0f : 0.0f);
    glFrontFace(call.Mirrored ? GL_CW : GL_CCW); // the picture is upside down
    DrawInstances(batch, call);
}

void MeshPainter::DrawShadowMap() {
    const int resolution = m_Shadows->Resolution;
    glBindFramebuffer(GL_FRAMEBUFFER, m_ShadowTarget);
    // Lit calls read the map from this unit in later views too, when `Begin` finds the map up to
    // date and doesn't come here. So the unit must keep it.
    Gl::Bind(Gl::Unit::Shadows, m_ShadowMap);
    // A new resolution needs new storage. The target has no colour, so its draw and read buffers
    // are turned off.
    if (m_Mapped.Resolution != resolution) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, resolution, resolution, 0, GL_DEPTH_COMPONENT,
                     GL_UNSIGNED_SHORT, nullptr);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, m_ShadowMap, 0);
        glDrawBuffer(GL_NONE);
        glReadBuffer(GL_NONE);
    }
    m_Mapped = *m_Shadows;
    glViewport(0, 0, resolution, resolution);
    glEnable(GL_DEPTH_TEST);
    // `glClear` leaves the depths alone while their mask is off, as `Painter::PaintView` sets it
    // for blending.
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_POLYGON_OFFSET_FILL);
    // Moves the stored depths away from the light, so that surfaces don't shade themselves.
    glPolygonOffset(1, 4);
    Use(DepthOnly);
    for (const MeshCall& call : m_Mapped.Casters.Calls) {
        // The reverse of the winding in `Draw`, whose picture is upside down.
        glFrontFace(call.Mirrored ? GL_CCW : GL_CW);
        DrawInstances(m_Mapped.Casters, call);
    }
    glDisable(GL_POLYGON_OFFSET_FILL);
}

const Gl::Program& MeshPainter::Use(int features) {
    Variant& variant = m_Variants[features];
    if (!variant.Program) {
        std::string defines;
        int bit = 0;
        // The names must stand in the order of the bits in `Feature`. Each is defined, be it as 0,
        // because the shader tests their values: 9 gives 1 for LIT and SHADOWED, and 0 for the
        // others.
        for (const char* name : {"LIT", "RIM", "COVERED", "SHADOWED", "SOFT", "DEPTH_ONLY"})
            defines += fmt::format("#define {0} {1}\n", name, features >> bit++ & 1);
        variant.Program.emplace(MeshSource, defines);
    }
    const Gl::Program& program = *variant.Program;
    program.Use();
    // A program keeps its uniforms, so once for each `Begin` is enough. `m_View` is at least 1
    // after the first `Begin`, so a new variant, which starts at 0, gets them too.
    if (std::exchange(variant.View, m_View) == m_View)
        return program;

    const Lighting& light = m_Outlook->Light;
    program.Set("uViewProjection", m_Outlook->ViewProjection);
    program.Set("uEye", m_Outlook->Eye);
    program.Set("uToSun", Vec4(-Normalized(light.Direction), 0));
    program.Set("uSun", light.Sun);
    program.Set("uSky", light.Sky);
    // Without a fit these may hold old values, which don't show: no variant drawn then is
    // `Shadowed`, so the shader's `sun` stays 1 whatever the strength.
    if (const std::optional<ShadowFit>& fit = m_Shadows->Fit) {
        program.Set("uToShadows", fit->ViewProjection);
        program.Set("uShadowPixel", fit->PixelSize);
        program.Set("uShadowStep", 1.0f / m_Shadows->Resolution);
        program.Set("uShadowStrength", light.ShadowStrength);
    }
    return program;
}

void MeshPainter::DrawInstances(const MeshBatch& batch, const MeshCall& call) {
    const Store::Solid& solid = m_Store.SolidOf(call.Solid);
    // Holds just this call's instances, from the buffer's start, where the layouts of all solids
    // look for them. That is why the draw below passes a count but no first instance.
    Gl::Fill(GL_ARRAY_BUFFER, m_Store.InstanceBuffer(),
             std::span(batch.Instances).subspan(call.FirstInstance, call.InstanceCount), GL_STREAM_DRAW);
    glBindVertexArray(solid.Layout);
    glEnable(GL_CULL_FACE);
    const auto count = static_cast<GLsizei>(call.InstanceCount);
    glDrawElementsInstanced(GL_TRIANGLES, solid.IndexCount, GL_UNSIGNED_INT, nullptr, count);
    m_Count.AddCall(solid.IndexCount / 3 * count);
}

} // namespace Engine
