/*
 * Makes the start-up's types and event names known to the engine's reflection. The classes are
 * registered as one list, while the event constants are described one by one under their own
 * names.
 */
#include "shell/startup/StartupTypes.h"

#include "engine/core/Describe.h"
#include "shell/game/GameCommandEvent.h"
#include "shell/game/MvcCommand.h"
#include "shell/game/ShellSignals.h"
#include "shell/game/TankSettings.h"
#include "shell/game/UserDeviceData.h"
#include "shell/session/PlayerData.h"
#include "shell/startup/GameStart.h"

void RegisterStartupTypes() {
    Engine::Register<GameStart, TankSettings, ControllerCenter, ModelCenter, ViewCenter, DataManager, PlayerData,
                     UserDeviceData, LumoFramework::BattleClearInGameDataSignal>();
    Engine::Describe<GameCommandEvent>([](Engine::TypeBuilder<GameCommandEvent>& type) {
        // A constant added to GameCommandEvent isn't picked up by itself; it needs its own line
        // here. The text is the name used for the look-up, so it has to match what callers ask
        // for.
        type.Constant("GameSettingEvent", GameCommandEvent::GameSettingEvent)
            .Constant("GameInitSdkEvent", GameCommandEvent::GameInitSdkEvent)
            .Constant("GameLoadingEvent", GameCommandEvent::GameLoadingEvent)
            .Constant("GameLoginEvent", GameCommandEvent::GameLoginEvent)
            .Constant("GameAcceptPrivacyEvent", GameCommandEvent::GameAcceptPrivacyEvent)
            .Constant("GameUserReLoginEvent", GameCommandEvent::GameUserReLoginEvent);
    });
}
