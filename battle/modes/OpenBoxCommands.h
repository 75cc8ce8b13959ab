#pragma once

#include "battle/flow/ClearFieldCommands.h"
#include "battle/modes/OpenBoxCopyManager.h"

/// Limits the team to its main tank. Without the mode's table row the copy isn't entered, and its run is forgotten.
class OpenBoxCopyPrepareCommand : public BattleCommand {
public:
    void Execute() override;
};

/// Places the batch that the module's stage calls for; the first one begins the round.
class OpenBoxCopyCreateEnemyCommand : public InstantCommand {
    void Act() override;
    void PlaceBatch(int boxId, int number);
    void PlaceBox(OpenBoxCopyManager::Placement box);

    OpenBoxCopyManager& m_Manager = LumoFramework::InjectorFactory::Get<OpenBoxCopyManager>();
};

/// Holds the game for the mode's tip, then starts the count-down.
class OpenBoxCopyEnterCommand : public BattleCommand {
public:
    void Execute() override;
};

/// The first step of the win.
class OpenBoxCopyFinishCommand : public ClearFieldCommand {
public:
    void Execute() override;

private:
    void ClearField() override;
};

class OpenBoxCopyClearInGameDataCommand : public BattleCommand {
public:
    void Execute() override;
};
