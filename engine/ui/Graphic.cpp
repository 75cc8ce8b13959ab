/*
 * Keeps the mesh, look and place of a canvas element, and redoes only what a change has made
 * stale. The mesh is rebuilt on demand, the place is found again for a given root canvas, and a
 * fresh stamp marks a visible change.
 */
#include "engine/ui/Graphic.h"

#include "engine/core/Describe.h"

namespace Engine {

void UIMesh::Clear() {
    Vertices.clear();
    Indices.clear();
}

// Four corners from the bottom left by way of the top left, and two triangles that share a
// diagonal. Indices count from the vertices already there, so rectangles can follow one another.
void UIMesh::AddRect(const Rect& rect, Color color, const Rect& uv) {
    const auto first = static_cast<std::uint32_t>(Vertices.size());
    for (const Vec2& share : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)})
        AddVertex(rect.Min() + share * rect.Size(), color, uv.Min() + share * uv.Size());
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first + 2, first + 3, first);
}

void Graphic::Describe(TypeBuilder<Graphic>& type) {
    type.Base<UIComponent>()
        .Field("Color", &Graphic::m_Color, &Graphic::SetColor)
        .Field("Material", &Graphic::m_Material, &Graphic::SetMaterial)
        .Field("CatchesRays", &Graphic::m_CatchesRays)
        .Property("Alpha", &Graphic::Alpha, &Graphic::SetAlpha)
        .Method("MarkChanged", &Graphic::MarkChanged);
}

void Graphic::SetColor(Color color) {
    if (std::exchange(m_Color, color) == color)
        return;
    m_MeshIsBuilt = false;
    Restamp();
}

// Keeps the mesh, as the tint isn't part of its vertices but is passed to `Draw`.
void Graphic::SetTint(Color tint) {
    if (std::exchange(m_Tint, tint) != tint)
        Restamp();
}

void Graphic::SetMaterial(std::shared_ptr<Material> material) {
    m_Material = std::move(material);
    Restamp();
}

const UIMesh& Graphic::GetMesh() {
    // Marked as built beforehand, so a `MarkChanged` from within `BuildMesh` still leads to
    // another build.
    if (!std::exchange(m_MeshIsBuilt, true)) {
        m_Mesh.Clear();
        BuildMesh(m_Mesh);
    }
    return m_Mesh;
}

void Graphic::MarkChanged() {
    m_MeshIsBuilt = false;
    m_PlacedIn = nullptr;
    Restamp();
}

void Graphic::Restamp() {
    static std::uint64_t lastStamp = 0;
    m_Stamp = ++lastStamp;
}

void Graphic::PlaceIn(const Transform& rootCanvas) {
    if (std::exchange(m_PlacedIn, &rootCanvas) == &rootCanvas)
        return;
    const RectTransform& rect = GetRectTransform();
    rect.LocalToWorld(); // read, so that the next movement is told
    const Mat4 toCanvas = rect.ToSpaceOf(rootCanvas);
    if (std::exchange(m_ToCanvas, toCanvas) != toCanvas)
        Restamp();
    // Done even when the matrix is the same, because `MarkChanged` also leads here and the reach
    // may have changed.
    m_Bounds = RectTransform::Enclose(Reach(), toCanvas);
}

void Graphic::OnEnable() {
    UIComponent::OnEnable();
    GetRectTransform().LiveParts().Drawn = this;
    // Once for the life of the graphic; disabling doesn't undo it.
    if (!std::exchange(m_IsWatching, true))
        WatchTransform();
    OnRectChanged(); // it heard of no change while it was disabled
}

void Graphic::OnDisable() {
    GiveUp(&RectTransform::Parts::Drawn);
    UIComponent::OnDisable();
}

void Graphic::BuildMesh(UIMesh& mesh) {
    mesh.AddRect(GetRectTransform().GetRect(), m_Color);
}

void Graphic::Draw(Geometry& geometry, Color tint) {
    const UIMesh& mesh = GetMesh();
    if (!mesh.Indices.empty())
        geometry.AddTriangles(mesh.Vertices, mesh.Indices, GetTexture(), m_Material.get(), tint);
}

Rect Graphic::Reach() {
    return GetRectTransform().GetRect();
}

} // namespace Engine
