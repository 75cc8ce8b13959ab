/*
 * Makes sprites from PNG bytes, from a drawing described in JSON, or over an existing texture, and
 * finds them by name in an atlas.
 */
#include "engine/render/Sprite.h"

#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/render/Drawing.h"

namespace Engine {

void Sprite::Describe(TypeBuilder<Sprite>& type) {
    type.Base<Texture>().Property("Size", &Sprite::Size).Property("Border", &Sprite::Border, &Sprite::SetBorder);
}

std::shared_ptr<Sprite> Sprite::Decode(const AssetSource& source) {
    if (Picture::IsPng(source.Bytes))
        return std::make_shared<Sprite>(Picture::FromPng(source.Bytes));

    const Drawing drawing(ParseJson(source.Bytes));
    // The function holds its own copy of the drawing, so it can paint after this call has
    // returned.
    auto sprite =
        std::make_shared<Sprite>(drawing.PixelSize().x, drawing.PixelSize().y, [drawing] { return drawing.Paint(); });
    sprite->m_Size = drawing.Size();
    sprite->m_Border = drawing.Border();
    return sprite;
}

std::shared_ptr<Sprite> Sprite::Over(const std::shared_ptr<Texture>& texture) {
    std::shared_ptr<Sprite> sprite(new Sprite(texture));
    sprite->SetName(texture->Name());
    // A sprite over another sprite takes its size, but not its border.
    if (const auto* original = dynamic_cast<const Sprite*>(texture.get()))
        sprite->m_Size = original->m_Size;
    return sprite;
}

Rect Sprite::InnerUv() const {
    // For a size of 100 × 50 and a border of 10, 5, 10, 5, each share is 0.1 and the result is
    // 0.1, 0.1, 0.8, 0.8.
    const Vec4 share = m_Border / Vec4(m_Size, m_Size);
    return {share.x, share.y, 1 - share.x - share.z, 1 - share.y - share.w};
}

void SpriteAtlas::Describe(TypeBuilder<SpriteAtlas>& type) {
    type.Base<Asset>().Field("Sprites", &SpriteAtlas::m_Sprites).Method("GetSprite", &SpriteAtlas::GetSprite);
}

std::shared_ptr<Sprite> SpriteAtlas::GetSprite(std::string_view name) const {
    // Skips empty entries; of several with the same name, the first is found.
    for (const std::shared_ptr<Sprite>& sprite : m_Sprites)
        if (sprite && sprite->Name() == name)
            return sprite;
    return nullptr;
}

} // namespace Engine
