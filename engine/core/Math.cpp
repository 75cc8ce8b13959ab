/*
 * Implements the engine's angle, rotation, interpolation and rounding helpers on top of glm.
 * Directions go through `Normalized`, which answers zero for vectors too short to have one, and
 * callers test for that instead of dividing by nothing. Angles enter and leave in degrees and are
 * turned into radians only around the trigonometry.
 */
#include "engine/core/Math.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace Engine {

namespace {

// Takes angles from `atan2`, so from -180 to 180 degrees: -90 becomes 270, -0.00005 becomes 0, 45
// stays.
float ToFullTurn(double radians) {
    const auto degrees = static_cast<float>(glm::degrees(radians));
    // Rounding leaves tiny negative angles, which would read as nearly 360.
    return degrees < -1e-4f ? degrees + 360 : std::max(degrees, 0.0f);
}

} // namespace

std::optional<Color> Color::Parse(std::string_view text) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9))
        return std::nullopt;
    std::uint32_t bits = 0;
    const char* end = text.data() + text.size();
    // Stopping short of the end means a character that is no hexadecimal digit. Eight digits at
    // most always fit 32 bits.
    if (std::from_chars(text.data() + 1, end, bits, 16).ptr != end)
        return std::nullopt;
    // Without an alpha part the color is opaque: 0xFF8000 becomes 0xFF8000FF, so the shifts below
    // suit both forms.
    if (text.size() == 7)
        bits = bits << 8 | 0xFF;
    const auto part = [bits](int shift) { return static_cast<float>(bits >> shift & 0xFF) / 255; };
    return Color{part(24), part(16), part(8), part(0)};
}

// Here `t` isn't clamped, unlike in the number and vector versions.
Color Lerp(const Color& from, const Color& to, float t) {
    return {std::lerp(from.r, to.r, t), std::lerp(from.g, to.g, t), std::lerp(from.b, to.b, t),
            std::lerp(from.a, to.a, t)};
}

Quat AngleAxis(float degrees, Vec3 axis) {
    const Vec3 unit = Normalized(axis);
    return unit == Vec3{} ? Quat{} : glm::angleAxis(glm::radians(degrees), unit);
}

Quat FromEuler(Vec3 degrees) {
    const Vec3 radians = glm::radians(degrees);
    // The rightmost factor turns first.
    return glm::angleAxis(radians.y, AxisUp) * glm::angleAxis(radians.x, AxisRight) *
           glm::angleAxis(radians.z, AxisForward);
}

Vec3 ToEuler(Quat rotation) {
    // The columns are where the rotation takes the x, y and z axes. `level`, the horizontal length
    // of the forward axis, is the cosine of the pitch.
    const glm::dmat3 axes = glm::mat3_cast(glm::normalize(glm::dquat(rotation)));
    const glm::dvec3 &right = axes[0], &up = axes[1], &forward = axes[2];
    const double level = std::hypot(forward.x, forward.z);
    const float pitch = ToFullTurn(std::atan2(-forward.y, level));
    if (level < 1e-5) // straight up or down: yaw and roll are one turn
        return {pitch, ToFullTurn(std::atan2(-right.z, right.x)), 0};
    // `right.y` and `up.y` both carry the cosine of the pitch, which cancels out here but vanishes
    // when looking straight up or down. Pitch always comes back within 90 degrees of level, so
    // (120, 0, 0) returns as (60, 180, 180), the same rotation.
    return {pitch, ToFullTurn(std::atan2(forward.x, forward.z)), ToFullTurn(std::atan2(right.y, up.y))};
}

