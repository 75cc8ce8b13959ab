/*
 * Checks the advertising code at two levels. The lower one drives the bridge directly, with a
 * simulated Android SDK that records calls and sends callbacks as JSON. The upper one runs the
 * game with its services and asks for reward videos, then follows the statuses handed to the
 * caller, the analytics events and the calls that reached Android. Callbacks start on the SDK's
 * own thread, so the tests first wait for that thread and then run frames before they look at
 * queued results.
 */
#include "engine/platform/AdSdk.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/LanguageManager.h"
#include "services/ads/VANTOR.h"
#include "services/ads/VantorManager.h"
#include "tests/services/ServicesFixture.h"

using namespace Engine;
using namespace LumoFramework;
using namespace testing;
using Enter = VantorManager::EnterType;

namespace {

// Gives access to the bridge without a running game, together with the log and the Android side it
// talks to.
struct AdBridge : Test {
    void Send(const std::string& callback, const std::string& json) {
        android.SendCallback(callback, json);
        // Without this wait the test could look at the result before the SDK's thread has passed
        // the callback on.
        android.AwaitOwnThread();
    }

    LogCapture log;
    AdSdk& android = AdSdk::Get();
    VANTOR& bridge = VANTOR::getInstance();
};

TEST_F(AdBridge, BeforeItsStartOrWithoutAPlacementItOnlyLogs) {
    // A blank inside the id makes it invalid, while the blanks around " 12 " below are accepted
    // and even reach Android unchanged.
    VANTOR::init(std::string("1 2"), false);
    EXPECT_FALSE(VantorManager::IsSkillMasterAdAvailable(Enter::SkillMaster));
    EXPECT_EQ(bridge.fetchAdEcpm("1262"), "0");
    VANTOR::setUserTags({});
    // A position outside the known ones throws before anything is sent: the calls below hold just
    // the banner at the top.
    EXPECT_THROW(bridge.loadBanner("7", static_cast<BannerPosition>(2)), std::invalid_argument);
    // A banner does not wait for the start. Its call is the first one recorded, ahead of those
    // made by init.
    bridge.loadBanner("7", BannerPosition::BannerPositionTop);
    VANTOR::init(std::string(" 12 "), true);
    bridge.displayAd("");
    bridge.displayTrackEvent("7");
    EXPECT_THAT(log.Lines(LogLevel::Info),
                ElementsAre("Invalid parameters", "VANTOR: SDK not init .", "VANTOR: SDK not init .",
                            "严重错误： 传入的分层不合法", "严重错误： 传入的广告位不合法",
                            "clickTrackEvent . >>>>>adId=7"));
    EXPECT_THAT(android.Calls(),
                ElementsAre(R"(loadBanner("7", "TOP", ""))", R"(setMotorSDKVer("4.5.5.3"))", StartsWith("setMotorVer("),
                            R"(init(<activity>, " 12 ", true))", StartsWith("setMotorVantorListener(")));
}

TEST_F(AdBridge, ParsesEachKindOfAdAndReadsBrokenJsonAsEmpty) {
    VANTOR::init(std::string("1"), false);
    // With no listener set, even unreadable JSON causes no error in the log.
    Send("onAdClicked", "{broken, but nobody listens");
    EXPECT_THAT(log.Errors(), IsEmpty());

    std::string heard;
    VANTOR::onAdClickedAction = [&](const VantorAdPtr& ad) { heard = ad->ToString(); };
    // Builds the expected text of an ad. Doubled braces are literal ones for the formatter, and
    // the last argument goes in behind the error object.
    const auto ad = [](const char* type, const char* code, const char* more) {
        return fmt::format(R"({{"positionId":"","adType":"{0}","platformId":"","platformDesc":"",)"
                           R"("error":{{"code":"{1}","message":""}}{2}}})",
                           type, code, more);
    };
    // The type decides which extra field is printed: "5" shows nativeAd, "2" shows buttonImageUrl
    // and "4" neither, although the input holds more.
    const std::pair<std::string, std::string> cases[] = {
        {R"({"adType": "5", "nativeAd": "n", "buttonImageUrl": "b"})", ad("5", "", R"(,"nativeAd":"n")")},
        {R"({"adType": "2", "nativeAd": "n", "buttonImageUrl": "b"})", ad("2", "", R"(,"buttonImageUrl":"b")")},
        {"", ad("", "", "")},
        {R"({"adType": "4", "nativeAd": "n", "error": {"code": "9"}})", ad("4", "9", "")},
        {"{broken", ad("", "", "")}};
    for (const auto& [json, record] : cases) {
        Send("onAdClicked", json);
        // No frame has run in between, so a click reaches its listener directly, unlike the
        // closing in the next test.
        EXPECT_EQ(heard, record) << json;
    }
    // Five inputs, one error: unreadable input still gives the listener an ad, with its fields
    // empty.
    EXPECT_THAT(log.Errors(), SizeIs(1));
}

TEST_F(AdBridge, AQueuedCallbackGoesToTheSlotThatIsSetWhenTheFrameComes) {
    VANTOR::init(std::string("1"), false);
    std::string heard;
    VANTOR::onAdClosedAction = [&](const VantorAdPtr&) { heard += "old "; };
    Send("onAdClosed", "{}");
    bridge.getBannerHeight("7", [&](int height) { heard += std::to_string(height); });
    // The height comes from the SDK's thread too. Waiting here makes sure it is queued behind the
    // closing before the frames run.
    android.AwaitOwnThread();
    VANTOR::onAdClosedAction = [&](const VantorAdPtr&) { heard += "new "; };
    // The listener is looked up when the frame comes, not when the callback arrives. So the
    // replaced one never runs, and the result is "new " followed by the height 50.
    EXPECT_EQ(heard, "");
    Loop::Frames();
    EXPECT_EQ(heard, "new 50");
}

struct RewardedAds : GameWithServices {
    void SetUp() override {
        // Has to be stored before the game starts, which then sends this grade as the user tag
        // "3".
        UPlayerPrefs::SetInt("User_Grade", 3);
        UPlayerPrefs::SetBool("User_Attribute_Reported", true);
    }

