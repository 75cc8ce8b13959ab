#pragma once

#include "battle/flow/ClearFieldCommands.h"

/// A mode of one level plays level 1 of its stage.
class TrialBattleSetStageLevelCommand : public InstantCommand {
    void Act() override;
};

/// The base of the last step into a trial or a defence, which ends in a skill choice.
class SkillSelectCommand : public BattleCommand {
protected:
    /// Pauses, and has the count-down shown.
    void Prepare();
    /// Releases. The panel's script gives the pause count back and starts the count-down.
    void SelectSkill();
};

/// Waits for each of its two tips to close.
class TrialBattleSkillSelectCommand : public SkillSelectCommand {
public:
    void Execute() override;
};

/// Holds the game while the tip that its signal names is shown.
class TrialBattleEndTipCommand : public BattleCommand {
public:
    void Execute() override;
};

class TrialBattleEnemyRecycleCommand : public ClearFieldCommand {
public:
    void Execute() override { ClearFieldSoon(); }
};
