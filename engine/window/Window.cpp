/*
 * Opens an SDL window with an OpenGL 3.3 context and turns what SDL reports into calls on `Input`,
 * `Screen`, `Scene` and `System`. `PollEvents` measures the window anew, then hands each event to
 * `Take`, and positions go through `ToScreen` with those measures. When the focus or the
 * foreground is lost, `LetGoOfInput` releases everything; `m_Stuck` and `m_Risen` then let later
 * polls find mouse presses that SDL held back. A thread must call `TakeContext` before it draws,
 * since the constructor leaves the context current nowhere.
 */
#include "engine/window/Window.h"

#include "engine/core/Log.h"
#include "engine/core/System.h"
#include "engine/prefs/Preferences.h"
#include "engine/scene/Scene.h"
#include "engine/window/Input.h"
#include "engine/window/Screen.h"

#include <SDL.h>
#include <fmt/core.h>

#include <algorithm>
#include <dlfcn.h>
#include <link.h>
#include <thread>
#include <utility>

namespace Engine {

namespace {

constexpr float LongestFrame = 1.0f / 3;
constexpr int BackgroundFrameRate = 10;
/// For a display that doesn't tell its own.
constexpr int UsualFrameRate = 60;

// Call it straight after the SDL call that failed, as another one could replace the message.
[[noreturn]] void Fail(std::string_view what) {
    throw std::runtime_error(fmt::format("{0} ({1})", what, SDL_GetError()));
}

/// Unloading the graphics driver would make a leak checker report the driver's global data.
[[maybe_unused]] void KeepLibrariesLoaded() {
    std::vector<std::string> names;
    const auto note = [](dl_phdr_info* library, std::size_t, void* list) {
        static_cast<std::vector<std::string>*>(list)->emplace_back(library->dlpi_name);
        return 0;
    };
    dl_iterate_phdr(note, &names);
    // Opened only now, because the loader holds its lock while it runs the callback. RTLD_NOLOAD
    // brings in nothing new.
    for (const std::string& name : names)
        dlopen(name.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}

/// The default size, or less where the desktop is too low for it.
glm::ivec2 FirstSize() {
    SDL_Rect desktop{};
    int height = Screen::DefaultHeight;
    if (SDL_GetDisplayUsableBounds(0, &desktop) == 0 && desktop.h < height)
        height = desktop.h * 9 / 10 / 16 * 16;
    return {height * Screen::DefaultWidth / Screen::DefaultHeight, height};
}

// Scancodes stand for places on the keyboard, so W, A, S and D lie together in other layouts too.
// `Take` drops a key for which this is empty.
std::optional<Key> KeyOf(SDL_Scancode code) {
    switch (code) {
    case SDL_SCANCODE_ESCAPE:
    case SDL_SCANCODE_AC_BACK: return Key::Escape;
    case SDL_SCANCODE_RETURN:
    case SDL_SCANCODE_KP_ENTER: return Key::Enter;
    case SDL_SCANCODE_SPACE: return Key::Space;
    case SDL_SCANCODE_TAB: return Key::Tab;
    case SDL_SCANCODE_LEFT: return Key::Left;
    case SDL_SCANCODE_RIGHT: return Key::Right;
    case SDL_SCANCODE_UP: return Key::Up;
    case SDL_SCANCODE_DOWN: return Key::Down;
    case SDL_SCANCODE_E: return Key::E;
    case SDL_SCANCODE_P: return Key::P;
    case SDL_SCANCODE_Q: return Key::Q;
    case SDL_SCANCODE_R: return Key::R;
    case SDL_SCANCODE_T: return Key::T;
    case SDL_SCANCODE_X: return Key::X;
    case SDL_SCANCODE_Y: return Key::Y;
    case SDL_SCANCODE_W: return Key::W;
    case SDL_SCANCODE_A: return Key::A;
    case SDL_SCANCODE_S: return Key::S;
    case SDL_SCANCODE_D: return Key::D;
    default: return {};
    }
}

std::optional<MouseButton> ButtonOf(int button) {
    switch (button) {
    case SDL_BUTTON_LEFT: return MouseButton::Left;
    case SDL_BUTTON_RIGHT: return MouseButton::Right;
    case SDL_BUTTON_MIDDLE: return MouseButton::Middle;
    default: return {};
    }
}

} // namespace

Window::Video::Video(bool visible) {
#ifdef __SANITIZE_THREAD__
    // The software renderer's threads wait for each other in ways that a thread checker can't see.
    setenv("LP_NUM_THREADS", "0", 1);
    setenv("MESA_SHADER_CACHE_DISABLE", "true", 1);
#endif
    // Otherwise each finger would also be a mouse.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // Without a window nobody polls for the quit event that SDL makes of an interrupt.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, visible ? "0" : "1");
    if (SDL_VideoInit(visible ? nullptr : "offscreen") != 0)
        Fail(visible ? "There is no display to open a window on" : "Can't draw off-screen");

    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (visible && (driver == "offscreen" || driver == "dummy")) {
        // Shut down by hand, as the destructor doesn't run when the constructor throws.
        SDL_VideoQuit();
        throw std::runtime_error("There is no display to open a window on");
    }
}

Window::Video::~Video() {
    SDL_VideoQuit();
    SDL_Quit();
}

// The order of the members matters: the video part starts before the window and the context, and
// ends after them, also when a later step throws.
Window::Window(const std::string& title, bool visible)
    : m_Video(visible), m_Window(nullptr, SDL_DestroyWindow), m_Context(nullptr, SDL_GL_DeleteContext),
      m_Visible(visible) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    for (const SDL_GLattr part : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
        SDL_GL_SetAttribute(part, 8);

    const glm::ivec2 size = visible ? FirstSize() : glm::ivec2(Screen::Size());
    const Uint32 flags = visible ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : SDL_WINDOW_HIDDEN;
    m_Window.reset(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                                    flags | SDL_WINDOW_OPENGL));
    if (!m_Window)
        Fail("Can't open an OpenGL window");
    m_Context.reset(SDL_GL_CreateContext(m_Window.get()));
    if (!m_Context)
        Fail("OpenGL 3.3 isn't available");
#ifdef __SANITIZE_ADDRESS__
    KeepLibrariesLoaded();
#endif
    // Creating the context made it current on this thread, and no other thread could take it while
    // it stays so.
    ReleaseContext();
    FollowScreenSettings();
    if (!visible)
        return;

