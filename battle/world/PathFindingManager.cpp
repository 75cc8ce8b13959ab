/*
 * Searches the map's grid for a path, cell by cell, and starts the separate `PathScanner`. A
 * search turns world positions into cells, moves them from `open` to `close` by their costs, then
 * follows the parents back from the end. The working lists are members that the next search
 * overwrites, and so is the path returned by reference: copy it to keep it.
 */
#include "battle/world/PathFindingManager.h"

#include "battle/state/BattleManager.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "battle/world/Quiltmap.h"
#include "engine/core/Assert.h"
#include "engine/paths/PathScanner.h"

using namespace Engine;
using namespace LumoFramework;

std::string Cell::ToString() const {
    return fmt::format("({0},{1})", Position.x, Position.y);
}

// The flag goes up even when no scanner is active. `ScanAfterPause` tests it, to skip a scan that
// has been done meanwhile.
void PathFindingManager::ScanGraphs() {
    if (PathScanner* scanner = PathScanner::Active())
        scanner->Scan();
    Battle().ScanAStarFinished = true;
}

void PathFindingManager::ScanAfterPause() {
    m_PutOffScan = BattleVisit::Bind([] {
        if (!Battle().ScanAStarFinished)
            ScanGraphs();
    });
    m_WasPaused = true;
}

// Needs two calls in a row without a pause: the first finds `m_WasPaused` true and clears it, the
// second runs the scan. The scan is taken out before it runs, so it runs once.
void PathFindingManager::Execute(float) {
    // What the pause's end sets up gets a frame to appear.
    if (m_PutOffScan && !std::exchange(m_WasPaused, GameLogic::Paused()) && !GameLogic::Paused())
        std::exchange(m_PutOffScan, nullptr)();
}

void PathFindingManager::Init() {
    aStarPath.clear();
    open.clear();
    close.clear();
    aroundCells.clear();
    startCell = endCell = cur = {};
}

const std::vector<Vec3>& PathFindingManager::FindPath(Vec3 start, Vec3 end, AStarPathType type, bool fly) {
    if (const Quiltmap* map = GameNode::QmCreator())
        return FindPath(map->GetCellPosition(start), map->GetCellPosition(end), type, fly);
    aStarPath.clear();
    return aStarPath;
}

// Both ends are in the path, which is empty when the end can't be reached. A blocked start can be
// left, but a blocked end can't be entered unless `fly` is set.
const std::vector<Vec3>& PathFindingManager::FindPath(Vec2Int start, Vec2Int end, AStarPathType type, bool fly) {
    aStarPath.clear();
    const Quiltmap* map = GameNode::QmCreator();
    if (!map)
        return aStarPath;

    const Vec2Int corner(map->PlayableRect().Min()), size(glm::ceil(map->PlayableRect().Size()));
    const auto discovered = [&](Vec2Int cell) {
        TARN_ASSERT(glm::clamp(cell, corner, corner + size - 1) == cell, cell.x, cell.y);
        // One column after another: with corner (-2, -3) and size (5, 7), cell (0, 1) is at 2 * 7
        // + 4 = 18.
        return m_Discovered[(cell.x - corner.x) * size.y + cell.y - corner.y];
    };
    m_Discovered.assign(size.x * size.y, false);
    // A start off the map has no place in the table.
    if (map->CheckInMap(start))
        discovered(start) = true;

    startCell = GetCell(start);
    endCell = GetCell(end);
    open.assign(1, startCell);
    close.clear();
    while (!open.empty()) {
        cur = TakeBestOpenCell();
        // Parents are indices into `close`, because pointers would break when it grows.
        const auto place = static_cast<int>(close.size());
        close.push_back(cur);
        if (cur == endCell) {
            for (int step = place; step != Cell::NoParent; step = close[step].Parent)
                aStarPath.push_back(map->GetWorldPosition(close[step].Position));
            std::ranges::reverse(aStarPath);
            break;
        }

        GetAroundCells(cur, type);
        // The shape is given up only when it yields no cell on the map; blocked cells still count.
        if (aroundCells.empty() && type != AStarPathType::All)
            GetAroundCells(cur, AStarPathType::All);
        if (aroundCells.empty())
            break;
        for (Cell& next : aroundCells) {
            if ((!next.Empty && !fly) || discovered(next.Position))
                continue;
            // Marked on entering `open`, so a cell is queued once and keeps its first cost and
            // parent.
            discovered(next.Position) = true;
            next.G_Cost = cur.G_Cost + GetDistanceCost(cur, next);
            next.H_Cost = GetDistanceCost(next, endCell);
            next.Parent = place;
            open.push_back(next);
        }
    }
    return aStarPath;
}

Cell PathFindingManager::TakeBestOpenCell() {
    auto best = open.begin();
    // A cell takes over when its H is lower and its F no higher; equals leave the earlier one.
    // `open` must not be empty.
    for (auto other = open.begin(); other != open.end(); ++other)
        if (other->F_Cost() <= best->F_Cost() && other->H_Cost < best->H_Cost)
            best = other;
    const Cell cell = *best;
    open.erase(best);
    return cell;
}

Cell PathFindingManager::GetCell(Vec2Int position) const {
    const Quiltmap* map = GameNode::QmCreator();
    return {.Position = position, .Empty = map && map->CheckPosEmpty(position)};
}

void PathFindingManager::GetAroundCells(const Cell& cell, AStarPathType type) {
    const Vec2Int centre = cell.Position; // `cell` may be one of `aroundCells`
    aroundCells.clear();
    const Quiltmap* map = GameNode::QmCreator();
    if (!map)
        return;
    for (int dx = -1; dx <= 1; ++dx) {
        for (int dy = -1; dy <= 1; ++dy) {
            const Vec2Int position = centre + Vec2Int(dx, dy);
            const bool isDiagonal = dx != 0 && dy != 0;
            // `CrossShape` drops the diagonals, `XShape` the straight neighbours, and `All` keeps
            // both.
            const bool isLeftOut = type == (isDiagonal ? AStarPathType::CrossShape : AStarPathType::XShape);
            if (position != centre && !isLeftOut && map->CheckInMap(position))
                aroundCells.push_back(GetCell(position));
        }
    }
}

// A diagonal step costs 2, as much as two straight ones. From (1, 1) to (4, 3) it is 3 + 2 = 5.
float PathFindingManager::GetDistanceCost(const Cell& a, const Cell& b) {
    return static_cast<float>(std::abs(a.Position.x - b.Position.x) + std::abs(a.Position.y - b.Position.y));
}
