// The search is A* over jump points: in the open, a shortest way only needs to turn where it has just passed the corner
// of an obstacle, and `Prepare` measures how far each node is from the next such place in each direction.

#include "engine/paths/NodeGrid.h"

#include "engine/core/Assert.h"

#include <glm/common.hpp>

#include <algorithm>
#include <limits>
#include <numbers>

namespace Engine {

namespace {

using Node = NodeGrid::Node;

/// Round the compass; the odd ones are diagonal.
constexpr Node Directions[8] = {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}};

// The mask wraps both ways: one eighth back from 0 is 7.
constexpr int Turned(int direction, int eighths) {
    return (direction + eighths) & 7;
}

constexpr bool IsDiagonal(int direction) {
    return direction & 1;
}

int SquaredLength(Node v) {
    return v.x * v.x + v.y * v.y;
}

/// The length of the shortest way where nothing is closed.
float FreeWayLength(Node v) {
    const Node size = glm::abs(v);
    // Diagonal steps cover the shorter side and straight ones the rest: (3, 1) costs about 3.41.
    return std::max(size.x, size.y) + (std::numbers::sqrt2_v<float> - 1) * std::min(size.x, size.y);
}

/// The steps along `direction` to the goal or, diagonally, to its row or column; 0 or less when that leads elsewhere.
int StepsTowards(Node toGoal, int direction) {
    // The products are positive where the goal lies ahead. For a goal at (5, 3), direction 1 gives
    // 3, which reaches its row; direction 0 gives 0, since the goal is not on that line.
    const Node step = Directions[direction], along = toGoal * step;
    if (IsDiagonal(direction))
        return std::min(along.x, along.y);
    return toGoal == step * (along.x + along.y) ? along.x + along.y : 0;
}

} // namespace

int NodeGrid::Offset(int direction) const {
    return Directions[direction].y * Stride() + Directions[direction].x;
}

void NodeGrid::Reset(int width, int depth) {
    TARN_ASSERT(std::max(width, depth) <= MaxSide, width, depth);
    m_Width = width;
    m_Depth = depth;
    m_AreaCount = 0;
    // Two more rows and columns than the grid has, for the closed rim.
    const auto count = static_cast<std::size_t>(Stride() * (depth + 2));
    m_Open.assign(count, false);
    m_Areas.assign(count, 0);
    m_Nearest.assign(count, 0);
    m_Jumps.assign(count, {});
    m_Visits.assign(count, {});
    // Searches count from 1, so the cleared visits belong to none.
    m_Search = 0;
}

void NodeGrid::Open(Node node) {
    TARN_ASSERT(Contains(node), node.x, node.y);
    TARN_ASSERT(m_AreaCount == 0); // or the tables wouldn't know of it
    m_Open[Index(node)] = true;
}

void NodeGrid::Erode() {
    TARN_ASSERT(m_AreaCount == 0);
    // Read from a copy, else a node closed in this round would close its neighbours in the same
    // round. Rim nodes are never open, so the first test also keeps the neighbour reads within the
    // array.
    const std::vector<std::uint8_t> was = m_Open;
    for (std::size_t i = 0; i < was.size(); ++i)
        m_Open[i] = was[i] && was[i - 1] && was[i + 1] && was[i - Stride()] && was[i + Stride()];
}

void NodeGrid::Prepare() {
    // Once an area is counted, `Open` and `Erode` assert until the next `Reset`.
    NumberAreas();
    FindNearestOpen();
    for (const int direction : {0, 2, 4, 6, 1, 3, 5, 7}) // the diagonal ones need the straight ones
        MeasureJumps(direction);
}

void NodeGrid::NumberAreas() {
    std::vector<int> pending;
    const auto claim = [&](int index) {
        if (!m_Open[index] || m_Areas[index] != 0)
            return;
        // Numbered when it is queued, not when it is taken out, so that no node is queued twice.
        m_Areas[index] = m_AreaCount;
        pending.push_back(index);
    };
    for (int seed = 0; seed < std::ssize(m_Open); ++seed) {
        if (!m_Open[seed] || m_Areas[seed] != 0)
            continue;
        ++m_AreaCount;
        for (claim(seed); !pending.empty();) {
            const int index = pending.back();
            pending.pop_back();
            // The straight neighbours are enough: a diagonal step needs both nodes beside it open,
            // and these join its ends anyway.
            for (const int offset : {1, -1, Stride(), -Stride()})
                claim(index + offset);
        }
    }
}

