/*
 * Turns a stream of fed events into a state of mouse, keys and touches that holds still for a
 * whole frame. The `Feed` functions only append to a queue; once a frame, `BeginFrame` clears what
 * belonged to the last frame and applies events in order. An event that would hide a change from
 * this frame's readers stops the queue, and it and all after it wait for the next frame. So a
 * press and a release fed together are seen in two successive frames. The query functions read the
 * one shared `State`.
 */
#include "engine/window/Input.h"

#include "engine/core/Immortal.h"
#include "engine/core/Loop.h"

#include <algorithm>
#include <array>
#include <vector>

namespace Engine {

namespace {

/// A button or a key.
struct Switch {
    bool Held = false;
    /// In this frame.
    bool Changed = false;

    /// False when it must wait for the next frame.
    bool Set(bool down) {
        if (down == Held)
            return true;
        // One change per frame: when a press has been applied, the release behind it is refused
        // and stays in the queue, so the press is seen as held for a frame.
        if (Changed)
            return false;
        Held = down;
        return Changed = true;
    }
};

struct Fed {
    enum { MouseMove, Button, Wheel, Finger, Keyboard, TextByte, Cancel } Kind;
    /// Of the button, finger or key; or the byte.
    int Id = 0;
    // For the wheel these are the notches turned, not a place.
    Vec2 Position;
    bool Down = false;
};

struct State {
    // The phase before `Phase::Input`, so that all who read there see the same.
    State() {
        Loop::Add(Phase::Loading, [this] { BeginFrame(); });
    }

    void BeginFrame() {
        Wheel = {};
        Typed.clear();
        WasCancelled = false;
        for (Switch& button : Buttons)
            button.Changed = false;
        for (Switch& key : Keys)
            key.Changed = false;
        // An ended touch stays in the list for the frame in which it ended, and goes here at the
        // start of the next.
        std::erase_if(Touches, [](const Touch& touch) { return touch.Phase == TouchPhase::Ended; });
        for (Touch& touch : Touches)
            touch = {touch.FingerId, touch.Position, {}, TouchPhase::Stationary};

        // Only the applied events are erased; the refused one becomes the first of the next frame.
        auto next = Queue.begin();
        while (next != Queue.end() && Apply(*next))
            ++next;
        Queue.erase(Queue.begin(), next);
    }

    /// False when it, and so all after it, must wait for the next frame.
    bool Apply(const Fed& fed) {
        switch (fed.Kind) {
        case Fed::MouseMove:
            // After a button change the pointer stays put for this frame, so that readers find the
            // press or release where it happened. A move to the same position changes nothing and
            // may pass.
            if (fed.Position != Mouse && std::ranges::any_of(Buttons, &Switch::Changed))
                return false;
            Mouse = fed.Position;
            return HasMouse = true;
        case Fed::Button: HasMouse = true; return Buttons.at(fed.Id).Set(fed.Down);
        case Fed::Wheel: Wheel += fed.Position; return true;
        case Fed::Finger: return ApplyFinger(fed);
        case Fed::Keyboard: return Keys.at(fed.Id).Set(fed.Down);
        case Fed::TextByte: Typed += static_cast<char>(fed.Id); return true;
        case Fed::Cancel: return CancelAll();
        }
        return true;
    }

    // Releases everything at once, but first waits until this frame has no fresh change, so that a
    // press or touch just begun is seen before it ends. After that wait, `Set` can't refuse the
    // releases below.
    bool CancelAll() {
        const auto isNew = [](const Touch& touch) {
            return touch.Phase == TouchPhase::Began || touch.Phase == TouchPhase::Ended;
        };
        if (std::ranges::any_of(Buttons, &Switch::Changed) || std::ranges::any_of(Keys, &Switch::Changed) ||
            std::ranges::any_of(Touches, isNew))
            return false;
        for (Switch& button : Buttons)
            button.Set(false);
        for (Switch& key : Keys)
            key.Set(false);
        for (Touch& touch : Touches)
            touch.Phase = TouchPhase::Ended;
        Ignored.clear();
        return WasCancelled = true;
    }

