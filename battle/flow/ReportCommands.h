#pragma once

#include "battle/flow/BattleCommand.h"

// The commands that tell the server and analytics how a battle has ended. None waits for the answer, which is the
// scripts' to show.

/// Also every end of a talent chapter.
class BattleWinCommand : public InstantCommand {
    void Act() override;
};

class BattleFaileCommand : public InstantCommand {
    void Act() override;
};

/// Either end of an up-shoot stage. Analytics counts both as won.
class UpShootBattleWinCommand : public InstantCommand {
    void Act() override;
};
