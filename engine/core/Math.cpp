#include "engine/core/Math.h"

#include <charconv>
#include <cmath>

namespace Engine {

namespace {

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
    if (std::from_chars(text.data() + 1, end, bits, 16).ptr != end)
        return std::nullopt;
    if (text.size() == 7)
        bits = bits << 8 | 0xFF;
    const auto part = [bits](int shift) { return static_cast<float>(bits >> shift & 0xFF) / 255; };
    return Color{part(24), part(16), part(8), part(0)};
}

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
    return glm::angleAxis(radians.y, AxisUp) * glm::angleAxis(radians.x, AxisRight) *
           glm::angleAxis(radians.z, AxisForward);
}

Vec3 ToEuler(Quat rotation) {
    const glm::dmat3 axes = glm::mat3_cast(glm::normalize(glm::dquat(rotation)));
    const glm::dvec3 &right = axes[0], &up = axes[1], &forward = axes[2];
    const double level = std::hypot(forward.x, forward.z);
    const float pitch = ToFullTurn(std::atan2(-forward.y, level));
    if (level < 1e-5) // straight up or down: yaw and roll are one turn
        return {pitch, ToFullTurn(std::atan2(-right.z, right.x)), 0};
    return {pitch, ToFullTurn(std::atan2(forward.x, forward.z)), ToFullTurn(std::atan2(right.y, up.y))};
}

Quat LookRotation(Vec3 forward, Vec3 up) {
    const Vec3 z = Normalized(forward);
    if (z == Vec3{})
        return {};
    Vec3 x = Normalized(glm::cross(up, z));
    if (x == Vec3{})
        x = std::abs(z.x) < 0.9f ? Normalized(AxisRight - z * z.x) : Normalized(glm::cross(AxisUp, z));
    return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

Vec3 Normalized(Vec3 v) {
    const float length = glm::length(v);
    return length > 1e-5f ? v / length : Vec3{};
}

} // namespace Engine
