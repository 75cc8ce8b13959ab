#pragma once

#include "engine/scene/SceneObject.h"

// What the event system (EventSystem.h) delivers. A component takes an event by also deriving from its handler:
//
//     class Knob : public Component, public DragHandler { void OnDrag(const PointerEvent& event) override; };
//
// Unless said otherwise, an event goes to the nearest object, from the one under the pointer up the tree, that has an
// enabled handler for it, and there to every such component.
namespace Engine {

class Camera;

enum class PointerButton { Left, Right, Middle };

/// One element, or collider, under a screen point.
struct PointerHit {
    Handle<SceneObject> Target;
    /// The camera that shows it; none for a canvas on the screen itself.
    Handle<Camera> EventCamera;
    Vec3 WorldPosition{0};
};

/// The state of one finger or mouse button. Positions are screen pixels from the lower left.
struct PointerEvent {
    static void Describe(TypeBuilder<PointerEvent>& type);

    /// Fingers count from 0; the mouse's left, right and middle buttons are -1, -2 and -3.
    int PointerId = -1;
    PointerButton Button = PointerButton::Left;
    Vec2 Position{0};
    /// The movement since the event before.
    Vec2 Delta{0};
    Vec2 PressPosition{0};
    /// Notches of the wheel; y is positive away from the user.
    Vec2 ScrollDelta{0};
    /// The front element under the pointer, now and when it was pressed.
    PointerHit Hovered;
    PointerHit PressHit;
    /// The object that took the press, and the one that takes the drag.
    Handle<SceneObject> Pressed;
    Handle<SceneObject> Dragged;
    bool IsDragging = false;
};

struct UIEventHandler {
    virtual ~UIEventHandler() = default;
};

struct PointerDownHandler : UIEventHandler {
    virtual void OnPointerDown(const PointerEvent& event) = 0;
};
/// Comes to the object that took the press, wherever the pointer is by then; and early when another object, such as a
/// scroll view round it, takes the pointer over as a drag.
struct PointerUpHandler : UIEventHandler {
    virtual void OnPointerUp(const PointerEvent& event) = 0;
};
/// A release over the element that was pressed, unless another object took the pointer over.
struct PointerClickHandler : UIEventHandler {
    virtual void OnPointerClick(const PointerEvent& event) = 0;
};
/// Enter and exit come to the element under the pointer and to each of its ancestors.
struct PointerEnterHandler : UIEventHandler {
    virtual void OnPointerEnter(const PointerEvent& event) = 0;
};
struct PointerExitHandler : UIEventHandler {
    virtual void OnPointerExit(const PointerEvent& event) = 0;
};

/// The drag belongs to the nearest object with any of the three drag handlers.
struct BeginDragHandler : UIEventHandler {
    virtual void OnBeginDrag(const PointerEvent& event) = 0;
};
struct DragHandler : UIEventHandler {
    /// A press that may become a drag.
    virtual void OnInitializePotentialDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent& event) = 0;
    /// False to have the drag begin with the first movement, not after a few units.
    virtual bool WantsDragThreshold() const { return true; }
    /// True to take the drag also of a finger that came down over nothing, or over something that is gone by now, once
    /// it is over this element.
    virtual bool TakesHeldFingers() const { return false; }
};
struct EndDragHandler : UIEventHandler {
    virtual void OnEndDrag(const PointerEvent& event) = 0;
};
/// Something that was dragged is released over this element.
struct DropHandler : UIEventHandler {
    virtual void OnDrop(const PointerEvent& event) = 0;
};
struct ScrollHandler : UIEventHandler {
    virtual void OnScroll(const PointerEvent& event) = 0;
};

/// A press selects the nearest object with this handler, or nothing. The events below go to the selected object alone.
struct SelectHandler : UIEventHandler {
    virtual void OnSelect() = 0;
};
struct DeselectHandler : UIEventHandler {
    virtual void OnDeselect() = 0;
};
/// In every frame.
struct UpdateSelectedHandler : UIEventHandler {
    virtual void OnUpdateSelected() = 0;
};
/// An arrow key; `direction` is one step along x or y.
struct MoveHandler : UIEventHandler {
    virtual void OnMove(Vec2 direction) = 0;
};
/// The enter key.
struct SubmitHandler : UIEventHandler {
    virtual void OnSubmit() = 0;
};
/// The back key.
struct CancelHandler : UIEventHandler {
    virtual void OnCancel() = 0;
};

/// A component that lets touches pass through parts of its object's graphic and of the graphics below it in the tree.
struct TouchFilter {
    virtual ~TouchFilter() = default;
    /// False lets the touch through to what lies behind.
    virtual bool TakesTouch(Vec2 screenPosition, const Camera* eventCamera) const = 0;
};

} // namespace Engine
