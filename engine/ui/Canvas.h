#pragma once

#include "engine/render/Camera.h"
#include "engine/render/DrawList.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/PointerEvents.h"

namespace Engine {

enum class CanvasMode {
    /// Fills the screen, over all cameras. Its world positions are screen points.
    Screen,
    /// Fills the view of its camera, at the plane distance; like `Screen` while it has none.
    Camera,
    /// Stays where its transform puts it. Drawn by its camera, or without one by each that sees its layer.
    World
};

/// Draws the graphics on its object and below it: a parent behind its children, later siblings in front.
///
/// A canvas inside another takes that one's mode and scale. With a sorting order of its own ("OverrideSorting") or a
/// camera of its own it is drawn apart, in that order or by that camera. Every canvas, nested or not, takes touches
/// only with a `CanvasRaycaster` on its object.
class Canvas : public UIComponent, private Drawable {
public:
    static void Describe(TypeBuilder<Canvas>& type);

    /// Of a canvas that fills the screen, in its own units.
    static constexpr float Width = 720;

    /// The nearest enabled canvas on `transform`'s object or above it; null when there is none.
    static Canvas* Above(Transform* transform);
    /// The outermost enabled canvas round it, or itself.
    Canvas& Root() const;

    CanvasMode Mode() const { return Root().m_Mode; }
    void SetMode(CanvasMode mode);
    /// The canvas's own camera, or that of the canvas round it.
    Camera* GetCamera() const;
    void SetCamera(Camera* camera);
    /// The camera through which screen points meet it: null for one on the screen itself.
    Camera* EventCamera() const;
    float PlaneDistance() const { return Root().m_PlaneDistance; }
    /// Screen pixels for each of its units; 1 in the world.
    float ScaleFactor() const;

    /// Among the canvases of one camera a higher order lies in front.
    int SortingOrder() const;
    void SetSortingOrder(int order) { m_SortingOrder = order; }
    void SetOverrideSorting(bool own) { m_OverrideSorting = own; }

    /// A graphic as it appears.
    struct Element {
        Graphic* Drawn;
        /// With that of the canvas groups above it.
        float Alpha;
        /// In the root canvas's space.
        std::optional<Rect> Clip;
        bool TakesTouches;
    };
    /// The enabled canvases that are drawn apart, from back to front. Valid until the next call.
    static std::span<Canvas* const> InOrder();
    /// The graphics that this canvas draws, from back to front, without those that are wholly clipped. Valid until the
    /// next call.
    std::span<const Element> Elements();
    /// Appends the elements of all canvases that take a touch at that point, from front to back.
    static void CastAll(Vec2 screenPoint, std::vector<PointerHit>& hits);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    /// A stretch of the elements with their triangles. A change builds only its own batch again.
    struct Batch {
        struct Entry {
            std::uint64_t Stamp;
            float Alpha;
            std::optional<Rect> Clip;
            friend bool operator==(const Entry&, const Entry&) = default;
        };
        std::vector<Entry> Entries;
        Geometry Triangles;
    };
    /// What a walk hands down the tree.
    struct Inherited {
        const Transform* Root;
        CanvasGroup::Effect Groups;
        std::optional<Rect> Clip;
        bool TakesInput;
    };

    static std::vector<Canvas*>& Live();
    Canvas* Outer() const { return Above(GetTransform().Parent()); }
    bool IsDrawnApart() const { return m_OverrideSorting || m_Camera || !Outer(); }
    bool IsSeenBy(const DrawList& list) const;
    /// Gives a root canvas the size, place and scale that its mode calls for.
    void FitToScreen();
    void Gather(Transform& transform, Inherited inherited);
    void Submit(DrawList& list) override;
    static void Refill(Batch& batch, std::span<const Element> elements);

    CanvasMode m_Mode = CanvasMode::Screen;
    Handle<Camera> m_Camera;
    float m_PlaneDistance = 100;
    int m_SortingOrder = 0;
    bool m_OverrideSorting = false;

    std::vector<Element> m_Elements;
    std::vector<Batch> m_Batches;
    std::optional<Quat> m_FittedRotation;
};

/// Lets the canvas of its object take touches.
class CanvasRaycaster : public Component {
protected:
    void OnEnable() override;
};

} // namespace Engine
