#pragma once

#include "engine/core/Asset.h"
#include "engine/render/Picture.h"

namespace Engine {

/// A picture to draw with; it never changes. Texture coordinates run from (0, 0) at its lower left to (1, 1).
/// Stored as a PNG file or as a drawing (Drawing.h).
class Texture : public Asset {
public:
    static void Describe(TypeBuilder<Texture>& type);
    static std::shared_ptr<Texture> Decode(const AssetSource& source);

    explicit Texture(Picture picture);
    /// `paint` runs when the pixels are first needed, which without a display is never.
    Texture(int width, int height, std::function<Picture()> paint);

    /// In pixels.
    int Width() const { return m_Width; }
    int Height() const { return m_Height; }
    const Picture& Pixels() const;
    /// The texture that holds its pixels: itself, unless it was made over another.
    const Texture& Source() const { return m_Source ? *m_Source : *this; }

protected:
    /// Shares the pixels of another.
    explicit Texture(const std::shared_ptr<Texture>& other);

private:
    std::shared_ptr<Texture> m_Source;
    int m_Width;
    int m_Height;
    mutable std::function<Picture()> m_Paint;
    mutable Picture m_Picture;
};

} // namespace Engine
