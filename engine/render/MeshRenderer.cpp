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
    m_Mesh = nullptr;
    m_Shape = shape;
    m_Size = size;
    ForgetShape();
}

void MeshRenderer::Draw(DrawList& list) {
    Material& plain = Immortal<Material>();
    if (Materials().empty())
        DrawWith(list, plain);
    for (const std::shared_ptr<Material>& material : Materials())
        DrawWith(list, material ? *material : plain);
}

void MeshRenderer::DrawWith(DrawList& list, Material& material) {
    const ShaderNames& names = ShaderNames::Get();
    const Parameters& own = Overrides();
    const Color tint =
        GetColor() * material.GetColor(names.Color) * own.GetColor(names.ToonColor, material.GetColor(names.ToonColor));
    const float power = own.GetFloat(names.Power, material.GetFloat(names.Power));
    list.Add(*GetMesh(), material, {GetTransform().LocalToWorld(), tint, power}, SortingOrder(), m_CastsShadow);
}

} // namespace Engine
