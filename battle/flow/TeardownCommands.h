#pragma once

#include "battle/flow/BattleCommand.h"

struct StageData;

/// Forgets the run: its state and file, its revives, skills and coins.
class BattleClearInGameDataCommand : public InstantCommand {
    void Act() override;
};

/// Takes all that a battle has put into the scene or on the screen away.
class BattleFinishCommand : public InstantCommand {
    void Act() override;
};

/// Opens the home screen at the page from which the stage's mode is played.
class BattleEnterHomeOptionCommand : public InstantCommand {
    void Act() override;
    static void QueueChapterPanel(const StageData& played);
    void QueueTestDrivePanel();
};

class BattleUnloadAssetCommand : public InstantCommand {
    void Act() override;
};

/// Between two levels: removes the old one, but for the heroes, and for the map when the new one has the same.
class BattleClearAssetCommand : public InstantCommand {
    void Act() override;
};
