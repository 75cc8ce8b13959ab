/*
 * Puts a mesh into the draw list once for each material, with the values that apply to this
 * renderer. The mesh is the assigned one or else the shared one of the shape and size, fetched
 * when first needed; `DrawWith` merges the renderer's overrides with the material.
 */
#include "engine/render/MeshRenderer.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/scene/Transform.h"

namespace Engine {

void MeshRenderer::Describe(TypeBuilder<MeshRenderer>& type) {
    type.Base<Renderer>()
        .Field("Mesh", &MeshRenderer::m_Mesh)
        .Field("Shape", &MeshRenderer::m_Shape, &MeshRenderer::ForgetShape)
        .Field("Size", &MeshRenderer::m_Size, &MeshRenderer::ForgetShape)
        .Field("CastsShadow", &MeshRenderer::m_CastsShadow);
}

const std::shared_ptr<Mesh>& MeshRenderer::GetMesh() const {
    if (m_Mesh)
        return m_Mesh;
    return m_ShapeMesh ? m_ShapeMesh : m_ShapeMesh = Mesh::Of(m_Shape, m_Size);
}

void MeshRenderer::SetShape(Primitive shape, Vec3 size) {
    // The assigned mesh has to go, since `GetMesh` prefers it to the shape.
    m_Mesh = nullptr;
    m_Shape = shape;
    m_Size = size;
    ForgetShape();
}

void MeshRenderer::Draw(DrawList& list) {
    // Stands in for a null entry and for an empty list, so that the mesh is still drawn.
    Material& plain = Immortal<Material>();
    if (Materials().empty())
        DrawWith(list, plain);
    for (const std::shared_ptr<Material>& material : Materials())
        DrawWith(list, material ? *material : plain);
}

void MeshRenderer::DrawWith(DrawList& list, Material& material) {
    const ShaderNames& names = ShaderNames::Get();
    const Parameters& own = Overrides();
    // Chosen for each name by itself: an override of `Power` leaves the material's `Color` in
    // force.
    const auto holderOf = [&](ParameterName name) -> const Parameters& { return own.Has(name) ? own : material; };
    DrawList::Instance instance{GetTransform().LocalToWorld(),
                                GetColor() * holderOf(names.Color).GetColor(names.Color) *
                                    holderOf(names.ToonColor).GetColor(names.ToonColor),
                                holderOf(names.Power).GetFloat(names.Power)};
    if (material.GetTexture())
        instance.Tiling = {Vec2(holderOf(names.Tiling).GetVector(names.Tiling, Vec4(1))),
                           Vec2(holderOf(names.Offset).GetVector(names.Offset))};
    list.Add(*GetMesh(), material, instance, SortingOrder(), m_CastsShadow);
}

} // namespace Engine
