/*
 * Builds the program's framework and sets the start-up commands going. `InitMVC` makes the three
 * centres, `RegisterManagers` uses the controller centre to get the script manager and gives the
 * network manager its client, and `RegistorLuaFunction` then leads network events into the
 * scripts' `NetResponse` functions. `HotUpdate` asks for the resource manifest, and its arrival
 * starts the scripts. `PostCommand` posts `GameStartSignal`, which runs the sequence laid down in
 * `MapToCommand`.
 */
#include "shell/startup/GameContext.h"

#include "engine/scene/Scene.h"
#include "engine/window/Input.h"
#include "engine/window/Screen.h"
#include "framework/network/NetworkConst.h"
#include "framework/network/NetworkManager.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/signals/ContextSignals.h"
#include "framework/timers/TimersManager.h"
#include "framework/ui/UIManager.h"
#include "framework/util/AppConst.h"
#include "shell/game/GameCommandEvent.h"
#include "shell/game/IGameRooms.h"
#include "shell/game/IGameServices.h"
#include "shell/game/TankSettings.h"
#include "shell/script/LuaManager.h"
#include "shell/session/GameClient.h"
#include "shell/session/GameLoginCommand.h"
#include "shell/session/GameReloginCommand.h"
#include "shell/startup/GameLoadConfigCommand.h"
#include "shell/startup/GameStart.h"
#include "shell/startup/StartupCommands.h"

using namespace LumoFramework;

std::shared_ptr<GameContext> GameContext::Create(Engine::SceneObject& rootDisplay) {
    // Constructed first and started second, since a virtual call from a base's constructor
    // wouldn't reach this class.
    const auto context = std::make_shared<GameContext>(&rootDisplay);
    context->Start();

    Engine::Screen::SetTargetFrameRate(60);
    Engine::Screen::SetAutoRotations({.Portrait = true, .PortraitUpsideDown = false});
    Engine::Screen::SetSleepTimeout(Engine::Screen::NeverSleep);
    Engine::Input::SetMultiTouchEnabled(true);
    AppConst::BundleMap = "bytes_BundleMap";
    AppConst::AllasMap = "bytes_AtlasMap";
    return context;
}

void GameContext::InitMVC(Engine::SceneObject* rootDisplay) {
    // The three centres share this one channel. The controller centre is made last because it
    // takes the other two as arguments.
    m_Channel = &CommandChannel::GetInstance();
    m_ModelCenter = InjectorFactory::ToSingleton<ModelCenter>(*m_Channel);
    m_ViewCenter = InjectorFactory::ToSingleton<ViewCenter>(*m_Channel, rootDisplay);
    // `Get` throws for a centre whose creation failed.
    m_ControllerCenter = InjectorFactory::ToSingleton<ControllerCenter>(*m_Channel, InjectorFactory::Get<ModelCenter>(),
                                                                        InjectorFactory::Get<ViewCenter>());
}

void GameContext::RegisterManagers(Engine::SceneObject* rootDisplay) {
    MVCSContext::RegisterManagers(rootDisplay);
    // Optional: in a program without rooms there are no such modules, and the rest goes on.
    if (auto* rooms = InjectorFactory::Find<IGameRooms>())
        rooms->RegisterModules(*m_ControllerCenter);
    // Kept in a member, which the callbacks below use without testing it for null.
    m_LuaMgr = m_ControllerCenter->Registered<LuaManager>();
    m_LuaMgr->Init(*rootDisplay);
    // Must come before the next call, which adds its listeners to this client; a client set later
    // would lack them.
    m_NetMgr->SetSwsClient(std::make_shared<GameClient>());
    RegistorLuaFunction();
}

void GameContext::RegistorLuaFunction() {
    // From here on `UIManager` hears all that either server sends, before any compiled handler does. `OnNetHandler` is
    // its way into the scripts.
    UIManager::InitNetHandler({this, &GameContext::OnNetHandler});
    m_NetMgr->SwsClient()->Connected.Add({this, &GameContext::OnConnect});
    m_NetMgr->SwsClient()->Disconnected.Add({this, &GameContext::OnDisConnect});
}

