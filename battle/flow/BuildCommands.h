#pragma once

#include "battle/flow/BattleCommand.h"

// The small steps by which a level is put up, in the order in which they run.

/// Covers the scene, and gives the cover a moment to be drawn.
class BattleSceneCloseCommand : public BattleCommand {
public:
    void Execute() override;
};

/// Counts the level up, and the player's progress with it.
class BattleEneterNextLevelCommand : public InstantCommand {
    void Act() override;
};

/// Reads the team of the stage's mode from the scripts.
class BattleGetTankTeamDataCommand : public InstantCommand {
    void Act() override;
};

/// Also opens the top bar, and waits for both.
class BattleCreateJoyStickCommand : public BattleCommand {
public:
    void Execute() override;

private:
    void OnJoystick(Engine::Transform* joystick);
};

/// Prepares the roguelike skills, and begins the run: its mark, its clock, its analytics and its music.
class BattleInitSkillCommand : public InstantCommand {
    void Act() override;
};

class BattleSceneOpenCommand : public InstantCommand {
    void Act() override;
};

class BattleSetHeroPositionCommand : public InstantCommand {
    void Act() override;
};

/// The tutorial shows the skill bar by itself, later.
class BattleShowGameSkillCommand : public InstantCommand {
    void Act() override;
};
