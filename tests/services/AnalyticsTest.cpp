/*
 * Follows game events to the three analytics services and into the logs. One group of tests starts
 * the services alone, so their start calls and the default values of the common fields can be
 * listed exactly. The other runs the whole game and looks at where the common fields come from
 * once there is a login and a script model. The simulated SDKs record every call as text, and the
 * tests compare those texts.
 */
#include "engine/core/Files.h"
#include "engine/core/System.h"
#include "engine/platform/AttributionSdk.h"
#include "engine/platform/SocialService.h"
#include "framework/commands/CommandChannel.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/signals/ContextSignals.h"
#include "services/analytics/FacebookManager.h"
#include "services/analytics/FirebaseManager.h"
#include "services/analytics/GameAnalyze.h"
#include "services/analytics/QorvelManager.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"
#include "tests/services/ServicesFixture.h"

using namespace Engine;
using namespace LumoFramework;
using namespace testing;

namespace {

/// The three services alone: no scripts, no player, no settings.
struct BareAnalytics : Test {
    // Set before the services start, with a value that is easy to find again: it must appear in
    // the events but not in the ordinary log.
    BareAnalytics() { UPlayerPrefs::SetString("User_Device_ID", "secret-id"); }

    void StartAll() {
        FirebaseManager::Init();
        FacebookManager::Init();
        QorvelManager::Init();
        // The start continues on another thread and in the next frame. Both have to pass before
        // the recorded calls are complete.
        analytics.AwaitOwnThread();
        Loop::Frames();
        // Taking the calls also empties the records, so what a test finds later comes from its own
        // events.
        started = analytics.TakeCalls();
        socialStart = social.TakeCalls();
        attribution.TakeCalls();
    }

    LogCapture log;
    AnalyticsService& analytics = AnalyticsService::Get();
    SocialService& social = SocialService::Get();
    AttributionSdk& attribution = AttributionSdk::Get();
    Texts started, socialStart;
};

TEST_F(BareAnalytics, AnEventBeforeTheStartIsLostAndHarmless) {
    GameAnalyze::LogopenShop();
    EXPECT_TRUE(log.Has("QorvelSdk: SDK not init ."));
    EXPECT_THAT(attribution.Calls(), IsEmpty());
    StartAll();
    // The event logged before the start does not turn up here, so it was dropped rather than
    // queued.
    EXPECT_THAT(started, ElementsAre("CheckDependencies()", "SetCollectionEnabled(true)",
                                     "SetUserProperty(sign_up_method, Google)", "SetSessionTimeout(30 min)",
                                     "SetCrashReportsEnabled(true)",
                                     "SetCrashReportUser(" + ReadFile(System::PersistentFolder() / "info.txt") + ")"));
    EXPECT_THAT(socialStart, ElementsAre("Init()", "ActivateApp()", "LogAppEvent(fb_mobile_activate_app, null, null)"));
    EXPECT_THAT(log.Errors(), IsEmpty());
}

TEST_F(BareAnalytics, AllThreeGetTheOwnKeysThenTheCommonOnesAndTheLogNoDeviceId) {
    StartAll();
    GameAnalyze::LogiapFail("x", {});
    // The event's own keys come first, then the common ones in a fixed order. With no player or
    // settings they fall back to "0" or an empty text.
    const std::string map = R"({"iapID":"x","reason":"","uid":"0","version":"","resID":"","ab":"A",)"
                            R"("device":"secret-id","userLv":"0","cntStage":"0","userType":"0"})";
    // This service gets every event twice, through two different calls with the same content.
    EXPECT_THAT(attribution.Calls(), ElementsAre(R"(logCustomEvent("iapFail", "iapFail", ")" + map + "\")",
                                                 R"(afSendEvent("iapFail", ")" + map + "\")"));
    EXPECT_THAT(social.Calls(), ElementsAre("LogAppEvent(iapFail, null, " + map + ")"));
    EXPECT_THAT(analytics.Calls(), ElementsAre("LogEvent(iapFail, " + map + ")"));
    EXPECT_THAT(ReadFile(System::PersistentFolder() / "analytics.log"), HasSubstr(map));
    EXPECT_TRUE(log.Has(R"(logCustomEvent . >>>>>eventName=iapFail || eventId=iapFail || customParams={"iapID":"x")"));
    // The log shows the start of the same map, as checked above, but the device id has to be left
    // out of it.
    EXPECT_FALSE(log.Has("secret-id"));
    EXPECT_FALSE(log.Has("0123456789abcdef"));
}

