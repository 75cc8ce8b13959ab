#include "app/GameSetup.h"

#include "app/demos/DemoTypes.h"
#include "framework/network/NetworkConst.h"
#include "presentation/PresentationTypes.h"
#include "shell/ShellTypes.h"
#include "shell/startup/TankSettings.h"

void RegisterGameTypes() {
    RegisterShellTypes();
    RegisterPresentationTypes();
    RegisterDemoTypes();
}

void UseServer(const std::string& url) {
    using LumoFramework::NetworkConst;
    NetworkConst::ReleaseServers =
        NetworkConst::DebugServers = {.ResourceBase = url + "/tarn", .VersionCheckBase = url};
    TankSettings::ChosenServerUrl = url + "/login";
}
