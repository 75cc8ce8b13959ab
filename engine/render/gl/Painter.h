#pragma once

#include "engine/render/gl/EffectPainter.h"
#include "engine/render/gl/FlatPainter.h"
#include "engine/render/gl/KeptGround.h"

namespace Engine {

/// Draws plans with OpenGL. It lives on the `PaintThread`, and knows nothing of the scene.
class Painter {
public:
    Painter();

    void Take(const Supplies& supplies) { m_Store.Take(supplies); }
    /// Draws the picture, and keeps it.
    PaintCount Paint(const FramePlan& plan);
    /// Copies the picture to that part of the window, with black round it.
    void Show(Rect viewport) const;
    Picture Read() const;

private:
    void SetUpSamplers();
    void PaintMain(const FramePlan& plan);
    /// Over what the target shows; with `hasDepth`, also behind what its depths hold.
    void PaintView(const ViewPlan& view, const Gl::Target& target, bool hasDepth);

    int m_MostSamples = 1;
    PaintCount m_Count;
    std::array<Gl::Sampler, static_cast<int>(Gl::Unit::Count)> m_Samplers;
    Store m_Store;
    FlatPainter m_Flats{m_Store, m_Count};
    MeshPainter m_Meshes{m_Store, m_Count};
    KeptGround m_Ground{m_Meshes};
    EffectPainter m_Effects{m_Count};
    /// The picture; and the main camera's way to it when it has more samples, or fewer pixels.
    Gl::Target m_Picture, m_Sampled, m_Reduced;
};

} // namespace Engine
