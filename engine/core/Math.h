#pragma once

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <cstdint>
#include <optional>
#include <string_view>

// The world is left-handed: x right, y up, z forward; a positive yaw turns +z towards +x. Angles are in degrees.
namespace Engine {

/// Vectors start as zero, quaternions and matrices as the identity.
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

inline constexpr Vec3 AxisRight{1, 0, 0};
inline constexpr Vec3 AxisUp{0, 1, 0};
inline constexpr Vec3 AxisForward{0, 0, 1};

/// Each part from 0 to 1, not multiplied by alpha.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    /// Reads "#RRGGBB" or "#RRGGBBAA".
    static std::optional<Color> Parse(std::string_view text);

    friend bool operator==(const Color&, const Color&) = default;
    friend Color operator*(const Color& x, const Color& y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
};

Color Lerp(const Color& from, const Color& to, float t);

/// An upright rectangle; (x, y) is its lower left corner.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    Vec2 Min() const { return {x, y}; }
    Vec2 Max() const { return {x + width, y + height}; }
    Vec2 Size() const { return {width, height}; }
    Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    /// The left and lower edges belong to it, the right and upper ones don't.
    bool Contains(Vec2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }

    friend bool operator==(const Rect&, const Rect&) = default;
};

/// Rolls round z, then pitches round x, then yaws round y.
Quat FromEuler(Vec3 degrees);
/// The inverse of `FromEuler`, each angle in [0, 360).
Vec3 ToEuler(Quat rotation);
Quat AngleAxis(float degrees, Vec3 axis);
/// Turns +z to `forward`, with +y as near to `up` as can be. The identity for a zero `forward`.
Quat LookRotation(Vec3 forward, Vec3 up = AxisUp);
/// Of length 1, or zero when `v` is too short to have a direction.
Vec3 Normalized(Vec3 v);
/// Whether no part is infinite, or no number at all.
inline bool IsFinite(Vec3 v) {
    return v * 0.0f == Vec3();
}

/// From 0 to 180; 0 when either vector has no direction.
float AngleBetween(Vec3 a, Vec3 b);
float AngleBetween(Quat a, Quat b);
/// The shortest turn from one angle to the other, in (-180, 180].
float DeltaAngle(float from, float to);

// A step of at most `maxStep` towards `to`, never beyond it.
float MoveTowards(float from, float to, float maxStep);
Vec3 MoveTowards(Vec3 from, Vec3 to, float maxStep);
/// The short way round; the answer isn't wrapped.
float MoveTowardsAngle(float from, float to, float maxStep);
Quat RotateTowards(Quat from, Quat to, float maxStep);

// In these `t` is kept between 0 and 1.
float Lerp(float from, float to, float t);
Vec3 Lerp(Vec3 from, Vec3 to, float t);
/// Turns the direction evenly and changes the length evenly. Opposite level vectors turn about the up axis.
Vec3 Slerp(Vec3 from, Vec3 to, float t);
/// The short way round.
Quat Slerp(Quat from, Quat to, float t);

/// `point`, turned about the axis through `pivot`.
Vec3 RotateAround(Vec3 point, Vec3 pivot, Vec3 axis, float degrees);

/// To the nearest whole number, halves to the even one. What lies beyond the type gives its limit, no number gives 0.
std::int64_t RoundToInt64(double value);
int RoundToInt(double value);

} // namespace Engine
