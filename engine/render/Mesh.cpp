/*
 * Builds meshes out of primitive shapes and keeps their bounds and version up to date. `Decode`
 * shapes each part of a model at the origin, tapers it if asked and merges it into one mesh; `Of`
 * builds plain shapes on first request and shares them. Both public `Add` methods write the
 * indices first, offset by the number of vertices so far, then pass each vertex through the
 * private `Add`, where the box grows.
 */
#include "engine/render/Mesh.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/Json.h"
#include "engine/render/Primitives.h"
#include "engine/render/Records.h"

#include <glm/ext/matrix_transform.hpp>
#include <glm/gtc/matrix_inverse.hpp>

#include <algorithm>
#include <bit>
#include <map>

namespace Engine {

namespace {

struct ModelSource {
    static void Describe(TypeBuilder<ModelSource>& type) { type.Field("parts", &ModelSource::Parts); }

    std::vector<Value> Parts;
};

struct PartSource {
    static void Describe(TypeBuilder<PartSource>& type) {
        type.Field("shape", &PartSource::Form)
            .Field("size", &PartSource::Size)
            .Field("position", &PartSource::Position);
        type.Field("rotation", &PartSource::Rotation)
            .Field("color", &PartSource::Tint)
            .Field("mirror", &PartSource::Mirror)
            .Field("sides", &PartSource::Sides)
            .Field("taper", &PartSource::Taper);
    }