Quat LookRotation(Vec3 forward, Vec3 up) {
    const Vec3 z = Normalized(forward);
    if (z == Vec3{})
        return {};
    Vec3 x = Normalized(glm::cross(up, z));
    // `up` is zero or parallel to `forward`, so another right axis is needed: the world's, less
    // its part along z, unless z itself lies close to it. Looking straight up gives x = (1, 0, 0)
    // and y = (0, 0, -1).
    if (x == Vec3{})
        x = std::abs(z.x) < 0.9f ? Normalized(AxisRight - z * z.x) : Normalized(glm::cross(AxisUp, z));
    return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

Vec3 Normalized(Vec3 v) {
    const float length = glm::length(v);
    return length > 1e-5f ? v / length : Vec3{};
}

float AngleBetween(Vec3 a, Vec3 b) {
    const float lengths = std::sqrt(glm::dot(a, a) * glm::dot(b, b));
    // Rounding can push the quotient just past 1, where `acos` gives no number.
    return lengths < 1e-15f ? 0 : glm::degrees(std::acos(std::clamp(glm::dot(a, b) / lengths, -1.0f, 1.0f)));
}

float AngleBetween(Quat a, Quat b) {
    const Quat turn = glm::conjugate(a) * b;
    // A quaternion and its negative are the same rotation; the absolute value picks the short way,
    // at most 180 degrees. `atan2` stays exact for small angles, where `acos` would not. Both
    // arguments must be of unit length.
    return glm::degrees(2 * std::atan2(glm::length(Vec3(turn.x, turn.y, turn.z)), std::abs(turn.w)));
}

float DeltaAngle(float from, float to) {
    const float turn = to - from;
    // From 350 to 10 the turn is -340, wrapped to 20; from 10 to 350 it is 340, which the next
    // line makes -20.
    const float wrapped = turn - std::floor(turn / 360) * 360;
    return wrapped > 180 ? wrapped - 360 : wrapped;
}

float MoveTowards(float from, float to, float maxStep) {
    if (std::abs(to - from) <= maxStep)
        return to;
    return to >= from ? from + maxStep : from - maxStep;
}

Vec3 MoveTowards(Vec3 from, Vec3 to, float maxStep) {
    const float distance = glm::length(to - from);
    // The test for zero matters when `maxStep` is negative, as the division would otherwise be by
    // zero.
    return distance == 0 || distance <= maxStep ? to : from + (to - from) / distance * maxStep;
}

float MoveTowardsAngle(float from, float to, float maxStep) {
    const float turn = DeltaAngle(from, to);
    // From 350 to 10, a step of 15 gives 365, while a step of 30 gives 10, the target as it was
    // passed.
    return std::abs(turn) < maxStep ? to : MoveTowards(from, from + turn, maxStep);
}

Quat RotateTowards(Quat from, Quat to, float maxStep) {
    const float angle = AngleBetween(from, to);
    return angle <= maxStep ? to : Slerp(from, to, maxStep / angle);
}

float Lerp(float from, float to, float t) {
    return from + (to - from) * std::clamp(t, 0.0f, 1.0f);
}

Vec3 Lerp(Vec3 from, Vec3 to, float t) {
    return from + (to - from) * std::clamp(t, 0.0f, 1.0f);
}

Vec3 Slerp(Vec3 from, Vec3 to, float t) {
    const Vec3 start = Normalized(from), end = Normalized(to);
    Vec3 axis = Normalized(glm::cross(start, end));
    // No axis means the directions are parallel, opposite, or missing. Parallel and missing ones
    // need no turn, so a straight blend will do; opposite ones need some perpendicular axis.
    // Halfway from (1, 0, 0) to (-1, 0, 0) is (0, 0, -1).
    if (axis == Vec3{}) {
        if (glm::dot(start, end) >= 0)
            return Lerp(from, to, t);
        axis = LookRotation(start) * AxisUp;
    }
    const float degrees = Lerp(0.0f, AngleBetween(start, end), t);
    return AngleAxis(degrees, axis) * start * Lerp(glm::length(from), glm::length(to), t);
}

Quat Slerp(Quat from, Quat to, float t) {
    return glm::normalize(glm::slerp(from, to, std::clamp(t, 0.0f, 1.0f)));
}

Vec3 RotateAround(Vec3 point, Vec3 pivot, Vec3 axis, float degrees) {
    return pivot + AngleAxis(degrees, axis) * (point - pivot);
}

std::int64_t RoundToInt64(double value) {
    using Limits = std::numeric_limits<std::int64_t>;
    // Must come first: no comparison below would catch it, and casting it is undefined.
    if (std::isnan(value))
        return 0;
    // 2^63 is the first double beyond the type; the largest `int64_t` has no exact double to
    // compare with.
    if (std::abs(value) >= 0x1p63)
        return value > 0 ? Limits::max() : Limits::min();
    return static_cast<std::int64_t>(std::nearbyint(value));
}

int RoundToInt(double value) {
    using Limits = std::numeric_limits<int>;
    // Narrowed only after clamping, so 3e9 gives 2147483647.
    return static_cast<int>(std::clamp<std::int64_t>(RoundToInt64(value), Limits::min(), Limits::max()));
}

} // namespace Engine
