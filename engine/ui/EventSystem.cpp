/*
 * Turns touches, the mouse and keys into calls on the handler components of scene objects, in the
 * input phase of the frame loop. The dispatcher moves a pointer, finds the frontmost hit under it,
 * then lets it hover, press or drag, and release. A press fixes who will hear of the up, the click
 * and the drag; these are kept as handles, because an object may be destroyed before the release.
 * Keys run last and go to the selected object, so they reach a selection made by a press in the
 * same frame. The pointers and the selection live in one `Dispatcher`, which the static functions
 * of `EventSystem` share.
 */
#include "engine/ui/EventSystem.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/core/Loop.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/PhysicsRaycaster.h"
#include "engine/window/Input.h"
#include "engine/window/Screen.h"

#include <algorithm>
#include <deque>

namespace Engine {

namespace {

/// How far a press must move to become a drag, in canvas units.
constexpr float DragThreshold = 10;

/// One finger or mouse button, and the events that it causes.
class Pointer {
public:
    // Fingers have ids from 0 up and act as the left button. Mouse buttons have negative ids, and
    // this undoes the `-1 - button` of `RunMouse`: id -3 gives button 2.
    explicit Pointer(int id) {
        m_Event.PointerId = id;
        m_Event.Button = id < 0 ? static_cast<PointerButton>(-id - 1) : PointerButton::Left;
    }

    int Id() const { return m_Event.PointerId; }
    const PointerHit& Hovered() const { return m_Event.Hovered; }

    void MoveTo(Vec2 position, Vec2 delta, const PointerHit& hit) {
        m_Event.Position = position;
        m_Event.Delta = delta;
        m_Event.Hovered = hit;
    }

    /// Exits what isn't `object` or above it any more, innermost first, and enters the rest.
    void Hover(SceneObject* object) {
        // `i` moves on only past what stays, since erasing slides the next entry into its place.
        // An entry whose object is gone is dropped without an event, because `Send` ignores null.
        for (std::size_t i = 0; i < m_Entered.size();) {
            SceneObject* entered = m_Entered[i].Get();
            if (entered && object && object->GetTransform().IsChildOf(entered->GetTransform())) {
                ++i;
                continue;
            }
            // Erased before the exit is sent, so the handler runs when the list no longer counts
            // the object as entered.
            m_Entered.erase(m_Entered.begin() + static_cast<std::ptrdiff_t>(i));
            EventSystem::Send(entered, &PointerExitHandler::OnPointerExit, m_Event);
        }
        // New entries go in ahead of those that stayed, which keeps the list innermost first. With
        // [A] entered and C hovered, where C is in B and B in A, C goes to 0 and B to 1, giving
        // [C, B, A].
        auto place = std::ptrdiff_t{0};
        for (Transform* at = object ? &object->GetTransform() : nullptr; at; at = at->Parent()) {
            if (std::ranges::find(m_Entered, &at->GetObject(), &Handle<SceneObject>::Get) != m_Entered.end())
                continue;
            m_Entered.insert(m_Entered.begin() + place++, &at->GetObject());
            EventSystem::Send(&at->GetObject(), &PointerEnterHandler::OnPointerEnter, m_Event);
        }
    }

    // Finds the targets before it sends anything, so a handler that changes the scene can't alter
    // who this press belongs to. They may be different objects, as each search climbs from the hit
    // to the nearest ancestor with that kind of handler.
    void Press() {
        SceneObject* target = m_Event.Hovered.Target.Get();
        SceneObject* down = EventSystem::FindHandler<PointerDownHandler>(target);
        m_UpTarget = EventSystem::FindHandler<PointerUpHandler>(target);
        m_ClickTarget = EventSystem::FindHandler<PointerClickHandler>(target);
        m_Event.PressPosition = m_Event.Position;
        m_Event.PressHit = m_Event.Hovered;
        // Without a down handler, the object that would be clicked counts as the pressed one.
        m_Event.Pressed = down ? down : m_ClickTarget;
        m_Event.Dragged = EventSystem::FindHandler<BeginDragHandler, DragHandler, EndDragHandler>(target);
        m_IsDown = true;

        // Other mouse buttons leave the selection alone. A left press or a finger on something
        // that can't be selected clears it, because the search then gives null.
        if (m_Event.Button == PointerButton::Left)
            EventSystem::SetSelected(EventSystem::FindHandler<SelectHandler>(target));
        EventSystem::Send(down, &PointerDownHandler::OnPointerDown, m_Event);
        EventSystem::Send(m_Event.Dragged.Get(), &DragHandler::OnInitializePotentialDrag, m_Event);
    }

