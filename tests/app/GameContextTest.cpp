/*
 * Starts the game against a test server and checks its start-up, the traffic between scripts and
 * network, and its settings asset. The Context tests mostly run Lua in the game's own script state
 * and compare what it leaves in globals with what C++ sees. The Settings tests pack content of
 * their own through m_Prepare, which has to be set before the start, and then read the server's
 * requests to see how far the client came.
 */
#include "engine/core/Loop.h"
#include "engine/core/System.h"
#include "engine/core/Time.h"
#include "engine/script/ScriptState.h"
#include "engine/ui/UIProbe.h"
#include "engine/window/Screen.h"
#include "framework/commands/CommandChannel.h"
#include "framework/network/NetworkConst.h"
#include "framework/network/NetworkManager.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/signals/ContextSignals.h"
#include "protocol/Frame.h"
#include "shell/game/TankSettings.h"
#include "shell/script/LuaManager.h"
#include "shell/session/PlayerData.h"
#include "shell/session/SessionSupport.h"
#include "tests/support/TestContent.h"
#include "tests/support/game/RunningGame.h"

#include <gmock/gmock.h>

using namespace Engine;
using namespace LumoFramework;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct Context : RunningGame {
    // The result comes back as text, so numbers and strings are compared in the same way.
    static std::string Run(const std::string& source) {
        return InjectorFactory::Get<LuaManager>().State().DoString(source).ToString();
    }
};

// Game time stands still at a scale of 0, so the chain only goes on if its timer runs on real
// time.
TEST_F(Context, SetsTheDisplayUpAndStartsTheChainATenthOfARealSecondAfterTheManifest) {
    Time::SetTimeScale(0);
    float ready = -1, started = -1;
    // Both listeners are added before the start, since the events could otherwise pass unheard; -1
    // stands for not yet.
    CommandChannel::GetInstance().GetEventDispatcher().AddListener("GameSettingEvent",
                                                                   [&] { ready = Time::RealTime(); });
    InjectorFactory::ToSingleton<GameStartSignal>()->AddListener([&] { started = Time::RealTime(); });
    Start();
    Loop::Advance();
    EXPECT_EQ(Screen::TargetFrameRate(), 60);
    EXPECT_EQ(Screen::SleepTimeout(), -1);
    EXPECT_EQ(Screen::AutoRotations(), (Screen::Rotations{.Portrait = true, .PortraitUpsideDown = false}));

    Await([&] { return started >= 0; }, "the start signal");
    // The lower bound leaves a thousandth for rounding. With frames of a sixtieth of a second the
    // upper one is 0.1 + 0.05 = 0.15.
    EXPECT_GT(started - ready, 0.099f);
    EXPECT_LT(started - ready, 0.1f + 3 * Time::UnscaledDeltaTime()); // timers count whole frames
}

TEST_F(Context, TheScriptsHearOfMessagesAndConnectionsFirstAndTheirFaultsStopNothing) {
    StartAtHome();
    // Hear writes its word down before it raises the error, so Heard shows both that the script
    // was called and that its fault held up nothing after it.
    Run(R"(Heard = ""
        local function Hear(text) Heard = Heard .. text .. " "; error("a script's fault") end
        NetResponse = {
            HandleMessage = function(opCode) if opCode == 7777 then Hear("message") end end,
            SocketConnected = function() Hear("connected") end,
            SocketDisConnect = function() Hear("disconnected") end })");
    auto& network = InjectorFactory::Get<NetworkManager>();
    // The C++ handler adds to the same string, which makes the order of script and handler
    // visible.
    network.SetSocketHandler(7777, [](const auto&) { Run("Heard = Heard .. 'handler '"); });
    m_Server->Push(Protocol::Frame{7777}.ToBytes());
    Await([] { return Run("return Heard") != ""; }, "the message");

    // StartAtHome brought the first 1100, so a count of 2 means that the client has come back
    // after the break.
    network.SwsClient()->Peer()->Disconnect("to log in again");
    Await([this] { return m_Server->Requests("1100").size() == 2; }, "the second login");
    EXPECT_EQ(Run("return Heard"), "message handler disconnected connected ");
}

TEST_F(Context, TheScriptsReadTheClientAndTheMessagesOfTheirOwnHandlers) {
    StartAtHome();
    InjectorFactory::Get<LuaManager>().State().SetGlobal("Network", &InjectorFactory::Get<NetworkManager>());
    // Lua joins the number and the text, so opcode 7777 with the body "body" becomes "7777body".
    Run(R"(assert(Network.SwsClient.IsConnected)
        Heard = ""
        Network:SetSocketHandler(7777, function(message) Heard = message.OpCode .. message:AsBytes() end))");
    m_Server->Push(Protocol::Frame{7777, 0, "body"}.ToBytes());
    Await([] { return Run("return Heard") == "7777body"; }, "the message");
}

