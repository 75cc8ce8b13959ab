#pragma once

#include "framework/mvc/BaseDataManager.h"
#include "framework/mvc/BaseModelCenter.h"

class TableConfigManager;

/// Holds the config look-ups, the player, the device and the settings under their `ModelConst` ids.
class DataManager : public LumoFramework::BaseDataManager {
public:
    static void Describe(Engine::TypeBuilder<DataManager>& type);
    using BaseDataManager::BaseDataManager;
};

/// The game's model centre. It also makes the signals that are listened to but never mapped, so that all who ask for
/// one meet the same object.
class ModelCenter : public LumoFramework::BaseModelCenter {
public:
    static void Describe(Engine::TypeBuilder<ModelCenter>& type);

    explicit ModelCenter(LumoFramework::BaseCommandChannel& channel);

    TableConfigManager& TableMgr() const { return *m_TableManager; }

private:
    std::shared_ptr<TableConfigManager> m_TableManager;
};
