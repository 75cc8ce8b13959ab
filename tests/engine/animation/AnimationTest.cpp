/*
 * Plays animation clips on a small staged tank and compares the gun's position, rotation, scale
 * and colour with values worked out by hand. One half drives an Animator, whose state machine
 * picks the clip by flags and triggers; the other drives an Animation, which plays a single clip.
 * Time moves only when a test runs the loop, in steps of a quarter second, which floats hold
 * exactly, so many results can be compared without a tolerance. The types must be registered
 * before a controller or clip is decoded, which the fixture sees to.
 */
#include "engine/animation/Animation.h"
#include "engine/animation/AnimationTypes.h"
#include "engine/animation/Animator.h"
#include "engine/core/Loop.h"
#include "engine/core/Time.h"
#include "engine/render/Renderer.h"
#include "tests/engine/render/Staging.h"
#include "tests/support/Allocations.h"
#include "tests/support/LogCapture.h"

using namespace Engine;

namespace {

// "Run" moves the gun 8 units in a second, so 2 per quarter, and loops. "Hit" has single keys,
// which hold red and scale 3 for its length of 0.5. "idle" has no clip and leaves the gun alone.
// "Gun" and "Body/Gun" lead to the same object, one by name and one by path.
constexpr std::string_view Machine = R"({
    "clips": {
        "Run": {"loop": true, "tracks": [{"target": "Gun", "position": [[0, [0, 0, 0]], [1, [8, 0, 0]]]}]},
        "Hit": {"length": 0.5, "tracks": [{"target": "Body/Gun", "color": [[0, "#FF0000"]], "scale": [[0, [3, 3, 3]]]}]}},
    "states": {"idle": null, "run": "Run", "hit": "Hit"},
    "transitions": [
        {"from": ["run", "hit"], "to": "hit", "trigger": "hit"},
        {"from": "idle", "to": "run", "if": "move"},
        {"from": "run", "to": "idle", "unless": "move", "fade": 0.5},
        {"from": "hit", "to": "idle", "atEnd": true}]})";

void Quarters(int count) {
    Loop::Frames(count, 0.25f);
}

struct Animations : testing::Test {
    Animations() { RegisterAnimationTypes(); }

    Animator& AddAnimator() {
        auto& animator = Tank.AddComponent<Animator>();
        animator.SetController(Decoded<AnimatorController>(Machine));
        return animator;
    }
    // Reuses the component if there is one, so that a test can play several clips in turn on the
    // same object.
    Animation& Playing(std::string_view clip) {
        auto& animation = Tank.GetOrAddComponent<Animation>();
        animation.SetClip(Decoded<AnimationClip>(clip));
        animation.Play();
        return animation;
    }

    // The gun rests at y = 4 while "Run" holds y at 0, so a fade between the two shows in both
    // coordinates.
    SceneObject& Tank = Staged(R"({"children": [{"name": "Body", "children": [
        {"name": "Gun", "position": [0, 4, 0], "components": {"MeshRenderer": {}}}]}]})");
    // Has to be declared after Tank, because members are initialized in this order and the search
    // starts from Tank.
    Transform& Gun = *Tank.GetTransform().Find("Body/Gun");
};

} // namespace

TEST_F(Animations, AFlagLeadsIntoALoopThatFollowsSpeedAndTimeScale) {
    Animator& animator = AddAnimator();
    animator.SetBool("move", true);
    animator.SetBool("unknown", true);
    EXPECT_FALSE(animator.GetBool("unknown"));
    // The first frame only leads from idle into run. The five after it make 1.25 seconds, so the
    // loop is a quarter into its second round, at x = 0.25 x 8 = 2.
    Quarters(1 + 5);
    EXPECT_EQ(animator.StateName(), "run");
    EXPECT_EQ(animator.NormalizedTime(), 1.25f);
    EXPECT_THAT(Gun.LocalPosition(), IsAt(Vec3(2, 0, 0)));

    // Speed and time scale multiply: 0.25 x 4 x 0.5 is half a second, which takes the clip from
    // 0.25 to 0.75 and the gun to x = 6.
    animator.SetSpeed(4);
    Time::SetTimeScale(0.5f);
    Quarters(1);
    EXPECT_THAT(Gun.LocalPosition(), IsAt(Vec3(6, 0, 0)));
    animator.SetSpeed(0);
    // Frames of a running animator must not allocate, even though the state is still evaluated at
    // speed 0.
    EXPECT_EQ(AllocationsOf([] { Quarters(3); }), 0u);
    EXPECT_THAT(Gun.LocalPosition(), IsAt(Vec3(6, 0, 0)));
}

TEST_F(Animations, ATriggerWaitsUntilItIsUsedOrReset) {
    Animator& animator = AddAnimator();
    // Idle has no transition for this trigger, so it stays set through three frames and is used as
    // soon as run, which has one, is playing.
    animator.SetTrigger("hit");
    Quarters(3);
    EXPECT_EQ(animator.StateName(), "idle");
    ASSERT_TRUE(animator.Play("run"));
    Quarters(2);
    EXPECT_EQ(animator.StateName(), "hit");
    EXPECT_EQ(animator.StateLength(), 0.5f);
    EXPECT_EQ(Gun.GetComponent<Renderer>()->GetColor(), (Color{1, 0, 0}));

    animator.SetTrigger("hit");
    // Without the reset, hit would lead into itself again. So the state reaches its end at 0.5
    // seconds, goes to idle, and the gun gets its own colour back.
    animator.ResetTrigger("hit");
    Quarters(1);
    EXPECT_EQ(animator.StateName(), "idle");
    EXPECT_EQ(Gun.GetComponent<Renderer>()->GetColor(), Color());
    EXPECT_FALSE(animator.Play("fly"));
    EXPECT_EQ(animator.Controller()->ClipLength("Run"), 1);
    // Lengths are asked for by the clip's name; "run" is only a state, and an unknown clip gives
    // 0.
    EXPECT_EQ(animator.Controller()->ClipLength("run"), 0);
}

