#pragma once

#include "battle/modes/TrialCommands.h"

/// The open-box copy uses it too.
class DefenseBattleSetStageLevelCommand : public TrialBattleSetStageLevelCommand {};

/// Shows its two tips by the clock, whether they close or not.
class DefenseBattleSkillSelectCommand : public SkillSelectCommand {
public:
    void Execute() override;
};

/// Stops the wave clock and the count-down.
class DefenseBattleStopTimeommand : public InstantCommand {
    void Act() override;
};

/// Says that the battle is over, won or lost, and clears the field.
class DefenseBattleFinishedCommand : public ClearFieldCommand {
public:
    void Execute() override;
};
