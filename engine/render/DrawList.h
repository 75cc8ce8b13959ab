#pragma once

#include "engine/render/Geometry.h"
#include "engine/render/Mesh.h"

#include <array>

namespace Engine {

class Camera;
class DrawList;

/// Something that may be part of the picture. While it is shown, it is asked in each frame of a display, once for each
/// camera and a last time for the screen itself.
class Drawable {
public:
    Drawable() = default;
    Drawable(const Drawable&) = delete;

    /// Adds what `list`'s camera sees of it, if anything. Must not show or hide a drawable.
    virtual void Submit(DrawList& list) = 0;

protected:
    ~Drawable() { SetShown(false); }

    void SetShown(bool shown);

private:
    friend class DrawList;

    static constexpr std::size_t Hidden = ~std::size_t{0};
    std::size_t m_ShownIndex = Hidden;
};

/// A change of the whole picture.
struct ScreenEffect {
    /// Multiplies it.
    Color Tint;
    /// From 0 to 1.
    float Blur = 0;

    friend bool operator==(const ScreenEffect&, const ScreenEffect&) = default;
};

/// What one camera draws in one frame. It needs no display, so tests can ask it what would be seen.
///
/// Opaque meshes come first. All else follows by sorting order, then from far to near by its origin, then in the order
/// of addition; drawables are asked in the order in which they were shown.
class DrawList {
public:
    /// What may differ among the meshes of one draw call.
    struct Instance {
        Mat4 ToWorld;
        Color Tint;
        float Power = 0;
        /// The factors on the texture coordinates, then what is added to them.
        Vec4 Tiling{1, 1, 0, 0};

        friend bool operator==(const Instance&, const Instance&) = default;
    };
    struct Item {
        /// A mesh with its material, or else flat geometry.
        Mesh* Solid = nullptr;
        Material* Look = nullptr;
        const Geometry* Flat = nullptr;
        Instance Placed;
        int Order = 0;
        float Depth = 0;
        /// An opaque mesh that casts a shadow or is as large as a floor. Such are expected to stand still: without a
        /// graphics card they are drawn once and kept, and one that changes has all of them drawn again.
        bool IsScenery = false;
    };

    /// Empties it and asks every drawable. A null camera stands for the screen itself.
    void Collect(const Camera* camera);

    /// Null for the screen itself, which lies over all cameras and whose world is the screen points.
    const Camera* GetCamera() const { return m_Camera; }
    /// Whether the camera draws that layer; never for the screen itself.
    bool Sees(int layer) const { return m_Layers >> layer & 1; }
    /// Whether any of that ball may be in view.
    bool Sees(Vec3 center, float radius) const;

    // What is added must stay as it is until the frame is drawn.
    void Add(const Geometry& geometry, const Mat4& toWorld, int sortingOrder = 0, Color tint = {});
    void Add(Mesh& mesh, Material& material, const Instance& instance, int sortingOrder, bool castsShadow);
    /// The main camera's effects act on what it drew, an overlay's on the picture beneath it.
    void Add(const ScreenEffect& effect);

    const Mat4& ViewProjection() const { return m_ViewProjection; }
    /// Items that can be drawn in one call are neighbours.
    std::span<const Item* const> Opaque() const { return m_Opaque; }
    /// In the order of drawing.
    std::span<const Item* const> Blended() const { return m_Blended; }
    /// Also those out of view. Those of one mesh are neighbours.
    std::span<const Item* const> ShadowCasters() const { return m_Casters; }
    /// Likewise.
    std::span<const Item* const> Scenery() const { return m_Scenery; }
    const ScreenEffect& Effect() const { return m_Effect; }
    bool IsEmpty() const { return m_Opaque.empty() && m_Blended.empty(); }

private:
    enum Use : std::uint8_t { IsOpaque = 1, IsBlended = 2, IsCaster = 4 };

    void LookThrough(const Camera* camera);
    void Sort();

    const Camera* m_Camera = nullptr;
    std::uint32_t m_Layers = 0;
    Mat4 m_ViewProjection;
    /// The normals point inwards and have length 1.
    std::array<Vec4, 6> m_Planes;
    /// Gives a point's depth.
    Vec4 m_DepthPlane;
    ScreenEffect m_Effect;
    std::vector<Item> m_Items;
    /// For each item.
    std::vector<std::uint8_t> m_Uses;
    std::vector<const Item*> m_Opaque;
    std::vector<const Item*> m_Blended;
    std::vector<const Item*> m_Casters;
    std::vector<const Item*> m_Scenery;
};

} // namespace Engine
