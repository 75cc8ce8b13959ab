#pragma once

#include "engine/ui/ControlEvent.h"
#include "engine/ui/PointerEvents.h"
#include "engine/ui/UIComponent.h"

namespace Engine {

/// What happens when the content reaches its end.
enum class ScrollEnds {
    Elastic, ///< it can be pulled a little further, and springs back
    Clamped,
    Free
};

/// Moves its content inside its viewport by drag and wheel, in unscaled time. The usual objects are "Viewport" (with a
/// `RectClip`, and a graphic to catch touches between the items) and "Viewport/Content"; they are found by these names
/// unless set.
class ScrollView : public UIComponent,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
public:
    static void Describe(TypeBuilder<ScrollView>& type);

    /// Once in each frame in which the content has moved, with the normalised position.
    ControlEvent<Vec2> OnValueChanged;

    RectTransform* Content() const { return m_Content.Get(); }
    void SetContent(RectTransform* content) { m_Content = content; }
    /// The view's own rectangle when none is set.
    RectTransform& Viewport() const { return m_Viewport ? *m_Viewport : GetRectTransform(); }
    void SetViewport(RectTransform* viewport) { m_Viewport = viewport; }

    bool Horizontal() const { return m_Horizontal; }
    bool Vertical() const { return m_Vertical; }
    void SetHorizontal(bool scrolls) { m_Horizontal = scrolls; }
    void SetEnds(ScrollEnds ends) { m_Ends = ends; }
    /// Whether the content glides on after a drag.
    void SetInertia(bool inertia) { m_Inertia = inertia; }

    /// x from 0 (the left end shows) to 1, y from 0 (the bottom shows) to 1; beyond these while it is pulled too far.
    /// Content that fits is at x 0, y 1. Writing stops the movement along that axis.
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Vec2 position);
    float HorizontalNormalizedPosition() const { return NormalizedPosition().x; }
    float VerticalNormalizedPosition() const { return NormalizedPosition().y; }
    void SetHorizontalNormalizedPosition(float position) { SetNormalized(0, position); }
    void SetVerticalNormalizedPosition(float position) { SetNormalized(1, position); }

    /// Of the content, in units a second.
    Vec2 Velocity() const { return m_Velocity; }
    void SetVelocity(Vec2 velocity) { m_Velocity = velocity; }
    void StopMovement() { m_Velocity = Vec2(0); }
    bool IsDragging() const { return m_Dragging; }

    // A subclass may take these over, and an item may pass its own drags on to them.
    void OnInitializePotentialDrag(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;

protected:
    void OnAwake() override;
    void OnDisable() override;
    /// The content has moved since the frame before; raises `OnValueChanged`.
    virtual void OnMoved();

private:
    void OnLateFrame(float deltaTime) override;

    Vec2 Axes() const { return Vec2(m_Horizontal, m_Vertical); }
    /// In the viewport's space, and at least of its size.
    Rect ContentBounds() const;
    /// What would bring the content back between its ends, were it moved by `move`.
    Vec2 WayBack(Vec2 move) const;
    void SetNormalized(int axis, float position);
    void Glide(float seconds);

    Handle<RectTransform> m_Content;
    Handle<RectTransform> m_Viewport;
    bool m_Horizontal = false;
    bool m_Vertical = true;
    bool m_Inertia = true;
    ScrollEnds m_Ends = ScrollEnds::Elastic;
    /// Units for each notch of the wheel.
    float m_WheelStep = 80;

    bool m_Dragging = false;
    /// The pointer that began to drag last; other fingers don't move the content.
    int m_DragId = 0;
    /// Where the pointer (in the viewport's space) and the content were when the drag began.
    Vec2 m_DragPointer{0};
    Vec2 m_DragContent{0};
    Vec2 m_Velocity{0};
    /// The content's anchored position at the end of the frame before.
    std::optional<Vec2> m_LastPosition;
};

} // namespace Engine
