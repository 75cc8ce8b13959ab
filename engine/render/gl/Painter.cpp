#include "engine/render/gl/Painter.h"

#include "engine/render/Camera.h"
#include "engine/window/Screen.h"

#include <algorithm>

namespace Engine {

namespace {

constexpr Color WithoutCamera{0.11f, 0.15f, 0.23f};
constexpr float SmallestRenderScale = 0.25f;
constexpr int FrugalShadowResolution = 1024;

bool IsSoftwareRenderer() {
    const std::string_view name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return name.starts_with("llvmpipe") || name.starts_with("softpipe");
}

void Clear(Color color) {
    glClearColor(color.r, color.g, color.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

} // namespace

Painter::Painter(bool live) : m_Frugal(live && IsSoftwareRenderer()) {
    glGetIntegerv(GL_MAX_SAMPLES, &m_MostSamples);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthFunc(GL_LEQUAL);
    SetUpSamplers();
}

void Painter::SetUpSamplers() {
    const auto setUp = [&](Gl::Unit unit, GLint reduction, GLint wrap) {
        const GLuint sampler = m_Samplers[static_cast<int>(unit)];
        glBindSampler(static_cast<GLuint>(unit), sampler);
        glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, reduction);
        glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, wrap);
        glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, wrap);
        return sampler;
    };
    setUp(Gl::Unit::Cover, GL_LINEAR_MIPMAP_LINEAR, GL_REPEAT);
    setUp(Gl::Unit::Screen, GL_LINEAR, GL_CLAMP_TO_EDGE);
    // A reduced copy is taken only where the full one would flicker, which keeps small text sharp.
    glSamplerParameterf(setUp(Gl::Unit::Flat, GL_LINEAR_MIPMAP_NEAREST, GL_CLAMP_TO_EDGE), GL_TEXTURE_LOD_BIAS, -0.85f);

    const GLuint shadows = setUp(Gl::Unit::Shadows, GL_LINEAR, GL_CLAMP_TO_BORDER);
    const Vec4 unshaded(1);
    glSamplerParameterfv(shadows, GL_TEXTURE_BORDER_COLOR, &unshaded.x);
    glSamplerParameteri(shadows, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
}

void Painter::Paint() {
    m_DrawCalls = 0;
    m_Textures.Tidy();
    m_Meshes.Tidy();
    m_Picture.Resize({Screen::Width(), Screen::Height()});
    const RenderSettings settings = Settings();

    if (const Camera* main = Camera::Main()) {
        PaintMain(*main, settings);
        for (const Handle<Camera>& overlay : main->Stack())
            if (overlay && overlay->IsActiveAndEnabled())
                PaintOverlay(overlay.Get(), settings);
    } else {
        m_Picture.Use();
        Clear(WithoutCamera);
    }
    PaintOverlay(nullptr, settings);
}

void Painter::Show(Rect viewport) const {
    if (viewport.x > 0) {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        Clear({0, 0, 0});
    }
    m_Picture.CopyTo(0, viewport);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

Picture Painter::Read() const {
    Picture picture(m_Picture.Size().x, m_Picture.Size().y);
    m_Picture.Use();
    glReadPixels(0, 0, picture.Width, picture.Height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
    for (Pixel& pixel : picture.Pixels)
        pixel.a = 255;
    return picture;
}

RenderSettings Painter::Settings() const {
    const RenderSettings& wanted = Quality::Settings();
    RenderSettings settings;
    settings.RenderScale = std::clamp(wanted.RenderScale, SmallestRenderScale, 1.0f);
    settings.Samples = m_Frugal ? 1 : std::clamp(wanted.Samples, 1, m_MostSamples);
    settings.ShadowResolution =
        m_Frugal ? std::min(wanted.ShadowResolution, FrugalShadowResolution) : wanted.ShadowResolution;
    settings.ShadowDistance = wanted.ShadowDistance;
    settings.SoftShadows = wanted.SoftShadows && !m_Frugal;
    return settings;
}

void Painter::PaintMain(const Camera& camera, const RenderSettings& settings) {
    m_List.Collect(&camera);
    // Flat geometry gains nothing from more samples, and its text would suffer from fewer pixels.
    const bool hasMeshes = !m_List.Opaque().empty();
    const bool reduced = hasMeshes && settings.RenderScale < 1;
    if (reduced)
        m_Reduced.Resize(Screen::Size() * settings.RenderScale);
    const Gl::Target& result = reduced ? m_Reduced : m_Picture;

    if (hasMeshes && settings.Samples > 1) {
        m_Sampled.Resize(result.Size(), settings.Samples);
        PaintList(m_Sampled, settings, camera.Background());
        m_Sampled.CopyTo(result);
    } else {
        PaintList(result, settings, camera.Background());
    }
    if (reduced)
        m_Reduced.CopyTo(m_Picture);
    m_Effects.Apply(m_List.Effect(), m_Picture);
}

void Painter::PaintOverlay(const Camera* camera, const RenderSettings& settings) {
    m_List.Collect(camera);
    m_Effects.Apply(m_List.Effect(), m_Picture);
    if (!m_List.IsEmpty())
        PaintList(m_Picture, settings, {});
}

void Painter::PaintList(const Gl::Target& target, const RenderSettings& settings, std::optional<Color> background) {
    if (m_List.GetCamera())
        m_Meshes.Begin(m_List, settings);
    target.Use();
    if (background)
        Clear(*background);

    const bool needsDepth = !m_List.Opaque().empty();
    Gl::Switch(GL_DEPTH_TEST, needsDepth);
    glDepthMask(GL_TRUE);
    if (needsDepth)
        glClear(GL_DEPTH_BUFFER_BIT);
    glDisable(GL_BLEND);
    for (MeshPainter::Items rest = m_List.Opaque(); !rest.empty();)
        rest = m_Meshes.DrawSome(rest);

    glDepthMask(GL_FALSE);
    glEnable(GL_BLEND);
    // What is laid on a surface, like water or a warning on the ground, wins over it.
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(-1, -8);
    for (MeshPainter::Items rest = m_List.Blended(); !rest.empty();) {
        if (rest.front()->Solid) {
            m_Flats.Flush();
            rest = m_Meshes.DrawSome(rest);
        } else {
            m_Flats.Add(*rest.front(), m_List.ViewProjection(), target.Size());
            rest = rest.subspan(1);
        }
    }
    m_Flats.Flush();
    glDisable(GL_POLYGON_OFFSET_FILL);
}

} // namespace Engine
