/*
 * Answers an agent's request by trying the active scanner's graphs in order until one yields
 * corners. The path and the index of its graph are kept together, for the agent to follow and be
 * confined by.
 */
#include "engine/paths/PathSeeker.h"

#include "engine/core/Describe.h"
#include "engine/paths/PathScanner.h"

namespace Engine {

void PathSeeker::Describe(TypeBuilder<PathSeeker>& type) {
    type.Base<Component>()
        .Field("GraphMask", &PathSeeker::GraphMask)
        .Method("CancelCurrentPathRequest", &PathSeeker::CancelCurrentPathRequest);
}

void PathSeeker::AnswerRequest(Vec3 from, Vec3 to) {
    constexpr std::size_t UsualMostCorners = 32;
    // Cleared even if no path is found, so another try takes another request.
    m_Requested = false;
    m_Path.clear();
    m_Path.reserve(UsualMostCorners);
    PathScanner* scanner = PathScanner::Active();
    for (std::size_t i = 0; scanner && m_Path.empty() && i < scanner->Graphs().size(); ++i) {
        GridGraph& graph = scanner->Graphs()[i];
        if (!graph.IsAmong(GraphMask))
            continue;
        m_Graph = i;
        graph.FindPath(from, to, m_Path);
    }
}

// Resolves the index anew at each call, as the active scanner or its list may have changed since
// the answer.
const GridGraph* PathSeeker::Graph() const {
    PathScanner* scanner = PathScanner::Active();
    return scanner && m_Graph < scanner->Graphs().size() ? &scanner->Graphs()[m_Graph] : nullptr;
}

void PathSmoother::Describe(TypeBuilder<PathSmoother>& type) {
    type.Base<Component>().Field("MaxSegmentLength", &PathSmoother::MaxSegmentLength);
}

} // namespace Engine
