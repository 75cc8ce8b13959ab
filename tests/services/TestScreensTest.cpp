/*
 * Operates the demo screens as a player would, by clicks, typed text and keys, and compares the
 * calls that reach the SDKs. Each test opens a scene first, which also registers the types.
 * TakeCalls clears what was recorded so far, so that a later check covers only the steps after it.
 * SDK answers need two waits: for the SDK's own thread, then for frames that bring them to the
 * game.
 */
#include "app/GameSetup.h"
#include "engine/assets/SceneLoader.h"
#include "engine/core/Files.h"
#include "engine/core/System.h"
#include "engine/platform/AdSdk.h"
#include "engine/platform/AttributionSdk.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ScrollView.h"
#include "services/demos/VANTORDealSKAdNetworkUtils.h"
#include "tests/services/ServicesFixture.h"

using namespace Engine;
using namespace testing;

namespace {

struct TestScreens : Test {
    static void Open(const std::string& scene) {
        RegisterGameTypes();
        // A failed assertion returns from Open alone, before its frames are run.
        ASSERT_TRUE(SceneLoader::Load(scene));
        Loop::Frames(2);
    }

    static void TypeInto(std::string_view field, std::string_view text) {
        // The click gives the field the focus, without which the fed text would have no receiver.
        UIProbe::Click(field);
        Input::FeedText(text);
        Loop::Frames();
    }

    static void ScrollToTheEnd() {
        // Position 0 is the bottom of the content, 1 the top. Buttons further down are clicked
        // only after this.
        Scene::FindComponent<ScrollView>()->SetVerticalNormalizedPosition(0);
        Loop::Frames();
    }

    LogCapture log;
};

TEST_F(TestScreens, TheAttributionScreenSendsItsValuesAndLogsWhatComesBack) {
    AttributionSdk& android = AttributionSdk::Get();
    Open("QorvelDemo");
    // Opening the scene already sends the values. Taking the calls here leaves only those of the
    // clicks for the exact list below.
    EXPECT_THAT(android.TakeCalls(),
                Contains(R"(logEventLogin("in", "google", "nameLogin", 500151451L, 55652124L, null, "userlevel-10", )"
                         R"(122, 123, 124, "{"userId":"5210045","key1":null}"))"));
    UIProbe::Click("添加in-out附加参数");
    UIProbe::Click("设置TAG");
    ScrollToTheEnd();
    UIProbe::Click("上报ccpa");
    UIProbe::Click("agree private policy");
    EXPECT_THAT(android.Calls(),
                ElementsAre(R"(setOnlineTimeParams(<activity>, "{"level":"2","level22":"startlevel"}"))",
                            R"(setTags(["cc", "ace", "accd"]))", StartsWith("trackccpa(true"),
                            "setUserIsAgreePrivacyPolicy(<activity>, true)"));
    android.AwaitOwnThread();
    Loop::Frames(2);
    EXPECT_TRUE(log.Has(R"( || attr={"channel")") && log.Has("HTTP SUCCESS."));
    EXPECT_THAT(log.Errors(), IsEmpty());
}

TEST_F(TestScreens, TheAdScreensLeadFromTheChoicesToARewardedAd) {
    AdSdk& android = AdSdk::Get();
    Open("StartSDK");
    // Typed with a letter and a space, yet init gets "12": the field keeps digits only. In the
    // same way "12x62" becomes "1262" below.
    TypeInto("AppId", "1a 2");
    for (const auto& [list, row] : {std::pair("Environment", "Option 0"), std::pair("Gdpr", "Option 2")}) {
        UIProbe::Click(list);
        UIProbe::Click(row);
    }
    // Drops the calls made so far, so the next list begins with those of Start.
    android.TakeCalls();
    UIProbe::Click("Start");
    Loop::Frames(3);
    EXPECT_THAT(android.TakeCalls(), ElementsAre("setIsAgreePrivacyAboutGdpr(<activity>, false)",
                                                 R"(setTestModel("4"))", _, _, R"(init(<activity>, "12", true))", _));

    TypeInto("Placement", "12x62");
    android.AwaitOwnThread();
    for (const char* element : {"TOP", "显示Banner", "显示插播或激励"})
        UIProbe::Click(element);
    android.AwaitOwnThread();
    Loop::Frames(2);
    ScrollToTheEnd();
    UIProbe::Click("获取GDPR状态");
    // The order shows the ad's life: displayed, reward earned, closed. The underscore accepts any
    // one call in its place.
    EXPECT_THAT(android.Calls(), ElementsAre(R"(displayBanner("1262", "TOP", <activity>))", StartsWith("displayAd("),
                                             R"(showToast("onAdDisplayed"))", R"(showToast("onUserEarnedReward"))",
                                             R"(showToast("onAdClosed"))", _, R"(showToast("用户不同意出售隐私"))"));
    EXPECT_THAT(log.Errors(), IsEmpty());
}

TEST_F(TestScreens, TheBackKeyQuitsOnlyWhileItsHintIsFading) {
    Open("StartSDK");
    UIProbe::PressKey(Key::Escape);
    EXPECT_TRUE(UIProbe::Shows("再次按下返回键退出游戏"));
    // 8 frames of 0.25 s make 2 s, after which the hint no longer counts, so the second press only
    // shows it anew. 7 frames make 1.75 s, which is still in time, and the third press quits.
    Loop::Frames(8, 0.25f);
    UIProbe::PressKey(Key::Escape);
    EXPECT_FALSE(System::IsQuitRequested());
    Loop::Frames(7, 0.25f);
    UIProbe::PressKey(Key::Escape);
    EXPECT_TRUE(System::IsQuitRequested());
}

TEST_F(TestScreens, ANetworksIdsComeFromItsPropertyList) {
    using Utils = VANTORDealSKAdNetworkUtils;
    // Makes the folder that the lists are read from the same as the writable one of the test.
    System::SetDataFolder(System::PersistentFolder());
    const auto folder = System::DataFolder() / "VANTOR/Configs/iOS";
    // Holds one id among things to skip: a string outside the array, a key and an empty string.
    // The id comes out in lower case.
    WriteFile(folder / "Chartboostskadnetworks.plist.xml",
              "<plist><string>outside</string><array><dict><key>k</key><string>AB.id</string><string/></dict></array></"
              "plist>");
    WriteFile(folder / "Fyberskadnetworks.plist.xml", "<other/>");
    std::set<std::string> ids;
    // Of the four networks, one yields its id and three yield an error each. They all add to the
    // same set, which a failure leaves as it was.
    for (const int network : {5, 13, 0, 14})
        Utils::loadSKAdNetWorkFormXml(ids, static_cast<Utils::Network>(network));
    EXPECT_THAT(ids, ElementsAre("ab.id"));
    EXPECT_THAT(log.Errors(), ElementsAre(HasSubstr("failed"), HasSubstr("failed"), HasSubstr("files exist")));
}

} // namespace
