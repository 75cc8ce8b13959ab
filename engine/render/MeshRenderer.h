#pragma once

#include "engine/render/Renderer.h"

namespace Engine {

/// Draws a mesh: that of the field "Mesh", or else a "Shape" of a "Size". Without a material it is plainly lit.
///
///     "MeshRenderer": { "Shape": "RoundedBox", "Size": [1, 0.5, 2], "Color": "#4C9BE8", "CastsShadow": true }
class MeshRenderer : public Renderer {
public:
    static void Describe(TypeBuilder<MeshRenderer>& type);

    const std::shared_ptr<Mesh>& GetMesh() const;
    void SetMesh(std::shared_ptr<Mesh> mesh) { m_Mesh = std::move(mesh); }
    /// Takes the mesh's place.
    void SetShape(Primitive shape, Vec3 size = Vec3(1));

    /// Only what is opaque does. What moves shouldn't: see `DrawList::Item::IsScenery`.
    bool CastsShadow() const { return m_CastsShadow; }
    void SetCastsShadow(bool casts) { m_CastsShadow = casts; }

private:
    void Draw(DrawList& list) override;
    void DrawWith(DrawList& list, Material& material);
    void ForgetShape() { m_ShapeMesh = nullptr; }

    std::shared_ptr<Mesh> m_Mesh;
    mutable std::shared_ptr<Mesh> m_ShapeMesh;
    Primitive m_Shape = Primitive::Box;
    Vec3 m_Size{1};
    bool m_CastsShadow = true;
};

} // namespace Engine