    // Runs in frames without a press, also while the pointer is up; then `Dragged` is null and it
    // returns. A pointer at rest sends nothing, unless a handler has just taken it over: it may
    // have moved far enough before that.
    void Drag() {
        const bool isNew = IsIdle() && OfferIdle();
        if (!m_Event.Dragged || (m_Event.Delta == Vec2(0) && !isNew))
            return;
        if (!m_Event.IsDragging) {
            if (!HasLeftThreshold())
                return;
            m_Event.IsDragging = true;
            EventSystem::Send(m_Event.Dragged.Get(), &BeginDragHandler::OnBeginDrag, m_Event);
            // From here the press belongs to the drag. Another object loses its click, and gets
            // its up now rather than at the release; the dragged object itself keeps both.
            if (m_ClickTarget != m_Event.Dragged)
                m_ClickTarget = nullptr;
            if (m_UpTarget != m_Event.Dragged)
                SendUp();
        }
        EventSystem::Send(m_Event.Dragged.Get(), &DragHandler::OnDrag, m_Event);
    }

    // The up goes first, and even when the pointer has left its target or the input was cancelled.
    // The later targets are searched for after it, so what the up handler disabled or asked to
    // destroy gets no click or drop.
    void Release() {
        SendUp();
        if (Input::WasCancelled())
            m_Event.Hovered = {}; // a release over nothing: no click, and no drop
        // A click needs the same click handler under the pointer at the press and at the release.
        // They may also both be null, and then `Send` does nothing.
        if (m_ClickTarget.Get() == EventSystem::FindHandler<PointerClickHandler>(m_Event.Hovered.Target.Get()))
            EventSystem::Send(m_ClickTarget.Get(), &PointerClickHandler::OnPointerClick, m_Event);
        if (m_Event.IsDragging) {
            EventSystem::Send(EventSystem::FindHandler<DropHandler>(m_Event.Hovered.Target.Get()), &DropHandler::OnDrop,
                              m_Event);
            EventSystem::Send(m_Event.Dragged.Get(), &EndDragHandler::OnEndDrag, m_Event);
        }
        // Cleared only after the last event, so that the drop and end drag handlers can still read
        // what was pressed and dragged.
        m_Event.Pressed = m_Event.Dragged = m_ClickTarget = nullptr;
        m_Event.IsDragging = m_IsDown = false;
    }

    // Works on a copy, so the scroll distance doesn't linger in the events that this pointer sends
    // later.
    void Scroll(Vec2 notches) const {
        PointerEvent event = m_Event;
        event.ScrollDelta = notches;
        EventSystem::Send(EventSystem::FindHandler<ScrollHandler>(event.Hovered.Target.Get()), &ScrollHandler::OnScroll,
                          event);
    }

private:
    /// Whether it is down, and what it came down on was nothing or is gone.
    bool IsIdle() const { return m_IsDown && !m_Event.PressHit.Target && !m_Event.Dragged; }

    // Lets a handler under a held pointer adopt it as a drag. The press position stays where the
    // pointer came down, so the way it has already gone counts towards the threshold.
    bool OfferIdle() {
        SceneObject* object = EventSystem::FindHandler<DragHandler>(m_Event.Hovered.Target.Get());
        if (!object || !object->GetComponent<DragHandler>()->TakesHeldFingers())
            return false;
        // The adopter also becomes the up target, so `Drag` doesn't send its up early.
        // `IsDragging` may still be true from a drag whose object is gone; left so, the adopter
        // would get no `OnBeginDrag`.
        m_Event.Dragged = m_UpTarget = object;
        m_Event.IsDragging = false;
        return true;
    }

