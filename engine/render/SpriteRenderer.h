#pragma once

#include "engine/render/Renderer.h"

namespace Engine {

/// Draws a sprite in the world, centred on its object and upright, seen from −z. Fields: "Sprite", "Size",
/// "FaceCamera".
class SpriteRenderer : public Renderer {
public:
    static void Describe(TypeBuilder<SpriteRenderer>& type);

    /// Without one nothing is drawn.
    const std::shared_ptr<Sprite>& GetSprite() const { return m_Sprite; }
    void SetSprite(std::shared_ptr<Sprite> sprite) { m_Sprite = std::move(sprite); }
    /// In world units; zero for the sprite's own.
    Vec2 Size() const { return m_Size; }
    void SetSize(Vec2 size) { m_Size = size; }
    /// Whether it is turned like the camera, whatever its object's rotation.
    bool FaceCamera() const { return m_FaceCamera; }

private:
    void Draw(DrawList& list) override;

    std::shared_ptr<Sprite> m_Sprite;
    Vec2 m_Size;
    bool m_FaceCamera = false;
    Geometry m_Geometry;
};

} // namespace Engine
