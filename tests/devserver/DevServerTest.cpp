// The rules of the stand-in server. Its sockets are tested together with the client, in framework/network and
// shell/session.

#include "devserver/Faults.h"
#include "devserver/GameService.h"
#include "devserver/ResourceService.h"
#include "protocol/Arena.pb.h"
#include "protocol/CharacterInfoDetail.pb.h"
#include "protocol/ErrorConstants.h"
#include "protocol/Messages.h"
#include "protocol/NetDownError.pb.h"
#include "protocol/Stage.pb.h"
#include "protocol/TankList.pb.h"
#include "protocol/login.pb.h"
#include "tests/support/TempFolder.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include <fstream>

using namespace Protocol;

namespace {

// Puts 7 in the frame's second field; the raw answers compared in ChecksWhatItGets must carry the
// same 7 back.
std::string Request(std::int16_t opCode, const AnyMessage& body) {
    return Frame{opCode, 7, Encode(body)}.ToBytes();
}

// Checks one answer and unpacks it. Bytes that are no frame make value() throw, which ends the
// test, while a wrong code or body only records a failure and still returns what was decoded.
// Calls that drop the result, as with NetDownError, are there for these checks alone.
template <class Body>
Body Read(const std::string& bytes, int opCode) {
    const Frame frame = Frame::Parse(bytes).value();
    Body body;
    EXPECT_EQ(frame.OpCode, opCode);
    EXPECT_TRUE(Decode(body, frame.Body));
    return body;
}

// Goes through the first login step, 200 answered by 201, and gives the account id that the second
// step, GameLogin, has to name together with the same device.
std::int64_t LogIn(GameService& game, const std::string& device, const std::string& platformId = {}) {
    CSLoginData login;
    login.set_driverid(device);
    login.set_platformid(platformId);
    login.set_platformtype(1);
    login.set_version("1.0.0");
    return Read<SCLoginData>(game.AnswerLogin(Request(200, login), "ws://here"), 201).accountid();
}

// Only builds the bytes of the second login step and sends nothing, so that a test can pick the
// server that gets them, or pair an account with a device that isn't its own.
std::string GameLogin(std::int64_t accountId, const std::string& device) {
    CSLoginGameData login;
    login.set_accountid(accountId);
    login.set_driverid(device);
    return Request(1100, login);
}

// Ann's first login comes from the phone and takes over the phone's account. Bob on that phone
// then gets an account of his own, and the tablet without a user gets a third one. When Ann moves
// to the tablet she is led back to her first account, so the user counts for more than the device.
// The order of the logins matters, as each one builds on the accounts made before it.
TEST(DevServer, AccountsFollowThePlatformUserAndElseTheDevice) {
    GameService game({}, false);
    const std::int64_t first = LogIn(game, "phone");
    EXPECT_EQ(LogIn(game, "phone", "ann"), first);
    EXPECT_NE(LogIn(game, "phone", "bob"), first);
    EXPECT_NE(LogIn(game, "tablet"), first);
    EXPECT_EQ(LogIn(game, "tablet", "ann"), first);
}

TEST(DevServer, ARunningStageAndItsRewardSurviveRestarts) {
    const TempFolder folder;
    // Each call makes a new server over the same players.json, which stands for a restart:
    // whatever a later server knows about the player must have come from that file.
    const auto start = [&] { return GameService(folder / "players.json", true, ServerTables("content/tables")); };
    std::int64_t session = 0, account = 0;
    {
        // The block ends this server before the next one opens the file. The session and the
        // account id live outside, since they are the client's share and outlast a restart.
        GameService game = start();
        account = LogIn(game, "phone");
        const auto record =
            Read<CharacterInfoDetail>(game.AnswerSession(GameLogin(account, "phone"), session).at(0), 1101);
        EXPECT_EQ(record.guidestagestate(), 0);
        ChallengeStage challenge;
        challenge.set_stageid(10100);
        EXPECT_EQ(Read<StageRecord>(game.AnswerSession(Request(1110, challenge), session).at(0), 1111).stageid(),
                  10100);
    }
    // The report names no stage, so the second server can only pay for 10100 if the running stage
    // was stored when the challenge was answered.
    BattleReport won;
    won.set_result(1);
    // This server is gone at the end of the statement, so the login below is answered by a third
    // one, and the reward must have been stored too.
    start().AnswerSession(Request(1112, won), session);

    const auto record =
        Read<CharacterInfoDetail>(start().AnswerSession(GameLogin(account, "phone"), session).at(0), 1101);
    // The state was 0 at the first login. A new player reaches level 2 with 250 experience from
    // this single win.
    EXPECT_EQ(record.guidestagestate(), 1);
    EXPECT_EQ(record.leveldetail().level(), 2);
    EXPECT_EQ(record.leveldetail().currentexp(), 250);
}

/// A player who has logged in to a server with the sample's tables.
struct DevServerSession : testing::Test {
    // Both login steps in one expression: LogIn runs first, as its account id is needed to build
    // the second request. The members below are already initialized when this body runs. The
    // second step changes m_Session, which tests later pass on as the account id.
    DevServerSession() { m_Game.AnswerSession(GameLogin(LogIn(m_Game, "phone"), "phone"), m_Session); }