TEST_F(BareAnalytics, WhatIsNoEventReachesNobodyAndASocialEventOnlyThatService) {
    StartAll();
    TextPairs used{{"uid", "1"}}, fresh;
    // The map already holds "uid", one of the common keys, and such a clash is the caller's error.
    EXPECT_THROW(GameAnalyze::LogEvent("again", &used), std::invalid_argument);
    GameAnalyze::LogEvent("", &fresh);
    GameAnalyze::LogEvent("noMap", nullptr);
    GameAnalyze::LogFBEvent("done");
    // An event without a name must not leave common fields behind in the caller's map.
    EXPECT_THAT(fresh, IsEmpty());
    EXPECT_THAT(attribution.Calls(), IsEmpty());
    EXPECT_THAT(analytics.Calls(), IsEmpty());
    EXPECT_THAT(social.Calls(), ElementsAre("LogAppEvent(done, null, null)"));
}

TEST_F(BareAnalytics, ServicesThatFailToStartLeaveTheOtherAlone) {
    analytics.SetFailing("CheckDependencies");
    social.SetFailing("Init");
    StartAll();
    // A key without a value is sent as an empty text, not as null.
    TextPairs missing{{"key", std::nullopt}};
    GameAnalyze::LogEvent("event", &missing);
    EXPECT_THAT(log.Errors(), ElementsAre("Could not resolve all Firebase dependencies: UnavailableDisabled"));
    EXPECT_TRUE(log.Has("-------- Failed to Initialize the Facebook SDK"));
    EXPECT_THAT(analytics.Calls(), IsEmpty());
    EXPECT_THAT(social.Calls(), IsEmpty());
    EXPECT_THAT(attribution.Calls(), ElementsAre(HasSubstr(R"({"key":"","uid")"), _));
}

using GameAnalytics = GameWithServices;

TEST_F(GameAnalytics, CommonFieldsFollowTheLoginAndPreferTheScriptsModel) {
    StartAtHome();
    Session::Player().MainStageId = 7;
    // The script's level 12 and its own stage win over the 7 set above. Once both are nil, the
    // session's values step in: level 1 and stage 7.
    RunScript(R"(PlayerModel.Level = 12; GameAnalyze.Logguide("4", nil)
                 PlayerModel.Level, PlayerModel.mainStageId = nil, nil; GameAnalyze.Loge_WatchAd20_72h()
                 GameAnalyze.LogEvent("own", {count = 3}))");
    const AnalyticsService& service = AnalyticsService::Get();
    EXPECT_THAT(CallsOf(service, "LogEvent(guide"),
                ElementsAre(AllOf(HasSubstr(R"({"stepID":"4","duration":"","uid":"1001","version":"1.0.0")"),
                                  HasSubstr(R"("userLv":"12","cntStage":"10101")"))));
    EXPECT_THAT(CallsOf(service, "LogEvent(e_WatchAd20_72h"), ElementsAre(HasSubstr(R"("userLv":"1","cntStage":"7")")));
    // The script passed the number 3, and it is sent as text like any other value.
    EXPECT_THAT(Analytics("own"), ElementsAre(R"(own, {"count":"3")"));
    // Sent before the login is through, hence the "0" where later events have 1001.
    EXPECT_THAT(CallsOf(AttributionSdk::Get(), R"(afSendEvent("connectLoginServer")"),
                ElementsAre(HasSubstr(R"("uid":"0")")));
}

TEST_F(GameAnalytics, DataPointsBecomeEventsAndUnknownOnesAreSkipped) {
    StartAtHome();
    // The server sends one data point of its own during the start. Waiting for it keeps the count
    // below exact: 1 from the server plus 2 posted.
    Await([] { return Analytics("sessionStart").size() == 1; }, "the server's data point");
    // 999 stands between two known numbers to show that skipping it does not end the loop.
    Post<GameLogEventSignal>(std::vector{1, 999, 1});
    EXPECT_EQ(Analytics("sessionStart").size(), 3u);
}

} // namespace