    // Needs a live `Dragged`, which `Drag` checks first. The threshold is scaled from canvas units
    // to screen ones: on a screen twice as wide as `Canvas::Width` it is 20. An object with only
    // begin or end handlers has no `DragHandler` to ask, and so uses the threshold.
    bool HasLeftThreshold() const {
        const auto* handler = m_Event.Dragged->GetComponent<DragHandler>();
        return (handler && !handler->WantsDragThreshold()) || glm::distance(m_Event.Position, m_Event.PressPosition) >=
                                                                  DragThreshold * Screen::Size().x / Canvas::Width;
    }

    // Empties the target before the call, so one press gives at most one up, whether the start of
    // a drag or the release sends it.
    void SendUp() {
        EventSystem::Send(std::exchange(m_UpTarget, nullptr).Get(), &PointerUpHandler::OnPointerUp, m_Event);
    }

    PointerEvent m_Event;
    bool m_IsDown = false;
    Handle<SceneObject> m_UpTarget;
    Handle<SceneObject> m_ClickTarget;
    /// The objects that have had an enter and no exit, innermost first.
    std::vector<Handle<SceneObject>> m_Entered;
};

class Dispatcher {
public:
    // The loop keeps `this`, so the dispatcher must outlive it. Fingers are reset first because a
    // lifted one isn't in the list of touches, and would otherwise still count as over its last
    // target.
    Dispatcher() {
        Loop::Add(Phase::Input, [this] {
            for (Pointer& pointer : Pointers)
                if (pointer.Id() >= 0)
                    pointer.MoveTo(Vec2(0), Vec2(0), {}); // a lifted finger is over nothing
            RunTouches();
            RunMouse();
            RunKeys();
        });
    }

    // One for each id seen so far; they are reused and not removed. Adding to the end of a deque
    // leaves references to the others valid.
    std::deque<Pointer> Pointers;
    Handle<SceneObject> Selected;

private:
    Pointer& PointerOf(int id) {
        const auto found = std::ranges::find(Pointers, id, &Pointer::Id);
        return found != Pointers.end() ? *found : Pointers.emplace_back(id);
    }

    // `CastAll` appends, so the shared buffer is cleared first. Outside the screen nothing is cast
    // and the hit is empty.
    PointerHit FrontHit(Vec2 position) {
        m_Hits.clear();
        if (Rect{0, 0, Screen::Size().x, Screen::Size().y}.Contains(position))
            EventSystem::CastAll(position, m_Hits);
        return m_Hits.empty() ? PointerHit{} : m_Hits.front();
    }

    void RunTouches() {
        for (const Touch& touch : Input::Touches()) {
            Pointer& pointer = PointerOf(touch.FingerId);
            pointer.MoveTo(touch.Position, touch.Delta, FrontHit(touch.Position));
            // Before the press, so an object gets its enter ahead of its down.
            pointer.Hover(pointer.Hovered().Target.Get());
            if (touch.Phase == TouchPhase::Began)
                pointer.Press();
            else
                pointer.Drag();
            // In its last frame a finger still drags, then releases, and then exits what it was
            // in, since a lifted finger hovers over nothing.
            if (touch.Phase == TouchPhase::Ended) {
                pointer.Release();
                pointer.Hover(nullptr);
            }
        }
    }

    void RunMouse() {
        if (!Input::HasMouse())
            return;
        const Vec2 position = Input::MousePosition();
        // In the first frame there is no earlier position, so the movement is zero rather than a
        // jump from the corner.
        const Vec2 delta = position - m_LastMousePosition.value_or(position);
        m_LastMousePosition = position;
        const PointerHit hit = FrontHit(position);
        for (const MouseButton button : {MouseButton::Left, MouseButton::Right, MouseButton::Middle}) {
            Pointer& pointer = PointerOf(-1 - static_cast<int>(button));
            pointer.MoveTo(position, delta, hit);
            // The buttons share one position, so only the left one hovers; otherwise an object
            // would get an enter and an exit from each of them.
            if (button == MouseButton::Left)
                pointer.Hover(hit.Target.Get());
            // Both tests can hold in one frame, and then the press goes out before the release.
            if (Input::WasPressed(button))
                pointer.Press();
            else
                pointer.Drag();
            if (Input::WasReleased(button))
                pointer.Release();
        }
        if (Input::Wheel() != Vec2(0))
            PointerOf(-1).Scroll(Input::Wheel());
    }

