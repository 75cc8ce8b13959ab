#pragma once

#include "engine/core/Asset.h"
#include "engine/render/Picture.h"

namespace Engine {

/// Shapes that fill a box of a given size round the origin. Round ones stand on the y axis.
enum class Primitive {
    Box,
    RoundedBox,
    Sphere,
    Cylinder,
    Cone,
    Capsule,
    Torus,
    /// Upright, seen from −z.
    Quad,
    /// Level, seen from above.
    Plane,
    /// Level and round, seen from above.
    Disc,
};

struct MeshVertex {
    Vec3 Position;
    Vec3 Normal;
    Vec2 Uv;
    Pixel Tint{255, 255, 255, 255};
};

/// Solid triangles; a triangle's front is the side from which its corners run clockwise.
///
/// Stored as JSON, a model put together from shapes; every member of a part but "shape" is optional:
///
///     { "parts": [ { "shape": "RoundedBox", "size": [1, 0.4, 1.4], "position": [0, 0.3, 0], "rotation": [0, 0, 0],
///                    "color": "#4C9BE8", "mirror": true } ] }      // "mirror": once more on the other side of x = 0
///
/// "sides" sets how many a round shape has; "taper": [x, z] is the share of width and depth that is left at its top.
class Mesh : public Asset {
public:
    static void Describe(TypeBuilder<Mesh>& type);
    static std::shared_ptr<Mesh> Decode(const AssetSource& source);
    /// The shared mesh of that shape and size. Don't change it.
    static const std::shared_ptr<Mesh>& Of(Primitive shape, Vec3 size = Vec3(1));

    /// Three indices into `vertices` for each triangle.
    void Add(std::span<const MeshVertex> vertices, std::span<const std::uint32_t> indices);
    /// Adds a copy of another mesh, moved and tinted: how many still things become one.
    void Add(const Mesh& part, const Mat4& placement, Color tint = {});
    void Clear();

    std::span<const MeshVertex> Vertices() const { return m_Vertices; }
    std::span<const std::uint32_t> Indices() const { return m_Indices; }
    /// The corners of the box round it.
    Vec3 Min() const { return m_Min; }
    Vec3 Max() const { return m_Max; }
    /// Grows with each change.
    std::uint32_t Version() const { return m_Version; }

private:
    void Add(const MeshVertex& vertex);

    std::vector<MeshVertex> m_Vertices;
    std::vector<std::uint32_t> m_Indices;
    Vec3 m_Min;
    Vec3 m_Max;
    std::uint32_t m_Version = 0;
};

} // namespace Engine
