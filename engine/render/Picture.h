#pragma once

#include "engine/core/Math.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Engine {

/// A colour in 8 bits a part, not multiplied by alpha.
struct Pixel {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;

    /// Parts outside 0 to 1 are clamped.
    static Pixel From(const Color& color) { return {Part(color.r), Part(color.g), Part(color.b), Part(color.a)}; }
    Color ToColor() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }

    friend bool operator==(const Pixel&, const Pixel&) = default;

private:
    static std::uint8_t Part(float value) {
        return value >= 1 ? 255 : value > 0 ? static_cast<std::uint8_t>(value * 255 + 0.5f) : 0;
    }
};

/// Pixels in memory, the lowest row first.
struct Picture {
    /// The most pixels along a side.
    static constexpr int MaxSide = 4096;

    Picture() = default;
    Picture(int width, int height, Pixel fill = {});

    static bool IsPng(std::string_view bytes);
    /// Throws `ContentError` when it is damaged or too large.
    static Picture FromPng(std::string_view bytes);
    std::string ToPng() const;

    Pixel& At(int x, int y) { return Pixels[static_cast<std::size_t>(y * Width + x)]; }
    const Pixel& At(int x, int y) const { return Pixels[static_cast<std::size_t>(y * Width + x)]; }

    int Width = 0;
    int Height = 0;
    std::vector<Pixel> Pixels;
};

} // namespace Engine