    void StartAndAwaitTheLoad() {
        StartAtHome();
        AdSdk::Get().AwaitOwnThread();
        Loop::Frames(2);
    }

    void Show(Enter place) {
        VantorManager::ShowRewardVideo(place,
                                       [this, main = std::this_thread::get_id()](VantorManager::ADStatus status) {
                                           // The caller may touch game state in this callback, so
                                           // it must run on the thread that called Show.
                                           EXPECT_EQ(std::this_thread::get_id(), main);
                                           // Adds one digit per status. The text grows over all
                                           // Show calls of a test, which is why later expectations
                                           // repeat the earlier digits.
                                           Statuses += std::to_string(static_cast<int>(status));
                                       });
    }

    void AwaitStatuses(const std::string& expected) {
        // Waits for the length rather than the text, so a wrong status fails at once with both
        // values instead of running into the time limit.
        Await([&] { return Statuses.size() >= expected.size(); }, "the statuses " + expected);
        EXPECT_EQ(Statuses, expected);
    }

    std::string Statuses;
};

TEST_F(RewardedAds, AnAdIsOfferedShownRewardedClosedAndLoadedAgain) {
    StartAndAwaitTheLoad();
    EXPECT_THAT(AdSdk::Get().Calls(),
                IsSupersetOf({"setIsAgreePrivacyAboutCcpa(<activity>, true)",
                              "setIsAgreePrivacyAboutGdpr(<activity>, true)", R"(setUserTags("3"))"}));
    // 42 has no name in the enumeration, so the event carries the number, whereas Reborn below
    // appears by name.
    EXPECT_TRUE(VantorManager::IsAdAvailable(static_cast<Enter>(42)));
    Show(Enter::Reborn);
    AwaitStatuses("241");
    EXPECT_THAT(
        Analytics("ad"),
        ElementsAre(R"(adButtonShow, {"EnterID":"42")",
                    R"(adButtonClick, {"EnterID":"Reborn","isAdReady":"1","remainDiamond":"120","remainCoin":"2500",)"
                    R"("remainEnergy":"30")",
                    R"(adShow, {"EnterID":"Reborn","isAdSuccess":"1","adPlatform":"99","placeID":"1262")",
                    R"(adShowResult, {"EnterID":"Reborn","isReward":"1","adPlatform":"stand-in-video",)"
                    R"("placeID":"1262","awardData":"reward")"));
    Await([] { return VantorManager::IsSkillMasterAdAvailable(Enter::SkillMaster); }, "the next ad");

    // The "or" keeps the reward once it was seen. A later status, like the 1 that follows 4 above,
    // would otherwise set the variable back to false.
    RunScript(R"(VantorManager.ShowRewardVideo(VantorManager.EnterType.ADShop, function(status)
                     Rewarded = Rewarded or status == VantorManager.ADStatus.OnUserEarnedReward end))");
    Await([] { return Scripts().State().DoString("return Rewarded") == Engine::Value(true); }, "the script's reward");
}

