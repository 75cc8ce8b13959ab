/*
 * Works in two steps within one battle visit: `Execute` gives back the pause count and books a
 * timer, and `SetUpGraphs` then resizes each grid of the active scanner and picks how to scan. The
 * command stays unreleased between the two, so whoever waits for it goes on only after the scan
 * has been asked for.
 */
#include "battle/world/BattleScanAStarPath.h"

#include "battle/world/BattleVisit.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "battle/world/PathFindingManager.h"
#include "battle/world/Quiltmap.h"
#include "engine/core/Time.h"
#include "engine/paths/PathScanner.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr int NodesPerUnit = 5;
constexpr float NodeSize = 0.2f;
constexpr int Erosion = 2;

void Fit(GridGraph& graph, const Rect& area) {
    graph.Center = {area.x + area.width * 0.5f, 0, (area.y + area.height * 0.5f) * GameLogic::Hight_Fix};
    graph.ErodeIterations = Erosion;
    // Nodes times their size give the units covered: a width of 12 makes 60 nodes of 0.2.
    graph.SetDimensions(static_cast<int>(area.width) * NodesPerUnit,
                        static_cast<int>(area.height * GameLogic::Hight_Fix * NodesPerUnit), NodeSize);
}

} // namespace

void BattleScanAStarPath::Execute() {
    LoggerHelper::Log("cmd:BattleScanAStarPath start");
    GameLogic::SetPause(false);
    // A timer of no length would never fire.
    const float oneFrame = std::max(Time::UnscaledDeltaTime(), 0.001f);
    BattleVisit::Delay(oneFrame, Owning(&BattleScanAStarPath::SetUpGraphs));
}

void BattleScanAStarPath::SetUpGraphs() {
    const Quiltmap* map = GameNode::QmCreator();
    if (PathScanner* scanner = PathScanner::Active())
        for (GridGraph& graph : scanner->Graphs())
            Fit(graph, map ? map->PlayableRect() : Quiltmap::DefaultRect);

    // Asked again here, since other holders may still keep the game paused after `Execute` gave
    // back its count.
    if (GameLogic::Paused())
        InjectorFactory::Get<PathFindingManager>().ScanAfterPause();
    else
        PathFindingManager::ScanGraphs();
    Release();
}
