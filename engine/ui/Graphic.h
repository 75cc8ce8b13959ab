#pragma once

#include "engine/render/Geometry.h"
#include "engine/ui/UIComponent.h"

namespace Engine {

/// The triangles of one graphic, in its own space.
struct UIMesh {
    void Clear();
    void AddVertex(Vec2 position, Color color, Vec2 uv = Vec2(0)) {
        Vertices.push_back({Vec3(position, 0), color, uv});
    }
    void AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) { Indices.insert(Indices.end(), {a, b, c}); }
    void AddRect(const Rect& rect, Color color, const Rect& uv = {0, 0, 1, 1});

    std::vector<Vertex> Vertices;
    std::vector<std::uint32_t> Indices;
};

/// What an element of a canvas looks like, and where touches meet it; one to an object. By itself a plain rectangle:
/// a subclass overrides `BuildMesh`, and calls `MarkChanged` when that would give something else.
class Graphic : public UIComponent {
public:
    static void Describe(TypeBuilder<Graphic>& type);

    Color GetColor() const { return m_Color; }
    void SetColor(Color color);
    float Alpha() const { return m_Color.a; }
    void SetAlpha(float alpha) { SetColor({m_Color.r, m_Color.g, m_Color.b, alpha}); }
    /// Multiplies the colour: how a control shows its state.
    Color Tint() const { return m_Tint; }
    void SetTint(Color tint);

    /// Shared with all who use it; null for the plain look.
    const std::shared_ptr<Material>& GetMaterial() const { return m_Material; }
    void SetMaterial(std::shared_ptr<Material> material);

    /// Whether touches inside its rectangle hit it, however clear it is.
    bool CatchesRays() const { return m_CatchesRays; }
    void SetCatchesRays(bool catches) { m_CatchesRays = catches; }

    /// Built again only after a change.
    const UIMesh& GetMesh();
    /// Has it built and drawn anew.
    void MarkChanged();

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnRectChanged() override { MarkChanged(); }

    /// `mesh` is empty.
    virtual void BuildMesh(UIMesh& mesh);
    virtual Texture* GetTexture() const { return nullptr; }
    /// Adds it to its canvas's geometry, multiplied by `tint`.
    virtual void Draw(Geometry& geometry, Color tint);
    /// A rectangle of its own space that holds all it draws.
    virtual Rect Reach();

private:
    friend class Canvas;

    void OnTransformChanged() override { m_PlacedIn = nullptr; }
    /// Takes a new stamp.
    void Restamp();
    /// Brings `m_ToCanvas` and `m_Bounds` up to date.
    void PlaceIn(const Transform& rootCanvas);

    Color m_Color;
    Color m_Tint;
    std::shared_ptr<Material> m_Material;
    bool m_CatchesRays = true;

    bool m_IsWatching = false;
    bool m_MeshIsBuilt = false;
    UIMesh m_Mesh;
    /// Differs for every graphic and after every change of its look or place, so a canvas can tell what it has drawn.
    std::uint64_t m_Stamp = 0;
    /// The root canvas that the two below are valid for; null after a change.
    const Transform* m_PlacedIn = nullptr;
    Mat4 m_ToCanvas;
    Rect m_Bounds;
};

} // namespace Engine