    Primitive Form = Primitive::Box;
    Vec3 Size{1};
    Vec3 Position;
    Quat Rotation;
    Color Tint;
    bool Mirror = false;
    int Sides = 0;
    Vec2 Taper{1};
};

/// The shape, narrowed evenly from its bottom to its top, where `taper` of its width and depth is left.
Mesh Tapered(const Mesh& shape, Vec2 taper) {
    std::vector<MeshVertex> vertices(shape.Vertices().begin(), shape.Vertices().end());
    // The lower limit keeps a flat shape from dividing by zero. With a taper of 0.5 and a height
    // of 2 the slope is -0.25, so the factor falls from 1 at the bottom to 0.5 at the top.
    const float height = std::max(shape.Max().y - shape.Min().y, 1e-3f);
    const Vec2 slope = (taper - 1.0f) / height;
    for (MeshVertex& vertex : vertices) {
        const Vec2 level(vertex.Position.x, vertex.Position.z);
        // Kept above zero because the normal is divided by it, even at a taper of 0.
        const Vec2 factor = glm::max(1.0f + slope * (vertex.Position.y - shape.Min().y), 1e-3f);
        const Vec2 outward = Vec2(vertex.Normal.x, vertex.Normal.z) / factor;
        // The sides now lean: where the shape narrows upwards, the slope is negative and an
        // outward normal tips up. `level` must be the place before the scaling.
        vertex.Normal = Normalized({outward.x, vertex.Normal.y - glm::dot(outward, slope * level), outward.y});
        vertex.Position *= Vec3(factor.x, 1, factor.y);
    }
    Mesh result;
    result.Add(vertices, shape.Indices());
    return result;
}

/// By shape and the bits of the size.
struct ShapeMeshes : std::map<std::pair<Primitive, std::array<std::uint32_t, 3>>, std::shared_ptr<Mesh>> {};

} // namespace

void Mesh::Describe(TypeBuilder<Mesh>& type) {
    type.Base<Asset>().Property("Min", &Mesh::Min).Property("Max", &Mesh::Max);
}

std::shared_ptr<Mesh> Mesh::Decode(const AssetSource& source) {
    auto mesh = std::make_shared<Mesh>();
    for (const Value& json : ReadRecord<ModelSource>(ParseJson(source.Bytes)).Parts) {
        const auto part = ReadRecord<PartSource>(json);
        const Mat4 placement = glm::translate(Mat4(1), part.Position) * glm::mat4_cast(part.Rotation);
        // One infinite or NaN number makes the length so too, as do finite ones whose squares
        // overflow a float.
        if (!std::isfinite(glm::length(placement * Vec4(part.Size, 1))))
            throw ContentError("a part's size, position or rotation is out of range");
        if (part.Sides != 0 && (part.Sides < 3 || part.Sides > 64))
            throw ContentError("a part has from 3 to 64 sides");
        Mesh shape;
        BuildPrimitive(shape, part.Form, part.Size, part.Sides);
        if (part.Taper != Vec2(1))
            shape = Tapered(shape, part.Taper);
        mesh->Add(shape, placement, part.Tint);
        // The mirroring comes after the placement, so it is across the model's x = 0: a part at x
        // = 2 appears again at x = -2.
        if (part.Mirror)
            mesh->Add(shape, glm::scale(Mat4(1), {-1, 1, 1}) * placement, part.Tint);
    }
    if (mesh->Indices().empty())
        throw ContentError("it has no \"parts\"");
    return mesh;
}

const std::shared_ptr<Mesh>& Mesh::Of(Primitive shape, Vec3 size) {
    // Comparing bits gives the map a strict order even for NaN. The returned reference stays
    // valid, as a map's entries don't move when others are added.
    std::shared_ptr<Mesh>& mesh = Immortal<ShapeMeshes>()[{
        shape, std::bit_cast<std::array<std::uint32_t, 3>>(std::array{size.x, size.y, size.z})}];
    if (!mesh) {
        mesh = std::make_shared<Mesh>();
        BuildPrimitive(*mesh, shape, size);
    }
    return mesh;
}

void Mesh::Add(std::span<const MeshVertex> vertices, std::span<const std::uint32_t> indices) {
    if (indices.size() % 3 != 0 ||
        std::ranges::any_of(indices, [&](std::uint32_t index) { return index >= vertices.size(); }))
        throw std::out_of_range("The indices make no triangles of these vertices");
    const auto first = static_cast<std::uint32_t>(m_Vertices.size());
    for (const std::uint32_t index : indices)
        m_Indices.push_back(first + index);
    for (const MeshVertex& vertex : vertices)
        Add(vertex);
}

void Mesh::Add(const Mesh& part, const Mat4& placement, Color tint) {
    const auto first = static_cast<std::uint32_t>(m_Vertices.size());
    // The inverse transpose keeps normals square to their surface under an uneven scale, but
    // changes their length, hence the `Normalized` below.
    const glm::mat3 turn(placement), normalTurn = glm::inverseTranspose(turn);
    // A mirror image would show its back.
    const std::size_t second = glm::determinant(turn) < 0 ? 2 : 1;
    // The counts are taken beforehand and each vertex is copied, so a mesh can be added to itself
    // while its vectors grow.
    for (std::size_t i = 0, count = part.m_Indices.size(); i < count; i += 3)
        for (const std::size_t corner : {std::size_t{0}, second, 3 - second})
            m_Indices.push_back(first + part.m_Indices[i + corner]);
    for (std::size_t i = 0, count = part.m_Vertices.size(); i < count; ++i) {
        const MeshVertex vertex = part.m_Vertices[i];
        Add({placement * Vec4(vertex.Position, 1), Normalized(normalTurn * vertex.Normal), vertex.Uv,
             Pixel::From(vertex.Tint.ToColor() * tint)});
    }
}

void Mesh::Clear() {
    m_Vertices.clear();
    m_Indices.clear();
    m_Min = m_Max = {};
    // Counts on, since starting over could bring back a version that a user has already seen.
    ++m_Version;
}

void Mesh::Add(const MeshVertex& vertex) {
    // The first vertex sets both corners; otherwise the box would stretch to the origin.
    m_Min = m_Vertices.empty() ? vertex.Position : glm::min(m_Min, vertex.Position);
    m_Max = m_Vertices.empty() ? vertex.Position : glm::max(m_Max, vertex.Position);
    m_Vertices.push_back(vertex);
    ++m_Version;
}

} // namespace Engine
