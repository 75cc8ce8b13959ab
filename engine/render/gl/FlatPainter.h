#pragma once

#include "engine/render/PaintCount.h"
#include "engine/render/gl/Store.h"

namespace Engine {

/// Draws flat geometry.
class FlatPainter {
public:
    FlatPainter(const Store& store, PaintCount& count);

    /// Takes the triangles that the next calls name.
    void Begin(const FlatBatch& batch);
    /// Into the target in use.
    void Draw(const FlatCall& call);

private:
    const Store& m_Store;
    PaintCount& m_Count;
    Gl::Program m_Plain;
    Gl::Program m_Masked;
    Gl::Program m_Unfiltered;
    Gl::VertexArray m_Layout;
    Gl::Buffer m_VertexBuffer;
    Gl::Buffer m_IndexBuffer;
};

} // namespace Engine
