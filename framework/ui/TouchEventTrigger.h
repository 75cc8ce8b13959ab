/*
 * Forwards the UI events of one object to callbacks that can be set from outside. The event system
 * calls a handler, and the handler passes on the object that the component sits on, without the
 * event itself. A click is the exception: its event is stored first, so that the callback can look
 * it up.
 */
#pragma once

#include "engine/core/Callback.h"
#include "engine/ui/PointerEvents.h"

namespace LumoFramework {

/// Takes every event of its UI element, also those that it has no callback for, and hands the element's object to the
/// callbacks that scripts have set.
class TouchEventTrigger : public Engine::Component,
                          public Engine::PointerClickHandler,
                          public Engine::PointerEnterHandler,
                          public Engine::PointerExitHandler,
                          public Engine::PointerDownHandler,
                          public Engine::PointerUpHandler,
                          public Engine::BeginDragHandler,
                          public Engine::DragHandler,
                          public Engine::EndDragHandler,
                          public Engine::DropHandler,
                          public Engine::ScrollHandler,
                          public Engine::UpdateSelectedHandler,
                          public Engine::SelectHandler,
                          public Engine::DeselectHandler,
                          public Engine::MoveHandler,
                          public Engine::SubmitHandler,
                          public Engine::CancelHandler {
public:
    using VoidDelegate = Engine::Callback<void(Engine::SceneObject* go)>;

    static void Describe(Engine::TypeBuilder<TouchEventTrigger>& type);

    /// The object's trigger, added when it has none.
    static TouchEventTrigger& Get(Engine::SceneObject& go) { return go.GetOrAddComponent<TouchEventTrigger>(); }

    void OnPointerClick(const Engine::PointerEvent& event) override;
    // This and the handlers below drop their event and leave onEventData alone. A callback that
    // reads it during a press or a drag sees the last handled click, or nothing.
    void OnPointerEnter(const Engine::PointerEvent&) override { onEnter(&GetObject()); }
    void OnPointerExit(const Engine::PointerEvent&) override { onExit(&GetObject()); }
    void OnPointerDown(const Engine::PointerEvent&) override { onDown(&GetObject()); }
    void OnPointerUp(const Engine::PointerEvent&) override { onUp(&GetObject()); }
    void OnBeginDrag(const Engine::PointerEvent&) override { onBeginDrag(&GetObject()); }
    // A drag in progress reaches no callback; only its beginning and its end do.
    void OnDrag(const Engine::PointerEvent&) override {}
    void OnEndDrag(const Engine::PointerEvent&) override { onEndDrag(&GetObject()); }
    void OnDrop(const Engine::PointerEvent&) override { onDrop(&GetObject()); }
    void OnScroll(const Engine::PointerEvent&) override { onScroll(&GetObject()); }
    void OnUpdateSelected() override { onUpdateSelect(&GetObject()); }
    void OnSelect() override { onSelect(&GetObject()); }
    void OnDeselect() override { onDeselect(&GetObject()); }
    // The direction is dropped, so the callback learns only that a move took place.
    void OnMove(Engine::Vec2) override { onMove(&GetObject()); }
    // A submit doesn't run onClick either; only a pointer click does.
    void OnSubmit() override {}
    void OnCancel() override { onCancel(&GetObject()); }

    // Each is a single slot, so assigning a callback replaces the one before. One callback can
    // serve several objects, since it is told which object the event came from.
    VoidDelegate onClick, onDown, onEnter, onExit, onUp, onSelect, onUpdateSelect;
    VoidDelegate onBeginDrag, onEndDrag, onCancel, onDeselect, onDrop, onMove, onScroll;
    /// Of the last click that `onClick` was called for.
    std::optional<Engine::PointerEvent> onEventData;

    // For scripts; the component doesn't read them.
    int parameter = 0;
    bool isClickTime = false;
    bool isClickLog = false;
};

} // namespace LumoFramework
