#pragma once

#include "battle/flow/BattleCommand.h"

/// Marks the level as finished and, unless an NPC will wait there, has its door open.
class BattleClearEnemyCommand : public BattleCommand {
public:
    void Execute() override;

private:
    void OpenDoorSoon();
    void GuideTutorial();
};

/// Gives the level's experience, brings the gate's NPCs out, and decides what follows the level.
class BattleAddExpCommand : public BattleCommand {
public:
    void Execute() override;

private:
    void AddExperience();
    void MakeNPC();
    void SetNextStep(const StageData& stage);
};
