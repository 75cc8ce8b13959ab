#pragma once

#include "battle/flow/BattleCommand.h"

/// Lines the gate's NPCs up before the door of a camp, a level without a fight. In a finished level, where a resumed
/// run goes on, it brings back those who still waited there. It doesn't wait for them.
class BattleCreateNpcCommand : public InstantCommand {
    void Act() override;
    void MakeNPC(bool isCamp);
    std::vector<int> OfferedNpcs() const;
    bool IsOffered(int npcId) const;
};
