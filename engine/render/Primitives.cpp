/*
 * Builds the triangles of the basic shapes out of bent grids. A box is six sheets and a quad or
 * plane is one, all by `AddSide`; the round shapes are outlines that `AddTurned` sweeps round the
 * y axis. Both supply a function from column and row to vertex, and `AddGrid` joins the results
 * into triangles.
 */
#include "engine/render/Primitives.h"

#include <glm/gtc/constants.hpp>

#include <algorithm>

namespace Engine {

namespace {

constexpr float Pi = glm::pi<float>();
/// The rounding of a rounded box: a share of its shortest side, up to a limit in world units.
constexpr float RoundingShare = 0.22f;
constexpr float WidestRounding = 0.18f;

/// Round a body of that radius: bullets are many and small.
int SidesFor(float radius) {
    // A radius of 0.125 still gets 8 sides, 0.5 gets 24, and 1 or more gets 48.
    return radius <= 0.125f ? 8 : radius <= 0.25f ? 16 : radius < 1 ? 24 : 48;
}

/// Adds a sheet of columns × rows cells. Seen from its front, columns run to the right and rows upwards.
template <class VertexAt>
void AddGrid(Mesh& mesh, std::uint32_t columns, std::uint32_t rows, VertexAt vertexAt) {
    std::vector<MeshVertex> vertices;
    for (std::uint32_t row = 0; row <= rows; ++row)
        for (std::uint32_t column = 0; column <= columns; ++column)
            vertices.push_back(vertexAt(column, row));

    std::vector<std::uint32_t> indices;
    const auto addTriangle = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        const Vec3 first = vertices[b].Position - vertices[a].Position,
                   second = vertices[c].Position - vertices[a].Position;
        // Leaves out triangles without area, which arise where a row shrinks to a point on the
        // axis or two rows share one place. The limit grows with the edge's squared length, so
        // small shapes keep theirs.
        if (glm::length(glm::cross(first, second)) > 1e-5f * glm::dot(first, first))
            indices.insert(indices.end(), {a, b, c});
    };
    for (std::uint32_t cell = 0; cell < columns * rows; ++cell) {
        // A row has one more vertex than cells, hence the added `cell / columns`. With 3 columns,
        // cell 4 is the second of the second row: low is 4 + 1 = 5, and high, right above it, is
        // 9.
        const std::uint32_t low = cell + cell / columns, high = low + columns + 1;
        addTriangle(low, high, high + 1);
        addTriangle(high + 1, low + 1, low);
    }
    mesh.Add(vertices, indices);
}

/// One side of a box, with its share of the rounded edges. `half` is half the box's size.
void AddSide(Mesh& mesh, Vec3 normal, Vec3 up, Vec3 half, float rounding) {
    const Vec3 right = glm::cross(normal, up);
    const std::uint32_t cells = rounding > 0 ? 3 : 1;
    AddGrid(mesh, cells, cells, [&](std::uint32_t column, std::uint32_t row) {
        const auto side = [&](std::uint32_t line) { return line * 2 > cells ? 1.0f : -1.0f; };
        const auto bend = [&](std::uint32_t line) { return rounding > 0 && line % cells == 0 ? side(line) : 0.0f; };
        const Vec3 outward = glm::normalize(normal + right * bend(column) + up * bend(row));
        const Vec3 position = (normal + right * side(column) + up * side(row)) * (half - rounding) + outward * rounding;
        // The lower limit avoids dividing by zero: a quad or plane has no thickness.
        const Vec3 share = position / glm::max(half, 1e-6f);
        return MeshVertex{position, outward, 0.5f + 0.5f * Vec2(glm::dot(share, right), glm::dot(share, up))};
    });
}

void AddBox(Mesh& mesh, Vec3 half, float rounding) {
    for (const float sign : {1.0f, -1.0f}) {
        AddSide(mesh, sign * AxisRight, AxisUp, half, rounding);
        AddSide(mesh, sign * AxisForward, AxisUp, half, rounding);
        AddSide(mesh, sign * AxisUp, AxisForward, half, rounding);
    }
}

/// A point of an outline that is turned round the y axis: x is the distance from the axis.
struct Ring {
    Vec2 Position;
    Vec2 Normal;
};
using Profile = std::vector<Ring>;

void AddArc(Profile& profile, Vec2 center, Vec2 radii, float from, float to, int steps) {
    for (int step = 0; step <= steps; ++step) {
        const float angle = glm::mix(from, to, static_cast<float>(step) / steps);
        const Vec2 direction(std::cos(angle), std::sin(angle));
        // An ellipse's normal is steeper along its shorter radius, so the radii change places. It
        // isn't of unit length; `AddTurned` normalizes it.
        profile.push_back({center + direction * radii, direction * Vec2(radii.y, radii.x)});
    }
}

/// The outline from the bottom up, for a body of radius `r` and half height `h`.
Profile ProfileOf(Primitive shape, float r, float h, int sides) {
    const Vec2 down(0, -1), up(0, 1), out(1, 0);
    const float bend = std::min(r, h);
    Profile profile;
    switch (shape) {
    case Primitive::Cylinder:
        // Rims appear twice with different normals, which keeps the edge hard in the light.
        return {{{0, -h}, down}, {{r, -h}, down}, {{r, -h}, out}, {{r, h}, out}, {{r, h}, up}, {{0, h}, up}};
    case Primitive::Cone: return {{{0, -h}, down}, {{r, -h}, down}, {{r, -h}, {2 * h, r}}, {{0, h}, {2 * h, r}}};
    case Primitive::Disc: return {{{r, 0}, up}, {{0, 0}, up}};
    case Primitive::Capsule:
        // Two caps, with the straight side as the row between them. For r = 0.5 and h = 1 they
        // centre on y = -0.5 and 0.5; when h is no more than r, both centre on 0 and that row
        // vanishes.
        AddArc(profile, {0, bend - h}, {r, bend}, -Pi / 2, 0, 4);
        AddArc(profile, {0, h - bend}, {r, bend}, 0, Pi / 2, 4);
        return profile;
    case Primitive::Torus:
        // The tube is at most r / 2 wide in radius, so the hole never crosses the axis, and its
        // outer edge stays at r.
        AddArc(profile, {r - std::min(r / 2, h), 0}, {std::min(r / 2, h), h}, -Pi, Pi, 8);
        return profile;
    default: AddArc(profile, {}, {r, h}, -Pi / 2, Pi / 2, sides / 2); return profile;
    }
}

void AddTurned(Mesh& mesh, Primitive shape, Vec3 half, int sides) {
    const Profile profile = ProfileOf(shape, half.x, half.y, sides);
    const float depthShare = half.z / half.x;
    const std::uint32_t columns = sides, rows = static_cast<std::uint32_t>(profile.size()) - 1;
    AddGrid(mesh, columns, rows, [&](std::uint32_t column, std::uint32_t row) {
        // The last column takes angle 0 again, exactly, so the seam closes; it is a separate
        // vertex because its u is 1, not 0.
        const float angle = 2 * Pi * (column % columns) / columns, x = std::cos(angle), z = std::sin(angle);
        const auto [place, normal] = profile[row];
        const Vec3 position(place.x * x, place.y, place.x * z * depthShare);
        const Vec2 uv = shape == Primitive::Disc ? 0.5f + 0.5f * Vec2(position.x / half.x, position.z / half.z)
                                                 : Vec2(column, row) / Vec2(columns, rows);
        return MeshVertex{position, glm::normalize(Vec3(normal.x * x, normal.y, normal.x * z / depthShare)), uv};
    });
}

} // namespace

void BuildPrimitive(Mesh& mesh, Primitive shape, Vec3 size, int sides) {
    // A negative size counts as positive and zero as 0.001, so the divisions by a half size
    // further on are defined.
    const Vec3 half = glm::max(glm::abs(size), 1e-3f) / 2.0f;
    switch (shape) {
    case Primitive::Box: return AddBox(mesh, half, 0);
    case Primitive::RoundedBox:
        // For a size of 1 × 0.5 × 2 the rounding is 0.5 · 0.22 = 0.11; a unit cube would have 0.22
        // and is held to 0.18.
        return AddBox(mesh, half, std::min(2 * std::min({half.x, half.y, half.z}) * RoundingShare, WidestRounding));
    case Primitive::Quad: return AddSide(mesh, -AxisForward, AxisUp, {half.x, half.y, 0}, 0);
    case Primitive::Plane: return AddSide(mesh, AxisUp, AxisForward, {half.x, 0, half.z}, 0);
    default: return AddTurned(mesh, shape, half, sides > 0 ? sides : SidesFor(half.x));
    }
}

} // namespace Engine
