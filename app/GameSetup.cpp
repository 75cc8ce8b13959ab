/*
 * Registers the game's classes by name, layer by layer, and can point all network traffic at one
 * server. The registration has to come before any content is decoded, since assets are made from
 * their class names.
 */
#include "app/GameSetup.h"

#include "app/Deployment.h"
#include "app/demos/SampleDemo.h"
#include "battle/FightTypes.h"
#include "engine/core/Describe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/network/NetworkConst.h"
#include "presentation/PanelTypes.h"
#include "services/GameServices.h"
#include "services/ServiceTypes.h"
#include "shell/ShellTypes.h"
#include "shell/game/TankSettings.h"

void RegisterGameTypes() {
    RegisterShellTypes();
    RegisterServiceTypes();
    RegisterFightTypes();
    RegisterPanelTypes();
    Engine::Register<Deployment, SampleDemo>();
    LumoFramework::InjectorFactory::ToSingleton<GameServices>();
}

void UseServer(const std::string& url) {
    using LumoFramework::NetworkConst;
    // Release and debug get the same pair, so it doesn't matter which of them a build uses. For a
    // `url` U the downloads go to U/tarn, the version check to U and the login to U/login; a slash
    // at the end of U would be doubled.
    NetworkConst::ReleaseServers =
        NetworkConst::DebugServers = {.ResourceBase = url + "/tarn", .VersionCheckBase = url};
    TankSettings::ChosenServerUrl = url + "/login";
}