    bool ApplyFinger(const Fed& fed) {
        // A finger ignored at its start stays ignored until it is lifted, even if the other finger
        // has gone by then.
        if (std::ranges::find(Ignored, fed.Id) != Ignored.end()) {
            if (!fed.Down)
                std::erase(Ignored, fed.Id);
            return true;
        }
        const auto touch = std::ranges::find(Touches, fed.Id, &Touch::FingerId);
        // Lifting an unknown finger is consumed without effect; any other event of one begins a
        // touch.
        if (touch == Touches.end())
            return !fed.Down || BeginTouch(fed);
        // Beginning and end are each shown for a full frame. This also holds back a finger whose
        // id is used again right after its touch ended.
        if (touch->Phase == TouchPhase::Began || touch->Phase == TouchPhase::Ended)
            return false;
        if (!fed.Down)
            touch->Phase = TouchPhase::Ended;
        else if (fed.Position != touch->Position)
            touch->Phase = TouchPhase::Moved;
        // Several moves add up within a frame: from 10 to 14 and on to 20 gives a delta of 10.
        // Lifting elsewhere adds its distance too.
        touch->Delta += fed.Position - touch->Position;
        touch->Position = fed.Position;
        return true;
    }

    // With multi-touch off, a finger that follows one lifted in this frame waits until that touch
    // is gone, and then begins normally. Beside a finger that is still down it is ignored.
    bool BeginTouch(const Fed& fed) {
        if (MultiTouch || Touches.empty())
            Touches.push_back({fed.Id, fed.Position, {}, TouchPhase::Began});
        else if (Touches.front().Phase == TouchPhase::Ended)
            return false;
        else
            Ignored.push_back(fed.Id);
        return true;
    }

    std::vector<Fed> Queue;
    std::vector<Touch> Touches;
    /// Fingers that came down beside another while multi-touch was off.
    std::vector<int> Ignored;
    std::array<Switch, static_cast<int>(MouseButton::Count)> Buttons;
    std::array<Switch, static_cast<int>(Key::Count)> Keys;
    Vec2 Mouse;
    Vec2 Wheel;
    std::string Typed;
    bool WasCancelled = false;
    // Set by the first move or button event, not by the wheel, and it stays set from then on.
    bool HasMouse = false;
    bool MultiTouch = true;
};

State& Now() {
    return Immortal<State>();
}

// Returns a copy of the switch. `at` throws for a value outside the array, `Count` included.
Switch Of(MouseButton button) {
    return Now().Buttons.at(static_cast<std::size_t>(button));
}

Switch Of(Key key) {
    return Now().Keys.at(static_cast<std::size_t>(key));
}

} // namespace

Vec2 Input::MousePosition() {
    return Now().Mouse;
}

bool Input::HasMouse() {
    return Now().HasMouse;
}

bool Input::IsHeld(MouseButton button) {
    return Of(button).Held;
}

bool Input::WasPressed(MouseButton button) {
    // As a switch changes at most once per frame, the pressed and released queries are never both
    // true for it.
    return Of(button).Changed && Of(button).Held;
}

bool Input::WasReleased(MouseButton button) {
    return Of(button).Changed && !Of(button).Held;
}

Vec2 Input::Wheel() {
    return Now().Wheel;
}

// A view into the live list, which `BeginFrame` rewrites: don't keep it beyond the frame.
std::span<const Touch> Input::Touches() {
    return Now().Touches;
}

bool Input::MultiTouchEnabled() {
    return Now().MultiTouch;
}

// Applies to touches that begin from now on; those already in the list go on.
void Input::SetMultiTouchEnabled(bool enabled) {
    Now().MultiTouch = enabled;
}

bool Input::IsHeld(Key key) {
    return Of(key).Held;
}

bool Input::WasPressed(Key key) {
    return Of(key).Changed && Of(key).Held;
}

bool Input::WasReleased(Key key) {
    return Of(key).Changed && !Of(key).Held;
}

std::string_view Input::TypedText() {
    return Now().Typed;
}

bool Input::WasCancelled() {
    return Now().WasCancelled;
}

void Input::FeedMouseMove(Vec2 position) {
    Now().Queue.push_back({Fed::MouseMove, 0, position});
}

void Input::FeedMouseButton(MouseButton button, bool down) {
    Now().Queue.push_back({Fed::Button, static_cast<int>(button), {}, down});
}

void Input::FeedWheel(Vec2 notches) {
    Now().Queue.push_back({Fed::Wheel, 0, notches});
}

void Input::FeedTouch(int fingerId, Vec2 position, bool down) {
    Now().Queue.push_back({Fed::Finger, fingerId, position, down});
}

void Input::FeedKey(Key key, bool down) {
    Now().Queue.push_back({Fed::Keyboard, static_cast<int>(key), {}, down});
}

void Input::FeedText(std::string_view text) {
    // Text bytes are never refused, so all bytes of one call arrive in the same frame and a
    // character of several bytes isn't split.
    for (const char byte : text)
        Now().Queue.push_back({Fed::TextByte, byte, {}});
}

void Input::FeedCancel() {
    // Queued like the rest, so events fed before it are applied first.
    Now().Queue.push_back({Fed::Cancel});
}

} // namespace Engine
