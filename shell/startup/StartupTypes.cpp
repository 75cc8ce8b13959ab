#include "shell/startup/StartupTypes.h"

#include "engine/core/Describe.h"
#include "shell/startup/BattleSignals.h"
#include "shell/startup/GameCommandEvent.h"
#include "shell/startup/GameStart.h"
#include "shell/startup/MvcCommand.h"
#include "shell/startup/PlayerData.h"
#include "shell/startup/TankSettings.h"
#include "shell/startup/UserDeviceData.h"

void RegisterStartupTypes() {
    Engine::Register<GameStart, TankSettings, ControllerCenter, ModelCenter, ViewCenter, DataManager, PlayerData,
                     UserDeviceData, BattleClearInGameDataSignal>();
    Engine::Describe<GameCommandEvent>([](Engine::TypeBuilder<GameCommandEvent>& type) {
        type.Constant("GameSettingEvent", GameCommandEvent::GameSettingEvent)
            .Constant("GameInitSdkEvent", GameCommandEvent::GameInitSdkEvent)
            .Constant("GameLoadingEvent", GameCommandEvent::GameLoadingEvent)
            .Constant("GameLoginEvent", GameCommandEvent::GameLoginEvent)
            .Constant("GameAcceptPrivacyEvent", GameCommandEvent::GameAcceptPrivacyEvent)
            .Constant("GameUserReLoginEvent", GameCommandEvent::GameUserReLoginEvent);
    });
}
