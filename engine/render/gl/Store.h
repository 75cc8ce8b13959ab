#pragma once

#include "engine/render/gl/Gl.h"
#include "engine/render/plan/FramePlan.h"

#include <unordered_map>

namespace Engine {

/// The meshes and textures as OpenGL holds them.
class Store {
public:
    struct Solid {
        /// Inputs 0 to 3 are the vertices' members; 4 to 10 those of the instances in `InstanceBuffer`.
        Gl::VertexArray Layout;
        Gl::Buffer Vertices, Indices;
        GLsizei IndexCount = 0;
    };

    void Take(const Supplies& supplies);

    /// The sheet for 0.
    GLuint TextureOf(SupplyId id) const { return id == 0 ? m_Sheet : m_Textures.at(id); }
    const Solid& SolidOf(SupplyId id) const { return m_Solids.at(id); }
    GLuint InstanceBuffer() const { return m_InstanceBuffer; }

private:
    void Take(const Supplies::Sheet& sheet);
    void Take(const Supplies::SheetPiece& piece);
    void Take(const Supplies::SingleTexture& texture);
    void Take(const Supplies::Solid& mesh);
    void Take(const Supplies::Gone& gone);

    Gl::Texture m_Sheet;
    Gl::Buffer m_InstanceBuffer;
    std::unordered_map<SupplyId, Gl::Texture> m_Textures;
    std::unordered_map<SupplyId, Solid> m_Solids;
};

} // namespace Engine
