/*
 * Builds a client with its models, panels, commands and network, and connects it to a DevServer
 * that the fixture owns. The constructor prepares the records and the content before it starts the
 * server and the network; after that, a frame callback drives the network whenever the engine's
 * loop turns. LogIn(), Receive(), ExpectPanels() and LoseConnection() each start something and
 * then turn the loop until its effect is seen. They depend on singletons and static counters that
 * outlive a fixture, so tests must not share a process.
 */
#pragma once

#include "devserver/DevServer.h"
#include "engine/core/Describe.h"
#include "engine/core/Files.h"
#include "framework/commands/CommandChannel.h"
#include "framework/network/NetworkManager.h"
#include "framework/ui/LanguageManager.h"
#include "framework/ui/UIManager.h"
#include "protocol/Frame.h"
#include "shell/ShellTypes.h"
#include "shell/game/UserDeviceData.h"
#include "shell/session/GameClient.h"
#include "shell/session/GameLoginCommand.h"
#include "shell/session/GameReloginCommand.h"
#include "shell/session/PlayerData.h"
#include "tables/ModelConst.h"
#include "tables/TankSettingBusinessData.h"
#include "tests/framework/network/RunUntil.h"
#include "tests/support/LogCapture.h"
#include "tests/support/NoBattle.h"
#include "tests/support/StandInServices.h"
#include "tests/support/TestContent.h"

#include <gmock/gmock.h>

using Texts = std::vector<std::string>;

/// Stands for the rooms after the shell, and notes what they are told.
struct LaterRooms : StandInServices, NoBattle {
    void OnStageRecord(const Protocol::StageRecord&) override { Heard.push_back("stage"); }
    bool IsGaming() const override { return InBattle; }

    // A test sets this to make IsGaming() true; a failed relogin is then tried again without a
    // panel.
    bool InBattle = false;
};

/// Every panel of the session; it only keeps its argument.
struct TextPanel : LumoFramework::UIBase {
    static void Describe(Engine::TypeBuilder<TextPanel>& type) { type.Base<UIBase>(); }
    std::string Text() const { return m_Data.empty() ? "" : Engine::ValueAs<std::string>(m_Data[0]); }
};

/// The real client, commands and panel service against the stand-in server.
struct SessionFixture : testing::Test {
    using Injector = LumoFramework::InjectorFactory;
    struct LoginSignal : LumoFramework::Signal<> {};
    // Follows GameLoginCommand in the sequence, so a higher count means that a login has ended,
    // whether it succeeded or failed.
    struct NextStep : LumoFramework::SignalCommand {
        void Execute() override {
            ++Runs;
            Release();
        }
        // Static because the binding creates the command from its type, and no test holds the
        // instance.
        static inline int Runs = 0;
    };

    // Shown() goes through the panels in this order, so a list given to ExpectPanels() must keep
    // to it.
    static constexpr const char* Panels[] = {"UIToastLoadingPanel", "UICommonTips", "UILogOutTip", "UIReloginTip"};

    explicit SessionFixture(bool hasUI = true) {
        RegisterShellTypes();
        Engine::Register<TextPanel>();
        auto& model = *Injector::ToSingleton<ModelCenter>(channel);
        Injector::ToSingleton<ControllerCenter>(channel, model, *Injector::ToSingleton<ViewCenter>(channel, nullptr));
        model.DataMgr().SetBusinessData<TankSettingBusinessData>(ModelConst::SETTING_DATA, "1.0.3", 1, 12);
        model.DataMgr().SetBusinessData<UserDeviceData>(ModelConst::USER_DEVICE_DATA);
        // The data manager keeps the record; the fixture only holds a pointer, through which tests
        // read and change it.
        player = model.DataMgr().SetBusinessData<PlayerData>(ModelConst::PLAYER_DATA);

        content.Add("bundles/uiroot/UIRoot.prefab", Engine::ReadFile("content/bundles/uiroot/UIRoot.prefab"));
        // Every panel gets the same bare prefab with a TextPanel in it, so that tests can read
        // what it was opened with.
        for (const char* panel : Panels)
            content.Add(fmt::format("bundles/tips/{0}.prefab", panel),
                        R"({"components": {"RectTransform": {}, "TextPanel": {}}})");
        content.Launch();
        if (hasUI)
            LumoFramework::UIManager::Init();

        server.Start();
        network.SetSwsClient(std::make_shared<GameClient>());
        network.SetHttpUrl(server.LoginUrl());
        network.Init();
        Engine::Loop::Add(Engine::Phase::Frame, [this] { network.Execute(0); });
        channel.SignalMapper().Map<LoginSignal>().To<GameLoginCommand>().To<NextStep>().InSequence();
        channel.EventMapper().Map("GameLoginEvent").To<GameReloginCommand>();
        // Counts the posted events and not the successful logins, so failed attempts are included.
        channel.GetEventDispatcher().AddListener("GameLoginEvent", [this] { ++relogins; });
    }

