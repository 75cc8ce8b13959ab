#pragma once

#include "battle/flow/BattleCommand.h"

struct StageData;

/// Marks the level as finished and, unless an NPC will wait there, has its door open.
class BattleClearEnemyCommand : public InstantCommand {
    void Act() override;
    void OpenDoorSoon();
    void GuideTutorial();
};

/// Gives the level's experience, brings the gate's NPCs out, and decides what follows the level.
class BattleAddExpCommand : public BattleCommand {
public:
    void Execute() override;

private:
    /// The last level and a special one are left without a door. They wait until no dialog is open, and the answer to
    /// a revive that is on offer has come.
    bool LeadsOnByItself() const;
    void AddExperience();
    void MakeNPC();
    void SetNextStep(const StageData& stage);
};
