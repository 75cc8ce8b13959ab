/*
 * Compares the schema with bytes written out by hand, one table row per message type under test.
 * Each row goes both ways: its text form is built into a message and encoded, and its bytes are
 * decoded and compared with that message. A second pass takes the schema files behind the rows and
 * counts their messages and fields. Both tests draw on the same table, so a schema file enters the
 * totals only through a row for one of its types.
 */
#include "protocol/BattlePass.pb.h"
#include "protocol/Box.pb.h"
#include "protocol/Email.pb.h"
#include "protocol/Equip.pb.h"
#include "protocol/FirstPay.pb.h"
#include "protocol/Function.pb.h"
#include "protocol/Fund.pb.h"
#include "protocol/Gift.pb.h"
#include "protocol/HandBook.pb.h"
#include "protocol/Hook.pb.h"
#include "protocol/IntegralActivity.pb.h"
#include "protocol/Messages.h"
#include "protocol/MonthCard.pb.h"
#include "protocol/NetDownError.pb.h"
#include "protocol/OnlineReward.pb.h"
#include "protocol/OpenServer.pb.h"
#include "protocol/Pay.pb.h"
#include "protocol/PeriodGift.pb.h"
#include "protocol/Rank.pb.h"
#include "protocol/SevenActivity.pb.h"
#include "protocol/Shop.pb.h"
#include "protocol/Sign.pb.h"
#include "protocol/Stage.pb.h"
#include "protocol/TankUp.pb.h"
#include "protocol/Team.pb.h"
#include "protocol/TurnTable.pb.h"
#include "protocol/login.pb.h"
#include "tests/protocol/Hex.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include <set>

using namespace Protocol;

