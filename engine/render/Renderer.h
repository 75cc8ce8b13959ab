#pragma once

#include "engine/render/DrawList.h"
#include "engine/scene/Component.h"

namespace Engine {

/// A component that is drawn in the world while it is enabled, by the cameras that see its object's layer.
/// Stored fields: "Color", "Materials" (or "Material" for one), "SortingOrder".
class Renderer : public Component, private Drawable {
public:
    static void Describe(TypeBuilder<Renderer>& type);

    /// Multiplies the material's colour.
    Color GetColor() const { return m_Color; }
    void SetColor(Color color) { m_Color = color; }

    /// Shared with all who use them. A mesh is drawn once with each, other renderers take the first; without any, each
    /// kind has a plain look.
    const std::vector<std::shared_ptr<Material>>& Materials() const { return m_Materials; }
    void SetMaterials(std::span<const std::shared_ptr<Material>> materials);
    /// The first, or null.
    Material* GetMaterial() const { return m_First.get(); }
    /// As the only one; null for none.
    void SetMaterial(std::shared_ptr<Material> material);

    /// Own parameters, which take the place of the materials': all that a mesh's shader reads, and "_ToonColor" on
    /// sprites, lines and particles. They cost no draw call. A new life of a pooled object begins without any.
    Parameters& Overrides();

    /// Among what isn't opaque, a higher order lies in front.
    int SortingOrder() const { return m_SortingOrder; }
    void SetSortingOrder(int order) { m_SortingOrder = order; }

protected:
    void OnEnable() override { SetShown(true); }
    void OnDisable() override { SetShown(false); }

    /// Adds itself for a camera that sees its layer.
    virtual void Draw(DrawList& list) = 0;
    /// Adds flat geometry in its colour and at its sorting order.
    void DrawFlat(DrawList& list, const Geometry& geometry, const Mat4& toWorld);
    /// The object's placement, or that turned like the camera.
    Mat4 Placement(const DrawList& list, bool faceCamera) const;

private:
    void Submit(DrawList& list) final;

    Color m_Color;
    int m_SortingOrder = 0;
    std::uint32_t m_OverridesLife = 0;
    std::vector<std::shared_ptr<Material>> m_Materials;
    std::shared_ptr<Material> m_First;
    Parameters m_Overrides;
};

} // namespace Engine
