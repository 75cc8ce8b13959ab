#pragma once

#include "shell/game/MvcCommand.h"

namespace Engine {
class TileMapGenerator;
}

/// Builds the map of the run's current level, or keeps it when the last level had the same, and sets its start, door
/// and bounds. When the run doesn't allow that, it fails, and the player is taken home.
class BattleCreateMapCommand : public MvcCommand {
public:
    void Execute() override;

private:
    void BlueprintMapReady(Engine::TileMapGenerator& builder);
    void MapReady(Engine::TileMapGenerator& builder);
    void MakaData();
};
