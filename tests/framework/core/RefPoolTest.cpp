/*
 * Checks that RefPool hands returned objects out again, keeps a pool for each exact class, and
 * stops keeping them at a limit. Buff counts its Clear calls, which shows when a release was
 * really accepted.
 */
#include "framework/core/RefPool.h"

#include <gtest/gtest.h>

using namespace LumoFramework;

namespace {

struct Buff : Engine::Object, IReference {
    void Clear() override { ++Clears; }
    int Clears = 0;
};
struct Shield : Buff {};

TEST(RefPool, ReusesLastInFirstOutAndClearsOnceOnReturn) {
    const auto a = RefPool::Acquire<Buff>(), b = RefPool::Acquire<Buff>();
    EXPECT_TRUE(RefPool::IsContains(a.get()));
    // The second release of `a` is ignored, so it is cleared once, and null is accepted. The pool
    // then holds a, b and gives back b first.
    for (const auto& buff : {a, b, a, std::shared_ptr<Buff>()})
        RefPool::Release(buff);
    EXPECT_FALSE(RefPool::IsContains(a.get()));
    EXPECT_EQ(a->Clears, 1);

    EXPECT_EQ(RefPool::Acquire<Buff>(), b);
    EXPECT_EQ(RefPool::Acquire<Buff>(), a);
    EXPECT_NE(RefPool::Acquire<Buff>(), a);
    EXPECT_EQ(a->Clears, 1);
}

TEST(RefPool, AnObjectGoesToThePoolOfItsExactClassEvenIfItCameFromNone) {
    const std::shared_ptr<Buff> shield = std::make_shared<Shield>();
    RefPool::Release(shield);
    EXPECT_NE(RefPool::Acquire<Buff>(), shield);
    EXPECT_EQ(RefPool::Acquire<Shield>(), shield);
}

TEST(RefPool, AFullPoolNeitherKeepsNorClears) {
    std::vector<std::shared_ptr<Buff>> buffs;
    // One more than a pool holds: index 999 is the thousandth and is still taken, while index 1000
    // stays uncleared and owned by the vector alone.
    for (int i = 0; i < 1001; ++i)
        buffs.push_back(RefPool::Acquire<Buff>());
    for (const auto& buff : buffs)
        RefPool::Release(buff);
    EXPECT_EQ(buffs[999]->Clears, 1);
    EXPECT_EQ(buffs[1000]->Clears, 0);
    EXPECT_EQ(buffs[1000].use_count(), 1);
}

} // namespace
