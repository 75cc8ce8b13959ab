/*
 * Converts pictures between pixels in memory and PNG bytes through libpng's simplified interface.
 * Both directions use RGBA with 8 bits a part, which is the layout of `Pixel`, so rows go straight
 * in and out of `Pixels`.
 */
#include "engine/render/Picture.h"

#include "engine/core/Asset.h"

#include <fmt/core.h>
#include <png.h>

namespace Engine {

namespace {

struct PngImage : png_image {
    PngImage() : png_image{} { version = PNG_IMAGE_VERSION; }
    PngImage(const PngImage&) = delete;
    // Frees what libpng holds for a read that was begun, also when an exception leaves the
    // function early.
    ~PngImage() { png_image_free(this); }

    /// Negative, because the lowest row comes first.
    int Stride() const { return -static_cast<int>(width) * 4; }
};

} // namespace

Picture::Picture(int width, int height, Pixel fill)
    : Width(width), Height(height), Pixels(static_cast<std::size_t>(width * height), fill) {}

bool Picture::IsPng(std::string_view bytes) {
    return bytes.starts_with("\x89PNG");
}

Picture Picture::FromPng(std::string_view bytes) {
    PngImage image;
    if (png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) {
        // Only the header has been read here, so an oversized picture is refused before its pixels
        // are allocated.
        if (image.width > MaxSide || image.height > MaxSide)
            throw ContentError(fmt::format("the picture is larger than {0} × {0}", MaxSide));
        image.format = PNG_FORMAT_RGBA;
        Picture picture(static_cast<int>(image.width), static_cast<int>(image.height));
        if (png_image_finish_read(&image, nullptr, picture.Pixels.data(), image.Stride(), nullptr))
            return picture;
    }
    throw ContentError(fmt::format("the picture is damaged: {0}", image.message));
}

std::string Picture::ToPng() const {
    PngImage image;
    image.width = static_cast<png_uint_32>(Width);
    image.height = static_cast<png_uint_32>(Height);
    image.format = PNG_FORMAT_RGBA;
    // An upper bound for the size; the write puts the true size in its place, and the string is
    // cut to that.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, Pixels.data(), image.Stride(), nullptr))
        throw std::runtime_error(fmt::format("Can't make a PNG: {0}", image.message));
    bytes.resize(size);
    return bytes;
}

} // namespace Engine
