#pragma once

#include "engine/render/gl/EffectPainter.h"
#include "engine/render/gl/FlatPainter.h"
#include "engine/render/gl/MeshPainter.h"

namespace Engine {

/// Draws the scene with OpenGL: the main camera, the overlays of its stack, then the screen's own canvases. The
/// `Display` owns it.
class Painter {
public:
    /// For a `live` picture on a software renderer, it leaves out the costliest settings of the quality level.
    explicit Painter(bool live);

    /// Draws a picture of the screen's size, and keeps it.
    void Paint();
    /// Copies the picture to that part of the window, with black round it.
    void Show(Rect viewport) const;
    Picture Read() const;
    int DrawCalls() const { return m_DrawCalls; }

private:
    void SetUpSamplers();
    RenderSettings Settings() const;
    void PaintMain(const Camera& camera, const RenderSettings& settings);
    /// A null camera is the screen itself.
    void PaintOverlay(const Camera* camera, const RenderSettings& settings);
    /// Draws the collected list; without a background, over what the target shows.
    void PaintList(const Gl::Target& target, const RenderSettings& settings, std::optional<Color> background);

    bool m_Frugal = false;
    int m_MostSamples = 1;
    int m_DrawCalls = 0;
    std::array<Gl::Sampler, 4> m_Samplers;
    TextureStore m_Textures;
    FlatPainter m_Flats{m_Textures, m_DrawCalls};
    MeshPainter m_Meshes{m_Textures, m_DrawCalls};
    EffectPainter m_Effects{m_DrawCalls};
    DrawList m_List;
    /// The picture; and the main camera's way to it when it has more samples, or fewer pixels.
    Gl::Target m_Picture, m_Sampled, m_Reduced;
};

} // namespace Engine
