/*
 * Checks the battle's free helper functions on plain values, without starting a battle: angles and
 * rounding, snapping to an axis, parsing of texts, the arc of a throw and random choice. Where
 * chance is involved, the random numbers are scripted first, so that an exact result can be
 * expected.
 */
#include "battle/world/CommonUtility.h"

#include <gmock/gmock.h>

using namespace Engine;
using testing::ElementsAre;
using testing::Pair;

namespace {

TEST(CommonUtility, AnglesRunClockwiseFromNorthAndNumbersAreCut) {
    // Headings are x and z, with +z as north. An angle is cut to two decimals: (0.0001, 1) is
    // about 0.006 degrees and gives 0, while (1, 2) is about 26.565 and gives 26.56. West is 270,
    // not -90. The height of 9 passed below must not matter.
    const std::pair<Vec2, float> headings[] = {{{0, 1}, 0},    {{1, 1}, 45},      {{1, 0}, 90},    {{0, -1}, 180},
                                               {{-1, 0}, 270}, {{0.0001f, 1}, 0}, {{1, 2}, 26.56f}};
    for (const auto& [direction, degrees] : headings)
        EXPECT_EQ(CommonUtility::GetAngle(Vec3(direction.x, 9, direction.y)), degrees)
            << direction.x << ", " << direction.y;
    // Cutting goes towards zero for negative numbers too; rounding down would give -1.24.
    EXPECT_EQ(CommonUtility::GetFloat2(-1.239f), -1.23f);
    EXPECT_EQ(CommonUtility::GetFloat1(0.99f), 0.9f);
    // With the bounds crossed, 5 lies below the lower bound 10 and above the upper bound 1; the
    // lower one wins.
    EXPECT_EQ(CommonUtility::Clamp(5, 10, 1), 10);
}

TEST(CommonUtility, ADirectionSnapsToTheNearerAxis) {
    // A diagonal is a tie and goes to the next axis clockwise: (1, 1) to +x, (-1, 1) to +z. The
    // height is kept and the result has length 1: (3, 4, -1) loses its smaller z and becomes (3,
    // 4, 0) / 5. A zero vector stays zero instead of being divided by its length.
    const std::pair<Vec3, Vec3> cases[] = {
        {{1, 0, 1}, {1, 0, 0}},    {{-1, 0, 1}, {0, 0, 1}},       {{-1, 0, -1}, {-1, 0, 0}},
        {{1, 0, -1}, {0, 0, -1}},  {{1, 0, 2}, {0, 0, 1}},        {{-2, 0, 1}, {-1, 0, 0}},
        {{-1, 0, -2}, {0, 0, -1}}, {{3, 4, -1}, {0.6f, 0.8f, 0}}, {{}, {}}};
    for (const auto& [direction, snapped] : cases)
        EXPECT_LT(glm::distance(CommonUtility::ConvertTo4Direction(direction), snapped), 1e-6f)
            << direction.x << ", " << direction.z;
}

TEST(CommonUtility, TextsOfAnotherFormGiveNothing) {
    EXPECT_EQ(CommonUtility::GetVec2ByString(" 1.5,2 "), Vec2(1.5f, 2));
    EXPECT_EQ(CommonUtility::GetVec3ByString("1&-2&3"), Vec3(1, -2, 3));
    // Each text fails for both parsers, by its separator, its number of parts or a part that isn't
    // a number, and then gives the zero vector.
    for (const char* text : {"", "1&2", "1,2,3", "1,x"}) {
        EXPECT_EQ(CommonUtility::GetVec2ByString(text), Vec2()) << text;
        EXPECT_EQ(CommonUtility::GetVec3ByString(text), Vec3()) << text;
    }
    // An entry needs exactly two parts, so "7" and "102&7&1" are left out. The last value doesn't
    // fit into 32 bits.
    EXPECT_THAT(CommonUtility::GetDictionaryByString({"101&5", "7", "102&7&1", " 3&5000000000 "}),
                ElementsAre(Pair(101, 5), Pair(3, 5'000'000'000)));
}

TEST(CommonUtility, AnArcSinksBeyondItsEnd) {
    // Halfway the line is at height 1 and the arc adds its full 3.
    EXPECT_EQ(CommonUtility::Parabola({0, 0, 0}, {4, 2, 8}, 3, 0.5f), Vec3(2, 4, 4));
    // Past the end x and z stay at the target, but the arc's term goes on: 4 * 3 * (1.5 - 2.25) =
    // -9, added to the target's height 2, gives -7.
    EXPECT_EQ(CommonUtility::Parabola({0, 0, 0}, {4, 2, 8}, 3, 1.5f), Vec3(4, -7, 8));
}

TEST(CommonUtility, ChanceShufflesFromTheEndAndWithoutAMapPicksAPointOfTheRing) {
    // The last place swaps with index 0, giving 4 2 3 1, then the third does, giving 3 2 4 1; the
    // final pick of 1 leaves the second place as it is.
    Random::Script({0, 0, 1});
    std::vector list{1, 2, 3, 4};
    EXPECT_THAT(CommonUtility::Shuffle(list), ElementsAre(3, 2, 4, 1));

    Random::Script({0, -0.5});
    // The point keeps the centre's height and lies 4 away from it, between the bounds 2 and 6.
    EXPECT_EQ(CommonUtility::GetRandomRoundEmptyCell({10, 1, 10}, 2, 6, true, false), Vec3(10, 1, 6));
    EXPECT_EQ(CommonUtility::GetNearestPostion({1, 2, 3}), Vec3(1, 2, 3));
}

} // namespace
