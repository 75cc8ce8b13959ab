#pragma once

#include "engine/paths/GridGraph.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// A walkable node of one of a scanner's graphs, and a point on it.
struct NearestNode {
    /// The graph's place in the scanner's list.
    std::size_t Graph = 0;
    GridGraph::Node Node;
    /// Never exactly (0, 0, 0), which the game takes for "nothing found".
    Vec3 Point;
};

/// Holds the graphs that paths are found on.
///
///     "PathScanner": { "Graphs": [ { "Name": "Land", "Obstacles": ["Wall", "Edge", "Water", "VWall"] } ] }
class PathScanner final : public Component {
public:
    static void Describe(TypeBuilder<PathScanner>& type);

    /// The one enabled last, or null.
    static PathScanner* Active();

    std::vector<GridGraph>& Graphs() { return m_Graphs; }
    /// Rebuilds every graph from the colliders that are in the scene now.
    void Scan();

    /// Over the graphs of those names, or all when no name is given; of equals, on the first graph. None when nothing
    /// is walkable, or the point is not a number.
    std::optional<NearestNode> Nearest(Vec3 point, std::span<const std::string> graphNames = {}) const;
    /// Whether a way joins the two. Nodes of different graphs are joined when their points are, on either graph.
    bool Connected(const NearestNode& a, const NearestNode& b) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    std::vector<GridGraph> m_Graphs;
};

} // namespace Engine
