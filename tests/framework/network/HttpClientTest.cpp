/*
 * Drives the HTTP side of NetworkManager against the local server and checks retries, failures,
 * timeouts and handlers that misbehave. Each test tells the server how to treat an opcode, sends a
 * request and runs frames until something is noted in `arrivals`. A request that fails is noted
 * under its own opcode, 200, with an error body, while a real answer comes as opcode 1000, so the
 * opcode alone tells the two apart. Timeouts need game time, which passes only through RunFor.
 */
#include "engine/core/Time.h"
#include "tests/framework/network/NetworkFixture.h"

using namespace LumoFramework;
using Protocol::Frame;
using testing::ElementsAre;

namespace {

struct Http : NetworkFixture {
    Http() {
        network.SetHttpUrl(server.LoginUrl());
        network.SetHttpHandler(200, Note());
        network.SetHttpHandler(1000, Note());
    }

    /// The server refuses an empty login with the notice 1000, which serves as well as any answer.
    void Send() { network.SendHttpMessage(200, "", 15); }

    void ExpectOneNetworkError() {
        ASSERT_TRUE(Await(1));
        // Two more seconds give a second report or a late answer the chance to show up. The list
        // is emptied at the end so that the helper can be called several times in one test.
        RunFor(2);
        ASSERT_THAT(OpCodes(), ElementsAre(200));
        EXPECT_EQ(arrivals[0].Status, ResponseStatus::Error);
        EXPECT_EQ(arrivals[0].Body, R"({"code":500})");
        arrivals.clear();
    }
};

TEST_F(Http, TheVerySameFrameIsSentSixTimesAndThenFails) {
    // Six refusals use up the first attempt and five repeats, after which the request fails.
    server.Misbehave(200, {.What = Fault::Refuse, .Times = 6});
    Send();
    ExpectOneNetworkError();
    ASSERT_EQ(server.Requests().size(), 6u);
    for (const auto& request : server.Requests())
        EXPECT_EQ(request.Bytes, (Frame{200, 10001}.ToBytes()));

    // The recycled task counts from 0 again.
    server.Misbehave(200, {.What = Fault::CutShort, .Times = 5});
    Send();
    ASSERT_TRUE(Await(1));
    EXPECT_EQ(arrivals[0].OpCode, 1000);
    EXPECT_EQ(arrivals[0].RequestId, 10002);
}

TEST_F(Http, AnAnswerOfNoUseEndsTheRequestAsANetworkError) {
    // An empty body, a text that is no frame, and a proper frame whose opcode has no handler.
    for (const std::string& body : {std::string(), std::string("<html>"), Frame{4242, 1}.ToBytes()}) {
        SCOPED_TRACE(testing::PrintToString(body));
        const std::size_t before = server.Requests().size();
        server.Misbehave(200, {.What = Fault::Replace, .Bytes = body});
        Send();
        ExpectOneNetworkError();
        // An answer that arrived but cannot be used is not asked for again, unlike a refused or
        // cut one.
        EXPECT_EQ(server.Requests().size(), before + 1);
    }
    EXPECT_EQ(log.Errors().size(), 2u);
    EXPECT_TRUE(log.Has("response error: message opCode 4242 has not set handler!"));
}

TEST_F(Http, ARequestThatCannotBeSentEndsAsANetworkError) {
    // One byte more than a signed 16-bit length can state, so the request fails before it reaches
    // the server.
    network.SendHttpMessage(200, std::string(32768, 'x'), 15);
    ExpectOneNetworkError();
    network.SetHttpUrl("");
    Send();
    ExpectOneNetworkError();
    EXPECT_EQ(log.Errors().size(), 2u);
    EXPECT_TRUE(server.Requests().empty());
}

TEST_F(Http, TimesOutAfter1500ScaledSecondsWhateverTheCallerSays) {
    server.Misbehave(200, {Fault::Withhold});
    Send();
    // The 15 given by Send has no effect. After 1499 seconds nothing has happened, the 10 at time
    // scale 0 do not count, and 2 more pass the limit of 1500.
    RunFor(1499);
    Engine::Time::SetTimeScale(0);
    RunFor(10);
    EXPECT_TRUE(arrivals.empty());
    Engine::Time::SetTimeScale(1);
    RunFor(2);
    ASSERT_THAT(OpCodes(), ElementsAre(200));
    EXPECT_EQ(arrivals[0].Status, ResponseStatus::Timeout);
    EXPECT_EQ(arrivals[0].Body, R"({"code":501})");
}

TEST_F(Http, AFourthRequestIsSentAtOnceButHeardOnlyWhenAPlaceIsFree) {
    server.Misbehave(200, {Fault::Withhold});
    for (int i = 0; i < 3; ++i)
        Send();
    network.SendHttpMessage(202, "", 15);
    ASSERT_TRUE(RunUntil([&] { return server.Requests().size() == 4; }));
    // Far below 1500 seconds, so the three withheld requests still hold their places.
    RunFor(10);
    EXPECT_TRUE(arrivals.empty());
}

TEST_F(Http, AReceiverThatThrowsCostsTheOtherNothing) {
    network.SetHttpResponseHandler([](const IncommingMessage&) { throw std::runtime_error("broken script"); });
    Send();
    ASSERT_TRUE(Await(1));
    EXPECT_TRUE(log.Has("response error: message opCode 1000 has a exception!"));
    // Running past the 1500 seconds shows that the answered request does not time out later in
    // spite of the exception.
    RunFor(1600);
    EXPECT_THAT(OpCodes(), ElementsAre(1000));
}

TEST_F(Http, AHandlerMayShutTheClientAndSendAnew) {
    network.SetHttpHandler(1000, [this](const IncommingMessage&) {
        network.Shut();
        // The handler replaces itself while it runs, so the client has to keep the running one
        // alive until it returns. The new one must be in place before Send, or the second answer
        // would not be noted.
        network.SetHttpHandler(1000, Note());
        Send();
    });
    Send();
    EXPECT_TRUE(Await(1));
}

} // namespace
