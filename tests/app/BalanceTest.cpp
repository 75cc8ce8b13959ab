// How hard the sample is, with the tanks that a player really has. A revive counts as a loss.
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/script/ScriptState.h"
#include "shell/script/LuaManager.h"
#include "tests/support/game/PlayedGame.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// The parameter is the seed.
struct Balance : PlayedGame, testing::WithParamInterface<int> {
    /// Answers the seconds of game time that it took.
    float Play(int stageId, Driver::Style style) {
        Random::MakeRepeatable(GetParam());
        StartAtHome();
        InjectorFactory::Get<LuaManager>().State().DoString(fmt::format("Battle.Start({0})", stageId));
        WaitForTheField();
        const float start = Time::GameTime();
        DriveToTheEnd(style);
        return Time::GameTime() - start;
    }
};

TEST_P(Balance, WhoDodgesWinsTheFirstChapterInAFewMinutes) {
    const float seconds = Play(10101, Driver::Style::Dodging);
    EXPECT_TRUE(IsOpen("UIGameResultDialog")) << "lost in level " << Battle().CurrentLevel();
    // Three to five minutes, and some room for lucky and unlucky picks.
    EXPECT_THAT(seconds, testing::AllOf(testing::Gt(140), testing::Lt(380)));
}

TEST_P(Balance, WhoStandsStillLosesTheSecond) {
    Play(10102, Driver::Style::Standing);
    EXPECT_TRUE(IsOpen("UIReBornPlayerDialog"));
}

INSTANTIATE_TEST_SUITE_P(Sample, Balance, testing::Values(1, 2, 3));

} // namespace
