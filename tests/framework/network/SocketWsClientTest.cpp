/*
 * Checks the WebSocket side of the network code at three levels. The Socket tests run the whole
 * client against the local server and follow it through `arrivals`, the `events` list and the
 * connection status. The PeerSocketWs tests put a fake socket under the peer to see exactly which
 * messages go out, in which order and how often. The last test only takes addresses apart.
 * Timeouts are driven by game time through RunFor, while connecting and receiving happen in real
 * time and are awaited with RunUntil.
 */
#include "engine/core/Time.h"
#include "framework/network/SocketLink.h"
#include "tests/framework/network/NetworkFixture.h"

using namespace LumoFramework;
using Protocol::Frame;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Notes the opcodes for which a loading mask was asked for, so that tests can see when none was.
struct MaskedClient : SocketWsClient {
    void StartNetLoading(std::int16_t opCode) override { Masks.push_back(opCode); }
    std::vector<int> Masks;
};

struct Socket : NetworkFixture {
    Socket() {
        network.SetSwsClient(client);
        network.Init();
        network.SetSocketResponseHandler(Note());
        client->Connected.Add([this] { events.push_back("connected"); });
        client->Disconnected.Add([this] { events.push_back("disconnected"); });
        // These requests get no answer from the server, so a test decides itself whether one
        // arrives, by pushing a frame.
        for (const int opCode : {1110, 1112, 1140})
            server.Misbehave(opCode, {Fault::Withhold});
    }

    [[nodiscard]] static bool Reach(ConnectionStatus status) {
        return RunUntil([=] { return SocketWsClient::Status() == status; });
    }

    void Connect() {
        network.Connect(server.SocketUrl());
        ASSERT_TRUE(Reach(ConnectionStatus::Connected));
    }

    /// Pushes the frames, and waits until they have been handled.
    void Receive(std::initializer_list<std::string> frames) {
        for (const std::string& frame : frames)
            server.Push(frame);
        // A marker sent last: once it has arrived, the frames before it have been handled. It is
        // taken off again so that tests see only their own. It has to be noted, so a test that
        // replaces the response handler needs a handler for 7777.
        server.Push(Frame{7777}.ToBytes());
        ASSERT_TRUE(RunUntil([&] { return !arrivals.empty() && arrivals.back().OpCode == 7777; }));
        arrivals.pop_back();
    }

    std::shared_ptr<MaskedClient> client = std::make_shared<MaskedClient>();
    std::vector<std::string> events;
};

TEST_F(Socket, OnlyMappedRequestsTimeOutAndOnlyInScaledTime) {
    Connect();
    RunFor(10.75f);
    // 1140 has no mapped answer, so its limit of 1 second has no effect, but it does take the id
    // 20001. The next request therefore has 20002.
    network.SendSocketMessage(1140, "", 1);
    network.SendSocketMessage(1110, "abc", 15);
    ASSERT_TRUE(RunUntil([&] { return !server.Requests("1110").empty(); }));
    EXPECT_EQ(server.Requests("1110")[0].Bytes, (Frame{1110, 20002, "abc"}.ToBytes()));

    // Exactly 15 seconds are not yet too late. The 60 at time scale 0 do not count, and the next
    // quarter second brings the timeout.
    RunFor(15);
    Engine::Time::SetTimeScale(0);
    RunFor(60);
    EXPECT_THAT(arrivals, IsEmpty());
    Engine::Time::SetTimeScale(1);
    RunFor(0.25f);
    ASSERT_THAT(OpCodes(), ElementsAre(-1));
    EXPECT_EQ(arrivals[0].RequestId, 20002);
    EXPECT_EQ(arrivals[0].Status, ResponseStatus::Timeout);
    EXPECT_EQ(arrivals[0].Body, "Time out");
}

TEST_F(Socket, OneAnswerClearsTheDeadlinesOfItsOpcode) {
    Connect();
    // These get the ids 20001, 20002 and 20003. The one answer to 20001 clears both requests of
    // opcode 1110, so only 20002, of opcode 1112, times out.
    for (const std::int16_t opCode : {1110, 1112, 1110})
        network.SendSocketMessage(opCode, "", 15);
    Receive({Frame{1111, 20001}.ToBytes()});
    RunFor(20);
    ASSERT_THAT(OpCodes(), ElementsAre(1111, -1));
    EXPECT_EQ(arrivals[1].RequestId, 20002);
}

