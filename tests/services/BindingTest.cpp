/*
 * Plays a binding from the event that asks for it to the event that answers it, against a running
 * game and its test server. A test dispatches a login event, then awaits the answer in Heard, the
 * reconnection's switch or a shown text. The server's recorded requests, counted by number, show
 * what was sent and how often a session was begun. Faults are set on the server before the event
 * that is to meet them.
 */
#include "engine/platform/AttributionSdk.h"
#include "engine/platform/SignIn.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/LanguageManager.h"
#include "shell/session/GameClient.h"
#include "shell/session/GameMessages.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"
#include "tests/services/ServicesFixture.h"

using namespace Engine;
using namespace LumoFramework;
using namespace testing;

namespace {

struct Binding : GameWithServices {
    void StartListening() {
        StartAtHome();
        Events().AddListener("LoginFalier", [this] { Heard.push_back("failed"); });
        Events().AddListener("LoginSuccess",
                             [this](IEvent& event) { Heard.push_back(std::to_string(event.DataAs<std::int64_t>())); });
    }

    /// As a player who was signed in at the start.
    void StartSignedIn() {
        SignIn::Get().SetDeviceUser({"user-7", "Ada"});
        StartListening();
    }

    void AwaitReconnectionIsOn() {
        // Checked before any frame runs: the event itself must have switched reconnection off, or
        // the wait would end at once on the old value.
        EXPECT_FALSE(GameClient::IsReConnect);
        Await([] { return GameClient::IsReConnect; }, "the reconnection's switch");
    }

    // Answers in order of arrival: "failed", or the account's number as text.
    Texts Heard;
};

TEST_F(Binding, TheFirstRequestSignsInAndTheSecondBinds) {
    StartListening();
    for (const char* event : {"LoginGameCenter", "LoginGooglePlay"})
        Events().Dispatch(event);
    Loop::Frames(3);
    // The exchange empties Heard, so the last check of it sees the second binding alone.
    EXPECT_THAT(std::exchange(Heard, {}), ElementsAre("failed", "failed"));

    SignIn::Get().SetDeviceUser({"user-7", "Ada"});
    Events().Dispatch("LoginGameCenter");
    Loop::Frames(3);
    EXPECT_EQ(Session::Player().SocialID, "user-7");
    // Still a single request 200, so signing in filled SocialID without binding. The binding's own
    // request is therefore at index 1 below.
    EXPECT_THAT(m_Server->Requests("200"), SizeIs(1));

    Events().Dispatch("LoginGooglePlay");
    AwaitText(LanguageManager::Get(195));
    EXPECT_THAT(Heard, ElementsAre("1001"));
    EXPECT_EQ(UPlayerPrefs::GetString("GameCenter_User_ID"), "1001");
    EXPECT_TRUE(GameClient::IsReConnect);
    EXPECT_THAT(m_Server->Requests("200").at(1).Bytes, HasSubstr("user-7"));
    EXPECT_THAT(m_Server->Requests("1100").at(1).Bytes, HasSubstr("Ada"));
    EXPECT_THAT(CallsOf(AttributionSdk::Get(), "setOnAttributeListener"), SizeIs(2));
}

TEST_F(Binding, AnotherUserGetsAnotherAccount) {
    StartSignedIn();
    // The session now names another user than the device does, and the answer is account 1002
    // instead of 1001.
    Session::Player().SocialID = "user-8";
    Events().Dispatch("LoginGooglePlay");
    Await([this] { return !Heard.empty(); }, "the binding");
    EXPECT_THAT(Heard, ElementsAre("1002"));
    EXPECT_EQ(Session::Player().AccountID, 1002);
}

TEST_F(Binding, WhatIsSentWhileTheSessionIsReplacedArrivesInTheNewOne) {
    StartSignedIn();
    // Sends exactly while the new socket is connecting, when neither session can take the message
    // at once. It must arrive once, after the second 1100.
    SocketWsClient::StatusChanged().Add([](ConnectionStatus status) {
        if (status == ConnectionStatus::Connecting)
            GameClient::SendPayMessage->SendMessage(Protocol::PayRequest::default_instance());
    });
    Events().Dispatch("LoginGooglePlay");
    Await([this] { return m_Server->Requests("1240").size() == 1; }, "the request");
    EXPECT_THAT(m_Server->Requests("1100"), SizeIs(2));
}

TEST_F(Binding, ARefusalIsToldAndALostAnswerIsNotButBothPutTheReconnectionBack) {
    StartSignedIn();
    // Neither a refused request nor unreadable bytes in place of the answer may reach the
    // listeners.
    for (const Fault& fault : {Fault{.What = Fault::Refuse}, Fault{.What = Fault::Replace, .Bytes = "junk"}}) {
        m_Server->Misbehave(200, fault);
        Events().Dispatch("LoginGooglePlay");
        AwaitReconnectionIsOn();
    }
    EXPECT_THAT(Heard, IsEmpty());

    m_Server->Misbehave(200, {.What = Fault::ErrorNotice, .ErrorId = 600001});
    Events().Dispatch("LoginGooglePlay");
    // The second request while the first is under way adds no second "failed".
    Events().Dispatch("LoginGooglePlay"); // an impatient player
    AwaitReconnectionIsOn();
    AwaitText(LanguageManager::Get(196));
    EXPECT_THAT(Heard, ElementsAre("failed"));
    EXPECT_TRUE(m_Log.Has("response error: requestId = 200, errorId = 600001"));
}

TEST_F(Binding, WhenTheNewSocketNeverOpensTheGameReconnectsAsUsual) {
    StartSignedIn();
    // Times = 1 spoils one connection only, so the usual reconnection that follows can succeed.
    m_Server->Misbehave("connect", {.What = Fault::Close, .Times = 1});
    Events().Dispatch("LoginGooglePlay");
    AwaitReconnectionIsOn();
    Await([] { return !Analytics("userLogin").empty(); }, "the relogin");
    EXPECT_THAT(Heard, IsEmpty());
}

} // namespace
