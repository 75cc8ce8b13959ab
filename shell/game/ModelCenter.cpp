/*
 * Sets up the model side: the constructor gives the base a DataManager on the same channel, makes
 * the config tables' manager, and then creates the signals that have no mapping.
 */
#include "shell/game/ModelCenter.h"

#include "engine/core/Describe.h"
#include "framework/core/InjectorFactory.h"
#include "framework/signals/ContextSignals.h"
#include "shell/game/IGameRooms.h"
#include "shell/game/ShellSignals.h"
#include "tables/TableConfigManager.h"

using namespace LumoFramework;

void DataManager::Describe(Engine::TypeBuilder<DataManager>& type) {
    type.Base<BaseDataManager>();
}

void ModelCenter::Describe(Engine::TypeBuilder<ModelCenter>& type) {
    type.Base<BaseModelCenter>().Property("TableMgr", &ModelCenter::TableMgr);
}

ModelCenter::ModelCenter(BaseCommandChannel& channel)
    : BaseModelCenter(channel, std::make_shared<DataManager>(channel)),
      m_TableManager(std::make_shared<TableConfigManager>()) {
    InjectorFactory::ToSingleton<GameLogEventSignal>();
    InjectorFactory::ToSingleton<HookRefreshSceneSignal>();
    // Optional: without rooms only the two signals above are made here.
    if (auto* rooms = InjectorFactory::Find<IGameRooms>())
        rooms->CreateSignals();
}
