/*
 * Holds what all renderers share: colour, materials, sorting order and own parameters. For each
 * draw list, `Submit` first tests the object's layer and then calls the derived class's `Draw`,
 * which can use `Placement` and `DrawFlat` to add its geometry.
 */
#include "engine/render/Renderer.h"

#include "engine/core/Describe.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

#include <glm/ext/matrix_transform.hpp>

namespace Engine {

void Renderer::Describe(TypeBuilder<Renderer>& type) {
    type.Base<Component>()
        .Field("Color", &Renderer::m_Color)
        .Field("Material", &Renderer::m_First, &Renderer::SetMaterial)
        .Field("Materials", &Renderer::m_Materials, &Renderer::SetMaterials)
        .Field("SortingOrder", &Renderer::m_SortingOrder)
        .Method("SetFloat",
                [](Renderer& self, std::string_view name, float value) { self.Overrides().SetFloat(name, value); })
        .Method("SetVector",
                [](Renderer& self, std::string_view name, Vec4 value) { self.Overrides().SetVector(name, value); })
        .Method("SetColor",
                [](Renderer& self, std::string_view name, Color value) { self.Overrides().SetColor(name, value); });
}

void Renderer::SetMaterials(std::span<const std::shared_ptr<Material>> materials) {
    // Copied forwards, so that they may be a part of its own.
    m_Materials.resize(std::max(m_Materials.size(), materials.size()));
    for (std::size_t i = 0; i < materials.size(); ++i)
        m_Materials[i] = materials[i];
    // Shrinks only after the copying: given the last two of its own four materials, it moves them
    // to the front before the rest is cut off.
    m_Materials.resize(materials.size());
    m_First = m_Materials.empty() ? nullptr : m_Materials.front();
}

void Renderer::SetMaterial(std::shared_ptr<Material> material) {
    // Null makes an empty span, so the list never holds a lone null from here.
    SetMaterials({&material, material ? 1u : 0u});
}

Parameters& Renderer::Overrides() {
    // Stores the present life while comparing the former one, so the parameters are cleared once,
    // at the first use in a new life.
    if (std::exchange(m_OverridesLife, Life()) != Life())
        m_Overrides.Clear();
    return m_Overrides;
}

void Renderer::DrawFlat(DrawList& list, const Geometry& geometry, const Mat4& toWorld) {
    list.Add(geometry, toWorld, m_SortingOrder, m_Color * Overrides().GetColor(ShaderNames::Get().ToonColor));
}

Mat4 Renderer::Placement(const DrawList& list, bool faceCamera) const {
    const Transform& transform = GetTransform();
    if (!faceCamera)
        return transform.LocalToWorld();
    // Takes the camera's rotation instead of the object's own, but keeps the object's scale; its
    // position follows as the last column.
    Mat4 placement = glm::scale(glm::mat4_cast(list.GetCamera()->GetTransform().Rotation()), transform.WorldScale());
    placement[3] = transform.LocalToWorld()[3];
    return placement;
}

void Renderer::Submit(DrawList& list) {
    if (list.Sees(GetObject().Layer()))
        Draw(list);
}

} // namespace Engine
