/*
 * Keeps a list of the enabled scanners, whose last entry is the active one, and answers questions
 * that span several graphs. `Nearest` compares the graphs' own answers and returns a node with its
 * graph's index; `Connected` takes two such results and compares their areas.
 */
#include "engine/paths/PathScanner.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"

#include <algorithm>

namespace Engine {

namespace {

struct EnabledScanners : std::vector<PathScanner*> {};

} // namespace

void PathScanner::Describe(TypeBuilder<PathScanner>& type) {
    type.Base<Component>().Field("Graphs", &PathScanner::m_Graphs).Method("Scan", &PathScanner::Scan);
}

PathScanner* PathScanner::Active() {
    const EnabledScanners& scanners = Immortal<EnabledScanners>();
    return scanners.empty() ? nullptr : scanners.back();
}

void PathScanner::OnEnable() {
    Immortal<EnabledScanners>().push_back(this);
}

// Erases it wherever it stands, so the order of the others holds: with A and then B enabled,
// disabling B makes A active again.
void PathScanner::OnDisable() {
    std::erase(Immortal<EnabledScanners>(), this);
}

void PathScanner::Scan() {
    for (GridGraph& graph : m_Graphs)
        graph.Scan();
}

std::optional<NearestNode> PathScanner::Nearest(Vec3 point, std::span<const std::string> graphNames) const {
    std::optional<NearestNode> nearest;
    for (std::size_t i = 0; i < m_Graphs.size(); ++i) {
        const GridGraph& graph = m_Graphs[i];
        if (!graph.IsAmong(graphNames))
            continue;
        const std::optional<Vec3> found = graph.NearestPoint(point);
        // The strict comparison leaves equals to the earlier graph.
        if (found && (!nearest || glm::distance(*found, point) < glm::distance(nearest->Point, point)))
            nearest = {i, graph.NodeAt(*found), *found};
    }
    // Shifts an exact origin slightly: a node centred on (0.5, 0, 0.5) gives (0.0005, 0.0001,
    // 0.0005). The upward part still helps when the centre is the origin too.
    if (nearest && nearest->Point == Vec3())
        nearest->Point = m_Graphs[nearest->Graph].CenterOf(nearest->Node) * 1e-3f + AxisUp * 1e-4f;
    return nearest;
}

bool PathScanner::Connected(const NearestNode& a, const NearestNode& b) const {
    const auto joinedOn = [&](std::size_t index) {
        const GridGraph& graph = m_Graphs.at(index);
        // Looks both up by point, since a node of one graph means nothing on another. Area 0 never
        // counts as joined.
        const int area = graph.Nodes().AreaOf(graph.NodeAt(a.Point));
        return area != 0 && area == graph.Nodes().AreaOf(graph.NodeAt(b.Point));
    };
    return joinedOn(a.Graph) || joinedOn(b.Graph);
}

} // namespace Engine
