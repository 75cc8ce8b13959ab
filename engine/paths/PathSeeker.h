#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {

class GridGraph;

/// Finds the paths of its object's `PathAgent`, on the active scanner's graphs, and keeps the last one.
class PathSeeker final : public Component {
public:
    static void Describe(TypeBuilder<PathSeeker>& type);

    /// The names of the graphs that it may use; none stands for all. It takes the scanner's first on which
    /// anything is walkable. (Taking the nearest would make a tank that brushes a wall fly through it.)
    std::vector<std::string> GraphMask;

    /// The agent has a request answered at the start of its next step.
    void RequestPath() { m_Requested = true; }
    void CancelCurrentPathRequest() { m_Requested = false; }
    bool HasRequest() const { return m_Requested; }
    void AnswerRequest(Vec3 from, Vec3 to);

    /// The corners of the last path; empty when there was nothing to walk on.
    std::span<const Vec3> Path() const { return m_Path; }
    void ForgetPath() { m_Path.clear(); }
    /// The graph that the last path lies on; null when that is gone.
    const GridGraph* Graph() const;

private:
    bool m_Requested = false;
    std::size_t m_Graph = 0;
    std::vector<Vec3> m_Path;
};

/// Holds a setting only: paths are straight between their corners already, and agents turn smoothly by themselves.
class PathSmoother final : public Component {
public:
    static void Describe(TypeBuilder<PathSmoother>& type);

    float MaxSegmentLength = 0.4f;
};

} // namespace Engine
