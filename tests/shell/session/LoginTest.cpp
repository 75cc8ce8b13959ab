/*
 * Logs a client in, and in again, against a DevServer, and checks the requests that reached it,
 * the panels that opened and what LaterRooms heard. A test sets a fault with Misbehave(), starts a
 * login or drops the connection, and turns the loop until a condition holds. The groups differ in
 * their start: Login and FailedLogin begin without a session, Relogin and BeforeTheUI with a
 * finished login. RunFor() lets time pass so that a retry can begin, and RunUntil() waits for the
 * exchange with the server.
 */
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/script/ScriptState.h"
#include "engine/window/Input.h"
#include "protocol/CharacterInfoDetail.pb.h"
#include "protocol/NetDownError.pb.h"
#include "protocol/login.pb.h"
#include "shell/script/LuaManager.h"
#include "tests/shell/session/SessionFixture.h"

using namespace LumoFramework;
using Protocol::Frame;
using testing::ElementsAre;

namespace {

using Login = SessionFixture;

template <class Body>
Body BodyOf(const DevServer::Request& request) {
    // A recorded request is a whole frame, also when it was sent over HTTP, so the header is cut
    // off before the body is parsed.
    return MessageHelper::Deserialize2Message<Body>(request.Bytes.substr(Frame::HeaderSize)).value();
}

// The opcode need not fit the request: 1000 in reply to the account login puts an error notice
// where the account was expected.
Fault Answering(std::int16_t opCode, std::string_view body) {
    return {.What = Fault::Replace, .Bytes = Frame{opCode, 0, body}.ToBytes()};
}

// In protobuf's wire format this byte announces a number for field 1. The text ends before that
// number, so parsing fails for any message type.
constexpr std::string_view Malformed = "\x08";

TEST_F(Login, SendsBothLoginsAndFillsThePlayersRecord) {
    player->SocialID = "ann";
    EXPECT_EQ(LogIn(), -1);

    const auto account = BodyOf<Protocol::CSLoginData>(server.Requests("200").at(0));
    // The fixture's settings hold "1.0.3" and 12, and the version that is sent joins them with a
    // dot.
    EXPECT_EQ(account.version(), "1.0.3.12");
    EXPECT_EQ(account.platformid(), "ann");
    const auto game = BodyOf<Protocol::CSLoginGameData>(server.Requests("1100").at(0));
    EXPECT_EQ(game.version(), "1.0.3.12");
    EXPECT_EQ(game.language(), LanguageManager::LanguageType());
    EXPECT_EQ(game.zone(), UserDeviceData().m_TimeZone());

    EXPECT_EQ(player->AccountID, game.accountid());
    EXPECT_GT(player->Gold(), 0);
    // The whole list is compared, so a step that is missing, doubled or out of order fails too.
    // The last number of a game step is in milliseconds: 0 here, 20250 in the next test after
    // RunFor(20.25f).
    EXPECT_THAT(rooms.Heard,
                ElementsAre("login", "login result 1//0", "game", "game step 1/0", "attribution", "game step 2/0"));
    EXPECT_THAT(log.Errors(), testing::IsEmpty());
}

TEST_F(Login, WaitsForAllThreeAnswersInAnyOrder) {
    // The server keeps its own answers back, so that the test can push the three one by one.
    // LogIn() would not do here, as it waits for an end that cannot come yet.
    server.Misbehave(1100, {Fault::Withhold});
    channel.PostCommand<LoginSignal>();
    ASSERT_TRUE(RunUntil([&] { return !server.Requests("1100").empty(); }));
    RunFor(20.25f);
    // The count is checked before each push, so it must still be 0 after 1103 and 1101, and only
    // 1102 may let the sequence go on.
    for (const std::int16_t opCode : {1103, 1101, 1102}) {
        EXPECT_EQ(NextStep::Runs, 0) << "before " << opCode;
        Receive(opCode);
    }
    EXPECT_EQ(NextStep::Runs, 1);
    EXPECT_EQ(rooms.Heard.back(), "game step 2/20250");

    Receive(1101);
    EXPECT_EQ(rooms.Heard.back(), "game step 2/20250") << "its handlers are gone";
}

TEST_F(Login, AnOpenSocketIsReplacedAndOnlyTheNewOneCanFailTheLogin) {
    ASSERT_EQ(LogIn(), -1);
    // The first login's socket is still open here. Its closing must not be taken for a failure of
    // the second login, which therefore also gives -1.
    EXPECT_EQ(LogIn(), -1);
    server.Misbehave("connect", {Fault::Refuse});
    EXPECT_EQ(LogIn(), 620001);
}

TEST_F(Login, TheSpaceKeyStartsNoReloginBeforeIt) {
    Engine::Input::FeedKey(Engine::Key::Space, true);
    RunFor(1);
    EXPECT_EQ(relogins, 0);
}

// One row of the table below: Target is the request that goes wrong, or "connect" for the opening
// of the socket, and ErrorCode is what LogIn() must then give.
struct Failure {
    const char* Name;
    const char* Target;
    Fault How;
    int ErrorCode;

