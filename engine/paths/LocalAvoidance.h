#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {

class GridGraph;
class PathAgent;

/// Makes its object's `PathAgent`, while that may move, swerve round other objects that have one of these. It is a mild
/// push: in a crowd they still overlap.
class LocalAvoidance final : public Component {
public:
    static void Describe(TypeBuilder<LocalAvoidance>& type);

    /// The agent's own bit. These layers have nothing to do with those of scene objects.
    int Layer = 1;
    /// The bits of those that it avoids.
    int AvoidedLayers = -1;
    /// How many seconds ahead it looks for other agents.
    float AgentTimeHorizon = 0.6f;
    /// The agent doesn't swerve when that would take it off the graph within this many seconds.
    float ObstacleTimeHorizon = 0.2f;

    /// The velocity to take in place of `wanted`. `graph` may be null.
    Vec3 Steer(const PathAgent& agent, Vec3 wanted, const GridGraph* graph) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    /// Away from `other`, of length 0 (no danger) to 1.
    Vec3 PushFrom(const PathAgent& agent, Vec3 wanted, const PathAgent& other, bool otherIsOlder) const;
    const PathAgent* Agent() const;

    mutable Handle<const PathAgent> m_Agent;
};

} // namespace Engine
