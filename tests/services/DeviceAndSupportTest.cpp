/*
 * Checks how a device gets its id and answers queries, and how the support service is installed
 * and its unread count handed on. The Android tests define the Java class that the code calls, so
 * a method left out of the definition is a query that fails. The desktop test works on the id's
 * file instead. The support tests read the service's recorded calls and must run frames before the
 * counts arrive at the listener.
 */
#include "engine/core/Files.h"
#include "engine/core/System.h"
#include "engine/platform/SupportService.h"
#include "engine/scene/Scene.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "services/GameServices.h"
#include "services/device/AndroidDeviceUtils.h"
#include "services/device/CommonDeviceUtils.h"
#include "services/device/EditorDeviceUtils.h"
#include "services/support/HelpManager.h"
#include "shell/game/UserDeviceData.h"
#include "tests/services/ServicesFixture.h"

#include <future>

using namespace Engine;
using namespace LumoFramework;
using namespace testing;
namespace fs = std::filesystem;

namespace {

constexpr char Zeros[] = "00000000-0000-0000-0000-000000000000";

// Defines the class anew at each call, which changes the answers for a device object that already
// exists. The lambdas copy both ids, since they outlive this function.
void GiveTheDevice(std::string advertisingId, std::string androidId) {
    Android::DefineClass(AndroidDeviceUtils::nativeInfoClassName,
                         {{"getGoogleAdID", [=](const auto&) { return advertisingId; }},
                          {"getAndroidID", [=](const auto&) { return androidId; }}});
}

TEST(Device, TheAndroidIdFallsBackTwiceAndTheRecordKeepsTheFirstThatIsNotBlank) {
    InjectorFactory::ToSingleton<GameServices>();
    GiveTheDevice("0a", "android");
    BaseDeviceUtils& device = CommonDeviceUtils::deviceUtils();
    EXPECT_EQ(device.GetDeviceID(), "0a");
    // The second step of the fallback: Zeros counts as no advertising id, so the Android id is
    // taken.
    GiveTheDevice(Zeros, "android");
    EXPECT_EQ(device.GetDeviceID(), "android");
    GiveTheDevice("", "-");
    // With neither id usable, each call makes up a new one, so two calls in a row differ.
    EXPECT_NE(device.GetDeviceID(), device.GetDeviceID());

    // A stored Zeros is replaced too, but the record keeps its replacement: a second
    // UserDeviceData reads the same 36 characters.
    UPlayerPrefs::SetString("User_Device_ID", Zeros);
    const std::string id = UserDeviceData().m_DeviceID();
    EXPECT_THAT(id, AllOf(SizeIs(36), Ne(Zeros), Eq(UserDeviceData().m_DeviceID())));
}

TEST(Device, AndroidQueriesThatFailAreLoggedAndAnswerTheirFallback) {
    const LogCapture log;
    // Only this method exists, so the other queries below fail.
    Android::DefineClass(AndroidDeviceUtils::nativeInfoClassName,
                         {{"isWifiEnable", [](const auto&) { return false; }}});
    AndroidDeviceUtils device;
    EXPECT_FALSE(device.IsWifiOpen());
    EXPECT_EQ(device.GetTimeZone(), "");
    EXPECT_EQ(device.GetNetWorkType(), -1);
    // Each operand has to hold for the next to be asked, so a pass means that all three queries
    // ran.
    EXPECT_TRUE(device.AnyConnectActived() && !device.IsAirplaneMode() && device.PermissionGranted("camera"));
    device.GoRateApp("unused");
    EXPECT_TRUE(log.Has("details?id=com.orvanta.tarn"));
    // One error for each failed call: the time zone, the network type, the three in the chain
    // above and the rating. The Wi-Fi query succeeded and adds none.
    EXPECT_THAT(log.Errors(), SizeIs(6));
    // The version code has no fallback, so here the failure reaches the caller.
    EXPECT_THROW(AndroidDeviceUtils::GetVersionCode(), Android::Error);
}

TEST(Device, TheDesktopsIdReplacesAnEmptyFileIsPrivateAndIsOneForAllThreads) {
    const fs::path file = System::PersistentFolder() / "info.txt";
    WriteFile(file, "");
    const auto ask = [] { return CommonDeviceUtils::deviceUtils().GetDeviceID(); };
    // Races the first request for the id from a second thread while the file is still empty. Both
    // must get the same id.
    auto other = std::async(std::launch::async, ask);
    EXPECT_THAT(ask(), AllOf(SizeIs(36), Eq(other.get())));
    // A new object has nothing in memory and must find the id in the file.
    EXPECT_EQ(EditorDeviceUtils().GetDeviceID(), ask());
    EXPECT_EQ(fs::status(file).permissions(), fs::perms::owner_read | fs::perms::owner_write);
}

TEST(Support, InstallsOnceAtTheFirstNeedAndPassesEveryCountOn) {
    SupportService& service = SupportService::Get();
    HelpManager::requestUnreadMessagesCount();
    HelpManager::OnMetaDataUpdate();
    // Neither call installs the service or is passed to it before the first real need.
    EXPECT_THAT(service.Calls(), IsEmpty());

    std::vector<int> heard;
    HelpManager::OnReceiveUnreadMessageFromHelpShftSDK = [&](int count) { heard.push_back(count); };
    service.SetUnreadCount(3);
    HelpManager::showConversation();
    // The service is installed by now, so this adds no second Install to the calls below.
    HelpManager::Init();
    const std::string metaData = R"(UpdateMetaData({"did":")" + CommonDeviceUtils::deviceUtils().GetDeviceID() + "\"})";
    EXPECT_THAT(service.TakeCalls(),
                ElementsAre(StartsWith("Install(fedcba98"), metaData, "RequestUnreadMessagesCount()", metaData,
                            StartsWith(R"(ShowFAQs({"enableContactUs":"always")")));
    Loop::Frames(4); // the install, the session's beginning and its end each ask
    // A text that isn't a number counts as 0, and the listener still hears it.
    Scene::Find("_HelpShiftMgr")->GetComponent<HelpManager>()->didReceiveNotificationCount("abc");
    EXPECT_THAT(heard, ElementsAre(3, 3, 3, 0));
    EXPECT_EQ(HelpManager::UnreadMsgCount, 0);
    Scene::NotifyQuit();
    EXPECT_EQ(service.Calls().back(), "OnApplicationQuit()");
}

using SupportForScripts = GameWithServices;

TEST_F(SupportForScripts, TheirListenerHearsTheUnreadCount) {
    StartAtHome();
    SupportService::Get().SetUnreadCount(2);
    RunScript(R"(HelpManager.OnReceiveUnreadMessageFromHelpShftSDK = function(count) Unread = count end
                 HelpManager.requestUnreadMessagesCount())");
    // The answer comes with a frame, so the script can check it only afterwards.
    Loop::Frames();
    RunScript("assert(HelpManager.inited and Unread == 2 and HelpManager.UnreadMsgCount == 2)");
}

} // namespace