    // GoogleTest finds this by argument-dependent lookup, and PrintToStringParamName() makes the
    // test's name from it. Each Name must therefore be unique and hold only letters, digits and
    // underscores.
    friend void PrintTo(const Failure& failure, std::ostream* out) { *out << failure.Name; }
};

struct FailedLogin : SessionFixture, testing::WithParamInterface<Failure> {};

TEST_P(FailedLogin, EndsOnceWithItsCodeAndStartsNoRelogin) {
    server.Misbehave(GetParam().Target, GetParam().How);
    EXPECT_EQ(LogIn(), GetParam().ErrorCode);
    ExpectPanels({});

    // A failure may have left the socket open. Losing it now must not start a relogin either, as
    // no login was completed.
    server.Stop();
    ASSERT_TRUE(RunUntil([] { return Is(ConnectionStatus::Disconnected); }));
    RunFor(12);
    EXPECT_EQ(relogins, 0);
    // Looked at only after the wait, so a second end of the same login would be seen. LogIn() has
    // already taken the error code, so a value other than -1 below would have been set since.
    EXPECT_EQ(NextStep::Runs, 1);
    EXPECT_EQ(GameClient::ServerErrorCode, -1);
    EXPECT_EQ(player->AccountID, 0);
}

// Codes such as 600011 come through unchanged, and the other failures end in 620001. A notice with
// -1 does so too: LogIn() gives -1 for a login without an error, so passing it on would make a
// refusal look like a success.
INSTANTIATE_TEST_SUITE_P(
    Server, FailedLogin,
    testing::Values(
        Failure{"RefusesTheAccount", "200", {.What = Fault::ErrorNotice, .ErrorId = 600011}, 600011},
        Failure{"RefusesTheAccountWithMinusOne", "200", {.What = Fault::ErrorNotice, .ErrorId = -1}, 620001},
        Failure{"RefusesTheGameLoginWithMinusOne", "1100", {.What = Fault::ErrorNotice, .ErrorId = -1}, 620001},
        Failure{"IsUnavailable", "200", {Fault::Refuse}, 620001},
        Failure{"SendsNoFrame", "200", {.What = Fault::Replace, .Bytes = "<html>"}, 620001},
        Failure{"SendsAMalformedAccount", "200", Answering(201, Malformed), 620001},
        Failure{"SendsAMalformedRefusal", "200", Answering(1000, Malformed), 620001},
        Failure{"NamesNoGameServer", "200", Answering(201, ""), 620001},
        Failure{"RefusesTheSocket", "connect", {Fault::Refuse}, 620001},
        Failure{"DropsTheSocket", "1100", {Fault::Close}, 620001},
        Failure{"RefusesTheGameLogin", "1100", {.What = Fault::ErrorNotice, .ErrorId = 600008}, 600008},
        Failure{"SendsAMalformedRecord", "1100", Answering(1101, Malformed), 620001}),
    testing::PrintToStringParamName());

struct BeforeTheUI : SessionFixture {
    // EXPECT and not ASSERT, because a fatal assertion returns from its function with a void
    // expression, which a constructor does not allow.
    BeforeTheUI() : SessionFixture(/*hasUI=*/false) { EXPECT_EQ(LogIn(), -1); }
};

TEST_F(BeforeTheUI, AFailedReloginIsTriedAgainUntilItCanBeShown) {
    server.Misbehave("200", {Fault::Refuse});
    int failures = 0;
    network.SetHttpResponseHandler([&](const auto&) { ++failures; });
    LoseConnection();
    // In each round the short wait lets the attempt start, its failure is awaited, and five
    // seconds pass before the next one is due.
    for (int attempt = 1; attempt <= 2; ++attempt) {
        RunFor(0.25f);
        ASSERT_TRUE(RunUntil([&] { return failures == attempt; }));
        RunFor(5);
    }
    // From here on a panel can open, so the third refusal is shown to the player.
    UIManager::Init();
    RunFor(0.25f);
    ExpectPanels({"UIReloginTip Net Error"});
}

TEST_F(BeforeTheUI, ALoginElsewhereIsKeptForTheErrorPanel) {
    Protocol::NetDownError notice;
    notice.set_errorid(600016);
    Receive(1000, notice.SerializeAsString());
    EXPECT_EQ(GameClient::ServerErrorCode, 600016);
}

struct Relogin : SessionFixture {
    // A fatal failure in SetUp() makes GoogleTest skip the test's body, so no relogin is tried
    // without a login before it.
    void SetUp() override { ASSERT_EQ(LogIn(), -1); }

