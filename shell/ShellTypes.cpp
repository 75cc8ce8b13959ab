/*
 * Makes the shell's classes and event names known to the engine's type registry, in one function.
 * The layers below register first, then the script bridge, then the game's centres and data
 * classes. Last come two sets of event names, whose constants are listed on the spot.
 */
#include "shell/ShellTypes.h"

#include "engine/EngineTypes.h"
#include "engine/core/Describe.h"
#include "framework/FrameworkTypes.h"
#include "shell/game/GameCommandEvent.h"
#include "shell/game/MvcCommand.h"
#include "shell/game/ShellSignals.h"
#include "shell/game/TankSettings.h"
#include "shell/game/UserDeviceData.h"
#include "shell/script/LuaHelper.h"
#include "shell/script/LuaLoader.h"
#include "shell/script/Util.h"
#include "shell/script/VellumLuaBehaviour.h"
#include "shell/session/BinderCommandEvent.h"
#include "shell/session/PlayerData.h"
#include "shell/startup/GameStart.h"
#include "tables/TableTypes.h"

using namespace Engine;
using namespace LumoFramework;

void RegisterShellTypes() {
    // The shell's descriptions name bases from the lower layers, such as Asset and
    // BaseControllerCenter, so those layers register before it.
    RegisterEngineTypes();
    RegisterFrameworkTypes();
    RegisterTableTypes();

    Register<LuaManager, LuaLoader, LuaHelper, Util, LuaBehaviour, LuaBase, VellumLuaBehaviour,
             VellumCellLuaBehaviour>();
    Register<GameStart, TankSettings, ControllerCenter, ModelCenter, ViewCenter, DataManager, PlayerData,
             UserDeviceData, BattleClearInGameDataSignal>();
    // GameCommandEvent only holds text constants and has no Describe of its own, so the lambda
    // describes it. A new event needs a line here as well before it can be found by name.
    Describe<GameCommandEvent>([](TypeBuilder<GameCommandEvent>& type) {
        type.Constant("GameSettingEvent", GameCommandEvent::GameSettingEvent)
            .Constant("GameInitSdkEvent", GameCommandEvent::GameInitSdkEvent)
            .Constant("GameLoadingEvent", GameCommandEvent::GameLoadingEvent)
            .Constant("GameLoginEvent", GameCommandEvent::GameLoginEvent)
            .Constant("GameAcceptPrivacyEvent", GameCommandEvent::GameAcceptPrivacyEvent)
            .Constant("GameUserReLoginEvent", GameCommandEvent::GameUserReLoginEvent);
    });
    // The compiler checks the member but not the quoted name, so both keep the same spelling,
    // LoginFaceook and LoginFalier included.
    Describe<BinderCommandEvent>([](TypeBuilder<BinderCommandEvent>& type) {
        type.Constant("LoginFaceook", BinderCommandEvent::LoginFaceook)
            .Constant("LoginGameCenter", BinderCommandEvent::LoginGameCenter)
            .Constant("LoginGooglePlay", BinderCommandEvent::LoginGooglePlay)
            .Constant("LoginSuccess", BinderCommandEvent::LoginSuccess)
            .Constant("LoginFalier", BinderCommandEvent::LoginFalier)
            .Constant("MoneyChange", BinderCommandEvent::MoneyChange);
    });
}