    // Returns all frames of the answer, because one request can bring several: notices come first
    // and the verdict or result is the last.
    std::vector<std::string> Send(std::int16_t opCode, const AnyMessage& body) {
        return m_Game.AnswerSession(Request(opCode, body), m_Session);
    }

    // A battle report doesn't say which stage it is about, so the stage has to be started first.
    // The answer to the challenge is dropped; only the frames that follow the report are returned.
    std::vector<std::string> Play(int stageId, const BattleReport& report) {
        ChallengeStage challenge;
        challenge.set_stageid(stageId);
        Send(1110, challenge);
        return Send(1112, report);
    }

    /// Plays the stage, and tells what the notices before the verdict say that the player now has: "item:count", and
    /// "Ln:experience" for the level.
    std::string HoldingsAfter(int stageId, const BattleReport& report) {
        std::string holdings;
        for (const std::string& bytes : Play(stageId, report)) {
            // Codes other than these three, such as the verdict's 1113, add nothing, so an empty
            // result means that the player's holdings didn't change. Entries keep the order of the
            // frames, and each ends with a space, which is why the expected texts do as well.
            if (const int opCode = Frame::Parse(bytes)->OpCode; opCode == 1160) {
                const auto money = Read<MoneyChange>(bytes, opCode);
                holdings += fmt::format("{0}:{1} ", money.moneytype(), money.money());
            } else if (opCode == 1107) {
                const LevelDetail level = Read<LevelChange>(bytes, opCode).leveldetail();
                holdings += fmt::format("L{0}:{1} ", level.level(), level.currentexp());
            } else if (opCode == 1105) {
                const auto item = Read<ItemInfo>(bytes, opCode);
                holdings += fmt::format("{0}:{1} ", item.itemid(), item.count());
            }
        }
        return holdings;
    }