    // Looks only at the last entry. A test that logs in again more than once must add an entry of
    // its own in between, or the old "relogin 1" satisfies this at once.
    [[nodiscard]] bool IsLoggedInAgain() {
        return RunUntil([&] { return rooms.Heard.back() == "relogin 1"; });
    }
};

TEST_F(Relogin, TheScriptsSeeTheNewRecordBeforeTheQueueIsSent) {
    auto& scripts = *Injector::ToSingleton<LuaManager>();
    Engine::SceneObject& root = Engine::SceneObject::Create("Root");
    root.AddComponent<TextPanel>();
    scripts.Init(root);
    scripts.State().SetGlobal("Player", player);
    scripts.State().SetGlobal("Network", &network);
    // The script copies the record at the moment it is told of a message, sends a message of its
    // own and then fails. The failure must not keep the queue from being sent.
    scripts.State().DoString(R"(NetResponse = {HandleMessage = function(opCode)
        Ingot = Player.Ingot
        Network:SendSocketMessage(1314, "", 15)
        error("a script's fault stops nothing")
    end})");

    // With the field set to 0, the script can read the old amount only if the relogin has filled
    // the record again.
    const std::int64_t ingot = std::exchange(player->Ingot, 0);
    LoseConnection();
    network.SendSocketMessage(1145, "", 15);
    RunFor(0.25f);
    ASSERT_TRUE(IsLoggedInAgain());
    ExpectPanels({});
    ASSERT_TRUE(RunUntil([&] { return !server.Requests("1145").empty(); }));

    EXPECT_EQ(scripts.State().GetGlobal("Ingot"), Engine::Value(ingot));
    Texts targets;
    for (const auto& request : server.Requests())
        targets.push_back(request.Target);
    // The first three come from SetUp(). 1145 was queued before the relogin began, yet it goes out
    // after 1314, which the script sends while the login is being finished.
    EXPECT_THAT(targets, ElementsAre("200", "connect", "1100", "200", "connect", "1100", "1314", "1145"));
}

TEST_F(Relogin, OverALivingConnectionItIsDoneOnce) {
    // The slow connect stretches the time in which the old connection is given up and the new one
    // is not ready, so a needless second relogin would have room to start.
    server.Misbehave("connect", {.What = Fault::Delay, .Wait = std::chrono::milliseconds(50)});
    channel.PostEventCommand("GameLoginEvent");
    EXPECT_TRUE(RunUntil([&] {
        // Time passes with every check of the condition, not just once before it. The single
        // relogin counted below is the event posted above.
        RunFor(0.25f);
        return rooms.Heard.back() == "relogin 1";
    }));
    EXPECT_EQ(relogins, 1);
}