void NodeGrid::FindNearestOpen() {
    // First the row of the nearest open node within each column, then the best of the columns round about.
    constexpr int Nowhere = 4 * MaxSide;
    std::vector<int> rows(m_Open.size());
    for (int x = 0; x < m_Width; ++x) {
        // Columns without an open node get a row further off than the grid can reach, so a real
        // open node wins; the distance still fits an int when squared.
        for (int y = 0, last = -Nowhere; y < m_Depth; ++y)
            rows[Index({x, y})] = last = m_Open[Index({x, y})] ? y : last;
        // The second pass comes from the other end and keeps the closer row. With rows 1 and 6
        // open, row 3 keeps 1, which is 2 away against 3.
        for (int y = m_Depth - 1, last = Nowhere; y >= 0; --y) {
            int& row = rows[Index({x, y})];
            last = row == y ? y : last;
            row = last - y < y - row ? last : row;
        }
    }
    for (Node node{0, 0}; node.y < m_Depth; ++node.y) {
        for (node.x = 0; node.x < m_Width; ++node.x) {
            int best = std::numeric_limits<int>::max();
            // Columns at this distance or beyond can't beat the best once the distance squared has
            // reached it.
            for (int away = 0; away < m_Width && away * away < best; ++away) {
                for (const int x : {node.x - away, node.x + away}) {
                    if (x < 0 || x >= m_Width)
                        continue;
                    const Node open{x, rows[Index({x, node.y})]};
                    if (const int squared = SquaredLength(open - node); squared < best)
                        best = squared, m_Nearest[Index(node)] = Index(open);
                }
            }
        }
    }
}

void NodeGrid::MeasureJumps(int direction) {
    const int ahead = Offset(direction), side = Offset(Turned(direction, 2));
    const int left = Turned(direction, 1), right = Turned(direction, -1);
    const int count = static_cast<int>(m_Open.size());
    for (int n = 0; n < count; ++n) {
        const int index = ahead > 0 ? count - 1 - n : n, next = index + ahead; // so that `next` is measured already
        if (!m_Open[index] || !m_Open[next])
            continue;
        // The jump stays 0, as `Reset` left it: a diagonal step must not cut past a closed node.
        if (IsDiagonal(direction) && !(m_Open[index + Offset(left)] && m_Open[index + Offset(right)]))
            continue;
        // Straight on, a turn is possible at `next` when the node beside it is open but the one
        // beside this node is closed. Diagonally, it is where a straight run leads to such a
        // place.
        const bool mayTurn = IsDiagonal(direction) ? m_Jumps[next][left] > 0 || m_Jumps[next][right] > 0
                                                   : (m_Open[next + side] && !m_Open[index + side]) ||
                                                         (m_Open[next - side] && !m_Open[index - side]);
        const int further = m_Jumps[next][direction];
        // A positive count grows back from a turning place, a negative one from an obstacle. Four
        // open nodes before a wall, with no turn, hold -3, -2, -1 and 0.
        m_Jumps[index][direction] = static_cast<std::int16_t>(mayTurn ? 1 : further > 0 ? further + 1 : further - 1);
    }
}

Node NodeGrid::NearestOpen(Node node) const {
    TARN_ASSERT(HasOpenNodes() && Contains(node), node.x, node.y);
    return NodeAt(m_Nearest[Index(node)]);
}

Node NodeGrid::NearestInArea(Node node, int area) const {
    TARN_ASSERT(area > 0 && area <= m_AreaCount, area, m_AreaCount);
    Node nearest = NearestOpen(node);
    // Only when the nearest open node is in another area does the scan of the whole grid below
    // run.
    if (AreaOf(nearest) == area)
        return nearest;
    int best = std::numeric_limits<int>::max();
    for (Node other{0, 0}; other.y < m_Depth; ++other.y)
        for (other.x = 0; other.x < m_Width; ++other.x)
            if (m_Areas[Index(other)] == area && SquaredLength(other - node) < best)
                best = SquaredLength(other - node), nearest = other;
    return nearest;
}