    SDL_SetWindowMinimumSize(m_Window.get(), Screen::DefaultWidth / 4, Screen::DefaultHeight / 4);
    System::SetUrlOpener([](const std::string& url) {
        if (SDL_OpenURL(url.c_str()) != 0)
            Log::Warning(fmt::format("Can't open {0}: {1}", url, SDL_GetError()));
    });
}

Window::~Window() {
    if (m_Visible)
        System::SetUrlOpener({});
}

float Window::WaitForFrame() {
    const auto period = Clock::duration(std::chrono::seconds(1)) / FrameRate();
    // Counts from the last due time, so that small oversleeping doesn't add up. At 60 frames a
    // second the period is about 16.7 ms; after a frame of 40 ms the present is later than the due
    // time, so there is no sleep, and the lost frames aren't caught up.
    m_Due = std::max(m_Due + period, Clock::now());
    std::this_thread::sleep_until(m_Due);

    const Clock::time_point now = Clock::now();
    const std::chrono::duration<float> passed = now - std::exchange(m_LastFrame, now);
    return m_InBackground ? 0 : std::min(passed.count(), LongestFrame);
}

bool Window::PollEvents() {
    // Read before the pump: if a button is down here and SDL reports its press, the loop below
    // takes that event and `TakeButton` clears the stuck bit. A risen button that is down here and
    // still stuck after the loop had its press swallowed.
    const std::uint32_t up = m_Stuck != 0 ? m_Stuck & ~SDL_GetGlobalMouseState(nullptr, nullptr) : 0;
    SDL_PumpEvents();
    // After the pump and before the events, so that positions are converted with the window's
    // present size.
    FollowScreenSettings();
    bool any = false;
    for (SDL_Event event; SDL_PollEvent(&event); any = true)
        Take(event);
    if (m_Stuck != 0)
        FindSwallowedPresses(up);
    return any;
}

void Window::TakeContext() {
    // SDL notes the context for each thread, and frees that note only for threads of its own making.
    thread_local const struct Tidy {
        ~Tidy() { SDL_TLSCleanup(); }
    } tidy;
    if (SDL_GL_MakeCurrent(m_Window.get(), m_Context.get()) != 0)
        Fail("Can't draw in the window");
    if (m_Visible)
        SDL_GL_SetSwapInterval(1);
}

void Window::ReleaseContext() {
    SDL_GL_MakeCurrent(m_Window.get(), nullptr);
}

void Window::Swap() {
    SDL_GL_SwapWindow(m_Window.get());
}

Rect Window::ViewportIn(Vec2 pixels) {
    const Screen::Rotations rotations = Screen::AutoRotations();
    if (rotations.LandscapeLeft || rotations.LandscapeRight)
        return {0, 0, pixels.x, pixels.y};
    // Canvases scale with the width, so a wider picture would leave them less than the height they are laid out for.
    const float width = std::clamp(std::floor(pixels.y * Screen::DefaultWidth / Screen::DefaultHeight), 1.0f, pixels.x);
    // Rounded up, so that x is at least 1 beside a bar: 608 × 1080 pixels give a width of 607 and
    // half a pixel on each side, which becomes 1. In a window narrower than 9 to 16 the clamp
    // takes the full width, and x is 0.
    return {std::ceil((pixels.x - width) / 2), 0, width, pixels.y};
}

void Window::Take(const SDL_Event& event) {
    switch (event.type) {
    case SDL_QUIT: return System::Quit();
    case SDL_APP_WILLENTERBACKGROUND: return SetBackground(true);
    case SDL_APP_DIDENTERFOREGROUND: return SetBackground(false);
    case SDL_WINDOWEVENT: return TakeWindowEvent(event.window.event);
    case SDL_MOUSEMOTION: return Input::FeedMouseMove(ToScreen(Vec2(event.motion.x, event.motion.y) / m_Points));
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        return TakeButton(event.button.button, Vec2(event.button.x, event.button.y) / m_Points,
                          event.type == SDL_MOUSEBUTTONDOWN);
    case SDL_MOUSEWHEEL: return Input::FeedWheel({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: return TakeFinger(event);
    case SDL_TEXTINPUT: return Input::FeedText(event.text.text);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        // Text events carry no backspace, so it is made from the key, once more for each repeat
        // while the key is held.
        if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_BACKSPACE)
            Input::FeedText("\b");
        if (const std::optional<Key> key = KeyOf(event.key.keysym.scancode))
            Input::FeedKey(*key, event.type == SDL_KEYDOWN);
        return;
    }
}

void Window::TakeWindowEvent(int what) {
    switch (what) {
    case SDL_WINDOWEVENT_MINIMIZED: return SetBackground(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED: return SetBackground(false);
    case SDL_WINDOWEVENT_FOCUS_GAINED: return Scene::NotifyFocus(true);
    case SDL_WINDOWEVENT_FOCUS_LOST: LetGoOfInput(); return Scene::NotifyFocus(false);
    case SDL_WINDOWEVENT_SHOWN:
    case SDL_WINDOWEVENT_EXPOSED:
    case SDL_WINDOWEVENT_SIZE_CHANGED: m_IsDamaged = true;
    }
}

// A finger's id for `Input` is its index in `m_Fingers`, so a lifted finger's slot is emptied and
// not erased. With fingers at 0 and 1, lifting the first and setting down another gives the new
// one 0, while the second keeps 1.
void Window::TakeFinger(const SDL_Event& event) {
    const SDL_TouchFingerEvent& finger = event.tfinger;
    auto slot = std::ranges::find(m_Fingers, std::optional(finger.fingerId));
    if (slot == m_Fingers.end()) {
        // A finger that was down during `LetGoOfInput` is unknown here, and is ignored until it
        // comes down again.
        if (event.type != SDL_FINGERDOWN)
            return;
        slot = std::ranges::find_if(m_Fingers, [](const auto& id) { return !id; });
        if (slot == m_Fingers.end())
            slot = m_Fingers.emplace(slot);
    }
    const bool down = event.type != SDL_FINGERUP;
    *slot = down ? std::optional(finger.fingerId) : std::nullopt;
    Input::FeedTouch(static_cast<int>(slot - m_Fingers.begin()), ToScreen({finger.x, finger.y}), down);
}

void Window::TakeButton(std::uint8_t number, Vec2 share, bool down) {
    // Looked up before the bits are cleared below. When a risen button is released, it must have
    // gone down again unreported, so the missing press is fed first and `Input` gets a whole
    // click.
    const bool wasPressSwallowed = !down && (m_Risen & SDL_BUTTON(number)) != 0;
    m_Stuck &= ~SDL_BUTTON(number);
    m_Risen &= m_Stuck;
    const std::optional<MouseButton> button = ButtonOf(number);
    if (!button)
        return;
    Input::FeedMouseMove(ToScreen(share));
    if (wasPressSwallowed)
        Input::FeedMouseButton(*button, true);
    Input::FeedMouseButton(*button, down);
}

void Window::LetGoOfInput() {
    Input::FeedCancel();
    m_Fingers.clear();
    // SDL's own idea of what is held, not the real state, since it decides which press SDL will
    // swallow.
    m_Stuck = SDL_GetMouseState(nullptr, nullptr);
    m_Risen = 0;
}

void Window::FindSwallowedPresses(std::uint32_t up) {
    m_Risen |= m_Stuck & up;
    constexpr std::uint32_t InFront = SDL_WINDOW_INPUT_FOCUS | SDL_WINDOW_MOUSE_FOCUS;
    // The press may belong to another window. The bits are kept for a later poll.
    if ((SDL_GetWindowFlags(m_Window.get()) & InFront) != InFront)
        return;
    glm::ivec2 point;
    SDL_GetMouseState(&point.x, &point.y);
    // Take the left button, bit 1: in the poll that finds it up, `~up` keeps it out. Once it is
    // down again `up` lacks the bit, so 1 & ~0 & 1 isn't 0 and the press is fed. `TakeButton`
    // clears both bits, so that happens once.
    for (const std::uint8_t number : {SDL_BUTTON_LEFT, SDL_BUTTON_MIDDLE, SDL_BUTTON_RIGHT})
        if ((m_Risen & ~up & SDL_BUTTON(number)) != 0)
            TakeButton(number, Vec2(point) / m_Points, /*down=*/true);
}

void Window::SetBackground(bool inBackground) {
    if (std::exchange(m_InBackground, inBackground) == inBackground)
        return;
    m_IsDamaged = true;
    if (inBackground)
        LetGoOfInput();
    Scene::NotifyBackground(inBackground);
    // From here on the system may end the program without a word. After the hooks, which may store something.
    if (inBackground)
        Preferences::Save();
}

// Never 0 or less, as `WaitForFrame` divides by it. `mode` starts zeroed, so the usual rate also
// serves when SDL can't tell the display's mode.
int Window::FrameRate() const {
    if (m_InBackground)
        return BackgroundFrameRate;
    if (Screen::TargetFrameRate() > 0)
        return Screen::TargetFrameRate();
    SDL_DisplayMode mode{};
    SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(m_Window.get()), &mode);
    return mode.refresh_rate > 0 ? mode.refresh_rate : UsualFrameRate;
}

void Window::FollowScreenSettings() {
    if (!m_Visible) {
        m_Points = m_Pixels = Screen::Size();
        m_Viewport = {0, 0, m_Pixels.x, m_Pixels.y};
        return;
    }
    glm::ivec2 points, pixels;
    SDL_GetWindowSize(m_Window.get(), &points.x, &points.y);
    SDL_GL_GetDrawableSize(m_Window.get(), &pixels.x, &pixels.y);
    // Mouse positions come in points and the viewport is in pixels; the two differ on a
    // high-density display. At least 1, because positions are divided by the points.
    m_Points = glm::max(points, 1);
    m_Pixels = glm::max(pixels, 1);
    m_Viewport = ViewportIn(m_Pixels);
    const glm::ivec2 resolution = Screen::ResolutionFor(m_Viewport.Size());
    Screen::SetSize(resolution.x, resolution.y);

    if (Screen::SleepTimeout() == Screen::NeverSleep)
        SDL_DisableScreenSaver();
    else
        SDL_EnableScreenSaver();
}

Vec2 Window::ToScreen(Vec2 share) const {
    // Turns y over, takes off the bar and scales to the screen. In a window of 1000 × 800 pixels
    // with a viewport of 450 × 800 at x = 275 and a screen of the same 450 × 800, the share (0.5,
    // 0.25) becomes (500, 600), then (225, 600). A share of x = 0 gives -275, outside the screen.
    return (Vec2(share.x, 1 - share.y) * m_Pixels - m_Viewport.Min()) * (Screen::Size() / m_Viewport.Size());
}

} // namespace Engine