TEST_F(RewardedAds, WithoutAnAdThePlayerGetsATipAndTheCallerHearsOfTheFailure) {
    AdSdk::Get().SetFailing("load");
    StartAndAwaitTheLoad();
    EXPECT_FALSE(VantorManager::IsAdAvailable(Enter::ADShop));
    Show(Enter::ADShop);
    AwaitStatuses("5");
    AwaitText(LanguageManager::Get(191));

    AdSdk::Get().SetFailing("load", false);
    AdSdk::Get().SetFailing("display");
    Show(Enter::ADShop);
    // This query logs no adButtonShow, so polling with it leaves the list of events below
    // undisturbed. The wait ensures that the next Show has an ad and fails at displaying it, not
    // at loading.
    Await([] { return VantorManager::IsSkillMasterAdAvailable(Enter::None); }, "the load");
    Show(Enter::HuangUp);
    AwaitStatuses("53");
    EXPECT_THAT(Analytics("ad"), ElementsAre(HasSubstr(R"("isAdReady":"0")"), HasSubstr(R"("isAdReady":"0")"),
                                             HasSubstr(R"("isAdReady":"1")"),
                                             StartsWith(R"(adShow, {"EnterID":"HuangUp","isAdSuccess":"0")")));
    AdSdk::Get().SetFailing("isLoaded");
    EXPECT_FALSE(VantorManager::IsAdAvailable(Enter::ADShop));
}

TEST_F(RewardedAds, ASuperCardSparesTheAdAndBrokenModelsAreTheCallersError) {
    StartAndAwaitTheLoad();
    // Drops the calls made during the start, so that the empty list below speaks for the Show
    // calls alone.
    AdSdk::Get().TakeCalls();
    RunScript("function MonthlyCardModel.isSuperCard() MonthlyCardModel.isValidSuperCard = true end");
    Show(Enter::TankChest);
    AwaitStatuses("4");
    RunScript("MonthlyCardModel = nil");
    EXPECT_ANY_THROW(Show(Enter::TankChest));
    EXPECT_THAT(AdSdk::Get().Calls(), IsEmpty());
    // The card earns the reward with status 4 but without an ad, hence the empty platform, place
    // and award.
    EXPECT_THAT(Analytics("ad"), ElementsAre(R"(adShowResult, {"EnterID":"TankChest","isReward":"1","adPlatform":"",)"
                                             R"("placeID":"","awardData":"")"));

    RunScript("MonthlyCardModel = {}; PlayerModel.Gold = nil");
    EXPECT_ANY_THROW(Show(Enter::TankChest));
    // The ad is sent off before the player's gold is read for the click event, so this error comes
    // after the display and no click is logged.
    EXPECT_THAT(AdSdk::Get().Calls(), Contains(StartsWith("displayAd")));
    RunScript("PlayerModel = nil");
    // With no player model at all, the amounts come from elsewhere and the event is complete
    // again.
    Show(Enter::TankChest);
    EXPECT_THAT(Analytics("adButtonClick"),
                ElementsAre(EndsWith(R"("remainDiamond":"120","remainCoin":"2500","remainEnergy":"30")")));
}

} // namespace
