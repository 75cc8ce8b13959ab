#pragma once

#include "engine/render/PaintCount.h"
#include "engine/render/Picture.h"

#include <filesystem>
#include <memory>

namespace Engine {

/// Where the picture goes: a window, or memory. Without one the game runs all the same. At most one at a time.
///
///     Display display(Display::Kind::Window, "Tarn");
///     while (!System::IsQuitRequested())
///         Loop::Advance(display.NextFrame());
///
/// The game's thread only writes each frame down as a plan (plan/FramePlan.h), and another thread draws it. A plan like
/// the last one isn't drawn; nor is one that a newer one overtakes, so a slow picture never slows the game.
class Display {
public:
    enum class Kind {
        /// Shows the frames, from `Phase::Draw`.
        Window,
        /// Does all that a window does, but needs no screen: for tests and measurements.
        Unseen,
        /// Needs no screen, and draws only when a picture is asked for, in the full quality.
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

    // For measurements:
    /// Draws the scene as it is now, changed or not, and waits for it without showing it.
    void Draw();
    /// Waits until the last frame has been drawn.
    void Finish();
    /// Of the picture drawn last.
    PaintCount LastCount() const;
    int PicturesDrawn() const;

private:
    struct Parts;

    void Present();

    Kind m_Kind;
    std::unique_ptr<Parts> m_Parts;
};

} // namespace Engine
