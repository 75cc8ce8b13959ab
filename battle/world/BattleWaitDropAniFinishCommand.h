#pragma once

#include "shell/game/MvcCommand.h"

/// Calls the pickups in, and waits for the first to arrive. In the tutorial it also points to the exit.
class BattleWaitDropAniFinishCommand : public MvcCommand {
public:
    void Execute() override;

private:
    void ReleaseCommand();

    /// What is still to end: `Execute`, and the collection.
    int AllFinishCount = 0;
};
