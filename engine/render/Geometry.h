#pragma once

#include "engine/render/Material.h"
#include "engine/render/Sprite.h"

namespace Engine {

class TextLayout;

/// A corner of a flat triangle.
struct Vertex {
    Vec3 Position;
    Color Tint;
    Vec2 Uv;
};

/// Unlit triangles that are seen from both sides and drawn in the order of their addition: a canvas, a text, a trail.
/// Its owner keeps it and fills it again when something changes; that allocates nothing once it has grown.
///
/// It holds textures and materials by handle. A null texture is plain white; a null material is plain alpha blending.
/// Whatever their textures, neighbours are drawn in one call; only another clip, a mask or a large texture parts them.
class Geometry {
public:
    struct PackedVertex {
        Vec3 Position;
        Vec2 Uv;
        Pixel Tint;
    };
    /// Triangles that share their look. Its indices count from its first vertex.
    struct Run {
        Handle<Texture> Cover;
        Handle<Material> Look;
        std::optional<Rect> Clip;
        /// For glyphs, the alpha of `Cover` at which they end; 0 for pictures.
        float Edge = 0;
        std::uint32_t VertexCount = 0;
        std::uint32_t IndexCount = 0;
    };

    /// Also resets the transform and the clip.
    void Clear();
    bool IsEmpty() const { return m_Runs.empty(); }

    /// From the space of what is added next to the geometry's own.
    void SetTransform(const Mat4& transform) { m_Transform = transform; }
    /// What is added next shows only inside this rectangle of the geometry's own space.
    void SetClip(std::optional<Rect> clip) { m_Clip = clip; }

    /// Three indices into `vertices` for each triangle. `tint` multiplies the vertices' own.
    void AddTriangles(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices,
                      Texture* texture = nullptr, Material* material = nullptr, Color tint = {});
    /// Four corners, in order round the quad.
    void AddQuad(std::span<const Vertex, 4> corners, Texture* texture = nullptr, Material* material = nullptr);
    void AddRect(Rect rect, Color color, Texture* texture = nullptr, Material* material = nullptr,
                 Rect uv = {0, 0, 1, 1});
    /// In nine slices: the sprite's border keeps its size times `borderScale`, and shrinks where it doesn't fit.
    void AddSliced(Rect rect, Color color, Sprite& sprite, Material* material = nullptr, float borderScale = 1);
    /// With the shadow and the outline that the material has now.
    void AddText(const TextLayout& text, Color color, Material* material = nullptr);

    std::span<const Run> Runs() const { return m_Runs; }
    std::span<const PackedVertex> Vertices() const { return m_Vertices; }
    std::span<const std::uint32_t> Indices() const { return m_Indices; }

private:
    /// Appends to the last run when it has that look.
    void Append(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices, Handle<Texture> texture,
                Material* material, Color tint, float edge);

    std::vector<Run> m_Runs;
    std::vector<PackedVertex> m_Vertices;
    std::vector<std::uint32_t> m_Indices;
    Mat4 m_Transform;
    std::optional<Rect> m_Clip;
};

} // namespace Engine
