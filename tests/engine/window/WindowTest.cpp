/*
 * Pushes events into SDL's own queue and lets Window::PollEvents turn them into Input, background
 * notices, a quit request and saved preferences. What goes through Input shows only after
 * Loop::Frames(), while components hear of the background during PollEvents itself. The remaining
 * tests cover the time that WaitForFrame reports and the part of the window that ViewportIn gives
 * to the picture.
 */
#include "engine/window/Window.h"
#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "engine/prefs/Preferences.h"
#include "engine/scene/SceneObject.h"
#include "engine/window/Input.h"
#include "engine/window/Screen.h"

#include <SDL_events.h>
#include <gmock/gmock.h>

using namespace Engine;

namespace {

struct Sleeper : Component {
    void OnBackground(bool inBackground) override { Heard.push_back(inBackground); }
    std::vector<bool> Heard;
};

// SDL copies the event into its queue, so the local may go out of scope. A failed ASSERT leaves
// only this helper, and the calling test runs on.
void Push(SDL_Event event) {
    ASSERT_EQ(SDL_PushEvent(&event), 1);
}

} // namespace

TEST(Window, SaysSoWhenThereIsNoDisplay) {
    // SDL reads this variable when its video part starts, so it has to be set before the Window is
    // made.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    EXPECT_THAT([] { Window("Tarn", true); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("no display")));
}

TEST(Window, TurnsTheSystemsEventsIntoInputWithYUpwards) {
    Window window("Tarn", false);
    // SDL counts y downwards from the top. The window is 1280 high here, so y = 320 becomes 1280 -
    // 320 = 960. Finger positions are fractions of the window: (0.5, 1) is the middle of the
    // bottom edge, which becomes (360, 0).
    Push({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .x = 180, .y = 320}});
    Push({.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 9001, .x = 0.5f, .y = 1}});
    Push({.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 77, .x = 1, .y = 0}});
    Push({.key = {.type = SDL_KEYDOWN, .keysym = {.scancode = SDL_SCANCODE_AC_BACK}}});
    window.PollEvents();
    Loop::Frames();

    EXPECT_TRUE(Input::WasPressed(MouseButton::Left));
    EXPECT_EQ(Input::MousePosition(), Vec2(180, 960));
    ASSERT_EQ(Input::TouchCount(), 2);
    EXPECT_EQ(Input::Touches()[0].Position, Vec2(360, 0));
    // SDL's finger ids can be any number, such as 9001 and 77. Input gets small ones instead, and
    // the second finger down becomes 1.
    EXPECT_EQ(Input::Touches()[1].FingerId, 1);
    EXPECT_TRUE(Input::WasBackPressed());
}

TEST(Window, LetsGoOfEverythingWhenItLosesTheFocus) {
    for (const Uint8 loss : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_MINIMIZED}) {
        Window window("Tarn", false);
        Push({.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT}});
        Push({.key = {.type = SDL_KEYDOWN, .keysym = {.scancode = SDL_SCANCODE_W}}});
        Push({.tfinger = {.type = SDL_FINGERDOWN, .fingerId = 9001}});
        Push({.window = {.type = SDL_WINDOWEVENT, .event = loss}});
        // This finger was already let go by the loss before it, so its motion must not bring the
        // touch back.
        Push({.tfinger = {.type = SDL_FINGERMOTION, .fingerId = 9001, .x = 0.5f}});
        window.PollEvents();
        Loop::Frames();
        // Press and loss arrive in the same poll, yet the press still has to be seen for one frame
        // before everything is let go.
        EXPECT_TRUE(Input::IsHeld(MouseButton::Left) && Input::IsHeld(Key::W));
        Loop::Frames(2);
        EXPECT_FALSE(Input::IsHeld(MouseButton::Left) || Input::IsHeld(Key::W));
        EXPECT_EQ(Input::TouchCount(), 0);
    }
}

TEST(Window, TellsOfTheBackgroundOnceEachWayAndOfItsClosing) {
    Window window("Tarn", false);
    const Sleeper& sleeper = SceneObject::Create("sleeper").AddComponent<Sleeper>();
    // The first RESTORED finds the window already in the foreground and tells nobody. MINIMIZED
    // then gives true, and MAXIMIZED counts as coming back and gives false.
    for (const Uint8 change : {SDL_WINDOWEVENT_RESTORED, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_MAXIMIZED})
        Push({.window = {.type = SDL_WINDOWEVENT, .event = change}});
    Push({.type = SDL_QUIT});
    window.PollEvents();

    EXPECT_THAT(sleeper.Heard, testing::ElementsAre(true, false));
    EXPECT_TRUE(System::IsQuitRequested());
}

TEST(Window, SavesThePreferencesOnGoingToTheBackground) {
    Window window("Tarn", false);
    Preferences::SetInt("coins", 5);
    Push({.type = SDL_APP_WILLENTERBACKGROUND});
    window.PollEvents();
    // Reload goes back to what was stored, so the 5 is found only if PollEvents has saved it.
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("coins"), 5);
}

TEST(Window, KeepsToTheTargetFrameRate) {
    Window window("Tarn", false);
    Screen::SetTargetFrameRate(50);
    // The first call only sets the point to measure from. Ten frames at 50 a second should then
    // take about 10 * 0.02 = 0.2 seconds, and the bound of 0.12 leaves slack.
    window.WaitForFrame();
    float seconds = 0;
    for (int frame = 0; frame < 10; ++frame)
        seconds += window.WaitForFrame();
    EXPECT_GT(seconds, 0.12f);
}

TEST(Window, NoTimePassesInTheBackgroundNorIsItMadeUpFor) {
    Window window("Tarn", false);
    Push({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_MINIMIZED}});
    window.PollEvents();
    for (int frame = 0; frame < 4; ++frame) // of a tenth of a second each
        EXPECT_EQ(window.WaitForFrame(), 0);
    Push({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_RESTORED}});
    window.PollEvents();
    const float seconds = window.WaitForFrame();
    EXPECT_GT(seconds, 0);
    // The four frames in the background took about 0.4 seconds, so a result below 0.3 shows that
    // they were not added to the first frame after the return.
    EXPECT_LT(seconds, 0.3f);
}

TEST(Window, ThePictureIsNeverLowerThanThePanelsAreLaidOutFor) {
    // A window wider than 540 to 960 keeps its height and gets bars at the sides. For 1600 by 900
    // the width is 900 * 540 / 960 = 506.25, cut to 506, and the left edge is (1600 - 506) / 2 =
    // 547. A narrower window, such as 360 by 1000, is filled.
    const std::pair<Vec2, Rect> cases[] = {
        {{540, 960}, {0, 0, 540, 960}},
        {{360, 1000}, {0, 0, 360, 1000}},
        {{541, 960}, {1, 0, 540, 960}},
        {{1600, 900}, {547, 0, 506, 900}},
    };
    for (const auto& [window, picture] : cases)
        EXPECT_EQ(Window::ViewportIn(window), picture) << window.x;
    // Once a landscape rotation is allowed, the limit on the width no longer applies.
    Screen::SetAutoRotations({.LandscapeLeft = true});
    EXPECT_EQ(Window::ViewportIn({1600, 900}).width, 1600);
}
