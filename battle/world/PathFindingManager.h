#pragma once

#include "battle/world/Vec2Int.h"
#include "engine/core/Callback.h"
#include "framework/core/IModule.h"

/// Which neighbours a step may go to.
enum class AStarPathType { All, CrossShape, XShape };

/// A cell as one search sees it.
struct Cell {
    static constexpr int NoParent = -1;

    float F_Cost() const { return G_Cost + H_Cost; }
    /// "(x,y)".
    std::string ToString() const;
    friend bool operator==(const Cell& a, const Cell& b) { return a.Position == b.Position; }

    Vec2Int Position;
    bool Empty = false;
    /// Cells from the start, and at least to the goal.
    float G_Cost = 0;
    float H_Cost = 0;
    /// The place in `PathFindingManager::close` of the cell that it was reached from.
    int Parent = NoParent;
};

/// The module that searches ways over the cells of the level's map. It leans towards the goal and never revises a
/// cell, so a way needn't be the shortest.
class PathFindingManager : public LumoFramework::IModule {
public:
    /// Scans the walkable graphs as they are sized, and sets `BattleManager::ScanAStarFinished`.
    static void ScanGraphs();
    /// Has them scanned a frame after the pause ends, unless that is done by then or the battle was left.
    void ScanAfterPause();

    void Init() override;
    void Execute(float deltaTime) override;

    /// The centres of the cells from start to end, both included; empty when there is no way, or no map. With `fly`
    /// occupied cells are no obstacle. The answer is `aStarPath`, which the next search overwrites.
    const std::vector<Engine::Vec3>& FindPath(Engine::Vec3 start, Engine::Vec3 end, AStarPathType type, bool fly);
    const std::vector<Engine::Vec3>& FindPath(Vec2Int start, Vec2Int end, AStarPathType type, bool fly);

    Cell GetCell(Vec2Int position) const;
    /// Fills `aroundCells` with the neighbours inside the playable area.
    void GetAroundCells(const Cell& cell, AStarPathType type);
    /// A diagonal step costs 2.
    static float GetDistanceCost(const Cell& a, const Cell& b);

    // The state of the last search.
    std::vector<Engine::Vec3> aStarPath;
    std::vector<Cell> open;
    std::vector<Cell> close;
    std::vector<Cell> aroundCells;
    Cell startCell;
    Cell endCell;
    Cell cur;

private:
    Cell TakeBestOpenCell();

    /// For each playable cell: whether it is in `open` or `close`.
    std::vector<bool> m_Discovered;
    Engine::Action m_PutOffScan;
    /// In the frame before.
    bool m_WasPaused = false;
};