TEST_F(Socket, ALateAnswerIsDroppedOnItsConnectionButDeliveredOnTheNext) {
    Connect();
    network.SendSocketMessage(1110, "", 1);
    RunFor(3);
    Receive({Frame{1111, 20001}.ToBytes()});
    EXPECT_THAT(OpCodes(), ElementsAre(-1));
    EXPECT_TRUE(log.Has("receive time out message:1111"));

    // Timed-out requests are remembered for one connection only, so the very same frame is
    // delivered after connecting anew.
    Connect();
    Receive({Frame{1111, 20001}.ToBytes()});
    EXPECT_THAT(OpCodes(), ElementsAre(-1, 1111));
}

TEST_F(Socket, ReplacingAConnectionIsToldEvenWhenTheNewOneOpensWithinTheFrame) {
    int callbacks = 0;
    network.SetConnectedCallback([&] { ++callbacks; });
    Connect();
    network.Connect(server.SocketUrl());
    // Waits without running frames, so the new socket is open before the client has had a chance
    // to report the loss of the old one. Both events must then still come, in the right order.
    for (int i = 0; i < 5000 && !client->Peer()->IsConnected(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Engine::Loop::Frames(2);
    EXPECT_THAT(events, ElementsAre("connected", "disconnected", "connected"));
    // Unlike the Connected event, which came twice, this callback ran for the first connection
    // only.
    EXPECT_EQ(callbacks, 1);
}

TEST_F(Socket, AFailedAttemptEndsAsDisconnectedWithoutTheEvent) {
    server.Misbehave("connect", {Fault::Refuse});
    DevServer gone;
    gone.Start();
    // Started and stopped again, so that its address is one where nobody listens any more.
    gone.Stop();
    for (const std::string& url :
         {server.SocketUrl(), gone.SocketUrl(), std::string("https://127.0.0.1/"), std::string("ws://")}) {
        network.Connect(url);
        // Even an address that can never work counts as connecting right after the call; the
        // failure shows only in a later frame.
        EXPECT_TRUE(client->IsConnecting());
        EXPECT_TRUE(Reach(ConnectionStatus::Disconnected)) << url;
    }
    EXPECT_THAT(events, IsEmpty());
    EXPECT_TRUE(log.Has("unsupported protocol: https"));
}

TEST_F(Socket, OnlyAnOpenSocketIsClosed) {
    // The delay keeps the handshake open long enough to call Disconnect during it, which must have
    // no effect. On a slow machine the socket may be open already, and the check below then leaves
    // the call out.
    server.Misbehave("connect", {.What = Fault::Delay, .Wait = std::chrono::milliseconds(50)});
    network.Connect(server.SocketUrl());
    if (!client->Peer()->IsConnected())
        client->Peer()->Disconnect("too early");
    ASSERT_TRUE(Reach(ConnectionStatus::Connected));
    client->Peer()->Disconnect("done");
    ASSERT_TRUE(Reach(ConnectionStatus::Disconnected));
    EXPECT_THAT(events, ElementsAre("connected", "disconnected"));
}

TEST_F(Socket, WhatIsSentWhileDownWaitsForTheFlushAndKeepsItsOrder) {
    Connect();
    server.Stop();
    ASSERT_TRUE(Reach(ConnectionStatus::Disconnected));
    network.SendSocketMessage(1112, "first", 15);
    network.SendSocketMessage(1112, "second", 15);
    // A flush while the connection is down must not lose the two messages.
    network.SendDelayedMessages();

    server.Start();
    Connect();
    // Messages that wait do not go out by connecting alone. This one is sent at once and so
    // overtakes them, and the flush then sends the others in their old order.
    network.SendSocketMessage(1112, "direct", 15);
    network.SendDelayedMessages();
    ASSERT_TRUE(RunUntil([&] { return server.Requests("1112").size() == 3; }));
    std::vector<std::string> bodies;
    for (const auto& request : server.Requests("1112"))
        bodies.push_back(request.Bytes.substr(Frame::HeaderSize));
    EXPECT_THAT(bodies, ElementsAre("direct", "first", "second"));
}

/// Connected for `Room` more messages.
struct Flaky : WebSocket {
    explicit Flaky(int room = 0) : WebSocket("ws://unused"), Room(room) {}
    bool Send(std::string_view frame) override {
        if (Room == 0)
            return false;
        --Room;
        // The header is cut off, so `Sent` is simply the bodies in a row.
        Sent += frame.substr(Frame::HeaderSize);
        return true;
    }
    int Room;
    std::string Sent;
};

TEST(PeerSocketWs, AFlushThatBreaksHalfWaySendsNothingTwice) {
    Flaky socket;
    PeerSocketWs peer(socket);
    for (const char* body : {"a", "b", "c"})
        peer.SendMessage(1231, body);
    // All three wait at first, as the socket has no room. The first flush sends "a" and fails at
    // "b"; the second goes on with "b" and "c" and does not repeat "a".
    for (const int room : {1, 9}) {
        socket.Room = room;
        peer.SendDelayedMessages();
    }
    EXPECT_EQ(socket.Sent, "abc");
}

TEST(PeerSocketWs, OnlyReportsThatMayBeLostAreSentOnceMoreAndFirst) {
    // The first socket takes four messages, so "stage " is the one that has to wait.
    Flaky dying(4), next(9), last(9);
    PeerSocketWs peer(dying);
    for (const auto& [opCode, body] : {std::pair(1231, "box "), {1112, "battle "}, {1328, "arena "}, {1240, "pay "}})
        peer.SendMessage(static_cast<std::int16_t>(opCode), body);
    peer.SendMessage(1110, "stage ");
    // On the next socket the reports 1112 and 1328 are repeated ahead of the waiting message,
    // while 1231 and 1240, sent as well, are not. Another change of socket repeats nothing.
    for (Flaky* socket : {&next, &last}) {
        peer.SetWebSocket(*socket);
        peer.SendDelayedMessages();
    }
    EXPECT_EQ(next.Sent, "battle arena stage ");
    EXPECT_EQ(last.Sent, "");
}

TEST(PeerSocketWs, AReportIsKeptUntilTheServerHasSettledIt) {
    // Builds a notice whose first field is the opcode of the refused request, as a protobuf
    // varint. D8 08 is 88 + 8 * 128 = 1112, the battle report, and CF 08 is 79 + 8 * 128 = 1103.
    const auto refusalOf = [](char requestLow) { return std::string("\x08") + requestLow + "\x08"; };
    const std::tuple<int, std::string, const char*> cases[] = {
        {1113, "", "arena"},  // its answer
        {1329, "", "battle"}, // the other's
        {1111, "", ""},       // a later stage, which it would end
        {1000, refusalOf('\xD8'), "arena"},
        {1000, refusalOf('\xCF'), "battlearena"}, // of 1103
        {1000, "\x08", "battlearena"},
        {-2, "", "battlearena"}, // not taken
        {1141, "", "battlearena"},
    };
    for (const auto& [opCode, body, repeated] : cases)
        for (const bool isQueued : {false, true}) {
            Flaky first(2), next(9);
            PeerSocketWs peer(first);
            peer.SendMessage(1112, "battle");
            peer.SendMessage(1328, "arena");
            // Changing the socket before the answer comes puts the reports in the queue. The
            // answer must then take them out of it, so both ways expect the same result.
            if (isQueued)
                peer.SetWebSocket(next);
            peer.HandleDataReceived(Frame{static_cast<std::int16_t>(opCode), 0, body}.ToBytes(), 0);
            peer.SetWebSocket(next);
            peer.SendDelayedMessages();
            EXPECT_EQ(next.Sent, repeated) << opCode << (isQueued ? ", queued" : "");
        }
}

TEST_F(Socket, ALineThatSwallowsEverythingIsDroppedAndAQuietOneIsNot) {
    using namespace std::chrono;
    // RunUntil gives up after ten seconds, so the patience has to be well below that for the drop
    // to be seen.
    SocketLink::Patience = seconds(2);
    Connect();
    // Longer than the patience, and in real time. A line on which nothing is waiting to be taken
    // must survive this.
    const auto later = steady_clock::now() + milliseconds(2500);
    EXPECT_TRUE(RunUntil([&] { return steady_clock::now() > later; }));
    EXPECT_TRUE(client->IsConnected());

    server.Misbehave(1145, {.What = Fault::Delay, .Wait = hours(1)}); // and reads nothing meanwhile
    network.SendSocketMessage(1145, "", 15);
    EXPECT_TRUE(Reach(ConnectionStatus::Disconnected));
}

TEST_F(Socket, ABodyTooLongForItsHeaderIsRefusedAndStillTimesOut) {
    Connect();
    network.SendSocketMessage(1110, std::string(32768, 'x'), 1);
    // 32767 is the longest body that the header can state, so this one goes out, while the one
    // above is a byte too long. The refused request keeps its deadline and reports the timeout;
    // 1140 has no mapped answer and so reports none.
    network.SendSocketMessage(1140, std::string(32767, 'x'), 1);
    ASSERT_TRUE(RunUntil([&] { return !server.Requests("1140").empty(); }));
    EXPECT_THAT(server.Requests("1110"), IsEmpty());
    EXPECT_EQ(log.Errors().size(), 1u);
    RunFor(3);
    EXPECT_THAT(OpCodes(), ElementsAre(-1));
}

TEST_F(Socket, ASendBeforeTheFirstConnectIsDroppedWithoutAMask) {
    network.SendSocketMessage(1110, "", 15);
    // The message is refused with an error and not kept for later, so its opcode does not appear
    // among the masks after connecting either.
    EXPECT_EQ(log.Errors().size(), 1u);
    Connect();
    network.SendSocketMessage(1112, "", 15);
    EXPECT_THAT(client->Masks, ElementsAre(1112));
}

TEST_F(Socket, TheHandlerFoundOnArrivalRunsWhateverTheResponseHandlerDoes) {
    Connect();
    const auto stored = std::make_shared<PacketHandler>(5, Note());
    client->SetHandler(stored);
    // An equal opcode is not enough: this is another object than the stored one, so the stored
    // handler stays, as the arrival of 5 below shows.
    client->RemoveHandler(PacketHandler(5, nullptr));
    // The response handler below replaces the one that noted the marker frame, so Receive needs
    // this one to see it.
    network.SetSocketHandler(7777, Note());
    network.SetSocketResponseHandler([this](const IncommingMessage&) {
        network.RemoveSocketHandle(5);
        throw std::runtime_error("broken script");
    });
    // The first frame finds its handler before the response handler removes it and throws, so it
    // is still noted. The second finds none.
    Receive({Frame{5}.ToBytes(), Frame{5}.ToBytes()});
    EXPECT_THAT(OpCodes(), ElementsAre(5));
    EXPECT_TRUE(log.Has("Failed to handle a message. OpCode: 5"));
}

TEST_F(Socket, HostileFramesCostOnlyThemselves) {
    Connect();
    // Both are shorter than the header of 8 bytes. They leave errors in the log but reach no
    // handler.
    Receive({"", "1234567"});
    EXPECT_THAT(arrivals, IsEmpty());
    EXPECT_EQ(log.Errors().size(), 4u);

    // Above the length field's range, and above the usual limit of WebSocket libraries.
    const std::string huge(17 << 20, 'x');
    // The first frame keeps its header and one of its three body bytes, the second has a body of
    // 17 MiB. In both cases the body is what really arrived, whatever the length field says.
    Receive({Frame{1, 0, "abc"}.ToBytes().substr(0, 9), Frame{2, 0, huge}.ToBytes()});
    ASSERT_THAT(OpCodes(), ElementsAre(1, 2));
    EXPECT_EQ(arrivals[0].Body, "a");
    EXPECT_EQ(arrivals[1].Body.size(), huge.size());
    EXPECT_TRUE(client->IsConnected());
}

TEST_F(Socket, TheLastWordsOfAServerComeBeforeTheDisconnection) {
    Connect();
    server.Misbehave(1145, {Fault::Close});
    server.Misbehave(1147, {.What = Fault::ErrorNotice, .ErrorId = 1});
    // Checked inside the event itself, since looking afterwards could not tell which came first.
    client->Disconnected.Add([this] { EXPECT_THAT(OpCodes(), ElementsAre(1000)); });
    // This request brings the notice and the next one the closing, so they have to be sent in this
    // order.
    network.SendSocketMessage(1147, "", 15);
    network.SendSocketMessage(1145, "", 15);
    EXPECT_TRUE(Reach(ConnectionStatus::Disconnected));
}

TEST(SocketAddress, IsTakenApart) {
    // Without a port, ws means 80 and wss means 443, in any letter case. The part after # is
    // dropped, a bare query gets a slash before it, and IPv6 hosts lose their brackets. An empty
    // port or a missing scheme is refused, and so is a line break, which would add a header line
    // of its own to the handshake request.
    const std::pair<const char*, const char*> cases[] = {
        {"ws://host", "host 80 /"},
        {"WSS://host/game?zone=1#top", "host 443 /game?zone=1"},
        {"ws://[::1]:81?x", "::1 81 /?x"},
        {"ws://[::1]", "::1 80 /"},
        {"ws://host:", "refused"},
        {"ws://host/a\r\nCookie: b", "refused"},
        {"host:80", "refused"},
    };
    for (const auto& [url, parts] : cases) {
        const auto address = SocketAddress::Parse(url);
        EXPECT_EQ(address ? address->Host + " " + address->Port + " " + address->Target : "refused", parts) << url;
    }
}

} // namespace
