#pragma once

#include "engine/render/DrawList.h"
#include "engine/render/PaintCount.h"
#include "engine/render/gl/Gl.h"

namespace Engine {

/// Blurs and tints a whole picture.
class EffectPainter {
public:
    explicit EffectPainter(PaintCount& count);

    /// Costs nothing for an effect that changes nothing.
    void Apply(const ScreenEffect& effect, const Gl::Target& picture);

private:
    void Blur(float amount, const Gl::Target& picture);
    /// Draws one triangle over all of the target.
    void Cover(const Gl::Target& target);

    PaintCount& m_Count;
    Gl::Program m_Blur;
    Gl::Program m_Copy;
    Gl::Program m_Fill;
    Gl::VertexArray m_NoInputs;
    /// The picture at half and a quarter of its size, and the latter between the two directions of a blur.
    Gl::Target m_Half, m_Quarter, m_Between;
};

} // namespace Engine
