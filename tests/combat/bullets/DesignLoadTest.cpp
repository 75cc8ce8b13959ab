#include "tests/support/game/DesignLoad.h"

#include "combat/bullets/BulletManager.h"
#include "tests/support/Allocations.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>

namespace {

TEST(DesignLoad, ItsSteadyStepsAndFramesAllocateNothing) {
    const LogCapture log;
    DesignLoad load;
    load.WarmUp();
    load.Hits = 0;
    // Long enough for two saves of the heroes' health.
    const auto fiveSeconds = [&] {
        for (int step = 0; step < 250; ++step) {
            DesignLoad::Steps();
            load.TopUp();
        }
    };
    // Chance may still bring a new peak that makes a pool grow; what allocates by habit does so in every round.
    std::vector<std::size_t> rounds;
    do
        rounds.push_back(AllocationsOf(fiveSeconds));
    while (rounds.back() > 0 && rounds.size() < 8);
    EXPECT_THAT(rounds, testing::Contains(0u));
    EXPECT_GT(load.Hits, 1000);
    EXPECT_NEAR(DesignLoad::Bullets().ZorBulletCount(), DesignLoad::PatternBullets, 150);
    EXPECT_THAT(log.Errors(), testing::IsEmpty());
}

} // namespace
