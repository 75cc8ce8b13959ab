#pragma once

#include "engine/render/Picture.h"

#include <filesystem>
#include <memory>

namespace Engine {

class Painter;
class Window;

/// Where the picture goes: a window, or memory. Without one the game runs all the same. At most one at a time.
///
///     Display display(Display::Kind::Window, "Tarn");
///     while (!System::IsQuitRequested())
///         Loop::Advance(display.NextFrame());
class Display {
public:
    enum class Kind {
        /// Draws and shows every frame, in `Phase::Draw`.
        Window,
        /// Needs no screen, and draws only when a picture is asked for.
        OffScreen,
    };

    /// Throws `std::runtime_error` with a text for the player when there is no screen, or no OpenGL 3.3.
    explicit Display(Kind kind, const std::string& title = "");
    ~Display();

    /// Whether a player is watching.
    static bool HasWindow();

    /// Waits until the next frame is due, passes the window's events on (input, size, background, quit), and answers
    /// the seconds since the last call, at most a third.
    float NextFrame();

    /// Draws the scene as it is now; the picture has the screen's size.
    Picture Capture();
    /// Throws when the file can't be written.
    void SavePng(const std::filesystem::path& file);

    /// Draws the scene as it is now and waits for it, without showing it: for measurements.
    void Draw();
    /// Of the frame drawn last.
    int DrawCalls() const;

private:
    void Present();

    std::unique_ptr<Window> m_Window;
    std::unique_ptr<Painter> m_Painter;
};

} // namespace Engine