    // Reads `Selected` anew for each event, so when one handler changes the selection, the next
    // event goes to the new object.
    void RunKeys() {
        if (Selected && Selected->IsDestroyRequested())
            return;
        EventSystem::Send(Selected.Get(), &UpdateSelectedHandler::OnUpdateSelected);
        // Opposite keys cancel out: right and left together give 0, right alone 1, left alone -1.
        const Vec2 direction(Input::WasPressed(Key::Right) - Input::WasPressed(Key::Left),
                             Input::WasPressed(Key::Up) - Input::WasPressed(Key::Down));
        if (direction != Vec2(0))
            EventSystem::Send(Selected.Get(), &MoveHandler::OnMove, direction);
        if (Input::WasPressed(Key::Enter))
            EventSystem::Send(Selected.Get(), &SubmitHandler::OnSubmit);
        if (Input::WasBackPressed())
            EventSystem::Send(Selected.Get(), &CancelHandler::OnCancel);
    }

    std::vector<PointerHit> m_Hits;
    std::optional<Vec2> m_LastMousePosition;
};

} // namespace

void PointerEvent::Describe(TypeBuilder<PointerEvent>& type) {
    type.Field("PointerId", &PointerEvent::PointerId)
        .Field("Button", &PointerEvent::Button)
        .Field("Position", &PointerEvent::Position)
        .Field("Delta", &PointerEvent::Delta)
        .Field("PressPosition", &PointerEvent::PressPosition)
        .Field("ScrollDelta", &PointerEvent::ScrollDelta)
        .Field("Pressed", &PointerEvent::Pressed)
        .Field("Dragged", &PointerEvent::Dragged)
        .Field("IsDragging", &PointerEvent::IsDragging)
        .Property("Hovered", [](const PointerEvent& event) { return event.Hovered.Target; })
        .Property("PressCamera", [](const PointerEvent& event) { return event.PressHit.EventCamera; });
}

void EventSystem::Describe(TypeBuilder<EventSystem>& type) {
    type.StaticProperty("Selected", &Selected, &SetSelected)
        .Static("IsPointerOverUI", &IsPointerOverUI)
        .Static("CastAll", [](Vec2 screenPoint) {
            std::vector<PointerHit> hits;
            CastAll(screenPoint, hits);
            std::vector<Handle<SceneObject>> objects;
            std::ranges::transform(hits, std::back_inserter(objects), &PointerHit::Target);
            return objects;
        });
}

void EventSystem::Start() {
    Immortal<Dispatcher>();
}

void EventSystem::CastAll(Vec2 screenPoint, std::vector<PointerHit>& hits) {
    Canvas::CastAll(screenPoint, hits);
    PhysicsRaycaster::CastAll(screenPoint, hits);
}

bool EventSystem::IsPointerOverUI(std::optional<int> pointerId) {
    return std::ranges::any_of(Immortal<Dispatcher>().Pointers, [&](const Pointer& pointer) {
        // Without an id the pointer is compared with its own, which lets any of them match.
        return pointer.Hovered().Target.WasSet() && pointer.Id() == pointerId.value_or(pointer.Id());
    });
}

SceneObject* EventSystem::Selected() {
    return Immortal<Dispatcher>().Selected.Get();
}

// Stores the new selection before it sends the deselect, so `Selected` already gives the new
// object there. If that handler selects something else, the nested call sends its own events and
// this one skips the select.
void EventSystem::SetSelected(SceneObject* object) {
    SceneObject* before = std::exchange(Immortal<Dispatcher>().Selected, object).Get();
    if (before == object)
        return;
    Send(before, &DeselectHandler::OnDeselect);
    if (Selected() == object) // unless a handler has chosen another
        Send(object, &SelectHandler::OnSelect);
}

} // namespace Engine