// Walks through the nodes that the line crosses, in whole numbers. From (0, 0) to (3, 1) it passes
// (1, 0), then goes through a corner by way of (1, 1) to (2, 1) and (3, 1).
bool NodeGrid::IsClear(Node from, Node to) const {
    TARN_ASSERT(Contains(from) && Contains(to), from.x, from.y, to.x, to.y);
    const Node size = glm::abs(to - from);
    const int stepX = to.x > from.x ? 1 : -1, stepY = to.y > from.y ? Stride() : -Stride();
    const int last = Index(to);
    // `lead` tells through which side the line leaves a node: above 0 along x, at 0 through the corner.
    for (int index = Index(from), lead = size.x - size.y; m_Open[index];) {
        if (index == last)
            return true;
        // At a corner the line touches the nodes on both sides. This one is tested here, the other
        // when the walk steps onto it.
        if (lead == 0 && !m_Open[index + stepX])
            return false;
        if (lead > 0)
            index += stepX, lead -= 2 * size.y;
        else
            index += stepY, lead += 2 * size.x;
    }
    return false;
}

void NodeGrid::FindWay(Node from, Node to, std::vector<Node>& corners) {
    TARN_ASSERT(IsOpen(from) && AreaOf(from) == AreaOf(to), from.x, from.y, to.x, to.y);
    if (IsClear(from, to)) {
        corners.assign({from, to});
        return;
    }
    Search(from, to);
    corners.clear();
    // Index 0 is a rim node, so as a parent it can mark the start.
    for (int index = Index(to); index != 0; index = m_Visits[index].Parent)
        corners.push_back(NodeAt(index));
    std::ranges::reverse(corners);
    TARN_ASSERT(corners.front() == from, from.x, from.y, to.x, to.y); // else the search didn't get there
    PullTaut(corners);
}

void NodeGrid::Search(Node from, Node to) {
    // The new number makes all visits of earlier searches stale without clearing them.
    m_Visits[Index(from)] = {++m_Search, 0, 0, -1};
    m_Candidates.assign({{0, 0, Index(from)}});
    while (!m_Candidates.empty()) {
        std::pop_heap(m_Candidates.begin(), m_Candidates.end());
        const Candidate best = m_Candidates.back();
        m_Candidates.pop_back();
        // The search ends when the goal is taken out as the best candidate, not when it is first
        // reached, since a shorter way may still be waiting.
        if (best.Index == Index(to))
            return;
        if (best.Cost == m_Visits[best.Index].Cost) // else a shorter way there was found since
            Expand(best.Index, to);
    }
}

void NodeGrid::Expand(int index, Node goal) {
    const Visit here = m_Visits[index];
    const Node toGoal = goal - NodeAt(index);
    // The start looks all round; its first and last turn are the same direction, and the cost test
    // drops the repeat. After a diagonal arrival only straight on and an eighth to each side
    // matter, after a straight one up to a quarter.
    const int spread = here.Arrival < 0 ? 4 : IsDiagonal(here.Arrival) ? 1 : 2;
    for (int turn = -spread; turn <= spread; ++turn) {
        const int direction = Turned(here.Arrival, turn);
        const int jump = m_Jumps[index][direction], towardsGoal = StepsTowards(toGoal, direction);
        // The goal need not be a turning place, so a jump that would pass it, or its row or
        // column, stops there. With a jump of -6 and the goal 4 steps ahead, it takes 4; without
        // the goal, a jump of -6 leads nowhere.
        const int steps = towardsGoal > 0 && towardsGoal <= std::abs(jump) ? towardsGoal : jump;
        if (steps <= 0)
            continue;

        const Node stride = Directions[direction] * steps;
        const int next = index + Offset(direction) * steps;
        const float cost = here.Cost + FreeWayLength(stride);
        Visit& visit = m_Visits[next];
        // The margin keeps rounding from reopening a node for a way of the same length.
        if (visit.Search == m_Search && visit.Cost <= cost + 1e-3f)
            continue;
        visit = {m_Search, cost, index, direction};
        // The free length is never more than what really remains, so the estimate can't hide a
        // shorter way.
        m_Candidates.push_back({cost + FreeWayLength(toGoal - stride), cost, next});
        std::push_heap(m_Candidates.begin(), m_Candidates.end());
    }
}

// Drops a corner when the last kept one has a clear line to the corner after it. Each kept corner
// therefore sees the next, and both ends stay. Writing never overtakes reading, so it works in
// place.
void NodeGrid::PullTaut(std::vector<Node>& corners) const {
    std::size_t kept = 1;
    for (std::size_t i = 1; i < corners.size(); ++i)
        if (i + 1 == corners.size() || !IsClear(corners[kept - 1], corners[i + 1]))
            corners[kept++] = corners[i];
    corners.resize(kept);
}

} // namespace Engine