    GameService m_Game{{}, false, ServerTables("content/tables")};
    // Zero until the login; AnswerSession takes it by reference and the login stores the account
    // id in it.
    std::int64_t m_Session = 0;
};

// One player goes through all the cases, so each expected balance builds on the one before, and
// moving a case changes those after it. Gems go 120 - 80 = 40 for the dearer revive, then 43, 73
// and 88. The coin pays one revive and the next costs 48, which leaves 40; another revive for 80
// then stops at 0.
TEST_F(DevServerSession, EachModePaysItsOwnWayAndRevivesAreCharged) {
    struct Case {
        const char* What;
        // Result 0 is a lost battle and 1 a won one, so a case that names no result is a defeat.
        int StageId, Result = 0, LostLevel = 0, Stars = 0, Gold = 0;
        std::int64_t BossDamage = 0;
        std::vector<int> Revives;
        const char* Holdings;
    };
    // The player begins with 120 gems and a revive coin.
    const Case cases[] = {
        {.What = "a chapter that was lost at once", .StageId = 10101, .LostLevel = 1, .Holdings = ""},
        {.What = "three cleared fields between two camps", .StageId = 10201, .LostLevel = 5, .Holdings = "L1:750 "},
        {.What = "the dearer revive takes no coin", .StageId = 10101, .Revives = {2}, .Holdings = "2:40 "},
        {.What = "a lost coin trial keeps its take", .StageId = 20101, .Gold = 35, .Holdings = "2:43 "},
        {.What = "two stars bring no revive coin", .StageId = 30101, .Result = 1, .Stars = 2, .Holdings = "L2:0 2:73 "},
        {.What = "gems, for three stars at most",
         .StageId = 40101,
         .Result = 1,
         .Stars = 9,
         .Holdings = "L2:250 2:88 "},
        {.What = "the coin pays the first revive", .StageId = 10101, .Revives = {1, 1}, .Holdings = "14003:0 2:40 "},
        {.What = "the purse is never overdrawn", .StageId = 10101, .Revives = {2}, .Holdings = "2:0 "},
        {.What = "no box of the boss", .StageId = 100101, .Result = 1, .BossDamage = 1, .Holdings = ""},
        {.What = "all eight", .StageId = 100101, .Result = 1, .BossDamage = 1'000'000, .Holdings = "L2:650 "},
    };
    // Experience adds up in the same way: three cleared fields bring 3 x 250 = 750, and the next
    // win's 250 fills level 1 at 1000, hence "L2:0". A gem stage adds 250, and all eight boss
    // boxes add 400. Nine stars count as three, which pay 15 gems.
    for (const Case& run : cases) {
        BattleReport report;
        report.set_result(run.Result);
        report.set_failceil(run.LostLevel);
        report.set_star(run.Stars);
        report.set_dungeongold(run.Gold);
        report.set_bossstagehurt(run.BossDamage);
        report.mutable_revivelist()->Add(run.Revives.begin(), run.Revives.end());
        EXPECT_EQ(HoldingsAfter(run.StageId, report), run.Holdings) << run.What;
    }
}

// The cases share one player and must stay in order: a defeat brings nothing, the first win of a
// chapter raises every tank by a level and may add new ones at that level, and a second win of the
// same chapter brings no tanks. So 1007 joins at level 3 and 1011 at level 4.
TEST_F(DevServerSession, EachFirstWinOfAChapterBringsBetterTanksAndTheLastOneStays) {
    struct Case {
        int StageId, Result;
        /// Each with its level; none without news.
        const char* Tanks;
        // What the verdict has to name: the chapter to play next, and 1 as its state only once the
        // last chapter is won.
        int MainStage, MainStageState;
    };
    // Taken from the tables so that the test holds when a chapter is added. With none after 10201,
    // the main stage stays there with state 1; otherwise it moves on to the new chapter with state
    // 0.
    const int added = ServerTables("content/tables").NextOf(10201); // 0, until the sample gets another chapter
    const int last = added ? added : 10201;
    const Case cases[] = {
        {10101, 0, "", 10101, 0},
        {10101, 1, "1001:2 1002:2 1003:2 ", 10102, 0},
        {10101, 1, "", 10102, 0},
        {10102, 1, "1001:3 1002:3 1003:3 1007:3 ", 10201, 0},
        {10201, 1, "1001:4 1002:4 1003:4 1007:4 1011:4 ", last, !added},
        {10201, 1, "", last, !added},
    };
    for (const Case& run : cases) {
        BattleReport report;
        report.set_result(run.Result);
        std::string tanks;
        const std::vector<std::string> frames = Play(run.StageId, report);
        for (const std::string& bytes : frames) {
            ASSERT_NE(Frame::Parse(bytes)->OpCode, 1280) << "the team is the player's own choice";
            // Tank lists come only when there is news, so after a defeat or a repeated win the
            // text stays empty.
            if (Frame::Parse(bytes)->OpCode != 1103)
                continue;
            const auto list = Read<TankList>(bytes, 1103);
            for (const TankDetail& tank : list.tanklist())
                tanks += fmt::format("{0}:{1} ", tank.tankid(), tank.level());
        }
        EXPECT_EQ(tanks, run.Tanks) << run.StageId;
        const auto verdict = Read<BattleReportResult>(frames.back(), 1113);
        EXPECT_EQ(verdict.stageid(), run.MainStage);
        EXPECT_EQ(verdict.mainstagestate(), run.MainStageState);
    }
    // A new login must tell the same state as the last verdict did; the stage list is the second
    // frame of its answer.
    EXPECT_EQ(
        Read<StageList>(m_Game.AnswerSession(GameLogin(m_Session, "phone"), m_Session).at(1), 1102).mainstagestate(),
        !added);
}

TEST_F(DevServerSession, ALoginBringsTheReviveCoinAndADataPoint) {
    const std::vector<std::string> frames = m_Game.AnswerSession(GameLogin(m_Session, "phone"), m_Session);
    // Stops here when there are fewer than two frames, since size() - 2 is unsigned and would wrap
    // round to a huge index.
    ASSERT_GE(frames.size(), 2u);
    EXPECT_EQ(Read<ItemList>(frames[frames.size() - 2], 1104).baglist(0).itemid(), 14003);
    EXPECT_EQ(Read<DataPointNotice>(frames.back(), 1182).list_size(), 1);
}

// Each challenge gets an id, and a newer challenge replaces the older one. The report under the
// first id is therefore refused, the same report under the newest id is rewarded, and sending it
// again is refused because that id is used up.
TEST_F(DevServerSession, AnArenaFightIsReportedOnceAndUnderItsOwnName) {
    ArenaReportRequest report;
    report.set_result(1);
    report.set_rivalid(
        Read<ArenaRivalListResult>(Send(1322, ArenaRivalListRequest()).at(0), 1323).memberlist(0).memberid());
    // Every call opens another challenge, which makes the id of the call before it worthless.
    const auto challenge = [this] {
        return Read<ArenaChallengeResult>(Send(1326, ArenaChallengeRequest()).at(0), 1327).challengeid();
    };
    report.set_challengeid(challenge());
    const std::string newest = challenge();
    Read<NetDownError>(Send(1328, report).back(), 1000);
    report.set_challengeid(newest);
    EXPECT_EQ(Read<ArenaReportResult>(Send(1328, report).back(), 1329).rewardlist_size(), 1);
    Read<NetDownError>(Send(1328, report).back(), 1000);
}

TEST(DevServer, ChecksWhatItGets) {
    GameService game({}, false);
    const std::int64_t account = LogIn(game, "phone");
    std::int64_t session = 0;
    // Until a session has logged in, a request is answered with code -2 and an empty body,
    // whatever it asks for.
    EXPECT_EQ(game.AnswerSession(Frame{1314, 7}.ToBytes(), session).at(0), (Frame{-2, 7}.ToBytes()));
    game.AnswerSession(GameLogin(account, "phone"), session);
    // 0x08 is the protobuf tag of field 1 with a varint, and 0x05 is its value 5. As both messages
    // have the field in the same place, the same two bytes serve as request and as expected
    // answer.
    const std::string_view dungeonType = "\x08\x05"; // field 1 of the request and of its answer
    EXPECT_EQ(game.AnswerSession(Frame{1314, 7, dungeonType}.ToBytes(), session).at(0),
              (Frame{1315, 7, dungeonType}.ToBytes()));

    // All of these come from a session that is logged in, so each is refused for its own fault. A
    // lone 0x08 is a tag without its value. The empty 1110 decodes well but names no stage, and
    // because it is refused, no battle is running when the empty 1112 reports one. Only one
    // account was made, so account + 1 belongs to nobody.
    const std::pair<std::string, int> cases[] = {
        {"short", ErrorConstants::MESSAGE_DECORD_ERROR},
        {Frame{1145, 7}.ToBytes() + "longer than it says", ErrorConstants::MESSAGE_DECORD_ERROR},
        {Frame{1110, 7, "\x08"}.ToBytes(), ErrorConstants::MESSAGE_DECORD_ERROR},
        {Frame{1110, 7}.ToBytes(), ErrorConstants::PARAM_ERROE},
        {Frame{1112, 7}.ToBytes(), ErrorConstants::BATTLE_REPORT_ERROR},
        {Frame{1328, 7}.ToBytes(), ErrorConstants::PARAM_ERROE},
        {Frame{4242, 7}.ToBytes(), ErrorConstants::NOT_KNOW_MESSAGE},
        {GameLogin(account, "another phone"), ErrorConstants::PARAM_ERROE},
        {GameLogin(account + 1, "phone"), ErrorConstants::PARAM_ERROE},
    };
    for (const auto& [request, errorId] : cases)
        EXPECT_EQ(Read<NetDownError>(game.AnswerSession(request, session).at(0), 1000).errorid(), errorId)
            << testing::PrintToString(request);
}

TEST(DevServer, OffersTheNewestCompleteVersionAndOnlyItsOwnFiles) {
    const TempFolder folder;
    // Version 11 lacks AssetbundleInfo and so doesn't count as complete. Of the other two, 10 must
    // win over 2, which a comparison as text would get wrong. The file "secret" lies outside every
    // version folder.
    for (const char* file : {"2/AssetbundleInfo", "10/AssetbundleInfo", "11/unfinished", "secret"}) {
        std::filesystem::create_directories((folder / file).parent_path());
        // Each file holds its own path as its content, which shows below exactly which file was
        // read.
        std::ofstream(folder / file) << file;
    }
    const ResourceService resources(folder.Path());
    // The installed version goes into the JSON as it is. That lets the third check pass a lone
    // quote, which breaks the JSON and has to give code 2 instead of an exception.
    const auto check = [&](const std::string& installed) {
        return resources.AnswerVersionCheck(R"({"messageId":101,"platformType":1,"version":"1","devId":"d","path":")" +
                                            installed + "\"}");
    };
    EXPECT_EQ(check("2"), R"({"code":0,"data":"10"})");
    EXPECT_EQ(check("10"), R"({"code":1,"data":""})");
    EXPECT_EQ(check("\""), R"({"code":2,"data":""})");

    EXPECT_EQ(resources.ReadFile("/tarn/Android/Release/v1.0/2/AssetbundleInfo"), "2/AssetbundleInfo");
    // No file comes back for a missing name, for paths that climb with "..", for a folder, or for
    // a rest that begins with a slash and would be an absolute path.
    for (const char* path : {"2/missing", "../secret", "2/../secret", "2/..", "2/", "/secret"})
        EXPECT_FALSE(resources.ReadFile(std::string("/tarn/Android/Release/v1.0/") + path)) << path;
}

TEST(DevServer, ReadsFaultsFromTheCommandLine) {
    EXPECT_EQ(Fault::Parse("delay:250")->Wait.count(), 250);
    EXPECT_EQ(Fault::Parse("slow:250")->What, Fault::Slow);
    EXPECT_EQ(Fault::Parse("error:600016")->ErrorId, 600016);
    EXPECT_EQ(Fault::Parse("cut")->What, Fault::CutShort);
    // Refused are an empty text, a delay without its number or with a word in its place, and a
    // number after "close".
    for (const char* text : {"", "delay", "delay:soon", "close:1"})
        EXPECT_FALSE(Fault::Parse(text)) << text;
}

} // namespace
