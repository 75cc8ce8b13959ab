/*
 * Takes measures and glyph pictures from a font file through FreeType. A `Font` pairs a material
 * with a `Face`, which does the work and may be shared. The face loads a glyph when it is first
 * asked for and keeps it; its measures are worked out at once, while the picture of distances is
 * left to a function handed to the texture. Lengths leave here as shares of the em, so they can be
 * scaled to any text size.
 */
#include "engine/render/Font.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/Json.h"
#include "engine/render/BuiltInFont.h"
#include "engine/render/Records.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H
#include FT_OUTLINE_H

#include <unordered_map>

namespace Engine {

namespace {

/// The em square in the glyphs' pictures.
constexpr int EmPixels = static_cast<int>(Font::SpreadPixels / Font::Spread + 0.5f);
/// A damaged font may claim any size.
constexpr int LargestGlyph = 8 * EmPixels;
// Unhinted outlines keep their proportions at every size, and a bitmap embedded in the font would
// bring no outline to measure.
constexpr FT_Int32 LoadFlags = FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP;

// The library that all faces are opened in; it must outlive them.
struct FreeType {
    FreeType() {
        if (FT_Init_FreeType(&Library) != 0)
            throw std::runtime_error("FreeType doesn't start");
        // "bsdf" is the module that makes distances from bitmaps, as `Paint` does. `Load` leaves a
        // margin of the same width round each glyph.
        FT_Property_Set(Library, "bsdf", "spread", &Font::SpreadPixels);
    }

    FT_Library Library = nullptr;
};

// A font asset as written. A material given here replaces the one that the constructor makes.
struct FontSource {
    static void Describe(TypeBuilder<FontSource>& type) {
        type.Field("class", &FontSource::Class).Field("File", &FontSource::File).Field("Material", &FontSource::Look);
    }

    std::string Class;
    std::shared_ptr<TextAsset> File;
    std::shared_ptr<Material> Look;
};

} // namespace

/// A font file with the glyphs taken from it so far. The fonts of the built-in file share one.
class Font::Face : public std::enable_shared_from_this<Face> {
public:
    /// Null for the built-in file.
    explicit Face(std::shared_ptr<TextAsset> file) : m_File(std::move(file)) {
        const std::string_view bytes = m_File ? m_File->Bytes() : BuiltInFontFile();
        FT_Face face = nullptr;
        FT_New_Memory_Face(Immortal<FreeType>().Library, reinterpret_cast<const FT_Byte*>(bytes.data()),
                           static_cast<FT_Long>(bytes.size()), 0, &face);
        // Owned before the check, so that a face that opened but is refused gets closed by the
        // throw.
        m_Face.reset(face);
        if (!face || !FT_IS_SCALABLE(face) || FT_Set_Pixel_Sizes(face, 0, EmPixels) != 0)
            throw ContentError("the file is no TrueType or OpenType font");
    }

    static std::shared_ptr<Face> BuiltIn() {
        auto& face = Immortal<std::shared_ptr<Face>>();
        return face ? face : face = std::make_shared<Face>(nullptr);
    }

    // An ascender of 1600 in an em of 2000 units gives 0.8.
    float Ascent() const { return static_cast<float>(m_Face->ascender) / m_Face->units_per_EM; }
    float LineHeight() const { return static_cast<float>(m_Face->height) / m_Face->units_per_EM; }
    FT_UInt IndexOf(char32_t character) const { return FT_Get_Char_Index(m_Face.get(), character); }

