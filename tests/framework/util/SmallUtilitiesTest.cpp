/*
 * Covers small helpers that share no state with one another: a dictionary that can be read from
 * both sides, date parsing, folder listing and a packet wrapper. The dictionary tests compare
 * contents through PairsOf and error texts through Refusal. The date test sets the time zone of
 * the whole process, and the folder test works on real files in the persistent folder.
 */
#include "engine/core/Files.h"
#include "engine/core/System.h"
#include "framework/util/BidirectionalDictionary.h"
#include "framework/util/DateTimeExtension.h"
#include "framework/util/PathUtils.h"
#include "framework/util/SerializablePacket.h"
#include "protocol/NetDownError.pb.h"

#include <gmock/gmock.h>

using namespace LumoFramework;
using testing::ElementsAre;
using testing::Pair;

namespace {

using Dictionary = BidirectionalDictionary<int, int>;

// Takes the pair type from D, so it serves a dictionary and its inverse alike, and keeps the order
// of iteration.
template <class D>
auto PairsOf(const D& dictionary) {
    return std::vector<typename D::Pair>(dictionary.begin(), dictionary.end());
}

// Folds the outcome into one string, so a test can compare parameter name and message together.
// Exceptions of other types pass through and fail the test.
std::string Refusal(const std::function<void()>& work) {
    try {
        work();
        return "accepted";
    } catch (const ArgumentError& error) {
        return std::string(error.ParamName) + ": " + error.what();
    }
}

TEST(BidirectionalDictionary, RefusesWhatBreaksTheRelation) {
    Dictionary pairs;
    pairs.Add(1, 2);
    EXPECT_EQ(Refusal([&] { pairs.Add(1, 4); }), "key: Key already exists");
    EXPECT_EQ(Refusal([&] { pairs.Add(3, 2); }), "value: Value already exists");
    EXPECT_EQ(Refusal([&] { pairs.Set(3, 2); }), "value: Value already exists");
    // Value 2 is taken, but by key 1 itself, so setting the same pair again is no clash.
    EXPECT_EQ(Refusal([&] { pairs.Set(1, 2); }), "accepted");
    EXPECT_EQ(Refusal([] { Dictionary(-1); }), "capacity: capacity cannot be less than 0");
    EXPECT_EQ(Refusal([] { BidirectionalDictionary<int, int*>().Add(1, nullptr); }), "value: Value cannot be null");
    EXPECT_THROW(pairs[9], std::out_of_range);
    // The refused calls must leave the first pair as it was, with nothing half added.
    EXPECT_THAT(PairsOf(pairs), ElementsAre(Pair(1, 2)));
}

TEST(BidirectionalDictionary, BothDirectionsFollowEveryChange) {
    Dictionary pairs;
    // The inverse is a view on the same content, not a copy: adding 9 to 8 through it shows up as
    // 8 to 9 in pairs.
    auto inverse = pairs.Inverse();
    pairs.Add(1, 2);
    inverse.Add(9, 8);
    // Setting a new value must also free the old one, or the inverse would still know 2.
    pairs.Set(1, 5);
    EXPECT_THAT(PairsOf(pairs), ElementsAre(Pair(1, 5), Pair(8, 9)));
    EXPECT_FALSE(inverse.ContainsKey(2));
    // Both halves have to match, and key 1 holds 5 at this point.
    EXPECT_FALSE(pairs.Remove({1, 9}));

    // Where Add and Set would refuse the taken value 9, Replace drops both pairs in the way, 1 to
    // 5 and 8 to 9, and leaves only 1 to 9.
    pairs.Replace(1, 9);
    EXPECT_THAT(PairsOf(inverse), ElementsAre(Pair(9, 1)));
    int key = 0;
    EXPECT_TRUE(pairs.TryGetKey(9, key) && key == 1);
    inverse.Clear();
    EXPECT_EQ(pairs.Count(), 0);
}

TEST(BidirectionalDictionary, AKeyThatItsComparerFindsEqualKeepsItsStoredForm) {
    // One type serves as hash and as equality. Both fold case, since keys that compare equal must
    // also hash alike.
    struct AnyCase {
        std::size_t operator()(char c) const { return std::tolower(c); }
        bool operator()(char a, char b) const { return std::tolower(a) == std::tolower(b); }
    };
    BidirectionalDictionary<char, int, AnyCase> pairs;
    pairs.Add('a', 1);
    pairs.Set('A', 2);
    EXPECT_THAT(PairsOf(pairs.Inverse()), ElementsAre(Pair(2, 'a')));
}

TEST(DateTimeExtension, ReadsTheCommonFormsAndTheServersOnlyExactly) {
    // In POSIX notation the sign is reversed, so this zone is one hour ahead of UTC. Thus 05:06:07
    // GMT reads as 06:06:07, and 05:06:07 at +03:00, which is 02:06:07 UTC, as 03:06:07.
    setenv("TZ", "UTC-1", 1);
    tzset();
    // A null Read marks a text that must be refused; the time then prints as the first day of year
    // 1.
    const struct {
        const char* Text;
        const char* Read;
        bool IsServerTime = false;
    } cases[] = {{"2021-03-04 05:06:07", "03/04/2021 05:06:07", true},
                 {"2021-3-4 05:06:07", "03/04/2021 05:06:07"},
                 {" 03/04/2021 5:06 PM ", "03/04/2021 17:06:00"},
                 {"2021/03/04", "03/04/2021 00:00:00"},
                 {"March 4, 2021", "03/04/2021 00:00:00"},
                 {"2021-03-04T05:06:07.250+03:00", "03/04/2021 03:06:07"},
                 {"Thu, 04 Mar 2021 05:06:07 GMT", "03/04/2021 06:06:07"},
                 {"2021.03.04", "03/04/2021 00:00:00"},
                 {"2021-03", "03/01/2021 00:00:00"},
                 {"March 2021", "03/01/2021 00:00:00"},
                 {"March 12 2021", "03/12/2021 00:00:00"},
                 {"3/4/21", "03/04/2021 00:00:00"},
                 {"01/01/0001 00:00:00", "01/01/0001 00:00:00"},
                 {"2021-03-41:06", nullptr},
                 {"2021-02-29 05:06:07", nullptr},
                 {"2021-03-04 24:00:00", nullptr},
                 {"soon", nullptr},
                 {"", nullptr}};
    for (const auto& [text, read, isServerTime] : cases) {
        DateTime time;
        EXPECT_EQ(DateTimeExtension::TryParse(text, time), read != nullptr) << text;
        EXPECT_EQ(DateTimeExtension::ToStringWithoutCulture(time), read ? read : "01/01/0001 00:00:00") << text;
        EXPECT_EQ(DateTimeExtension::TryParseServerTime(text, time), isServerTime) << text;
    }
    EXPECT_THROW(DateTimeExtension::Parse("soon"), std::invalid_argument);
    // A text that isn't in the server's form yields the current time instead of an error, so the
    // result can't lie before a moment taken just earlier.
    const DateTime before = DateTimeExtension::Now();
    EXPECT_TRUE(DateTimeExtension::ParseServerTime("03/04/2021") >= before);
}

TEST(PathUtils, ListsSubFoldersFirstAndFiltersByExtension) {
    const std::string root = Engine::System::PersistentFolder();
    for (const char* name : {"/a.lua", "/b.txt", "/z/c.lua"})
        Engine::WriteFile(root + name, "");
    // The flag decides whether subfolders are entered, and an empty extension filters nothing.
    EXPECT_THAT(PathUtils::GetDirectoryFilePath(root, ".lua", true), ElementsAre(root + "/z/c.lua", root + "/a.lua"));
    EXPECT_THAT(PathUtils::GetDirectoryFilePath(root, "", false), ElementsAre(root + "/a.lua", root + "/b.txt"));
    EXPECT_THROW(PathUtils::GetDirectoryFilePath(root + "/missing"), std::filesystem::filesystem_error);
}

TEST(SerializablePacket, IsItsMessagesEncoding) {
    using Packet = SerializablePacket<Protocol::NetDownError>;
    // The wrapper adds no bytes of its own, so input and output are equal. A message cut off after
    // its first byte throws.
    const Packet packet = Packet::FromBytes("\x08\x07");
    EXPECT_EQ(packet.Message.requestid(), 7);
    EXPECT_EQ(packet.ToBytes(), "\x08\x07");
    EXPECT_THROW(Packet::FromBytes("\x08"), std::runtime_error);
}

} // namespace
