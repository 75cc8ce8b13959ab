/*
 * Paints a frame's plan into a picture that is kept for `Show` and `Read`. The main view comes
 * first, on the kept ground or the plain background, and may take a detour through targets with
 * more samples or fewer pixels. Each overlay then goes straight onto the picture, after its effect
 * has been applied to what is there. The picture is held upside down, so both ways out turn it
 * over. A plan needs at least one view, since the first is taken as the main one.
 */
#include "engine/render/gl/Painter.h"

#include "engine/core/Assert.h"

#include <algorithm>
#include <malloc.h>

namespace Engine {

namespace {

/// A software renderer takes and frees megabytes in each frame. Given back to the system, they would have to be faulted
/// in again each time, which is a tenth of a crowded frame's cost.
void KeepFreedMemory() {
    constexpr int Megabyte = 1 << 20;
    // Smaller blocks than 8 MB now come from the heap instead of mappings of their own, and the
    // heap's free end is returned only when it exceeds 32 MB.
    mallopt(M_MMAP_THRESHOLD, 8 * Megabyte);
    mallopt(M_TRIM_THRESHOLD, 32 * Megabyte);
}

} // namespace

Painter::Painter() {
    glGetIntegerv(GL_MAX_SAMPLES, &m_MostSamples);
    // For colours already multiplied by their alpha.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDepthFunc(GL_LEQUAL);
    SetUpSamplers();
    if (Gl::IsSoftware())
        KeepFreedMemory();
}

void Painter::SetUpSamplers() {
    const auto setUp = [&](Gl::Unit unit, GLint reduction, GLint wrap) {
        const GLuint sampler = m_Samplers[static_cast<int>(unit)];
        // A sampler bound to a unit overrides the filters and wrapping of the texture there, so
        // the textures need no such settings themselves.
        glBindSampler(static_cast<GLuint>(unit), sampler);
        glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, reduction);
        glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, wrap);
        glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, wrap);
        return sampler;
    };
    setUp(Gl::Unit::Cover, GL_LINEAR_MIPMAP_LINEAR, GL_REPEAT);
    setUp(Gl::Unit::Screen, GL_LINEAR, GL_CLAMP_TO_EDGE);
    setUp(Gl::Unit::Flat, GL_LINEAR, GL_CLAMP_TO_EDGE);
    glSamplerParameteri(setUp(Gl::Unit::Unfiltered, GL_NEAREST, GL_CLAMP_TO_EDGE), GL_TEXTURE_MAG_FILTER, GL_NEAREST);

    const GLuint shadows = setUp(Gl::Unit::Shadows, GL_LINEAR, GL_CLAMP_TO_BORDER);
    // Outside the map the depth reads as 1, the farthest. The mesh shader clamps its own depth to
    // 1, so nothing out there is in shadow.
    const Vec4 unshaded(1);
    glSamplerParameterfv(shadows, GL_TEXTURE_BORDER_COLOR, &unshaded.x);
    glSamplerParameteri(shadows, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
}

PaintCount Painter::Paint(const FramePlan& plan) {
    // Reset in place, because the painters hold references to it.
    m_Count = {};
    m_Picture.Resize(plan.Size);
    PaintMain(plan);
    for (const ViewPlan& overlay : std::span(plan.Views).subspan(1)) {
        m_Effects.Apply(overlay.Effect, m_Picture);
        PaintView(overlay, m_Picture, /*hasDepth=*/false);
    }
    return m_Count;
}

