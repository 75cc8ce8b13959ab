/*
 * Covers the way of attribution data in both directions. Calls from the game are checked in the
 * form in which they reach the simulated Android SDK, and callbacks in the frame in which they are
 * delivered. The record that takes apart the attribution result is tried with complete, partial
 * and unreadable JSON. At the end the running game reports its campaign to the server, repeats
 * this while no answer comes, and marks later events with the grade it has got.
 */
#include "engine/platform/AttributionSdk.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "protocol/Messages.h"
#include "protocol/Pay.pb.h"
#include "services/analytics/GameAnalyze.h"
#include "services/analytics/QorvelAttributeBusinessData.h"
#include "services/analytics/QorvelManager.h"
#include "services/analytics/QorvelProxies.h"
#include "services/analytics/QorvelSdk.h"
#include "tests/services/ServicesFixture.h"

#include <thread>

using namespace Engine;
using namespace LumoFramework;
using namespace testing;

namespace {

// Gives access to the bridge alone, without a game or a server behind it.
struct AttributionBridge : Test {
    LogCapture log;
    AttributionSdk& android = AttributionSdk::Get();
    QorvelSdk& sdk = QorvelSdk::getInstance();
};

TEST_F(AttributionBridge, StartsOnlyWithUsableParametersAndSendsNothingBefore) {
    // A blank inside the last argument is refused, just like an absent key in the next line.
    QorvelSdk::init("1", "k", "a b");
    QorvelSdk::init("1", std::nullopt, "ab");
    sdk.trackCCPA(true, std::nullopt);
    sdk.setTags({});
    sdk.setTags({"a", "b"});
    // The last two lines both belong to the tags "a" and "b": the call is logged first and then
    // turned away. The consent without a map and the empty tags leave no line at all.
    EXPECT_THAT(log.Lines(LogLevel::Info),
                ElementsAre("Invalid parameters", "Invalid parameters", R"(setTags . >>>>>tags=["a","b"])",
                            "QorvelSdk: SDK not init ."));
    // The blank at the end is cut off and the capitals are lowered, so "AVst " arrives as "avst".
    // The first argument keeps its blank.
    QorvelSdk::init(" 1", "k", "AVst ");
    EXPECT_THAT(android.Calls(), ElementsAre(R"(setMotorSDKVer("4.0.7"))", StartsWith("setMotorVer("),
                                             R"(init(<activity>, " 1", "k", "avst ", false))", "getInstance()"));
}

TEST_F(AttributionBridge, ArgumentsArriveAsTheAndroidHalfWantsThem) {
    QorvelSdk::init("1", "k", "s");
    // Removes the calls made by init, so the list below starts with the purchase.
    android.TakeCalls();
    sdk.logEventPurchase("c", "i", std::nullopt, 1, 2, "USD", /*isTest=*/true, /*isTrial=*/false, false, std::nullopt);
    sdk.trackLevel("t", "l", "u", "", 5, "n", "r", "s", "a", 10, "top", 1, 2, 3, TextPairs{{"k", std::nullopt}});
    sdk.logEventLogin("t", "c", "n", 8, 9, "top", "u", 1, 2, 3, TextPairs());
    sdk.sendAttributeData("c", R"({"a": 1})");
    sdk.trackCCPA(true, TextPairs());
    EXPECT_THAT(
        android.Calls(),
        ElementsAre(R"(logEventPurchase("c", "i", null, 1, 2, "USD", false, true, false, ""))",
                    R"(trackLevel("t", "l", "u", "", 5, "n", "r", "s", "a", "10", "top", 1, 2, 3, "{"k":null}"))",
                    R"(logEventLogin("t", "c", "n", 8L, 9L, "top", "u", 1, 2, 3, "{}"))",
                    R"(sendAttributeData("c", <{"a":1}>))", R"(trackccpa(true, "{}"))"));
    EXPECT_TRUE(log.Has("isTest=True || isTrial=False"));
    android.SetFailing("sendNewUserEvent");
    // An error on the Android side is not swallowed but reaches the caller as an exception.
    EXPECT_THROW(sdk.sendNewUserEvent(std::nullopt), Android::Error);
}

TEST_F(AttributionBridge, CallbacksWaitForTheFrameAndSurviveEachOthersErrors) {
    std::string trace;
    // The listener changes the list while it is being run and then throws. The one it added must
    // still get its turn, and the error goes to the log.
    QorvelSdk::actionlist.Add([&](const std::string&) {
        QorvelSdk::actionlist.Add([&](const std::string&) { trace += "added"; });
        throw std::runtime_error("the first one fails");
    });
    const IGetDeviceInfoCallback proxy([&](const auto& info) { trace += info.value_or("null "); });
    // Callbacks come from a foreign thread. After join the call is surely over, so the empty trace
    // shows that delivery waits for the frame.
    std::thread([&] { proxy.Call("onDeviceInfo", ""); }).join();
    EXPECT_EQ(trace, "");
    Loop::Frames(2);
    EXPECT_EQ(trace, "null added");
    EXPECT_TRUE(log.Has("the first one fails"));
}

TEST(AttributionRecord, StoresAllOfAResultOrNothing) {
    const std::string full = R"(, "media_source": "net", "campaign": null, "campaign_id": 42, "install_time": "noon")";
    // Puts the status and any further fields into the shape the SDK delivers.
    const auto result = [](const std::string& status, const std::string& more) {
        return R"({"channel": "by", "attribution": {"af_status": ")" + status + '"' + more + "}}";
    };
    // "Organic" and "Error" need no further fields and store fixed values. Case matters: "organic"
    // is treated as a campaign, where a null name becomes empty and the number 42 becomes text.
    // "Paid" without an install time is an error and changes nothing, as does a result without a
    // channel. A plain null is ignored without an error.
    const struct {
        std::string Json, Stored;
        int Errors;
    } cases[] = {{result("Organic", full), "|0|campaign|campaign|by|", 0},
                 {result("Error", ""), "|0|campaign|campaign|by|", 0},
                 {result("organic", full), "net|1||42|by|noon", 0},
                 {result("Paid", R"(, "media_source": "net", "campaign": "c", "campaign_id": "1")"), "a|b|c|d|e|f", 1},
                 {R"({"attribution": {"af_status": "Organic"}})", "a|b|c|d|e|f", 1},
                 {R"({"channel": "by"})", "a|b|c|d|e|f", 1},
                 {"{broken", "a|b|c|d|e|f", 1},
                 {"null", "a|b|c|d|e|f", 0},
                 {"", "a|b|c|d|e|f", 0}};
    for (const auto& [json, stored, errors] : cases) {
        // A fresh capture per case, so the number of errors is not mixed up with that of earlier
        // cases.
        const LogCapture log;
        QorvelAttributeBusinessData data;
        // Known values in all six places show whether a refused result has left the record
        // untouched: it must still read a|b|c|d|e|f.
        data.Update("a", "b", "c", "d", "e", "f");
        data.DealAttributeData(json);
        EXPECT_EQ(fmt::format("{0}|{1}|{2}|{3}|{4}|{5}", data.InstallChannel(), data.ChannelType(), data.Campaign(),
                              data.CampaignID(), data.Channel(), data.InstallTime()),
                  stored)
            << json;
        EXPECT_THAT(log.Errors(), AllOf(SizeIs(errors), Each(HasSubstr("deal User_Attribute_Data error")))) << json;
    }
}