TEST_F(Relogin, ALoginServiceThatHungDelaysAReportButCannotKeepIt) {
    server.Misbehave(200, {.What = Fault::Withhold, .Times = 3});
    LoseConnection();
    Engine::Time::SetTimeScale(0); // as under a battle's last dialog
    network.SendSocketMessage(1112, "", 15);
    // Three requests get no answer and the fourth does, so the loop ends with relogins at 4. Each
    // pass waits until the server has had one more login request for every relogin counted.
    for (const std::size_t before = server.Requests("200").size(); relogins < 4; RunFor(5)) {
        RunFor(0.25f);
        ASSERT_TRUE(RunUntil([&] { return server.Requests("200").size() == before + relogins; }));
    }
    EXPECT_TRUE(RunUntil([&] { return !server.Requests("1112").empty(); }));
}

TEST_F(Relogin, ASessionThatTheServerHasForgottenIsReplaced) {
    server.Misbehave(1145, {.What = Fault::NotLoggedIn, .Times = 1});
    network.SendSocketMessage(1145, "", 15);
    ASSERT_TRUE(RunUntil([] { return Is(ConnectionStatus::Disconnected); }));
    RunFor(0.25f);
    ASSERT_TRUE(IsLoggedInAgain());
    ExpectPanels({"UICommonTips 620001"});
    EXPECT_EQ(relogins, 1);
}

TEST_F(Relogin, AReportThatALostConnectionSwallowedGoesOutOnceMore) {
    // No stage runs, so the server refuses the second one.
    for (const auto& [kind, tip] :
         {std::pair(Fault::Close, "UICommonTips 600152"), {Fault::NotLoggedIn, "UICommonTips 620001"}}) {
        // Both rounds use the same server, so requests are counted from here: the swallowed report
        // and its repetition make two.
        const std::size_t before = server.Requests("1112").size();
        server.Misbehave(1112, {.What = kind, .Times = 1});
        network.SendSocketMessage(1112, "", 1500);
        ASSERT_TRUE(RunUntil([] { return Is(ConnectionStatus::Disconnected); }));
        RunFor(0.25f);
        EXPECT_TRUE(RunUntil([&] { return server.Requests("1112").size() == before + 2; }));
        ExpectPanels({tip});
    }
}

TEST_F(Relogin, AForgottenSessionIsAlsoReplacedForAReportWithoutTheMask) {
    server.Misbehave(1112, {.What = Fault::NotLoggedIn, .Times = 1});
    // Goes straight to the client, past NetworkManager, and must still be sent again after the
    // relogin.
    network.SwsClient()->SendMessage(1112, "", 1500);
    ASSERT_TRUE(RunUntil([] { return Is(ConnectionStatus::Disconnected); }));
    RunFor(0.25f);
    EXPECT_TRUE(RunUntil([&] { return server.Requests("1112").size() == 2; }));
}

TEST_F(Relogin, AReportThatComesBeforeItsEndGoesOutAfterIt) {
    LoseConnection();
    // Connected is reported when the socket is open, which is before the game login is done, so
    // the report reaches the server too early.
    GameClient::StatusChanged().Add([&](ConnectionStatus status) {
        if (status == ConnectionStatus::Connected)
            network.SendSocketMessage(1112, "", 1500);
    });
    RunFor(0.25f);
    ASSERT_TRUE(RunUntil([&] { return server.Requests("1112").size() == 2; }));
    EXPECT_EQ(relogins, 1);
    EXPECT_EQ(server.Requests().back().Target, "1112");
    ExpectPanels({"UICommonTips 620001"}); // for the first one, which came before the login
}

TEST_F(Relogin, OneThatTheGameServerNeverAnswersIsTriedAgain) {
    for (const Fault::Kind kind : {Fault::Withhold, Fault::NotLoggedIn}) {
        const std::size_t before = server.Requests("1100").size();
        server.Misbehave(1100, {.What = kind, .Times = 1});
        LoseConnection();
        // Without this entry the second round would find the "relogin 1" of the first and pass
        // without a new login.
        rooms.Heard.push_back("the connection is lost");
        RunFor(0.25f);
        ASSERT_TRUE(RunUntil([&] { return server.Requests("1100").size() > before; }));
        // Long enough for the client to give up the login that got no answer and to start another.
        RunFor(31);
        EXPECT_TRUE(IsLoggedInAgain());
    }
}