// Filters and decodes nothing: the opcode and the raw bytes go to one script function. After a
// relogin `GameReloginCommand` calls that function once more with the login's answer.
void GameContext::OnNetHandler(std::int16_t opCode, std::string_view bytes) {
    m_LuaMgr->CallFunction("NetResponse.HandleMessage", opCode, bytes);
}

void GameContext::OnConnect() {
    // Guarded, or a script's error would keep the login, which listens next, from ever being sent.
    LoggerHelper::Guard([this] { m_LuaMgr->CallFunction("NetResponse.SocketConnected"); });
}

void GameContext::OnDisConnect() {
    // Guarded as well, so that a script's error stays out of the client that reports the lost
    // connection.
    LoggerHelper::Guard([this] { m_LuaMgr->CallFunction("NetResponse.SocketDisConnect"); });
}

void GameContext::MapToCommand() {
    // The order matters: the config step makes the player object that the login needs, and a
    // sign-in stores the `SocialID` that the login sends, so both stand before it. `Once` ends the
    // mapping after one start; later logins come through `GameLoginEvent`.
    SignalMapper()
        .Map<GameStartSignal>()
        .To<GameLoadConfigCommand>()
        .To<GameLoadLanguageCommand>()
        .To<GameLoginGooglePlayCommand>()
        .To<GameLoginCommand>()
        .To<GameLoadBundleCommand>()
        .To<GameShowTipsCommand>()
        .To<GameLoadSceneCommand>()
        .InSequence()
        .Once();
    // The same command is also a step of the start; its own signal lets the language be loaded
    // again without the rest.
    SignalMapper().Map<GameLoadLanguageSignal>().To<GameLoadLanguageCommand>();
    // Keep this mapping unpooled, as `GameReloginCommand::Execute` asserts that the command is in
    // no pool.
    EventMapper().Map(GameCommandEvent::GameLoginEvent).To<GameReloginCommand>();
    EventMapper().Map(GameCommandEvent::GameSettingEvent).To<GameSettingCommand>();
    EventMapper().Map(GameCommandEvent::GameInitSdkEvent).To<GameInitSdkCommand>();
}

void GameContext::HotUpdate() {
    const std::shared_ptr<TankSettings> settings = TankSettings::Load();
    // Without settings there is no version to ask for, so the update check isn't made and the
    // manifest isn't requested.
    if (!settings) {
        if (auto* view = Engine::Scene::FindComponent<LoadingView>())
            view->SetTips("The game's files are damaged. Please install it again.");
        return;
    }
    AppConst::Version = settings->Version;
    AppConst::DeviceID = InjectorFactory::Get<IGameServices>().GetDeviceID();
    AppConst::DebugMode = settings->DebugMode; // selects the resource server, so before its address is built
    // Listens before the check begins, so that a quick result isn't missed.
    ListenToManifest();
    // The version becomes the last folder of the address: 1.4 adds "1.4/", with nothing put
    // between it and the server's part.
    m_ResourceMgr->CheckUpdate(fmt::format("{0}{1}/", NetworkConst::ResourceURL(), AppConst::Version));
}

void GameContext::OnManifestLoadSuccess() {
    MVCSContext::OnManifestLoadSuccess();
    // The scripts start only here, once the manifest has loaded and the base class has dealt with
    // it.
    m_LuaMgr->InitStart();
}

void GameContext::PostCommand() {
    // Settings and SDK events are posted at once, ahead of the start signal, which waits for the
    // timer.
    m_Channel->PostEventCommand(GameCommandEvent::GameSettingEvent);
    m_Channel->PostEventCommand(GameCommandEvent::GameInitSdkEvent);
    // Unscaled time keeps the 0.1 seconds independent of the game's time scale; even a scale of 0
    // doesn't hold back the start.
    TimersManager::SetTimer(0.1f, 1, {this, [this] { m_Channel->PostCommand<GameStartSignal>(); }},
                            TIME::UNSCALED_DELTA_TIME);
}
