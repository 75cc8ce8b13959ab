#pragma once

#include "engine/render/Material.h"

namespace Engine {

/// One character of a font. Lengths are shares of the font size, from the pen's place on the base line.
struct Glyph {
    float Advance = 0;
    /// Where its picture lies, margin included.
    Rect Box;
    /// The alpha is the signed distance to the outline, 0.5 on it. Null for a blank.
    std::shared_ptr<Texture> Distances;
};

/// A typeface drawn from signed distances, so that it is sharp at every size. It needs no display. Main thread only.
///
/// Stored as {"File": {"asset": "bytes_Face"}, "Material": {"asset": "mat_Plain"}}. Without "File", the bytes of a
/// TrueType or OpenType file, it has the face that is built into the program, which covers Latin and Chinese.
class Font : public Asset {
public:
    static void Describe(TypeBuilder<Font>& type);
    static std::shared_ptr<Font> Decode(const AssetSource& source);
    /// The built-in face, for texts that name no font.
    static const std::shared_ptr<Font>& Default();

    /// How far the distances reach to each side of an outline, as a share of the font size.
    static constexpr float Spread = 1.0f / 6;
    /// `Spread` in the pixels of a glyph's picture.
    static constexpr int SpreadPixels = 9;

    /// Throws `ContentError` for a file that is no font.
    explicit Font(std::string name, std::shared_ptr<TextAsset> file = nullptr);

    // As shares of the font size.
    float Ascent() const;
    float LineHeight() const;

    bool HasCharacter(char32_t character) const;
    /// The face's stand-in for a character that it lacks. Valid as long as the font.
    const Glyph& GetGlyph(char32_t character) const;

    /// For texts that name none. Unless the font names one, it is plain and is called "<the font's name> Material".
    const std::shared_ptr<Material>& GetMaterial() const { return m_Material; }

private:
    class Face;

    std::shared_ptr<Face> m_Face;
    std::shared_ptr<Material> m_Material;
};

} // namespace Engine
