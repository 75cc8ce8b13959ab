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
    m_Requested = false;
    m_Path.clear();
    m_Path.reserve(UsualMostCorners);
    PathScanner* scanner = PathScanner::Active();
    const std::optional<NearestNode> start = scanner ? scanner->Nearest(from, GraphMask) : std::nullopt;
    if (!start)
        return;
    m_Graph = start->Graph;
    scanner->Graphs()[m_Graph].FindPath(from, to, m_Path);
}

const GridGraph* PathSeeker::Graph() const {
    PathScanner* scanner = PathScanner::Active();
    return scanner && m_Graph < scanner->Graphs().size() ? &scanner->Graphs()[m_Graph] : nullptr;
}

void PathSmoother::Describe(TypeBuilder<PathSmoother>& type) {
    type.Base<Component>().Field("MaxSegmentLength", &PathSmoother::MaxSegmentLength);
}

} // namespace Engine
