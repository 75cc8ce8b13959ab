#pragma once

#include "battle/flow/BattleCommand.h"

/// Lines the gate's NPCs up before the door of a level without a fight. It doesn't wait for them.
class BattleCreateNpcCommand : public InstantCommand {
    void Act() override;
    void MakeNPC();
    bool IsOffered(int npcId) const;
};
