/*
 * Checks the core services that other code builds on: angle and rotation math, crash and assertion
 * reports, random numbers, game time and file writing. The services keep their state for the whole
 * program, so a test first brings that state to a known point, for example by seeding, and then
 * compares results with values worked out by hand. Tests that end the process do so inside a death
 * or exit test, which leaves the test run itself alive.
 */
#include "engine/core/Assert.h"
#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "tests/support/TempFolder.h"

#include <glm/gtc/epsilon.hpp>
#include <gmock/gmock.h>

#include <set>

using namespace Engine;

namespace {

bool Near(Vec3 a, Vec3 b) {
    // The tolerance applies to x, y and z separately, not to the distance between the two points.
    return glm::all(glm::epsilonEqual(a, b, 1e-3f));
}

TEST(Math, AnglesFollowTheLeftHandedAxes) {
    EXPECT_TRUE(Near(FromEuler({0, 90, 0}) * AxisForward, AxisRight));
    EXPECT_TRUE(Near(FromEuler({90, 0, 0}) * AxisForward, -AxisUp));
    // The triples must come back as the same numbers, not just as an equal rotation: 350 may not
    // return as -10, and a pitch of 90 must keep its yaw of 45.
    for (const Vec3& angles : {Vec3(10, 200, 30), Vec3(350, 0, 0), Vec3(90, 45, 0), Vec3(0, 180, 0)})
        EXPECT_TRUE(Near(ToEuler(FromEuler(angles)), angles)) << angles.x << " " << angles.y << " " << angles.z;
    for (const Vec3& direction : {Vec3(1, 0, 0), Vec3(0, 0, -1), Vec3(0, 1, 0), Normalized({1, -2, 3})})
        EXPECT_TRUE(Near(LookRotation(direction) * AxisForward, direction));
}

// Inlining would remove this function's own frame, and the report could then not name it.
[[gnu::noinline]] void GiveUp() {
    std::abort();
}

TEST(Crash, NamesTheCallsThatLedToIt) {
    EXPECT_DEATH(GiveUp(), "crashed: Aborted(.|\n)*GiveUp(.|\n)*main");
}

TEST(Assertions, TellOnceOfEachPlaceAndGoOn) {
    // Both rounds, with 3 and 4, fail at the same place, so only one failure may be recorded, and
    // that number becomes the exit code. Code 99 would mean that the assertion yielded true.
    const auto failTwice = [] {
        for (int count = 3; count < 5; ++count)
            if (TARN_ASSERT(count < 3, count, Vec3(0, 1, 0)))
                std::_Exit(99);
        std::_Exit(static_cast<int>(FailedAssertions().size()));
    };
    EXPECT_EXIT(failTwice(), testing::ExitedWithCode(1),
                "^error: Assertion failed: count < 3 \\(BasicsTest.cpp:[0-9]+\\): 3, \\(0, 1, 0\\)\n$");
}

TEST(Random, RepeatsWithItsSeedKeepsItsRangeAndCanBeScripted) {
    const auto draw = [] {
        std::vector<int> numbers(200);
        std::ranges::generate(numbers, [] { return Random::Range(-2, 2); });
        return numbers;
    };
    Random::Seed(7);
    const std::vector<int> first = draw();
    Random::Seed(7);
    // Scripted values are handed out first and take nothing from the seeded sequence, so the draw
    // after them still equals the first one.
    Random::Script({999, 0.25});
    EXPECT_EQ(Random::Range(0, 1000), 999);
    EXPECT_EQ(Random::Range(0.0f, 1.0f), 0.25f);
    EXPECT_EQ(draw(), first);
    // The upper end is left out: 2 never comes up in 200 draws.
    EXPECT_EQ(std::set(first.begin(), first.end()), (std::set{-2, -1, 0, 1}));
    EXPECT_EQ(Random::Range(5, 5), 5);
}

TEST(Time, FixedStepsSeeTheSameGameTimeHoweverTheFramesFall) {
    std::vector<float> seen;
    Loop::Add(Phase::FixedStep, [&seen] { seen.push_back(Time::GameTime()); });
    for (const float frame : {0.005f, 0.05f, 0.03f})
        Loop::Advance(frame);
    // The frames add up to 0.005, 0.055 and 0.085, which makes no step, then two, then two more,
    // with 0.005 left over.
    EXPECT_THAT(seen, testing::Pointwise(testing::FloatEq(), {0.02f, 0.04f, 0.06f, 0.08f}));
    EXPECT_FLOAT_EQ(Time::GameTime(), 0.085f);
}

TEST(Time, TellsTheFixedStepsApartAfterADay) {
    double last = 0, length = 0;
    // Near 86400 a float can only move in jumps of 1/128 second, far coarser than the tolerance
    // below, so the time must be kept more finely than that.
    Loop::Add(Phase::FixedStep, [&] { length = Time::GameTime() - std::exchange(last, Time::GameTime()); });
    Loop::Advance(24 * 60 * 60);
    EXPECT_NEAR(length, Time::FixedDeltaTime, 1e-5);
}

TEST(Files, AFailedWriteNamesTheFileAndLeavesTheOldContent) {
    const TempFolder folder;
    WriteFile(folder / "deep/save", "old");
    // Opening /dev/full works but writing to it fails as if the disk were full. The link stands
    // where the new content is written before it replaces the old.
    std::filesystem::create_symlink("/dev/full", folder / "deep/save.new");
    EXPECT_THAT([&] { WriteFile(folder / "deep/save", "new"); },
                testing::ThrowsMessage<std::system_error>(testing::HasSubstr("deep/save")));
    EXPECT_EQ(ReadFile(folder / "deep/save"), "old");
}

TEST(Math, TurnsGoTheShortWayAndStopAtTheirGoal) {
    // From 350 the short way to 20 is 30 degrees upward. A step of 10 gives 360, not wrapped to 0,
    // and a step of 40 stops at the goal.
    EXPECT_FLOAT_EQ(MoveTowardsAngle(350, 20, 10), 360);
    EXPECT_FLOAT_EQ(MoveTowardsAngle(350, 20, 40), 20);
    // The length is blended too: halfway between 1 and 3 it is 2, the length of (1, 0, 1) times
    // the root of 2.
    EXPECT_TRUE(Near(Slerp(AxisForward, AxisRight * 3.0f, 0.5f), Vec3(1, 0, 1) * std::sqrt(2.0f)));
    // Between opposite directions either side is a valid halfway point, hence the absolute value.
    EXPECT_TRUE(Near(glm::abs(Slerp(AxisForward, -AxisForward, 0.5f)), AxisRight));
    EXPECT_TRUE(Near(RotateAround({1, 0, 3}, {1, 0, 1}, AxisUp, 90), {3, 0, 1}));
    EXPECT_NEAR(ToEuler(RotateTowards({}, FromEuler({0, 270, 0}), 30)).y, 330, 1e-3f);
}

TEST(Math, RoundsHalvesToEvenAndSaturates) {
    const std::pair<double, int> cases[] = {{2.5, 2}, {3.5, 4}, {-0.5, 0}, {-1.5, -2}, {1e30, INT_MAX}, {NAN, 0}};
    for (const auto& [value, expected] : cases)
        EXPECT_EQ(RoundToInt(value), expected) << value;
}

TEST(Random, ARepeatableRunSurvivesReseedingAndDecoration) {
    const auto draw = [](int decorations) {
        Random::MakeRepeatable(7);
        // Once a run is repeatable, seeding from the clock must change nothing, and decoration
        // must draw from numbers of its own. Otherwise the two results would differ.
        Random::SeedFromClock();
        for (int i = 0; i < decorations; ++i)
            Random::Decoration::InsideUnitCircle();
        return Random::Range(0, 1 << 30);
    };
    EXPECT_EQ(draw(0), draw(5));
}

} // namespace
