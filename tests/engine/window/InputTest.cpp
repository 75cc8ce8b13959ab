/*
 * Feeds mouse, key, wheel and touch events into the static Input state and checks what each frame
 * sees of them. Fed events wait until Loop::Frames() takes them in, and events that would hide one
 * another are spread over successive frames. The tests therefore feed a burst first and then step
 * frame by frame to watch it unfold.
 */
#include "engine/window/Input.h"
#include "engine/core/Loop.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Input, AQuickClickIsSeenInTwoFramesEachHalfAtItsPlace) {
    Input::FeedMouseMove({10, 20});
    Input::FeedMouseButton(MouseButton::Left, true);
    // This move comes after the press, so it waits with the release for the second frame, and the
    // press is read at (10, 20), where it happened.
    Input::FeedMouseMove({30, 40});
    Input::FeedMouseButton(MouseButton::Left, false);
    EXPECT_FALSE(Input::IsHeld(MouseButton::Left));

    Loop::Frames();
    EXPECT_TRUE(Input::WasPressed(MouseButton::Left));
    EXPECT_EQ(Input::MousePosition(), Vec2(10, 20));
    Loop::Frames();
    EXPECT_TRUE(Input::WasReleased(MouseButton::Left));
    EXPECT_EQ(Input::MousePosition(), Vec2(30, 40));
    Loop::Frames();
    EXPECT_FALSE(Input::WasReleased(MouseButton::Left));
}

TEST(Input, ARepeatingKeyIsPressedOnceAndTheWheelAddsUpForOneFrame) {
    Input::FeedKey(Key::Escape, true);
    Input::FeedWheel({0, 1});
    Input::FeedWheel({0, 2});
    Loop::Frames();
    EXPECT_TRUE(Input::WasBackPressed());
    EXPECT_EQ(Input::Wheel().y, 3);

    // A second down with no up between is a key repeat: the key stays held but does not count as
    // pressed again.
    Input::FeedKey(Key::Escape, true);
    Loop::Frames();
    EXPECT_FALSE(Input::WasBackPressed());
    EXPECT_TRUE(Input::IsHeld(Key::Escape));
    EXPECT_EQ(Input::Wheel().y, 0);
}

TEST(Input, AFingerGoesThroughItsPhases) {
    const auto phaseAfterFrame = [] { return Loop::Frames(), Input::Touches()[0].Phase; };
    Input::FeedTouch(3, {5, 5}, true);
    Input::FeedTouch(3, {6, 5}, true);
    // Both moves fall into one frame, so its delta runs from (5, 5) to (9, 7), which is (4, 2).
    Input::FeedTouch(3, {9, 7}, true);
    EXPECT_EQ(phaseAfterFrame(), TouchPhase::Began);
    EXPECT_EQ(phaseAfterFrame(), TouchPhase::Moved);
    EXPECT_EQ(Input::Touches()[0].Delta, Vec2(4, 2));
    EXPECT_EQ(phaseAfterFrame(), TouchPhase::Stationary);
    Input::FeedTouch(3, {9, 7}, false);
    EXPECT_EQ(phaseAfterFrame(), TouchPhase::Ended);
    Loop::Frames();
    EXPECT_EQ(Input::TouchCount(), 0);
}

TEST(Input, WithoutMultiTouchASecondFingerStaysIgnoredUntilItIsLifted) {
    Input::SetMultiTouchEnabled(false);
    Input::FeedTouch(0, {}, true);
    Input::FeedTouch(1, {}, true);
    Loop::Frames();
    EXPECT_EQ(Input::TouchCount(), 1);

    Input::FeedTouch(0, {}, false);
    // Finger 1 is still down from before, so its motion must not make it a touch once finger 0 has
    // left. Only a lift and a new press do that.
    Input::FeedTouch(1, {4, 4}, true);
    Loop::Frames(2);
    EXPECT_EQ(Input::TouchCount(), 0);

    Input::FeedTouch(1, {}, false);
    Input::FeedTouch(1, {}, true);
    Loop::Frames();
    EXPECT_EQ(Input::TouchCount(), 1);
}
