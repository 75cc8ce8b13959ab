#pragma once

#include "battle/flow/BattleCommand.h"

/// The base of the steps by which a mode's end sends the remaining enemies away.
class ClearFieldCommand : public BattleCommand {
protected:
    /// Waits half a real second, clears the field, and releases after half a second of game time.
    void ClearFieldSoon();
    /// Has the enemies teleport away.
    virtual void ClearField();
};

namespace Game::ExtensionGroups::BattleGroup::Command {

/// The first step of an up-shoot stage's end.
class BattleUpShotFinishCommand : public ClearFieldCommand {
public:
    void Execute() override;

private:
    /// Also of what else stands among the enemies.
    void ClearField() override;
};

} // namespace Game::ExtensionGroups::BattleGroup::Command

using Game::ExtensionGroups::BattleGroup::Command::BattleUpShotFinishCommand;