TEST_F(Animations, WhatAClipLetsGoFadesBackAndThenBelongsToTheGame) {
    Animator& animator = AddAnimator();
    animator.SetBool("move", true);
    Quarters(1 + 2);
    animator.SetBool("move", false);
    Quarters(1);
    // Run was left at x = 4. Half of the 0.5 second fade has passed, so the gun is midway between
    // (4, 0, 0) and its rest at (0, 4, 0). The clip stands still meanwhile; had it run on to x =
    // 6, x would be 3 here.
    EXPECT_THAT(Gun.LocalPosition(), IsAt(Vec3(2, 2, 0)));
    Quarters(1);
    EXPECT_THAT(Gun.LocalPosition(), IsAt(Vec3(0, 4, 0)));
    // Once the fade is over the animator must stop writing the position, or it would undo what the
    // game sets.
    Gun.SetLocalPosition({7, 7, 7});
    Quarters(1);
    EXPECT_THAT(Gun.LocalPosition(), IsAt(Vec3(7, 7, 7)));
}

TEST_F(Animations, AnAnimatorThatComesBackStartsClean) {
    Animator& animator = AddAnimator();
    animator.Play("hit");
    Quarters(1);
    animator.SetBool("move", true);
    animator.SetSpeed(0);
    // Switching the object off must give back the scale of 3 that "Hit" had set, and clear the
    // state, the flags and the speed.
    Tank.SetActive(false);
    Tank.SetActive(true);
    EXPECT_EQ(Gun.LocalScale(), Vec3(1));
    EXPECT_EQ(animator.StateName(), "idle");
    EXPECT_FALSE(animator.GetBool("move"));
    EXPECT_EQ(animator.Speed(), 1);
}

// The clip turns 67.5 degrees in a quarter. The second Play doesn't start it over, so three
// quarters give 202.5, while Rewind does and gives 67.5 again. Angles are blended as numbers: the
// shortest way to 270 would turn backwards by 90.
TEST_F(Animations, AClipPlaysOnceHoldsItsEndAndCanBeRewound) {
    Animation& animation =
        Playing(R"({"tracks": [{"target": "Gun", "rotation": [[0, [0, 0, 0]], [1, [0, 270, 0]]]}]})");
    Quarters(2);
    animation.Play();
    Quarters(1);
    EXPECT_NEAR(Gun.LocalEulerAngles().y, 202.5f, 0.01);
    animation.Rewind();
    Quarters(1);
    EXPECT_NEAR(Gun.LocalEulerAngles().y, 67.5f, 0.01);
    Quarters(9);
    EXPECT_FALSE(animation.IsPlaying());
    EXPECT_NEAR(Gun.LocalEulerAngles().y, 270, 0.01);
}

TEST_F(Animations, EachEasingTakesItsOwnWay) {
    // After a quarter of the way to 32, linear gives 8. Smooth gives 3t² - 2t³ = 0.15625, so 5,
    // and step holds the first key until the next is reached.
    for (const auto& [easing, x] : {std::pair{"Linear", 8.0f}, {"Smooth", 5.0f}, {"Step", 0.0f}}) {
        // A track without a target moves the object that carries the Animation.
        Playing(std::string(R"({"tracks": [{"position": [[0, [0, 0, 0]], [1, [32, 0, 0]]], "ease": ")") + easing +
                "\"}]}");
        Quarters(1);
        EXPECT_EQ(Tank.GetTransform().LocalPosition().x, x) << easing;
    }
}

TEST_F(Animations, TargetsThatAreMissingOrGoneArePassedOver) {
    const LogCapture log;
    // The length of 9 keeps the clip playing while the gun is destroyed halfway. The missing wing
    // is reported once and not in every frame.
    Playing(
        R"({"length": 9, "tracks": [{"target": "Wing", "scale": [[0, [2, 2, 2]]]}, {"target": "Gun", "color": [[0, "#FF0000"]]}]})");
    Quarters(1);
    Gun.GetObject().Destroy();
    Quarters(3);
    EXPECT_THAT(log.Lines(LogLevel::Warning), testing::ElementsAre(testing::HasSubstr("Wing")));
    EXPECT_THAT(log.Errors(), testing::IsEmpty());
}

// Key times may not go backwards, each key needs a value, and states and transitions may only name
// what exists. A transition without a condition is refused too. The second text must turn up in
// the message, so that the author of the data can find the spot.
TEST_F(Animations, BadDataIsRefusedByName) {
    ExpectRefused<AnimationClip>(R"({"tracks": [{"scale": [[1, [1, 1, 1]], [0.5, [1, 1, 1]]]}]})", "back in time");
    ExpectRefused<AnimationClip>(R"({"tracks": [{"scale": [[1]]}]})", "[seconds, value]");
    ExpectRefused<AnimatorController>("{}", "states");
    ExpectRefused<AnimatorController>(R"({"states": {"a": "Lost"}})", "Lost");
    ExpectRefused<AnimatorController>(R"({"states": {"a": null}, "transitions": [{"to": "b", "if": "x"}]})", "\"b\"");
    ExpectRefused<AnimatorController>(R"({"states": {"a": null}, "transitions": [{"to": "a"}]})", "no condition");
}
