/*
 * Tests the cached preferences against the store that lies beneath them. Values are set through
 * one side and read through the other, which shows when the cache answers and when something is
 * really written. A key that is missing from the store after a set therefore means that the write
 * was skipped.
 */
#include "framework/prefs/UPlayerPrefs.h"
#include "engine/prefs/Preferences.h"
#include "tests/support/Allocations.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>

using Prefs = LumoFramework::UPlayerPrefs;
namespace Store = Engine::Preferences;
using testing::ElementsAre;

namespace {

TEST(UPlayerPrefs, TheFirstDefaultIsCachedButStillWrittenWhenItIsSet) {
    EXPECT_EQ(Prefs::GetInt("i", 5), 5);
    // The default of the first read stays in the cache, so the 7 is ignored. It is not written,
    // though, and setting the very same value later still has to create the key.
    EXPECT_EQ(Prefs::GetInt("i", 7), 5);
    EXPECT_EQ(Prefs::GetFloat("f", 3), 3.0f);
    EXPECT_EQ(Prefs::GetLong("l", 9), 9);
    EXPECT_EQ(Prefs::GetString("s"), "");
    EXPECT_FALSE(Prefs::HasKey("i"));

    Prefs::SetInt("i", 5);
    Prefs::SetFloat("f", 3);
    Prefs::SetLong("l", 9);
    Prefs::SetString("s", "");
    for (const char* key : {"i", "f", "l", "s"})
        EXPECT_TRUE(Prefs::HasKey(key)) << key;
}

TEST(UPlayerPrefs, AnUnchangedValueIsNotWrittenUntilItsKeyWasDeleted) {
    Prefs::SetInt("i", 1);
    Prefs::SetFloat("f", 1);
    // Empties the store behind the cache, so a key that reappears proves a write.
    Store::DeleteAll();
    Prefs::SetInt("i", 1);
    // So small a difference counts as unchanged, while the 1.00001 further down is written.
    Prefs::SetFloat("f", 1.0000001f);
    EXPECT_FALSE(Store::HasKey("i") || Store::HasKey("f"));

    Prefs::DeleteKey("i");
    EXPECT_EQ(Prefs::GetInt("i", 4), 4);
    Prefs::SetInt("i", 1);
    Prefs::SetFloat("f", 1.00001f);
    EXPECT_TRUE(Store::HasKey("i") && Store::HasKey("f"));
}

TEST(UPlayerPrefs, AValueThatAnotherKindReplacedIsWrittenAgain) {
    Prefs::SetInt("k", 1);
    Prefs::SetString("k", "text");
    // The cache must have forgotten the first 1 when the text replaced it, or this call would be
    // skipped as unchanged.
    Prefs::SetInt("k", 1);
    EXPECT_EQ(Store::GetInt("k"), 1);
}

TEST(UPlayerPrefs, ABooleanIsTrueAboveZero) {
    Store::SetInt("two", 2);
    Store::SetInt("minus", -1);
    EXPECT_TRUE(Prefs::GetBool("two"));
    EXPECT_FALSE(Prefs::GetBool("minus", true));
}

TEST(UPlayerPrefs, ALongIsItsDecimalText) {
    Prefs::SetLong("l", -42);
    EXPECT_EQ(Store::GetString("l"), "-42");
    Prefs::SetString("l", "7");
    EXPECT_EQ(Prefs::GetLong("l"), 7);

    // Surrounding white space and one plus sign are accepted. The number one above the largest
    // 64-bit value, like any other text that is not a number, gives the default.
    const std::pair<const char*, std::int64_t> cases[] = {{" +12\n", 12},
                                                          {"-9223372036854775808", INT64_MIN},
                                                          {"9223372036854775808", 99},
                                                          {"abc", 99},
                                                          {"1 2", 99},
                                                          {"+-1", 99},
                                                          {"", 99}};
    for (const auto& [text, number] : cases) {
        // Clears the cache as well, so the text put straight into the store is really read.
        Prefs::DeleteAll();
        Store::SetString("l", text);
        EXPECT_EQ(Prefs::GetLong("l", 99), number) << text;
        EXPECT_EQ(Prefs::GetLongString("l"), text);
    }
}

TEST(UPlayerPrefs, AListIsOneTextWithBars) {
    EXPECT_TRUE(Prefs::GetIntArray("list").empty());
    Prefs::SetIntArray("list", {3, 15, 7});
    EXPECT_EQ(Store::GetString("list"), "3|15|7|");
    EXPECT_THAT(Prefs::GetIntArray("list"), ElementsAre(3, 15, 7));
    // Written as "a||b|c|". Reading drops the empty element and splits the one that contains a
    // bar.
    Prefs::SetStringArray("list", {"a", "", "b|c"});
    EXPECT_THAT(Prefs::GetStringArray("list"), ElementsAre("a", "b", "c"));

    const LogCapture log;
    Prefs::SetLongArray("list", {1, 5000000000, 3});
    EXPECT_THAT(Prefs::GetLongArray("list"), ElementsAre(1, 5000000000, 3));
    // 5000000000 does not fit into 32 bits. Reading stops there with one logged exception and
    // keeps the elements before it.
    EXPECT_THAT(Prefs::GetIntArray("list"), ElementsAre(1));
    EXPECT_EQ(log.Lines(Engine::LogLevel::Exception).size(), 1u);
}

TEST(UPlayerPrefs, ChangingAHerosHealthAllocatesNothing) {
    constexpr char Key[] = "Hero_LastCurHP_10001";
    // Creates the entry first, so the measured call only changes 123456 to 123455.
    Prefs::SetLong(Key, 123456);
    EXPECT_EQ(AllocationsOf([&] { Prefs::SetLong(Key, Prefs::GetLong(Key) - 1); }), 0u);
}

} // namespace
