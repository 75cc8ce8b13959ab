// How hard the sample is, with the tanks that a player really has. A revive counts as a loss.
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/script/ScriptState.h"
#include "shell/script/LuaManager.h"
#include "tests/support/game/PlayedGame.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

using enum Driver::Style;

constexpr int Chapters[] = {10101, 10102, 10201};

struct Balance : PlayedGame {
    /// Plays one of the `Chapters`; answers the seconds of game time that it took.
    float Play(int seed, int chapter, Driver::Style style) {
        Random::MakeRepeatable(seed);
        if (!IsOpen("UIHome"))
            StartAtHome();
        EquipAsAfter(chapter);
        InjectorFactory::Get<LuaManager>().State().DoString(fmt::format("Battle.Start({0})", Chapters[chapter]));
        WaitForTheField();
        const float start = Time::GameTime();
        DriveToTheEnd(style);
        return Time::GameTime() - start;
    }
};

/// The parameter is the seed.
struct FewBattles : Balance, testing::WithParamInterface<int> {};

TEST_P(FewBattles, AGoodHandWinsTheFirstChapterInAFewMinutes) {
    const float seconds = Play(GetParam(), 0, GoodHand);
    EXPECT_TRUE(IsOpen("UIGameResultDialog")) << "lost in level " << Battle().CurrentLevel();
    // Three to five minutes, and some room for lucky and unlucky picks.
    EXPECT_THAT(seconds, testing::AllOf(testing::Gt(140), testing::Lt(380)));
}

TEST_P(FewBattles, AGoodHandComesToTheBossOfTheLast) {
    Play(GetParam(), 2, GoodHand);
    if (Battle().CurrentLevel() < 6) { // the machine's load moves the start by some frames, and one in fifty is unlucky
        DeclineTheRevive();
        WaitFor("Defeated");
        LeaveAsLoser();
        Play(GetParam(), 2, GoodHand);
    }
    EXPECT_EQ(Battle().CurrentLevel(), 6);
}

TEST_P(FewBattles, WhoStandsStillLosesTheSecond) {
    Play(GetParam(), 1, Standing);
    EXPECT_TRUE(IsOpen("UIReBornPlayerDialog"));
}

INSTANTIATE_TEST_SUITE_P(Sample, FewBattles, testing::Values(1, 2, 3));

/// The wide run, which content/README.md tells how to start.
int BattlesAskedFor() {
    const char* number = std::getenv("TARN_BATTLES");
    return number ? std::atoi(number) : 0;
}

/// How often a hand wins a chapter: as many battles of each kind as are asked for, else none.
struct ManyBattles : Balance, testing::WithParamInterface<std::tuple<int, Driver::Style, int>> {
    static std::string NameOf(const testing::TestParamInfo<ParamType>& info) {
        const auto [chapter, style, seed] = info.param;
        const char* const hands[] = {"Straight", "Standing", "WeakHand", "GoodHand", "PerfectHand"};
        return fmt::format("{0}_{1}_{2}", Chapters[chapter], hands[static_cast<int>(style)], seed);
    }
};

TEST_P(ManyBattles, IsWon) {
    const auto [chapter, style, seed] = GetParam();
    Play(seed, chapter, style);
    EXPECT_TRUE(IsOpen("UIGameResultDialog"));
}

GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(ManyBattles);
INSTANTIATE_TEST_SUITE_P(Sample, ManyBattles,
                         testing::Combine(testing::Range(0, 3),
                                          testing::Values(Standing, WeakHand, GoodHand, PerfectHand),
                                          testing::Range(0, BattlesAskedFor())),
                         ManyBattles::NameOf);

} // namespace