    ~SessionFixture() override { network.Shut(); }

    /// Runs the login to its end, and gives `ServerErrorCode`.
    int LogIn() {
        // Runs keeps growing over several logins, so the end of this one is seen as a change from
        // here.
        const int before = NextStep::Runs;
        channel.PostCommand<LoginSignal>();
        EXPECT_TRUE(RunUntil([&] { return NextStep::Runs > before; })) << "the login hangs";
        // Takes the code and puts -1 back, so an error is not mistaken for one of the next login:
        // after a refusal this gives 620001 and leaves -1.
        return std::exchange(GameClient::ServerErrorCode, -1);
    }

    /// Pushes a frame, and waits until it has been handled.
    void Receive(std::int16_t opCode, std::string_view body = {}) {
        bool arrived = false;
        // Frames on one connection arrive in order, so once this marker is handled, the frame
        // pushed before it has been handled too.
        network.SetSocketHandler(7777, [&](const auto& marker) { arrived = marker.AsBytes() == "handled"; });
        server.Push(Protocol::Frame{opCode, 0, body}.ToBytes());
        server.Push(Protocol::Frame{7777, 0, "handled"}.ToBytes());
        EXPECT_TRUE(RunUntil([&] { return arrived; }));
        // The handler refers to a local variable and must not outlive this call.
        network.RemoveSocketHandle(7777);
    }

    /// The open panels, each with its text.
    static Texts Shown() {
        Texts shown;
        for (const std::string name : Panels)
            if (const auto* panel = static_cast<const TextPanel*>(LumoFramework::UIManager::GetUI("prefab_" + name)))
                shown.push_back(panel->Text().empty() ? name : name + " " + panel->Text());
        return shown;
    }

    /// Waits until exactly these are open, and closes them.
    static void ExpectPanels(const Texts& expected) {
        // Gives a panel the time to open. Otherwise an empty list would match at once, before an
        // unwanted panel could appear.
        Engine::Loop::Frames(10, 0);
        EXPECT_TRUE(RunUntil([&] { return Shown() == expected; })) << "open: " << testing::PrintToString(Shown());
        for (const std::string name : Panels)
            LumoFramework::UIManager::CloseUI("prefab_" + name, false);
    }

    static bool Is(LumoFramework::ConnectionStatus status) { return GameClient::Status() == status; }

    /// Drops the connection from the server's side, which goes on listening.
    void LoseConnection() {
        server.Stop();
        server.Start();
        // The client notices the loss only as the loop turns; a test that went on at once could
        // still find it connected.
        ASSERT_TRUE(RunUntil([] { return Is(LumoFramework::ConnectionStatus::Disconnected); }));
    }

    // Declared first, so it is built before the other members and destroyed after them, and it
    // also catches what they log at either end.
    LogCapture log;
    TestContent content;
    DevServer server{{.KeepRequests = true}};
    LumoFramework::CommandChannel& channel = LumoFramework::CommandChannel::GetInstance();
    LumoFramework::NetworkManager& network = *Injector::ToSingleton<LumoFramework::NetworkManager>();
    LaterRooms& rooms = *Injector::ToSingleton<LaterRooms>();
    PlayerData* player = nullptr;
    int relogins = 0;
};
