#pragma once

#include "engine/core/Type.h"
#include "engine/paths/NodeGrid.h"

namespace Engine {

/// The walkable ground for one kind of traveller: a level grid of square nodes round a centre. The settings take effect
/// at the next scan; until the first, nothing is walkable.
class GridGraph {
public:
    using Node = NodeGrid::Node;

    /// Stored fields: the public ones, and "Width", "Depth" and "NodeSize".
    static void Describe(TypeBuilder<GridGraph>& type);

    std::string Name;
    Vec3 Center;
    /// How many nodes are closed all round the obstacles and along the border.
    int ErodeIterations = 0;
    /// The names of the layers whose colliders close a node.
    std::vector<std::string> Obstacles;
    /// The room that must be free round a node and above it, before erosion.
    float AgentRadius = 0;
    float AgentHeight = 2;

    void SetDimensions(int widthNodes, int depthNodes, float nodeSize);
    /// No names stand for all graphs.
    bool IsAmong(std::span<const std::string> graphNames) const;

    /// Throws `std::invalid_argument` for an unknown layer or an impossible place or size, and then stays as it was.
    void Scan();

    const NodeGrid& Nodes() const { return m_Nodes; }
    /// May lie outside the grid.
    Node NodeAt(Vec3 point) const;
    Vec3 CenterOf(Node node) const;
    bool IsWalkable(Vec3 point) const { return m_Nodes.IsOpen(NodeAt(point)); }
    /// The nearest point of the nearest walkable node, at the graph's height; none when nothing is walkable, or the
    /// point is not a number.
    std::optional<Vec3> NearestPoint(Vec3 point) const;
    /// Whether the line between the centres of the two points' nodes is walkable.
    bool IsClear(Vec3 from, Vec3 to) const;
    /// Where a step from `from` to `to`, on the way to `goal`, ends when it must stay on walkable nodes.
    Vec3 Constrain(Vec3 from, Vec3 to, Vec3 goal) const;

    /// Replaces `path` by the corners of a short way, from the walkable point nearest to `from` to the point nearest to
    /// `to` that can be reached from there. Empty when either has no nearest point.
    void FindPath(Vec3 from, Vec3 to, std::vector<Vec3>& path);

private:
    Node NodeInGrid(Vec3 point) const;
    Vec3 ClampInto(Node node, Vec3 point) const;

    int m_Width = 0;
    int m_Depth = 0;
    float m_NodeSize = 1;

    // As of the last scan.
    NodeGrid m_Nodes;
    Vec3 m_Corner;
    float m_ScannedSize = 1;

    std::vector<Node> m_Way;
};

} // namespace Engine