void Painter::Show(Rect viewport) const {
    if (viewport.x > 0) {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        Gl::Clear({0, 0, 0});
    }
    // The negative height turns the picture over: with y 0 and a height of 720 it runs from 720
    // down to 0.
    m_Picture.CopyTo(0, {viewport.x, viewport.y + viewport.height, viewport.width, -viewport.height});
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

Picture Painter::Read() const {
    Picture picture(m_Picture.Size().x, m_Picture.Size().y);
    m_Picture.Use();
    glReadPixels(0, 0, picture.Width, picture.Height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
    for (Pixel& pixel : picture.Pixels)
        pixel.a = 255;
    // Swaps the rows from the outside in. Of 5 rows, 0 changes with 4 and 1 with 3, while the
    // middle one stays.
    for (int y = 0; y < picture.Height / 2; ++y)
        std::swap_ranges(&picture.At(0, y), &picture.At(0, y) + picture.Width, &picture.At(0, picture.Height - 1 - y));
    return picture;
}

void Painter::PaintMain(const FramePlan& plan) {
    const bool reduced = plan.MainSize != plan.Size;
    if (reduced)
        m_Reduced.Resize(plan.MainSize);
    const Gl::Target& result = reduced ? m_Reduced : m_Picture;
    const int samples = std::min(plan.Samples, m_MostSamples);
    if (samples > 1)
        m_Sampled.Resize(plan.MainSize, samples);
    // With a size of 1920x1080, a main size of 960x540 and 4 samples, the view goes from
    // `m_Sampled` to `m_Reduced` to `m_Picture`. The samples are merged first, at equal size,
    // because OpenGL can't scale a multisampled picture while copying it.
    const Gl::Target& target = samples > 1 ? m_Sampled : result;

    const bool hasGround = plan.Ground.Size.x > 0;
    if (hasGround) {
        m_Ground.CopyTo(target, plan);
    } else {
        target.Use();
        Gl::Clear(plan.Background);
    }
    PaintView(plan.Views.front(), target, hasGround);

    if (samples > 1)
        m_Sampled.CopyTo(result);
    if (reduced)
        m_Reduced.CopyTo(m_Picture);
    m_Effects.Apply(plan.Views.front().Effect, m_Picture);
}

void Painter::PaintView(const ViewPlan& view, const Gl::Target& target, bool hasDepth) {
    if (view.IsEmpty())
        return;
    // Before `Use`, since it may bind the shadow map's target.
    m_Meshes.Begin(view.Seen, view.Shadows);
    target.Use();
    Gl::BeginOpaque();
    // With nothing opaque to hide behind, the test is turned off, which spares clearing the depths
    // that are left from earlier.
    if (!hasDepth && view.Opaque.Calls.empty())
        glDisable(GL_DEPTH_TEST);
    else if (!hasDepth)
        glClear(GL_DEPTH_BUFFER_BIT);
    m_Meshes.Draw(view.Opaque);

    // From here on depths are tested but not written, so blended things don't hide each other and
    // their order decides.
    glDepthMask(GL_FALSE);
    glEnable(GL_BLEND);
    // What is laid on a surface, like water or a warning on the ground, wins over it.
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(-1, -8);
    std::size_t meshCalls = 0;
    // Keeps blended meshes and flats in their common order. If the flats' `MeshCallsBefore` are 2,
    // 2 and 5 among 6 meshes, it draws two meshes, two flats, three meshes, a flat and the last
    // mesh. The numbers must not fall from one flat to the next.
    const auto drawMeshesUpTo = [&](std::size_t end) {
        TARN_ASSERT(meshCalls <= end && end <= view.Blended.Calls.size(), end);
        for (; meshCalls < end; ++meshCalls)
            m_Meshes.Draw(view.Blended, view.Blended.Calls[meshCalls]);
    };
    m_Flats.Begin(view.Flats);
    for (const FlatCall& call : view.Flats.Calls) {
        TARN_ASSERT(call.FirstIndex + call.IndexCount <= view.Flats.Indices.size(), call.FirstIndex, call.IndexCount);
        drawMeshesUpTo(call.MeshCallsBefore);
        m_Flats.Draw(call);
    }
    drawMeshesUpTo(view.Blended.Calls.size());
    glDisable(GL_POLYGON_OFFSET_FILL);
}

} // namespace Engine
