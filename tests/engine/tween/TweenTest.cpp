/*
 * Drives tweens with simulated frames and compares values, callbacks and handles with results
 * worked out by hand. Loop::Frames takes a number of frames and their length, so one long frame
 * can stand for many short ones and shows whether starts, updates and completions still come in
 * order. A Tween is a handle, and several tests go on using it after its tween has ended, been
 * killed or lost its target.
 */
#include "engine/tween/Tween.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "tests/support/Allocations.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

Transform& NewTransform() {
    return SceneObject::Create("tweened").GetTransform();
}

TEST(Ease, HasTheKnownValueAtHalfTime) {
    // The values follow from the usual formulas, such as 1 - 0.5^2 = 0.75 for OutQuad and 1 -
    // 0.5^3 = 0.875 for OutCubic.
    const std::pair<Ease, float> cases[] = {{Ease::Linear, 0.5f},     {Ease::OutQuad, 0.75f},
                                            {Ease::OutSine, 0.7071f}, {Ease::OutCubic, 0.875f},
                                            {Ease::OutCirc, 0.866f},  {Ease::OutBounce, 0.7656f}};
    for (const auto& [ease, half] : cases) {
        EXPECT_EQ(Eased(ease, 0), 0) << int(ease);
        EXPECT_NEAR(Eased(ease, 0.5f), half, 1e-4) << int(ease);
    }
}

TEST(Tween, ReadsItsStartAfterTheDelayAndCompletesOnce) {
    Transform& target = NewTransform();
    int completions = 0;
    const Tween tween =
        Tween::Move(target, Tween::Axis::X, 4, 1).SetRelative().SetDelay(0.5f).SetEase(Ease::Linear).OnComplete([&] {
            ++completions;
        });
    Loop::Frames(4, 0.1f);
    // The delay still runs, so x = 10 becomes the start. After 1.0 second in all, half of the move
    // is done: 10 + 4 * 0.5 = 12.
    target.SetPosition({10, 7, 0});
    Loop::Frames(6, 0.1f);
    EXPECT_NEAR(target.Position().x, 12, 1e-4);
    EXPECT_TRUE(tween.IsPlaying());
    Loop::Frames(5, 0.1f);
    EXPECT_EQ(target.Position(), Vec3(14, 7, 0));
    EXPECT_FALSE(tween.IsActive());
    const Tween next = Tween::Scale(target, {}, 1); // takes the first one's place
    // The old handle must not reach the tween that now sits in its place.
    tween.Kill();
    Loop::Frames();
    EXPECT_TRUE(next.IsActive());
    EXPECT_EQ(completions, 1);
}

TEST(Tween, TurnsTheShortWayOrAsWrittenAndLoopsWhilePaused) {
    Transform &shortWay = NewTransform(), &spinner = NewTransform(), &paused = NewTransform();
    Tween::Rotate(shortWay, {0, 340, 0}, 2).SetEase(Ease::Linear).SetUnscaled();
    Tween::LocalRotate(spinner, {0, 0, 360}, 0.8f, Tween::Turn::Full)
        .SetEase(Ease::Linear)
        .SetLoops(Tween::Forever)
        .SetUnscaled();
    Tween::Move(paused, {1, 1, 1}, 1);
    // Only the unscaled tweens go on from here. The short way from 0 to 340 is -20 degrees, and
    // half of it gives 350; the spinner has made 1.25 turns of 0.8 seconds each, which leaves it
    // at 90.
    Time::SetTimeScale(0);
    Loop::Frames(1, 1);
    EXPECT_NEAR(shortWay.EulerAngles().y, 350, 1e-2);
    EXPECT_NEAR(spinner.EulerAngles().z, 90, 1e-2);
    EXPECT_EQ(paused.Position(), Vec3());
}

TEST(Tween, EndsSilentlyWhenKilledOrItsTargetIsGone) {
    bool completed = false;
    Transform& doomed = NewTransform();
    const Tween orphan = Tween::Scale(doomed, {}, 1).OnComplete([&] { completed = true; });
    Tween killed = Tween::Scale(NewTransform(), {}, 1).OnComplete([&] { completed = true; });
    killed.OnUpdate([&] { killed.Kill(); });
    doomed.GetObject().DestroyNow();
    // Two seconds cover the whole tween, so a completion would fall into the very frame of the
    // kill.
    Loop::Frames(1, 2);
    EXPECT_FALSE(completed || orphan.IsActive() || killed.IsActive());
}

