/*
 * Turns an area of the world into a `NodeGrid` and answers questions about places through it.
 * `Scan` tests a box of room at each node against the obstacle layers, opens the free nodes and
 * prepares the tables. Later questions use the corner and node size kept by that scan, so that
 * changed settings can't shift points onto wrong nodes. `NodeAt` leads from the world to the grid
 * and `CenterOf` back.
 */
#include "engine/paths/GridGraph.h"

#include "engine/core/Describe.h"
#include "engine/paths/Ground.h"
#include "engine/physics/Physics.h"

#include <fmt/core.h>

#include <algorithm>

namespace Engine {

namespace {

bool IsNaN(Vec3 point) {
    return glm::any(glm::isnan(point));
}

} // namespace

void GridGraph::Describe(TypeBuilder<GridGraph>& type) {
    type.Field("Name", &GridGraph::Name)
        .Field("Center", &GridGraph::Center)
        .Field("ErodeIterations", &GridGraph::ErodeIterations)
        .Field("Obstacles", &GridGraph::Obstacles)
        .Field("AgentRadius", &GridGraph::AgentRadius)
        .Field("AgentHeight", &GridGraph::AgentHeight)
        .Field("Width", &GridGraph::m_Width)
        .Field("Depth", &GridGraph::m_Depth)
        .Field("NodeSize", &GridGraph::m_NodeSize);
}

void GridGraph::SetDimensions(int widthNodes, int depthNodes, float nodeSize) {
    m_Width = widthNodes;
    m_Depth = depthNodes;
    m_NodeSize = nodeSize;
}

bool GridGraph::IsAmong(std::span<const std::string> graphNames) const {
    return graphNames.empty() || std::ranges::find(graphNames, Name) != graphNames.end();
}

void GridGraph::Scan() {
    const LayerMask obstacles = Layers::MaskOf(Obstacles);
    // Kept in a local until the checks have passed, so that a throw leaves the last scan whole.
    // Ten nodes of size 1 round x = 0 start at x = -5.
    const Vec3 corner = Center - Vec3(m_Width, 0, m_Depth) * (m_NodeSize / 2);
    if (std::min(m_Width, m_Depth) < 0 || std::max(m_Width, m_Depth) > NodeGrid::MaxSide || !(m_NodeSize > 0) ||
        !std::isfinite(glm::length(corner)))
        throw std::invalid_argument(
            fmt::format("The graph \"{0}\" can't have {1} by {2} nodes of size {3} round ({4}, {5}, {6})", Name,
                        m_Width, m_Depth, m_NodeSize, Center.x, Center.y, Center.z));

    m_ScannedSize = m_NodeSize;
    m_Corner = corner;
    m_Nodes.Reset(m_Width, m_Depth);

    // A hair smaller than the node, so that what only borders on it doesn't close it.
    const float reach = m_NodeSize * 0.495f + AgentRadius;
    Convex room = Convex::Box({}, {reach, AgentHeight * 0.495f, reach});
    for (Node node{0, 0}; node.y < m_Depth; ++node.y) {
        for (node.x = 0; node.x < m_Width; ++node.x) {
            room.Center = CenterOf(node) + AxisUp * (AgentHeight / 2);
            if (!Physics::OverlapsAny(room, obstacles))
                m_Nodes.Open(node);
        }
    }
    // Each round closes one more ring, so more rounds than the width change nothing.
    for (int i = 0; i < std::min(ErodeIterations, m_Width); ++i) // by then all is closed
        m_Nodes.Erode();
    m_Nodes.Prepare();
}

// A negative distance or one that is not a number fails the comparison and gives -1, which is
// outside the grid. Large ones are capped before the cast, which would be undefined beyond the
// range of int; `MaxSide` itself is already past the last node. With nodes of size 2, a distance
// of 5 gives node 2.
GridGraph::Node GridGraph::NodeAt(Vec3 point) const {
    const auto along = [this](float distance) {
        const float nodes = distance / m_ScannedSize;
        return nodes >= 0 ? static_cast<int>(std::min<float>(nodes, NodeGrid::MaxSide)) : -1;
    };
    return {along(point.x - m_Corner.x), along(point.z - m_Corner.z)};
}

// Needs a grid with at least one node, else the upper bound would be below the lower; the callers
// ask `HasOpenNodes` first.
GridGraph::Node GridGraph::NodeInGrid(Vec3 point) const {
    return glm::clamp(NodeAt(point), Node(0), Node(m_Nodes.Width(), m_Nodes.Depth()) - 1);
}

Vec3 GridGraph::CenterOf(Node node) const {
    return m_Corner + Vec3(node.x + 0.5f, 0, node.y + 0.5f) * m_ScannedSize;
}

Vec3 GridGraph::ClampInto(Node node, Vec3 point) const {
    if (NodeAt(point) == node)
        return {point.x, m_Corner.y, point.z};
    // A little short of the node's sides, so that rounding can't put the answer on its neighbour.
    const Vec3 center = CenterOf(node), reach = Vec3(0.499f, 0, 0.499f) * m_ScannedSize;
    // The reach has no height, so this also sets the point to the graph's height.
    return glm::clamp(point, center - reach, center + reach);
}

std::optional<Vec3> GridGraph::NearestPoint(Vec3 point) const {
    if (!m_Nodes.HasOpenNodes() || IsNaN(point))
        return {};
    return ClampInto(m_Nodes.NearestOpen(NodeInGrid(point)), point);
}

bool GridGraph::IsClear(Vec3 from, Vec3 to) const {
    // The walkable tests come first because the grid's own `IsClear` asserts that both nodes lie
    // inside it.
    return IsWalkable(from) && IsWalkable(to) && m_Nodes.IsClear(NodeAt(from), NodeAt(to));
}

Vec3 GridGraph::Constrain(Vec3 from, Vec3 to, Vec3 goal) const {
    if (IsWalkable(to))
        return to;
    // A path is clear between node centres; beside them a step can catch on a closed node's corner, and stopping there
    // would be for good. So it goes round, by a neighbour that lies towards the goal.
    const Node here = NodeAt(from), away = NodeAt(goal) - here;
    // An axis on which the goal is no further away gives a zero step, which the loop skips.
    const Node alongX(glm::sign(away.x), 0), alongY(0, glm::sign(away.y));
    const bool xFirst = std::abs(away.x) > std::abs(away.y);
    for (const Node& step : {xFirst ? alongX : alongY, xFirst ? alongY : alongX}) {
        if (step == Node(0) || !m_Nodes.IsOpen(here) || !m_Nodes.IsOpen(here + step))
            continue;
        const Vec3 way = OnGround(CenterOf(here + step) - from);
        // Keeps the step's ground length but ends at the neighbour's centre at the latest: a step
        // of 0.2 towards a centre 1 away goes a fifth of the way.
        to = from + way * std::min(GroundDistance(from, to) / glm::length(way), 1.0f);
        break;
    }
    // Clamps whatever is still off the walkable nodes, and keeps the height that the step asked
    // for.
    return OnGround(NearestPoint(to).value_or(to)) + AxisUp * to.y;
}

void GridGraph::FindPath(Vec3 from, Vec3 to, std::vector<Vec3>& path) {
    path.clear();
    if (!m_Nodes.HasOpenNodes() || IsNaN(from) || IsNaN(to))
        return;
    const Node start = m_Nodes.NearestOpen(NodeInGrid(from));
    // The end is sought in the start's area, since `FindWay` requires that a way exists.
    const Node end = m_Nodes.NearestInArea(NodeInGrid(to), m_Nodes.AreaOf(start));
    m_Nodes.FindWay(start, end, m_Way);
    for (const Node& corner : m_Way)
        path.push_back(CenterOf(corner));
    // `FindWay` gives at least two corners, even when start and end are one node, so both ends
    // have their own entry to replace.
    path.front() = ClampInto(start, from);
    path.back() = ClampInto(end, to);
}

} // namespace Engine
