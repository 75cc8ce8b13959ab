#pragma once

#include "shell/game/MvcCommand.h"

namespace LumoFramework {
class ResourcesManager;
}

/// The first start-up step: registers the empty device and player records and the look-ups of the config tables. When
/// the tables can't be loaded the cause is logged and the start-up ends here, since everything after it needs them.
class GameLoadConfigCommand : public MvcCommand {
public:
    void Execute() override;
    /// Replaces the device record and the player record by fresh ones.
    void InitPlayerData();
    /// Registers or fills the look-up of one table asset from the master table; see `ConfigLoader::SetData`.
    void SetData(std::string_view viewConst);

private:
    void OnBundleLoaded();

    LumoFramework::ResourcesManager* m_ResMgr = nullptr;
};
