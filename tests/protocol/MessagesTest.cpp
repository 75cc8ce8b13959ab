/*
 * Pins down how protocol messages and frames behave as bytes, in comparisons, as hashes and as
 * text. Many checks feed handwritten hex through Decode or MergeFrom and compare what Encode then
 * gives, so a change of the wire form shows up as different bytes. Others build a message through
 * its setters and look at Equals, GetHashCode or ToString. The last part covers the header in
 * front of a message body and the order of the awaited operation codes.
 */
#include "protocol/Messages.h"

#include "protocol/CharacterInfoDetail.pb.h"
#include "protocol/Frame.h"
#include "protocol/HandBook.pb.h"
#include "protocol/OpCodes.h"
#include "protocol/Stage.pb.h"
#include "protocol/Team.pb.h"
#include "tests/protocol/Hex.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace Protocol;

namespace {

PropertyFloat Attribute(float value) {
    PropertyFloat attribute;
    attribute.set_propertyvalue(value);
    return attribute;
}

TEST(Messages, NegativeZeroIsNeitherWrittenNorMerged) {
    BattleReport report;
    report.add_damagelist()->set_maxdamage(-0.0f);
    // 0x62 is field 12 with a length, so 62 00 is a damage entry that is present but empty: its
    // -0.0 was left out like a default.
    EXPECT_EQ(Encode(report), Hex("62 00"));
    EXPECT_EQ(CalculateSize(report), 2u);
    EXPECT_TRUE(std::signbit(report.damagelist(0).maxdamage())) << "encoding must not change the message";

    PropertyFloat target = Attribute(2);
    MergeFrom(target, Attribute(-0.0f));
    EXPECT_EQ(target.propertyvalue(), 2);
    // NaN is no default, so it is written: one tag byte and four value bytes.
    EXPECT_EQ(Encode(Attribute(NAN)).size(), 5u);
}

TEST(Messages, EqualityGoesByBitsPresenceTypeAndUnrecognisedFields) {
    EXPECT_TRUE(Equals(Attribute(NAN), Attribute(NAN)));
    EXPECT_EQ(GetHashCode(Attribute(NAN)), GetHashCode(Attribute(NAN)));
    EXPECT_FALSE(Equals(Attribute(0), Attribute(-0.0f)));
    EXPECT_FALSE(Equals(DungeonListRequest(), BossStageBuyRequest()));

    // 0A 00 is a detail that is present but empty, 78 07 is field 15, which the type does not
    // know. Either one makes the request differ from a fresh one.
    for (const char* bytes : {"0A 00", "78 07"}) {
        TeamSetRequest request;
        ASSERT_TRUE(Decode(request, Hex(bytes)));
        EXPECT_FALSE(Equals(request, TeamSetRequest())) << bytes;
    }
}

TEST(Messages, UnrecognisedFieldsCompareAsASet) {
    const auto request = [](const char* bytes) {
        TeamSetRequest decoded;
        EXPECT_TRUE(Decode(decoded, Hex(bytes)));
        return decoded;
    };
    const TeamSetRequest known = request("0A 04 70 01 78 07"), swapped = request("0A 04 78 07 70 01");
    EXPECT_TRUE(Equals(known, swapped));
    EXPECT_EQ(GetHashCode(known), GetHashCode(swapped));
    EXPECT_FALSE(Equals(known, request("0A 04 70 01 78 08")));
}

TEST(Messages, TheHashXorsTheFieldsIntoOne) {
    RewardInfo reward;
    EXPECT_EQ(GetHashCode(reward), 1);
    reward.set_rewardid(6);
    reward.set_rewardnum(100);
    EXPECT_EQ(GetHashCode(reward), 1 ^ 6 ^ 100);
    // Negative zero leaves the start value 1 as it was. It is still unequal to 0, which is fine,
    // since unequal messages may share a hash.
    EXPECT_EQ(GetHashCode(Attribute(-0.0f)), 1);
}

TEST(Messages, WhatWasReadIsWrittenBackInItsRegularForm) {
    const std::pair<const char*, const char*> cases[] = {
        {"12 01 65 10 66", "12 02 65 66"},    // packed and single values mix
        {"78 07 08 01", "08 01 78 07"},       // unrecognised fields go last
        {"0D 01 00 00 00", "0D 01 00 00 00"}, // a known number with another wire type is unrecognised
        {"08 01 08 02", "08 02"},             // the last value counts
        {"08 85 80 80 80 10", "08 05"},       // an int32 keeps its low bits
    };
    for (const auto& [read, written] : cases) {
        TeamDetail team;
        ASSERT_TRUE(Decode(team, Hex(read))) << read;
        EXPECT_EQ(Encode(team), Hex(written)) << read;
    }
}

TEST(Messages, MalformedBytesFail) {
    // In order: a tag without its value, a length of 5 with one byte left, field number 0, wire
    // type 7, a group end without a start, and a number of more than ten bytes.
    for (const char* bytes : {"08", "12 05 01", "00", "0F", "0C", "08 FF FF FF FF FF FF FF FF FF FF 01"}) {
        TeamDetail team;
        EXPECT_FALSE(Decode(team, Hex(bytes))) << bytes;
        EXPECT_FALSE(MergeFrom(team, Hex(bytes))) << bytes;
    }
}

TEST(Messages, ATextCutInTheMiddleOfACharacterCostsThatCharacterAlone) {
    CharacterInfoDetail player;
    // The name is one whole character (E5 9D A6) and two bytes of another, which become a single
    // U+FFFD. Reading then goes on with the gold and the nested text.
    ASSERT_TRUE(Decode(player, Hex("0A 05 E5 9D A6 E5 85 18 05 2A 03 5A 01 FF")));
    EXPECT_EQ(player.name(), "坦\uFFFD");
    EXPECT_EQ(player.gold(), 5);
    EXPECT_EQ(player.strengthdetail().orderid(), "\uFFFD");
    EXPECT_FALSE(Decode(player, Hex("0A 01 E5 2A 05 5A"))) << "a broken structure";
}

TEST(Messages, MergingKeepsWhatWasThereAndDecodingDoesNot) {
    TeamSetRequest request;
    ASSERT_TRUE(MergeFrom(request, Hex("0A 05 08 02 12 01 65")));
    ASSERT_TRUE(MergeFrom(request, Hex("0A 03 12 01 66")));
    EXPECT_EQ(Encode(request), Hex("0A 06 08 02 12 02 65 66"));

    // Source and target are the same object, so the list must grow by its old length and stop
    // there: 2 entries become 4.
    MergeFrom(request, request);
    EXPECT_EQ(Encode(request), Hex("0A 08 08 02 12 04 65 66 65 66"));

    ASSERT_TRUE(Decode(request, ""));
    EXPECT_FALSE(request.has_detail());
}

TEST(Messages, TextFormKeepsTheFieldsNamesAndQuotesWideNumbers) {
    HandBookDetail entry;
    entry.set_handbookid(5);
    EXPECT_EQ(ToString(entry), R"({"HandBookId":5})");
    TaskDetail task;
    task.set_curexp(2);
    EXPECT_EQ(ToString(task), R"({"curExp":"2"})");
}

TEST(Frame, HeaderIsBigEndianAndTheReaderIgnoresItsLength) {
    EXPECT_EQ((Frame{1110, 20001, "abc"}.ToBytes()), Hex("04 56 00 00 4E 21 00 03 61 62 63"));
    EXPECT_EQ((Frame{1, 1, std::string(32767, 'x')}.ToBytes().substr(6, 2)), Hex("7F FF"));

    // The header is 2 bytes of code, 4 of request id and 2 of length. Here the length says 32767
    // while one body byte follows, and the body is that one byte.
    const std::string bytes = Hex("FF FE FF FF FF FD 7F FF 61");
    const Frame frame = Frame::Parse(bytes).value();
    EXPECT_EQ(frame.OpCode, OpCodes::CS_NOT_LOGIN);
    EXPECT_EQ(frame.RequestId, -3);
    EXPECT_EQ(frame.Body, "a");
    EXPECT_TRUE(Frame::Parse(std::string_view(bytes).substr(0, 8)));
    EXPECT_FALSE(Frame::Parse(std::string_view(bytes).substr(0, 7)));
}

static_assert(std::ranges::is_sorted(OpCodes::AwaitedRequests) && OpCodes::AwaitedRequests.size() == 74);

} // namespace
