#pragma once

#include "engine/render/Texture.h"
#include "engine/render/gl/Gl.h"

#include <unordered_map>

namespace Engine {

/// The textures as OpenGL holds them, multiplied by their alpha. Small ones are gathered on one sheet as they are first
/// drawn, so that sprites and glyphs share their draw calls.
class TextureStore {
public:
    TextureStore();

    static bool FitsSheet(const Texture& texture);
    /// Its texture coordinates on the sheet; none when the sheet is full.
    std::optional<Rect> PlaceOnSheet(const Texture& texture);
    /// Texture coordinates at which the sheet is white.
    Vec2 White() const { return Vec2(1.0f / m_SheetSide * Margin); }
    /// Empties the sheet, and makes it larger while it can grow.
    void RenewSheet();
    GLuint Sheet() const { return m_Sheet; }
    int SheetSide() const { return m_SheetSide; }

    /// The texture by itself.
    GLuint Single(const Texture& texture);
    /// Lets go of single textures that are gone.
    void Tidy();

private:
    /// Round each picture on the sheet, so that the smallest of its reduced copies still has a pixel of it.
    static constexpr int Margin = 4;

    /// A row of the sheet for pictures of about one height.
    struct Shelf {
        int Bottom, Height, Used;
    };
    struct SingleTexture {
        Handle<const Texture> Source;
        Gl::Texture Name;
    };

    std::optional<glm::ivec2> Reserve(glm::ivec2 size);
    std::optional<Rect> Add(const Picture& picture);

    Gl::Texture m_Sheet;
    int m_SheetSide = 0;
    std::vector<Shelf> m_Shelves;
    // By the ids of the textures' handles.
    std::unordered_map<std::uint64_t, Rect> m_Places;
    std::unordered_map<std::uint64_t, SingleTexture> m_Singles;
};

} // namespace Engine
