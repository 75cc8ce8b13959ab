#pragma once

#include "engine/scene/SceneObject.h"

#include <array>

namespace Engine {

class Camera;
class Canvas;
class CanvasGroup;
class Graphic;
class RectClip;
class UIComponent;

/// The transform of a UI element: a rectangle that is placed against its parent's. With the parent's size P (zero for
/// a parent that is a plain transform):
///
///     size        = (AnchorMax - AnchorMin) * P + SizeDelta
///     pivot point = parent's lower left + lerp(AnchorMin, AnchorMax, Pivot) * P + AnchoredPosition
///
/// The pivot point is its local position; both stay in step, whichever is written. y grows upward.
class RectTransform final : public Transform {
public:
    static void Describe(TypeBuilder<RectTransform>& type);

    /// Null for a plain transform, and for null.
    static RectTransform* Of(Transform* transform) {
        return transform && typeid(*transform) == typeid(RectTransform) ? static_cast<RectTransform*>(transform)
                                                                        : nullptr;
    }
    /// A new empty UI element, on its parent's layer.
    static RectTransform& Create(std::string name, Transform* parent = nullptr);

    /// Fractions of the parent: (0, 0) is its lower left, (1, 1) its upper right.
    Vec2 AnchorMin() const { return m_AnchorMin; }
    Vec2 AnchorMax() const { return m_AnchorMax; }
    /// Fractions of its own rectangle.
    Vec2 Pivot() const { return m_Pivot; }
    Vec2 AnchoredPosition() const { return m_AnchoredPosition; }
    Vec2 SizeDelta() const { return m_SizeDelta; }
    void SetAnchors(Vec2 min, Vec2 max);
    void SetPivot(Vec2 pivot);
    void SetAnchoredPosition(Vec2 position);
    void SetSizeDelta(Vec2 delta);

    /// The lower left corner from the lower left anchor, and the upper right corner from the upper right one. Writing
    /// one leaves the other where it is.
    Vec2 OffsetMin() const { return m_AnchoredPosition - m_SizeDelta * m_Pivot; }
    Vec2 OffsetMax() const { return m_AnchoredPosition + m_SizeDelta * (1.0f - m_Pivot); }
    void SetOffsetMin(Vec2 offset) { SetOffsets(offset, OffsetMax()); }
    void SetOffsetMax(Vec2 offset) { SetOffsets(OffsetMin(), offset); }
    void SetOffsets(Vec2 min, Vec2 max);
    /// Covers its parent from now on.
    void Stretch();

    /// In its own space, whose origin is the pivot.
    const Rect& GetRect() const { return m_Rect; }
    Vec2 Size() const { return m_Rect.Size(); }
    /// Chooses the size delta that gives this size with the present anchors.
    void SetSize(Vec2 size) { SetSizeDelta(size - (m_AnchorMax - m_AnchorMin) * ParentRect().Size()); }

    /// Bottom left, top left, top right, bottom right.
    std::array<Vec3, 4> WorldCorners() const;
    /// From its own space to that of `other`.
    Mat4 ToSpaceOf(const Transform& other) const;
    /// The upright rectangle round a transformed one.
    static Rect Enclose(const Rect& rect, const Mat4& matrix);
    /// The upright rectangle round this one alone, in the space of `other`.
    Rect RectIn(const Transform& other) const { return Enclose(m_Rect, ToSpaceOf(other)); }
    /// The upright rectangle round this one and all its active descendants.
    Rect BoundsIn(const Transform& other) const;

    // `camera` is the one that shows the element (`Canvas::EventCamera`), and null for a canvas on the screen itself.
    /// Where a screen point meets the element's plane, in its own space; none when it doesn't.
    std::optional<Vec2> ScreenToLocal(Vec2 screenPoint, const Camera* camera) const;
    bool Contains(Vec2 screenPoint, const Camera* camera) const;
    static Vec2 WorldToScreen(Vec3 point, const Camera* camera);

    /// The enabled components of its object that a walk over a canvas needs, kept here by those components so that the
    /// walk looks nothing up.
    struct Parts {
        Graphic* Drawn = nullptr;
        Canvas* OwnCanvas = nullptr;
        CanvasGroup* Group = nullptr;
        RectClip* Clip = nullptr;
    };
    Parts& LiveParts() { return m_Parts; }

private:
    friend class UIComponent;

    void OnParentChanged() override;
    void OnChildrenChanged() override;
    void OnPositionWritten() override;

    Rect ParentRect() const;
    /// The pivot point for an anchored position of zero.
    Vec2 Reference(const Rect& parent) const;
    /// Works out its rectangle and position, and those of the descendants that this changes.
    void Resolve();
    void Tell(void (UIComponent::*hook)());

    Vec2 m_AnchorMin{0.5f};
    Vec2 m_AnchorMax{0.5f};
    Vec2 m_Pivot{0.5f};
    Vec2 m_AnchoredPosition{0};
    Vec2 m_SizeDelta{100};
    Rect m_Rect{-50, -50, 100, 100};
    Parts m_Parts;
    /// The first of its object's enabled UI components, which are chained.
    UIComponent* m_FirstListener = nullptr;
};

} // namespace Engine
