#pragma once

#include "engine/render/Texture.h"

namespace Engine {

/// A texture for the UI or for a `SpriteRenderer`. Each sprite is a whole texture: the renderer itself gathers small
/// ones on one sheet, so that they are drawn together. Stored as a PNG file or as a drawing (Drawing.h).
class Sprite : public Texture {
public:
    static void Describe(TypeBuilder<Sprite>& type);
    static std::shared_ptr<Sprite> Decode(const AssetSource& source);

    /// UI units in one unit of the world.
    static constexpr float UnitsPerWorldUnit = 100;

    /// A new sprite without a border that shares the texture's pixels, name and natural size.
    static std::shared_ptr<Sprite> Over(const std::shared_ptr<Texture>& texture);

    using Texture::Texture;

    /// The natural size in UI units.
    Vec2 Size() const { return m_Size; }
    /// The margins that keep their size when it is stretched in nine slices: left, bottom, right, top, in UI units.
    Vec4 Border() const { return m_Border; }
    void SetBorder(Vec4 border) { m_Border = border; }
    bool HasBorder() const { return m_Border != Vec4(0); }
    /// The texture coordinates of the whole sprite, and of the part inside its border.
    Rect OuterUv() const { return {0, 0, 1, 1}; }
    Rect InnerUv() const;

private:
    Vec2 m_Size{Width(), Height()};
    Vec4 m_Border;
};

/// Sprites that are loaded together and found by name. Stored as {"Sprites": [{"asset": "png_Coin"}, ...]}.
class SpriteAtlas : public Asset {
public:
    static void Describe(TypeBuilder<SpriteAtlas>& type);

    /// The sprite whose `Name` that is; null when there is none.
    std::shared_ptr<Sprite> GetSprite(std::string_view name) const;
    const std::vector<std::shared_ptr<Sprite>>& Sprites() const { return m_Sprites; }
    void Add(std::shared_ptr<Sprite> sprite) { m_Sprites.push_back(std::move(sprite)); }

private:
    std::vector<std::shared_ptr<Sprite>> m_Sprites;
};

} // namespace Engine
