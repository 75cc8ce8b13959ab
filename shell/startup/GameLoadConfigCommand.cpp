/*
 * Sets up the records the later start-up steps rely on, then waits for the config bundle. Execute
 * returns while the load is under way; the work goes on in OnBundleLoaded, which hands it to a
 * ConfigLoader. InitPlayerData and SetData can also be called on their own.
 */
#include "shell/startup/GameLoadConfigCommand.h"

#include "framework/commands/CommandChannel.h"
#include "framework/resources/ResourcesManager.h"
#include "shell/game/GameCommandEvent.h"
#include "shell/game/UserDeviceData.h"
#include "shell/session/PlayerData.h"
#include "tables/ConfigLoader.h"
#include "tables/ModelConst.h"

using namespace LumoFramework;

void GameLoadConfigCommand::Execute() {
    Retain();
    // The records don't depend on the bundle, so they are in place even when its load fails.
    InitPlayerData();
    m_ResMgr = m_ControllerCenter.FindModule<ResourcesManager>();
    CommandChannel::GetInstance().PostEventCommand(GameCommandEvent::GameLoadingEvent, 0.5f);
    m_ResMgr->LoadAssetBundleAsync(ConfigLoader::BundleName, /*bResident=*/true,
                                   {this, &GameLoadConfigCommand::OnBundleLoaded});
}

void GameLoadConfigCommand::InitPlayerData() {
    m_ModelCenter.DataMgr().SetBusinessData<UserDeviceData>(ModelConst::USER_DEVICE_DATA);
    m_ModelCenter.DataMgr().SetBusinessData<PlayerData>(ModelConst::PLAYER_DATA);
}

void GameLoadConfigCommand::SetData(std::string_view viewConst) {
    ConfigLoader(m_ModelCenter.TableMgr(), m_ModelCenter.DataMgr()).SetData(viewConst);
}

void GameLoadConfigCommand::OnBundleLoaded() {
    ConfigLoader loader(m_ModelCenter.TableMgr(), m_ModelCenter.DataMgr());
    // Logged by the engine, so that the end of the start-up is told even while the application's logging is off.
    if (Engine::Log::Guard([&] { loader.Load(*m_ResMgr); }))
        Release();
}
