#pragma once

#include "engine/core/Math.h"

#include <span>
#include <string_view>

namespace Engine {

enum class MouseButton { Left, Right, Middle, Count };
/// `Escape` is also the device's back key.
enum class Key { Escape, Enter, Space, Tab, Left, Right, Up, Down, W, A, S, D, E, P, Q, R, T, X, Y, Count };
enum class TouchPhase { Began, Moved, Stationary, Ended };

struct Touch {
    /// From 0; the same while the finger is down.
    int FingerId = 0;
    Vec2 Position;
    /// Movement since the last frame.
    Vec2 Delta;
    TouchPhase Phase = TouchPhase::Began;
};

/// Mouse, fingers and keys as they are in this frame. Positions are screen points, and may lie outside the screen.
///
/// What is fed becomes visible in the next frame, before `Phase::Input`. A button, finger or key goes down or up at
/// most once a frame, and doesn't move on after that: a quick click takes two frames, and each half is seen at its
/// place.
class Input {
public:
    static Vec2 MousePosition();
    /// Whether a mouse was ever moved or pressed.
    static bool HasMouse();
    static bool IsHeld(MouseButton button);
    /// Only in the frame in which it went down.
    static bool WasPressed(MouseButton button);
    static bool WasReleased(MouseButton button);
    /// Notches turned in this frame; y is positive away from the user.
    static Vec2 Wheel();

    /// In order of arrival; a lifted finger is listed for one last frame. The mouse isn't among them.
    static std::span<const Touch> Touches();
    static int TouchCount() { return static_cast<int>(Touches().size()); }
    /// While off, a finger that comes down beside another is ignored.
    static bool MultiTouchEnabled();
    static void SetMultiTouchEnabled(bool enabled);

    static bool IsHeld(Key key);
    static bool WasPressed(Key key);
    static bool WasReleased(Key key);
    static bool WasBackPressed() { return WasPressed(Key::Escape); }
    /// What was typed in this frame, as UTF-8 with a '\b' for each backspace.
    static std::string_view TypedText();

    /// Whether what was released or lifted in this frame was taken from the player, and so means nothing.
    static bool WasCancelled();

    // For the window, and for tests.
    static void FeedMouseMove(Vec2 position);
    static void FeedMouseButton(MouseButton button, bool down);
    static void FeedWheel(Vec2 notches);
    /// A finger comes down or moves (`down`), or is lifted.
    static void FeedTouch(int fingerId, Vec2 position, bool down);
    static void FeedKey(Key key, bool down);
    static void FeedText(std::string_view text);
    /// All that is held is released, and every finger lifted, in a frame without other releases: the window has lost
    /// the focus, and won't hear of the real ones.
    static void FeedCancel();
};

} // namespace Engine
