#pragma once

#include "shell/game/MvcCommand.h"

/// Gives back one count of the pause, and a frame later fits the walkable graphs to the map and scans them. While the
/// game is still paused the scan is put off until it goes on.
class BattleScanAStarPath : public MvcCommand {
public:
    void Execute() override;

private:
    void SetUpGraphs();
};