    const Glyph& Get(char32_t character) {
        const auto known = m_Glyphs.find(character);
        // The map never moves its entries, so references handed out stay valid as it grows.
        // Characters that the font lacks are kept too, each with the picture of glyph 0.
        return known != m_Glyphs.end() ? known->second : m_Glyphs[character] = Load(IndexOf(character));
    }

private:
    Glyph Load(FT_UInt index) {
        // A glyph that fails to load is kept as an empty one and not tried again.
        if (FT_Load_Glyph(m_Face.get(), index, LoadFlags) != 0)
            return {};
        // FreeType gives this advance in 65536ths of a pixel.
        Glyph glyph{.Advance = m_Face->glyph->linearHoriAdvance / 65536.0f / EmPixels};
        FT_BBox box;
        FT_Outline_Get_CBox(&m_Face->glyph->outline, &box);
        // The box is in 64ths of a pixel and is widened to whole ones: −70 becomes −2 and 70
        // becomes 2. The spread is then added on every side.
        const glm::ivec2 low = glm::ivec2(box.xMin >> 6, box.yMin >> 6) - SpreadPixels;
        const glm::ivec2 size = glm::ivec2((box.xMax + 63) >> 6, (box.yMax + 63) >> 6) + SpreadPixels - low;
        // A space has no outline but still needs its advance.
        if (m_Face->glyph->outline.n_points == 0 || std::max(size.x, size.y) > LargestGlyph)
            return glyph;

        constexpr float PixelShare = 1.0f / EmPixels;
        glyph.Box = {low.x * PixelShare, low.y * PixelShare, size.x * PixelShare, size.y * PixelShare};
        // The face keeps the glyph and the glyph its texture, so a strong pointer in here would
        // keep all three alive for ever. Once the face is gone, the picture stays empty.
        glyph.Distances = std::make_shared<Texture>(size.x, size.y, [=, face = weak_from_this()] {
            Picture picture(size.x, size.y, {255, 255, 255, 0});
            if (const std::shared_ptr<Face> alive = face.lock())
                alive->Paint(index, low, picture);
            return picture;
        });
        return glyph;
    }

    /// `low` is the picture's lower left corner, in pixels from the pen.
    void Paint(FT_UInt index, glm::ivec2 low, Picture& picture) {
        // By way of a bitmap: distances taken from the outline itself go wrong where strokes overlap.
        const FT_GlyphSlot slot = m_Face->glyph;
        // Loads the glyph again, because the face has a single slot and others may have used it
        // since.
        if (FT_Load_Glyph(m_Face.get(), index, LoadFlags | FT_LOAD_RENDER) != 0 ||
            FT_Render_Glyph(slot, FT_RENDER_MODE_SDF) != 0)
            return;
        for (int row = 0; row < static_cast<int>(slot->bitmap.rows); ++row) {
            for (int column = 0; column < static_cast<int>(slot->bitmap.width); ++column) {
                // Bitmap rows run down and picture rows up: with a top of 40 and `low.y` of −10,
                // row 0 lands at y = 49.
                const int x = slot->bitmap_left + column - low.x, y = slot->bitmap_top - 1 - row - low.y;
                // The rendered bitmap may be larger than the box worked out in `Load`.
                if (x >= 0 && x < picture.Width && y >= 0 && y < picture.Height)
                    picture.At(x, y).a = slot->bitmap.buffer[row * slot->bitmap.pitch + column];
            }
        }
    }

    // FreeType reads from these bytes as long as the face is open. Declared before `m_Face`, so it
    // is released after it.
    std::shared_ptr<TextAsset> m_File;
    std::unique_ptr<FT_FaceRec, FT_Error (*)(FT_Face)> m_Face{nullptr, FT_Done_Face};
    std::unordered_map<char32_t, Glyph> m_Glyphs;
};

void Font::Describe(TypeBuilder<Font>& type) {
    type.Base<Asset>().Property("Material", &Font::GetMaterial);
}

std::shared_ptr<Font> Font::Decode(const AssetSource& source) {
    const auto stored = ReadRecord<FontSource>(ResolveAssets(ParseJson(source.Bytes), source));
    // Without a "File" the font uses the built-in one.
    auto font = std::make_shared<Font>(std::string(source.Name), stored.File);
    if (stored.Look)
        font->m_Material = stored.Look;
    return font;
}

const std::shared_ptr<Font>& Font::Default() {
    struct Holder {
        std::shared_ptr<Font> Content = std::make_shared<Font>("Default");
    };
    return Immortal<Holder>().Content;
}

// Each font gets a material of its own, even where the face is shared, so changing one leaves the
// others alone.
Font::Font(std::string name, std::shared_ptr<TextAsset> file)
    : m_Face(file ? std::make_shared<Face>(std::move(file)) : Face::BuiltIn()),
      m_Material(std::make_shared<Material>(Shader::Text, Blend::Alpha)) {
    // Must precede the move of `name`.
    m_Material->SetName(name + " Material");
    SetName(std::move(name));
}

float Font::Ascent() const {
    return m_Face->Ascent();
}

float Font::LineHeight() const {
    return m_Face->LineHeight();
}

bool Font::HasCharacter(char32_t character) const {
    // Index 0 is FreeType's answer for a character that the font lacks.
    return m_Face->IndexOf(character) != 0;
}

const Glyph& Font::GetGlyph(char32_t character) const {
    return m_Face->Get(character);
}

} // namespace Engine
