#pragma once

#include "engine/core/Math.h"

#include <chrono>
#include <memory>
#include <string>
#include <utility>
#include <vector>

struct SDL_Window;
union SDL_Event;

namespace Engine {

/// The system's window with its OpenGL 3.3 context. It feeds `Input`, keeps `Screen` up to date, tells the scene when
/// it is minimised and restored, opens addresses and asks the program to quit. The `Display` owns it.
class Window {
public:
    /// A window that isn't `visible` needs no screen and leaves the screen's size alone. Throws `std::runtime_error`.
    Window(const std::string& title, bool visible);
    ~Window();

    /// Waits for the target frame rate; answers the seconds since the last call, at most a third. In the background it
    /// answers 0: the game stands still there, though its loads and its connection are looked after.
    float WaitForFrame();
    /// True when there were any.
    bool PollEvents();
    /// Whether what it showed was lost since the last call: it was uncovered, restored or resized.
    bool TakeDamage() { return std::exchange(m_IsDamaged, false); }

    // For the one thread that draws, which may be another:
    /// Throws `std::runtime_error`.
    void TakeContext();
    void ReleaseContext();
    /// Shows what was drawn.
    void Swap();

    bool InBackground() const { return m_InBackground; }
    /// The part of the window that shows the screen, in pixels from its lower left corner.
    Rect Viewport() const { return m_Viewport; }
    /// The viewport of a window of so many pixels, at least 1 × 1. It begins at x = 0 only when there are no bars.
    static Rect ViewportIn(Vec2 pixels);

private:
    using Clock = std::chrono::steady_clock;

    /// SDL's video part, started for as long as this lives.
    struct Video {
        explicit Video(bool visible);
        Video(const Video&) = delete;
        ~Video();
    };

    void Take(const SDL_Event& event);
    void TakeWindowEvent(int what);
    void TakeFinger(const SDL_Event& event);
    void TakeButton(std::uint8_t button, Vec2 share, bool down);
    /// Without the focus nobody tells of a release.
    void LetGoOfInput();
    /// `up` are the stuck buttons that were up before the events were polled.
    void FindSwallowedPresses(std::uint32_t up);
    void SetBackground(bool inBackground);
    int FrameRate() const;
    void FollowScreenSettings();
    /// From shares of the window's size, counted from its upper left corner.
    Vec2 ToScreen(Vec2 share) const;

    Video m_Video;
    std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> m_Window;
    std::unique_ptr<void, void (*)(void*)> m_Context;
    bool m_Visible;
    bool m_InBackground = false;
    bool m_IsDamaged = true;
    Vec2 m_Points{1};
    Vec2 m_Pixels{1};
    Rect m_Viewport{0, 0, 1, 1};
    /// The system's ids of the fingers that are down, by our ids.
    std::vector<std::optional<std::int64_t>> m_Fingers;
    /// The mouse buttons, as SDL's bits, that were held when the focus was lost, until SDL tells of their release.
    std::uint32_t m_Stuck = 0;
    /// The stuck ones that came up over another window. SDL still takes them for held, and swallows their next press.
    std::uint32_t m_Risen = 0;
    Clock::time_point m_LastFrame = Clock::now();
    Clock::time_point m_Due = m_LastFrame;
};

} // namespace Engine
