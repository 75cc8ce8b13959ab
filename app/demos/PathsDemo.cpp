/*
 * Scatters tanks over the scanned land and sends each from one random open node to the next.
 * ScanOnStart has the scanner build its graphs. PathsDemo then takes the active scanner's first
 * graph, draws its open nodes into one mesh and spawns one tank per colour, keeping the agents.
 * Each frame it gives new goals to the agents that have arrived and redraws their lines.
 */
#include "app/demos/PathsDemo.h"

#include "engine/core/Describe.h"
#include "engine/core/Random.h"
#include "engine/effects/LineRenderer.h"
#include "engine/paths/PathAgent.h"
#include "engine/paths/PathScanner.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"

#include <glm/ext/matrix_transform.hpp>

using namespace Engine;

namespace {

// Needs an active scanner that already holds a graph, so the scan has to come before any call.
const GridGraph& Land() {
    return Handle(PathScanner::Active())->Graphs().at(0);
}

// The random cell may be closed, so the nearest open node is taken instead.
Vec3 RandomWalkablePoint() {
    const NodeGrid& nodes = Land().Nodes();
    return Land().CenterOf(nodes.NearestOpen({Random::Range(0, nodes.Width()), Random::Range(0, nodes.Depth())}));
}

} // namespace

void ScanOnStart::OnStart() {
    Handle(GetComponent<PathScanner>())->Scan();
}

void PathsDemo::Describe(TypeBuilder<PathsDemo>& type) {
    type.Base<Component>().Field("Tank", &PathsDemo::m_Tank).Field("Colors", &PathsDemo::m_Colors);
}

void PathsDemo::OnStart() {
    DrawNodes(Land());
    for (const Color& color : m_Colors) {
        SceneObject& tank = m_Tank->Instantiate(RandomWalkablePoint(), {});
        tank.GetTransform().Find("Body/Hull")->GetComponent<Renderer>()->SetColor(color);
        // The turret gets the hull's colour moved 30% of the way to a default Color, which sets
        // the two apart.
        tank.GetTransform().Find("Body/Turret")->GetComponent<Renderer>()->SetColor(Lerp(color, {}, 0.3f));
        tank.GetComponent<LineRenderer>()->SetColor(color);
        m_Agents.push_back(tank.GetComponent<PathAgent>());
        m_Agents.back()->SetDestination(RandomWalkablePoint());
    }
}

void PathsDemo::DrawNodes(const GridGraph& graph) {
    // All dots go into one shared mesh, so the whole grid needs just one renderer.
    const auto dots = std::make_shared<Mesh>();
    const Mesh& dot = *Mesh::Of(Primitive::Plane, {0.06f, 1, 0.075f});
    for (int x = 0; x < graph.Nodes().Width(); ++x)
        for (int y = 0; y < graph.Nodes().Depth(); ++y)
            if (graph.Nodes().IsOpen({x, y}))
                dots->Add(dot, glm::translate(Mat4(1), graph.CenterOf({x, y}) + AxisUp * 0.01f));
    GetComponent<MeshRenderer>()->SetMesh(dots);
}

void PathsDemo::OnFrame(float) {
    for (const Handle<PathAgent>& agent : m_Agents) {
        if (agent->ReachedDestination())
            agent->SetDestination(RandomWalkablePoint());

        constexpr Vec3 Lift = AxisUp * 0.05f;
        auto& line = *agent->GetComponent<LineRenderer>();
        const std::span<const Vec3> ahead = agent->RemainingPath();
        // The path holds the points still ahead, and the tank's own position goes before them:
        // three points ahead make a line of four, where point i shows ahead[i - 1].
        line.SetPointCount(static_cast<int>(ahead.size()) + 1);
        line.SetPoint(0, agent->GetTransform().Position() + Lift);
        for (int i = 1; i < line.PointCount(); ++i)
            line.SetPoint(i, ahead[i - 1] + Lift);
    }
}