using ChannelReport = GameWithServices;

TEST_F(ChannelReport, TheCampaignIsReportedUntilAnsweredAndTheGradeTravelsWithLaterEvents) {
    AttributionSdk::Get().SetCampaign({"net", "spring", "42", "noon"});
    // The server keeps back its first answer to request 1242, so the first report stays open and
    // has to be made again.
    m_Prepare = [this] { m_Server->Misbehave(1242, {.What = Fault::Withhold, .Times = 1}); };
    StartAtHome();
    Await([this] { return m_Server->Requests("1242").size() == 1; }, "the first report");
    // Listening again brings the campaign once more. As no answer has come yet, it is reported a
    // second time, and now the server replies.
    QorvelManager::SetOnAttributeListener();
    Await([] { return UPlayerPrefs::GetBool("User_Attribute_Reported"); }, "the answer");

    AttributionSdk::Get().SetCampaign({"net", "summer", "43", "noon"});
    QorvelManager::SetOnAttributeListener();
    // The new campaign is stored, but there is no third report: the events below number two, both
    // with campaign 42.
    Await([] { return UPlayerPrefs::GetString("User_Campaign") == "summer"; }, "the third result");
    EXPECT_THAT(
        Analytics("userBase"),
        AllOf(SizeIs(2), Each(AllOf(HasSubstr(R"("country":"US")"), HasSubstr(R"("phoneLanguage":"English")"),
                                    EndsWith(R"("installChannel":"net","campaignID":"42","channel":"stand-in")")))));
    Protocol::ChannelRequest request;
    // The recorded bytes start with the frame's header of 2 + 4 + 2 bytes, which has to be skipped
    // before the message. at(1) is the repeated report.
    ASSERT_TRUE(request.ParseFromString(m_Server->Requests("1242").at(1).Bytes.substr(8)));
    EXPECT_EQ(request.channel(), "spring");
    GameAnalyze::LogopenShop();
    // Events logged after the answer carry user type 2, where a start without a game gives "0".
    EXPECT_THAT(AnalyticsService::Get().Calls().back(), EndsWith(R"("userType":"2"}))"));
}

} // namespace
