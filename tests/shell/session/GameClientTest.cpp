/*
 * Plays a logged-in client against a test server and checks how it reacts to answers, error
 * notices, silence and lost connections. Requests leave through the network manager, and replies
 * come from the server or are fed in with Receive. The outcome shows in the open panels, in what
 * the rooms heard and in the player's data. SetUp logs in before each test, so the tests start
 * from a live session.
 */
#include "engine/core/Time.h"
#include "engine/window/Input.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "protocol/NetDownError.pb.h"
#include "shell/session/GameMessages.h"
#include "tests/shell/session/SessionFixture.h"

#include <random>

using namespace LumoFramework;
using testing::ElementsAre;

namespace {

const std::string Mask = "UIToastLoadingPanel";

struct Client : SessionFixture {
    // Clears what the login made the rooms hear, so tests see only their own traffic. The answers
    // to 1145 and 1147 are held back, so the mask stays up until a test ends the wait itself.
    void SetUp() override {
        ASSERT_EQ(LogIn(), -1);
        rooms.Heard.clear();
        for (const int opCode : {1145, 1147})
            server.Misbehave(opCode, {Fault::Withhold});
    }

    void Send(std::int16_t opCode) { network.SendSocketMessage(opCode, "", 15); }

    // Delivers an error notice in a frame of its own, 1000; the request it concerns is named only
    // inside the message.
    void ReceiveNotice(int requestId, int errorId) {
        Protocol::NetDownError notice;
        notice.set_requestid(requestId);
        notice.set_errorid(errorId);
        Receive(1000, Protocol::Encode(notice));
    }
};

TEST_F(Client, MappedRequestsShowOneMaskThatAnyMappedAnswerCloses) {
    // Neither of these requests is mapped, so no mask may appear.
    Send(1140);
    GameClient::SendDungeonListMessage->SendMessage({});
    EXPECT_THAT(Shown(), ElementsAre());
    ASSERT_TRUE(RunUntil([&] { return !server.Requests("1314").empty(); }));
    Receive(1141);

    Send(1145);
    Send(1147);
    // 1141 is not a mapped answer and leaves the mask up. 1533 closes it, although both requests
    // are still unanswered.
    Receive(1141);
    EXPECT_THAT(Shown(), ElementsAre(Mask));
    Receive(1533);
    EXPECT_THAT(Shown(), ElementsAre());
}

TEST_F(Client, TimeOutAndNotLoggedInAreShownOnlyUnderTheMask) {
    LanguageManager::AddLanguage(LanguageManager::LanguageType());
    LanguageManager::InitData(620002, "Too slow");
    Receive(-2);
    ExpectPanels({});

    Send(1145);
    // Outlasts the 15 that Send passes, so the wait runs out.
    RunFor(17);
    ExpectPanels({"UICommonTips Too slow"});

    Send(1145);
    server.Push(Protocol::Frame{-2}.ToBytes());
    // Shown as a bare number, because only 620002 was given a text. The wait is over as well, so
    // no time-out may follow.
    ExpectPanels({"UICommonTips 620001"});
    RunFor(17);
    ExpectPanels({});
}

TEST_F(Client, ANoticeUnderTheMaskIsOnlyShown) {
    Send(1145);
    ReceiveNotice(1147, 600016);
    ExpectPanels({"UICommonTips 600016"});
    EXPECT_TRUE(GameClient::IsReConnect);
}

TEST_F(Client, OtherNoticesActByTheirId) {
    ReceiveNotice(1140, 600002);
    ReceiveNotice(1112, 600152);
    ExpectPanels({});
    EXPECT_TRUE(UPlayerPrefs::GetBool("Send_BattleReport_1"));

    Send(1145);
    // 65536 + 1145 would become 1145 if cut to 16 bits. The mask must stay, so the id has to be
    // compared at full width.
    ReceiveNotice(65536 + 1145, 600009);
    ExpectPanels({Mask, "UICommonTips 600009"});
    EXPECT_THAT(rooms.Heard, ElementsAre("error 600002", "error 600152", "error 600009"));
}

TEST_F(Client, AfterALoginElsewhereOnlyThePlayerReconnects) {
    for (const bool staysOpen : {true, false}) {
        relogins = 0;
        WebSocket elsewhere(server.SocketUrl());
        elsewhere.Connect();
        // Replays the client's own recorded login from a second connection, repeating until the
        // socket is open and accepts it.
        ASSERT_TRUE(RunUntil([&] { return elsewhere.Send(server.Requests("1100").at(0).Bytes); }));
        ExpectPanels({"UILogOutTip"});

        if (!staysOpen)
            LoseConnection();
        // Leaves time for an automatic login, which must not come; only holding the key may bring
        // one.
        RunFor(12);
        EXPECT_EQ(relogins, 0);
        rooms.Heard.clear();
        Engine::Input::FeedKey(Engine::Key::Space, true);
        RunFor(0.75f);
        Engine::Input::FeedKey(Engine::Key::Space, false);
        EXPECT_EQ(relogins, 1);
        EXPECT_TRUE(RunUntil([&] { return rooms.Heard == Texts{"relogin 1"}; }));
    }
}

TEST_F(Client, TheHeartBeatsEvery50UnscaledSeconds) {
    const auto beats = [&] {
        // The server works in order, so with this request it has all that went before.
        const std::size_t before = server.Requests("1400").size();
        Send(1400);
        EXPECT_TRUE(RunUntil([&] { return server.Requests("1400").size() > before; }));
        return server.Requests("1140").size();
    };
    // With game time stopped, the beat must still come: not within 50 seconds, but a quarter of a
    // second later.
    Engine::Time::SetTimeScale(0);
    for (std::size_t beat = 1; beat <= 2; ++beat) {
        RunFor(50);
        EXPECT_EQ(beats(), beat - 1);
        RunFor(0.25f);
        EXPECT_EQ(beats(), beat);
    }
}

TEST_F(Client, OnlyIngotsAreKeptCurrent) {
    int events = 0;
    channel.GetEventDispatcher().AddListener("MoneyChange", [&] { ++events; });
    Protocol::MoneyChange change;
    // The first amount needs more than 32 bits. The other type comes second, so a wrong write
    // would replace the ingots with 7.
    for (const auto& [type, money] : {std::pair(2, 5'000'000'000), std::pair(1, 7L)}) {
        change.set_moneytype(type);
        change.set_money(money);
        Receive(1160, Protocol::Encode(change));
    }
    EXPECT_EQ(player->Ingot, 5'000'000'000);
    EXPECT_EQ(events, 1);
}

TEST_F(Client, AnswersReachTheirRoomsOnlyWhenTheyDecode) {
    for (const std::int16_t opCode : {1111, 1241, 1243}) {
        // Field 1 announces five bytes and only three follow, so decoding fails and logs an error.
        // The empty answer after it is a valid message with default values and reaches the room.
        Receive(opCode, "\x0A\x05pay");
        Receive(opCode);
    }
    EXPECT_THAT(rooms.Heard, ElementsAre("stage", "verdict", "channel"));
    EXPECT_EQ(log.Errors().size(), 3u);
}

TEST_F(Client, GoesOnAfterRandomFrames) {
    const std::int16_t handled[] = {-2, -1, 1000, 1111, 1141, 1160, 1241, 1243};
    // A fixed seed makes each run send the same frames.
    std::mt19937 random(1);
    for (int i = 0; i < 2000; ++i) {
        std::string bytes(random() % 24, 0);
        std::ranges::generate(bytes, [&] { return static_cast<char>(random()); });
        // Odd rounds send raw noise; even ones wrap it in a well-formed frame with a handled code,
        // so it gets as far as the decoders.
        server.Push(i % 2 ? bytes : Protocol::Frame{handled[random() % std::size(handled)], 0, bytes}.ToBytes());
    }
    Receive(1141);

    rooms.Heard.clear();
    Protocol::ChallengeStage challenge;
    challenge.set_stageid(10101);
    // The session must still work afterwards: a normal request gets its answer through to the
    // room.
    GameClient::SendChallengeStage->SendMessage(challenge);
    EXPECT_TRUE(RunUntil([&] { return rooms.Heard == Texts{"stage"}; }));
}

} // namespace