TEST_F(Context, TheScriptsReadAndWriteThePlayerRecord) {
    StartAtHome();
    PlayerData& player = Session::Player();
    // The scripts get a pointer to the live record, so what they write can be read back here in
    // C++.
    InjectorFactory::Get<LuaManager>().State().SetGlobal("Player", &player);
    EXPECT_EQ(Run("return Player:ToString()"), player.ToString());
    // Gold is not for scripts to write: the assignment has to raise an error, which comes out of
    // DoString as an exception.
    EXPECT_THROW(Run("Player.Gold = 1"), std::exception);

    // Ids may be numbers or text: "3" becomes the key 3, as "10203" becomes the number 10203. Of
    // two entries with the same id the first stays, so n of tank 9 is 1 and not 2.
    Run(R"(Player.SuitSkills = {4, 5}
        PlayerModel.mainStageId = "10203"
        DungeonModel.tankDataList = {{tankId = 9, n = 1}, {tankId = "3"}, {tankId = 9, n = 2}}
        Player:GetDungeonTankTeamData())");
    EXPECT_THAT(player.SuitSkills, ElementsAre(4, 5));
    EXPECT_EQ(player.GetUnlockChapter(), 10203);
    EXPECT_THAT(player.TankDatas, ElementsAre(testing::Key(9), testing::Key(3)));
    EXPECT_EQ(Run("return tostring(Player.TankDatas[9].n)"), "1");

    // An empty list has to clear what the last call filled in.
    Run("DungeonModel.tankDataList = {}; Player:GetDungeonTankTeamData()");
    EXPECT_THAT(player.TankDatas, IsEmpty());
}

/// The sample game with settings assets of the test's own.
struct Settings : RunningGame {
    static constexpr const char* Place = "bundles/settings/TankSettings.asset";
    static constexpr const char* AnotherClass = R"({"class": "Engine.BehaviourTree"})";

    // Packing is left to the tests, which may add or replace assets first.
    Settings() { content.AddSample(); }

    TestContent content;
};

TEST_F(Settings, DebugModeTakesTheDebugServersAndShowsTheLog) {
    m_Prepare = [this] {
        TankSettings::ChosenServerUrl.clear();
        // Only the debug address in the served settings leads to the test server, so reaching home
        // proves that both the debug mode and the update were heeded.
        NetworkConst::ReleaseServers = {"unused", "unused"};
        LoggerHelper::Init(false);
        const auto settings = [](int resourceVersion, const std::string& url) {
            return fmt::format(
                R"({{"class": "TankSettings", "Version": "2.5", "ResourceVersion": {0}, "DebugMode": true,
                                    "DebugAndroidServerUrl": "{1}", "AndroidServerUrl": "unused"}})",
                resourceVersion, url);
        };
        // Version 1 is packed with the game and version 7 is served for the same place. The checks
        // below look for 7 in the download path and, as "2.5.7", in request 200.
        content.Add(Place, settings(1, "replaced by the update")).Pack();
        content.Add(Place, settings(7, m_Server->LoginUrl())).Serve(7);
    };
    StartAtHome();
    EXPECT_THAT(m_Server->Requests("AssetbundleInfo").at(0).Bytes, HasSubstr("/Android/Debug/v2.5/7/"));
    EXPECT_THAT(m_Server->Requests("200").at(0).Bytes, HasSubstr("2.5.7"));
    EXPECT_TRUE(m_Log.Has("GameLoadSceneCommand Execute"));
    EXPECT_THAT(m_Log.Errors(), IsEmpty());

    CommandChannel::GetInstance().PostEventCommand("GameSettingEvent"); // starts no second console
    m_Log.Clear();
    // The console shows only the first line of a message, while the log counts both lines as one
    // record.
    Log::Warning("first line\nsecond line");
    Loop::Advance();
    EXPECT_THAT(UIProbe::Texts("DebugConsole"), ElementsAre(testing::EndsWith("\nfirst line")));
    EXPECT_EQ(m_Log.Lines(LogLevel::Warning).size(), 1u);
}

TEST_F(Settings, WithoutThemTheLoadingScreenSaysSoAndNothingIsAsked) {
    m_Prepare = [this] {
        content.Pack();
        // Only the settings bundle goes. Returning at once keeps the iterator from walking on
        // through a folder that has just changed.
        for (const auto& file : std::filesystem::recursive_directory_iterator(System::DataFolder()))
            if (file.path().filename() == "settings.motor3d")
                return void(std::filesystem::remove(file));
    };
    Start();
    Await([] { return UIProbe::Shows("The game's files are damaged. Please install it again."); }, "the tip");
    // Thirty more frames give a stray request time to show up.
    Loop::Frames(30);
    EXPECT_THAT(m_Log.Errors(), Contains(HasSubstr("asset_TankSettings")));
    EXPECT_THAT(m_Server->Requests(), IsEmpty());
}

TEST_F(Settings, AnUpdateThatSpoilsThemEndsAtTheErrorPanel) {
    m_Prepare = [this] {
        content.Pack();
        // The game is packed first, and only the served version 2 puts another class in the
        // settings' place, so the fault comes in with the update.
        content.Add(Place, AnotherClass).Serve(2);
    };
    Start();
    AwaitPanel("prefab_UIServerError");
    EXPECT_THAT(UIProbe::Texts(), Contains(HasSubstr("620001")));
    EXPECT_THAT(m_Server->Requests("200"), IsEmpty());
}

} // namespace