TEST_F(Relogin, ARefusedSocketIsTriedAgainInTheRhythmOfFiveSeconds) {
    server.Misbehave("connect", {.What = Fault::Refuse, .Times = 2});
    LoseConnection();
    int failures = 0;
    // Added after the connection was lost, so that loss is not counted and failures holds only the
    // refused attempts.
    GameClient::StatusChanged().Add(
        [&](ConnectionStatus status) { failures += status == ConnectionStatus::Disconnected; });
    for (int attempt = 1; attempt <= 2; ++attempt) {
        RunFor(0.25f);
        ASSERT_TRUE(RunUntil([&] { return failures == attempt; }));
        RunFor(5);
        // After 5.25 seconds the count is still 1; the next quarter of a second starts the second
        // attempt.
        EXPECT_EQ(relogins, attempt);
    }
    RunFor(0.25f);
    EXPECT_TRUE(IsLoggedInAgain());
    RunFor(12);
    // Two refused attempts and the one that succeeded; the twelve seconds before this show that
    // success ends the retries.
    EXPECT_EQ(relogins, 3);
}

TEST_F(Relogin, AFailureOutsideBattleWaitsForThePlayer) {
    // A code that the server names is shown as it is, and a dropped or unreadable answer as "Net
    // Error".
    const std::tuple<int, Fault, const char*> cases[] = {
        {200, {.What = Fault::ErrorNotice, .ErrorId = 600011}, "UIReloginTip 600011"},
        {200, {Fault::Close}, "UIReloginTip Net Error"},
        {200, Answering(201, Malformed), "UIReloginTip Net Error"},
        {1100, Answering(1101, Malformed), "UIReloginTip Net Error"},
        {1100, {.What = Fault::ErrorNotice, .ErrorId = 600008}, "UIReloginTip 600008"},
    };
    for (const auto& [target, fault, panel] : cases) {
        server.Misbehave(target, fault);
        LoseConnection();
        RunFor(0.25f);
        ExpectPanels({panel});
        ASSERT_TRUE(RunUntil([] { return Is(ConnectionStatus::Disconnected); }));
        // Set back so that the wait counts only relogins that start while the panel's question is
        // unanswered.
        relogins = 0;
        RunFor(12);
        EXPECT_EQ(relogins, 0);

        // Each round ends with a working login, so the next one has a connection to lose.
        server.Behave();
        rooms.Heard.push_back("the player asks");
        channel.PostEventCommand("GameUserReLoginEvent");
        RunFor(0.25f);
        ASSERT_TRUE(IsLoggedInAgain());
    }
}

TEST_F(Relogin, AFailureInBattleIsOnlyTriedAgain) {
    rooms.InBattle = true;
    int answers = 0;
    network.SetHttpResponseHandler([&](const auto&) { ++answers; });
    LoseConnection();
    for (const Fault& fault : {Fault{.What = Fault::ErrorNotice, .ErrorId = 600011}, Fault{Fault::Refuse}}) {
        server.Misbehave(200, fault);
        RunFor(0.25f);
        // Every attempt sends one account request, so equal counts mean that the latest has had
        // its answer or its failure.
        ASSERT_TRUE(RunUntil([&] { return answers == relogins; }));
        ExpectPanels({});
        RunFor(5);
    }
    server.Behave();
    for (const Fault& fault : {Fault{.What = Fault::ErrorNotice, .ErrorId = 600008}, Answering(1101, Malformed)}) {
        server.Misbehave(1100, fault);
        const std::size_t before = server.Requests("1100").size();
        RunFor(0.25f);
        ASSERT_TRUE(RunUntil([&] { return server.Requests("1100").size() > before; }));
        // The server has the request before the client has handled the answer, so the panels are
        // checked only after the client has closed the connection.
        ASSERT_TRUE(RunUntil([] { return Is(ConnectionStatus::Disconnected); }));
        ExpectPanels({});
        RunFor(5);
    }
    server.Behave();
    RunFor(0.25f);
    EXPECT_TRUE(IsLoggedInAgain());
    // Two failures at the account login, two at the game login, and the attempt that succeeds.
    EXPECT_EQ(relogins, 5);
}

} // namespace