TEST(Tween, ASequenceKeepsItsOrderAlsoWithinOneLongFrame) {
    for (const int frames : {1, 60}) {
        Transform& target = NewTransform();
        std::string seen;
        const auto note = [&] { seen += std::to_string(int(target.Position().x)); };
        // One round takes 3 seconds. The notes come at 1.5 and at 2 with x = 1, and at 3 with x =
        // 1 + 2, which writes 113. The joined scaling starts with the first move but lasts until
        // 2, which is why the appended callback comes that late.
        Tween::Sequence()
            .Append(Tween::Move(target, {1, 0, 0}, 1))
            .Join(Tween::Scale(target, Vec3(2), 2))
            .AppendCallback(note)
            .Append(Tween::Move(target, {2, 0, 0}, 1).SetRelative().OnComplete(note))
            .InsertCallback(1.5f, note)
            .SetLoops(2)
            .OnComplete([&] { seen += "."; });
        Loop::Frames(frames, 6.0f / frames);
        EXPECT_EQ(seen, "113113.") << frames;
    }
}

TEST(Tween, AllocatesNothingOnceWarm) {
    Transform& target = NewTransform();
    const auto play = [&] {
        Tween::Sequence()
            .Append(Tween::LocalMove(target, Tween::Axis::Y, 1, 0.1f))
            .Join(Tween::Scale(target, {}, 0.1f));
        Loop::Frames(10);
    };
    // The first three runs may allocate; only the fourth is measured.
    play();
    play();
    play();
    EXPECT_EQ(AllocationsOf(play), 0u);
}

TEST(Tween, NothingFollowsACallbackThatDestroysTheTargetOrKillsTheSequence) {
    int late = 0;
    const Action count = [&] { ++late; };
    Transform& doomed = NewTransform();
    Tween::Scale(doomed, {}, 1).OnStart([&] { doomed.GetObject().DestroyNow(); }).OnUpdate(count).OnComplete(count);
    const Tween sequence = Tween::Sequence();
    sequence.Append(Tween::Scale(NewTransform(), {}, 1).OnUpdate([&] { sequence.Kill(); }).OnComplete(count));
    Loop::Frames(1, 2);
    EXPECT_EQ(late, 0);
}

TEST(Tween, ALoopingSequenceBeginsFromItsStartValuesAndEndsWithItsTargets) {
    Transform& target = NewTransform();
    const Tween pulse =
        Tween::Sequence().AppendInterval(1).Append(Tween::Scale(target, Vec3(2), 1)).SetLoops(Tween::Forever);
    // After 2.5 seconds the second round is 0.5 seconds old and still in its interval, so the
    // scale must be back at 1.
    Loop::Frames(5, 0.5f);
    EXPECT_EQ(target.LocalScale(), Vec3(1));
    target.GetObject().DestroyNow();
    Loop::Frames(5, 0.5f);
    EXPECT_FALSE(pulse.IsActive());
}

TEST(Tween, ASequenceMayGrowFromItsOwnCallbacks) {
    Transform& target = NewTransform();
    std::string seen;
    const Tween sequence = Tween::Sequence();
    // The callback inserted at 0 lies behind the time already reached, yet it must run once. The
    // scaling is appended at 2, where the sequence would have ended, and stretches it to 3
    // seconds, so the dot comes last.
    sequence.AppendInterval(1)
        .Append(Tween::Move(target, {1, 0, 0}, 1).OnStart([&] { sequence.InsertCallback(0, [&] { seen += "a"; }); }))
        .AppendCallback([&] { sequence.Append(Tween::Scale(target, Vec3(2), 1)); })
        .OnComplete([&] { seen += "."; });
    Loop::Frames(12, 0.25f);
    EXPECT_EQ(seen, "a.");
    EXPECT_EQ(target.Position(), Vec3(1, 0, 0));
    EXPECT_EQ(target.LocalScale(), Vec3(2));
}

} // namespace
