/*
 * Holds pixels that are given at once, painted on first demand or borrowed from another texture,
 * with the size known from the start.
 */
#include "engine/render/Texture.h"

#include "engine/core/Describe.h"
#include "engine/render/Sprite.h"

namespace Engine {

void Texture::Describe(TypeBuilder<Texture>& type) {
    type.Base<Asset>().Property("Width", &Texture::Width).Property("Height", &Texture::Height);
}

std::shared_ptr<Texture> Texture::Decode(const AssetSource& source) {
    return Sprite::Decode(source);
}

// The size is read before the move because the members are declared in that order.
Texture::Texture(Picture picture) : m_Width(picture.Width), m_Height(picture.Height), m_Picture(std::move(picture)) {}

Texture::Texture(int width, int height, std::function<Picture()> paint)
    : m_Width(width), m_Height(height), m_Paint(std::move(paint)) {}

// Sharing from a texture that itself shares goes straight to the owner, so chains don't grow.
Texture::Texture(const std::shared_ptr<Texture>& other)
    : m_Source(other->m_Source ? other->m_Source : other), m_Width(other->m_Width), m_Height(other->m_Height) {}

const Picture& Texture::Pixels() const {
    if (m_Source)
        return m_Source->Pixels();
    // The painter is cleared as it is called, so it runs once.
    if (m_Paint)
        m_Picture = std::exchange(m_Paint, nullptr)();
    return m_Picture;
}

} // namespace Engine
