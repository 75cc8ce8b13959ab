#include "engine/render/gl/MeshPainter.h"

#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"

#include <fmt/core.h>

#include <algorithm>

namespace Engine {

namespace {

constexpr int SmallestShadowMap = 256;
constexpr int LargestShadowMap = 4096;

// The light is worked out for each vertex, which leaves a software renderer little to do for each pixel.
constexpr const char* Source = R"(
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
    float flash = clamp(iPower * 0.4, 0.0, 1.0);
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

bool IsMirrored(const DrawList::Item& item) {
    return glm::determinant(glm::mat3(item.Placed.ToWorld)) < 0;
}

} // namespace

MeshPainter::MeshPainter(TextureStore& textures, int& drawCalls) : m_Textures(textures), m_DrawCalls(drawCalls) {}

void MeshPainter::Begin(const DrawList& list, const RenderSettings& settings) {
    ++m_View;
    const Transform& eye = list.GetCamera()->GetTransform();
    m_Eye = list.GetCamera()->Orthographic() ? Vec4(-eye.Forward(), 0) : Vec4(eye.Position(), 1);
    m_ViewProjection = list.ViewProjection();
    m_Lighting = Light::Current();
    m_SoftShadows = settings.SoftShadows;
    m_Shadows.reset();
    if (settings.ShadowResolution <= 0 || m_Lighting.ShadowStrength <= 0)
        return;
    const int resolution = std::clamp(settings.ShadowResolution, SmallestShadowMap, LargestShadowMap);
    m_Shadows = ShadowFit::For(list, m_Lighting.Direction, settings.ShadowDistance, resolution);
    if (m_Shadows)
        DrawShadowMap(list.ShadowCasters(), resolution);
}

MeshPainter::Items MeshPainter::DrawSome(Items items) {
    const Material& material = *items.front()->Look;
    int features = material.GetShader() == Shader::Lit ? Lit : material.GetShader() == Shader::Rim ? Rim : 0;
    if (features == Lit && m_Shadows)
        features |= m_SoftShadows ? Shadowed | Soft : Shadowed;
    if (material.GetTexture()) {
        features |= Covered;
        Gl::Bind(Gl::Unit::Cover, m_Textures.Single(*material.GetTexture()));
    }
    Use(features).Set("uAdditive", material.GetBlend() == Blend::Additive ? 1.0f : 0.0f);
    return DrawInstances(items, false);
}

void MeshPainter::Tidy() {
    std::erase_if(m_Meshes, [](const auto& entry) { return !entry.second.Source; });
}

void MeshPainter::DrawShadowMap(Items casters, int resolution) {
    glBindFramebuffer(GL_FRAMEBUFFER, m_ShadowTarget);
    Gl::Bind(Gl::Unit::Shadows, m_ShadowMap);
    if (std::exchange(m_ShadowResolution, resolution) != resolution) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, resolution, resolution, 0, GL_DEPTH_COMPONENT,
                     GL_UNSIGNED_SHORT, nullptr);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, m_ShadowMap, 0);
        glDrawBuffer(GL_NONE);
        glReadBuffer(GL_NONE);
    }
    glViewport(0, 0, resolution, resolution);
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1, 4);
    Use(DepthOnly);
    while (!casters.empty())
        casters = DrawInstances(casters, true);
    glDisable(GL_POLYGON_OFFSET_FILL);
}

const Gl::Program& MeshPainter::Use(int features) {
    Variant& variant = m_Variants[features];
    if (!variant.Program) {
        std::string defines;
        int bit = 0;
        for (const char* name : {"LIT", "RIM", "COVERED", "SHADOWED", "SOFT", "DEPTH_ONLY"})
            defines += fmt::format("#define {0} {1}\n", name, features >> bit++ & 1);
        variant.Program.emplace(Source, defines);
    }
    const Gl::Program& program = *variant.Program;
    program.Use();
    if (std::exchange(variant.View, m_View) == m_View)
        return program;

    program.Set("uViewProjection", m_ViewProjection);
    program.Set("uEye", m_Eye);
    program.Set("uToSun", Vec4(-Normalized(m_Lighting.Direction), 0));
    program.Set("uSun", m_Lighting.Sun);
    program.Set("uSky", m_Lighting.Sky);
    if (m_Shadows) {
        program.Set("uToShadows", m_Shadows->ViewProjection);
        program.Set("uShadowPixel", m_Shadows->PixelSize);
        program.Set("uShadowStep", 1.0f / m_ShadowResolution);
        program.Set("uShadowStrength", m_Lighting.ShadowStrength);
    }
    return program;
}

void MeshPainter::Bind(Mesh& mesh) {
    const auto [entry, isNew] = m_Meshes.try_emplace(Handle(&mesh).Id());
    StoredMesh& stored = entry->second;
    glBindVertexArray(stored.Layout);
    if (!isNew && stored.Version == mesh.Version())
        return;
    stored.Source = &mesh;
    stored.Version = mesh.Version();

    Gl::Fill(GL_ELEMENT_ARRAY_BUFFER, stored.Indices, mesh.Indices(), GL_STATIC_DRAW);
    Gl::Fill(GL_ARRAY_BUFFER, stored.Vertices, mesh.Vertices(), GL_STATIC_DRAW);
    Gl::Attribute(0, 3, GL_FLOAT, sizeof(MeshVertex), offsetof(MeshVertex, Position));
    Gl::Attribute(1, 3, GL_FLOAT, sizeof(MeshVertex), offsetof(MeshVertex, Normal));
    Gl::Attribute(2, 2, GL_FLOAT, sizeof(MeshVertex), offsetof(MeshVertex, Uv));
    Gl::Attribute(3, 4, GL_UNSIGNED_BYTE, sizeof(MeshVertex), offsetof(MeshVertex, Tint));

    using Instance = DrawList::Instance;
    glBindBuffer(GL_ARRAY_BUFFER, m_InstanceBuffer);
    for (GLuint column = 0; column < 4; ++column)
        Gl::Attribute(4 + column, 4, GL_FLOAT, sizeof(Instance), offsetof(Instance, ToWorld) + column * sizeof(Vec4),
                      true);
    Gl::Attribute(8, 4, GL_FLOAT, sizeof(Instance), offsetof(Instance, Tint), true);
    Gl::Attribute(9, 1, GL_FLOAT, sizeof(Instance), offsetof(Instance, Power), true);
    Gl::Attribute(10, 4, GL_FLOAT, sizeof(Instance), offsetof(Instance, Tiling), true);
}

MeshPainter::Items MeshPainter::DrawInstances(Items items, bool anyMaterial) {
    const DrawList::Item& first = *items.front();
    const bool mirrored = IsMirrored(first);
    m_Instances.clear();
    for (const DrawList::Item* item : items) {
        if (item->Solid != first.Solid || (item->Look != first.Look && !anyMaterial) || IsMirrored(*item) != mirrored)
            break;
        m_Instances.push_back(item->Placed);
    }

    Gl::Fill<DrawList::Instance>(GL_ARRAY_BUFFER, m_InstanceBuffer, m_Instances, GL_STREAM_DRAW);
    Bind(*first.Solid);
    glEnable(GL_CULL_FACE);
    glFrontFace(mirrored ? GL_CCW : GL_CW);
    glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(first.Solid->Indices().size()), GL_UNSIGNED_INT, nullptr,
                            static_cast<GLsizei>(m_Instances.size()));
    ++m_DrawCalls;
    return items.subspan(m_Instances.size());
}

} // namespace Engine