namespace {

// One row of the table. The message type is held as a prototype, so that a single loop can handle
// unrelated types through reflection.
struct WireCase {
    // Refers to the type's default instance, which lives as long as the program, so rows can be
    // copied and returned freely. New() makes the messages to work on.
    const AnyMessage& Type;
    /// How many messages the type's file has.
    int MessagesOfFile;
    // The content in protobuf's text format. Fields are looked up by name, so a renamed field or a
    // changed type makes the parsing fail.
    const char* Fields;
    // The same content as hex. Numbers come in groups of seven bits, lowest first: 10100 is 78 *
    // 128 + 116, so it is written as F4 (116 with the continuation bit) and 4E (78).
    const char* Bytes;
};

// The type cannot be deduced from the arguments and has to be named in each call.
template <class Type>
WireCase Case(int messagesOfFile, const char* fields, const char* bytes) {
    return {Type::default_instance(), messagesOfFile, fields, bytes};
}

/// Bytes as the server writes them, at least once for every schema file.
std::vector<WireCase> WireCases() {
    // The rows favour values that tell similar field types apart. A negative int32 is extended to
    // 64 bits and takes ten bytes. Field 16 needs a two-byte tag (80 01). Values such as
    // 4294967296 do not fit into 32 bits, so a field that is too narrow would lose them. Lists of
    // numbers are packed behind one length, and an empty nested message still shows up as a tag
    // and a zero.
    return {
        Case<RewardInfo>(13, "rewardId: -1", "08 FF FF FF FF FF FF FF FF FF 01"),
        Case<ItemList>(13, "bagList {dbId: 'a1' count: 5}", "0A 06 0A 02 61 31 20 05"),
        Case<ItemInfo>(13, "armorType: 2", "80 01 02"),
        Case<UseChooseItemRequest>(13, "dbId: 'a1' index: [0, 2]", "0A 02 61 31 12 02 00 02"),
        Case<HookItemShowResult>(13, "reward {}", "0A 00"),
        Case<PropertyFloat>(2, "PropertyKey: 3 PropertyValue: 1.5", "08 03 15 00 00 C0 3F"),
        Case<NetDownError>(1, "requestId: 1130 errorId: 600002", "08 EA 08 10 C2 CF 24"),
        Case<CSLoginData>(4, "driverId: 'dev' platformType: 1 version: '1.0.5.3'",
                          "0A 03 64 65 76 10 01 22 07 31 2E 30 2E 35 2E 33"),
        Case<SCLoginData>(4, "accountId: 4294967296", "08 80 80 80 80 10"),
        Case<CharacterInfoDetail>(21, "guideList: [1, 2, 3] battlePassCurExp: 300 integral: 1",
                                  "42 03 01 02 03 80 01 AC 02 98 01 01"),
        Case<AvatarSetResult>(21, "avatarFrameId: 7 name: 'x'", "10 07 1A 01 78"),
        Case<OpenFunctionList>(3, "functionList {id: 5} functionList {}", "0A 02 08 05 0A 00"),
        Case<EmailDetail>(
            11, "emailId: 'm1' titleId: 7 rewardList {rewardId: 1 rewardNum: 100} readState: 1 paramList: 'x'",
            "0A 02 6D 31 10 07 32 04 08 01 10 64 48 01 5A 01 78"),
        Case<HandBookTypeDetail>(
            9, "type: 1 min: 1 max: 10 list {HandBookId: 5 curNum: 3} propertyList {PropertyKey: 1 PropertyValue: 1}",
            "08 01 10 01 18 0A 22 04 08 05 10 03 2A 07 08 01 15 00 00 80 3F"),
        Case<TeamSetRequest>(4, "detail {teamId: 2 tankIdList: [101, 102]}", "0A 06 08 02 12 02 65 66"),
        Case<TankList>(2, "tankList {talentList: [3, 7]}", "0A 04 32 02 03 07"),
        Case<TankOpenTalent>(7, "tankId: 5 talentId: 300", "08 05 10 AC 02"),
        Case<EquipPropertyLockRequest>(21, "actorId: 5 dbId: 'a1' attrId: [1, 2]", "08 05 12 02 61 31 1A 02 01 02"),
        Case<ChallengeStage>(32, "stageId: 10100", "08 F4 4E"),
        Case<BattleReport>(32, "result: 1 reviveList: [1, 2] teamId: 1", "08 01 1A 02 01 02 58 01"),
        Case<ArenaReportResult>(29, "defenseSegmentId: 4294967301", "50 85 80 80 80 10"),
        Case<RankMemberDetailRequest>(4, "memberId: 2147483648", "10 80 80 80 80 08"),
        Case<HookAddTankRequest>(7, "tankIdList: [1, 2, 300]", "0A 04 01 02 AC 02"),
        Case<OpenBoxResult>(4, "detail {}", "12 00"),
        Case<PayResult>(4, "errorId: 1 chapterGiftList: 4 sandboxState: 1", "18 01 32 01 04 40 01"),
        Case<ShopDetail>(10, "list {}", "42 00"),
        Case<PushGiftDetail>(15, "muit: 3", "28 03"),
        Case<MonthCardDetail>(5, "cardId: 1 mult: 2 time: 1000 freeGold: 5", "08 01 20 02 30 E8 07 70 05"),
        Case<FirstPayGiftList>(4, "list {day: 1 state: 1 rewardList {rewardId: 7 rewardNum: 100}}",
                               "0A 0A 08 01 10 01 1A 04 08 07 10 64"),
        Case<PeriodGiftDetail>(8, "configId: 4 chooseReward {index: 2 reward {rewardId: 8 rewardNum: 1}}",
                               "08 04 3A 08 08 02 12 04 08 08 10 01"),
        Case<FundDetail>(5, "level: 1 chapters: 'abc'", "08 01 12 03 61 62 63"),
        Case<TaskDetail>(7, "curExp: 2147483648", "10 80 80 80 80 08"),
        Case<BattlePassDetail>(9, "productId: 'abc'", "62 03 61 62 63"),
        Case<SignOnceResult>(10, "dayList: [1, 2, 3]", "0A 03 01 02 03"),
        Case<OnlineRewardList>(5, "dayTime: 4294967296", "18 80 80 80 80 10"),
        Case<TurnTableDetailResult>(4, "list: 5", "4A 01 05"),
        Case<OpenServerList>(10, "coinList: [100, 200]", "22 03 64 C8 01"),
        Case<IntegralActivityResult>(5, "integral: 5000000000", "08 80 E4 97 D0 12"),
        Case<SevenActivityReceiveResult>(4, "detail {}", "0A 00"),
    };
}

TEST(Schema, MessagesHaveTheServersWireForm) {
    for (const WireCase& wire : WireCases()) {
        // Adds the type's name to any failure below, as the checks themselves look the same for
        // every row.
        SCOPED_TRACE(wire.Type.GetTypeName());
        // New() hands over ownership, hence the smart pointers. Two separate messages are needed:
        // one is filled from the text, the other from the bytes.
        const std::unique_ptr<AnyMessage> written(wire.Type.New()), read(wire.Type.New());
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(wire.Fields, written.get()));
        EXPECT_EQ(Encode(*written), Hex(wire.Bytes));
        EXPECT_EQ(CalculateSize(*written), Hex(wire.Bytes).size());
        ASSERT_TRUE(Decode(*read, Hex(wire.Bytes)));
        // Encoding alone would not show a field that is written properly but read back wrongly.
        EXPECT_TRUE(Equals(*read, *written));
        EXPECT_EQ(GetHashCode(*read), GetHashCode(*written));
        // Counts the top-level messages of the file, so a type added to or dropped from it is
        // noticed at each of its rows.
        EXPECT_EQ(wire.Type.GetDescriptor()->file()->message_type_count(), wire.MessagesOfFile);
    }
}

TEST(Schema, IsCompleteAndNumbersItsFieldsWithoutGaps) {
    // Several rows share a file, and the set keeps each file once, so its messages are not counted
    // twice.
    std::set<const google::protobuf::FileDescriptor*> files;
    for (const WireCase& wire : WireCases())
        files.insert(wire.Type.GetDescriptor()->file());

    // Both totals run on across the files, as they are raised in the loop headers and never reset.
    int messages = 0, fields = 0;
    for (const auto* file : files) {
        for (int index = 0; index < file->message_type_count(); ++index, ++messages) {
            const auto& type = *file->message_type(index);
            // Fields come in the order of their declaration, so the first must have number 1, the
            // second 2 and so on. A gap fails, and so does a field declared out of order.
            for (int place = 0; place < type.field_count(); ++place, ++fields)
                EXPECT_EQ(type.field(place)->number(), place + 1) << type.field(place)->full_name();
        }
    }
    // These totals change with every message or field added to the schema and have to be adjusted
    // along with it.
    EXPECT_EQ(files.size(), 32u);
    EXPECT_EQ(messages, 279);
    EXPECT_EQ(fields, 743);
}

} // namespace
