#pragma once

#include "engine/core/Event.h"
#include "engine/paths/PathSeeker.h"

namespace Engine {

/// Drives its object over the ground to a destination, in the fixed step, along the paths of the object's `PathSeeker`
/// (which it adds when there is none). The object's height never changes; distances are measured on the ground.
/// Disabling it makes it forget its path.
class PathAgent final : public Component {
public:
    static void Describe(TypeBuilder<PathAgent>& type);

    /// In units a second.
    float MaxSpeed = 1;
    /// In seconds.
    float RepathInterval = 0.2f;
    /// Whether it may move.
    bool Moving = true;
    /// The distance from the destination at which the agent stops.
    float EndReachedDistance = 0.2f;
    /// Within this much of the way's end, the speed falls in proportion to what is left.
    float SlowdownDistance = 0.6f;
    /// The distance from a corner of the path at which the agent heads for the next.
    float NextWaypointDistance = 0.2f;
    /// What `LocalAvoidance` keeps clear.
    float Radius = 0.5f;
    /// Settings only, since agents stay level.
    float Height = 2;
    Vec3 Gravity;
    /// Whether its moves end on walkable nodes only.
    bool ConstrainInsideGraph = false;
    /// Whether it turns its descendant "Body", or without one its object, to where it goes.
    bool Rotates = true;
    /// In degrees a second.
    float RotationSpeed = 540;

    /// After every step in which it moved.
    Event<> OnMove;

    /// While this is on it asks for a path at once, and again after every interval.
    bool Searching() const { return m_Searching; }
    void SetSearching(bool searching);

    /// The agent's own position until one is set.
    Vec3 Destination() const { return m_Destination.value_or(GetTransform().Position()); }
    void SetDestination(Vec3 destination);
    /// Whether it is within `EndReachedDistance` of the destination, and its path was found for that destination.
    bool ReachedDestination() const { return m_PathIsCurrent && IsAtDestination(); }
    /// Whether it has come as near as it can without that: it is at the end of a path that falls short, or got no path.
    bool IsCutOff() const;

    /// The corners of its path that still lie ahead.
    std::span<const Vec3> RemainingPath() const;
    /// The velocity of its last step.
    Vec3 Velocity() const { return m_Velocity; }

protected:
    void OnDisable() override;

private:
    void OnFixedStep(float deltaTime) override;

    PathSeeker& Seeker();
    bool IsAtDestination() const;
    void KeepPathFresh(float deltaTime);
    /// `confines` is the graph that it must not leave, or null.
    void PassCorners(Vec3 position, const GridGraph* confines);
    Vec3 WantedVelocity(Vec3 position, float deltaTime) const;
    void Turn(Vec3 heading, float deltaTime);

    bool m_Searching = true;
    /// A request for the present destination has been answered, with a path or without.
    bool m_IsAnswered = false;
    bool m_PathIsCurrent = false;
    float m_UntilRepath = 0;
    std::optional<Vec3> m_Destination;
    std::size_t m_NextCorner = 0;
    Vec3 m_Velocity;
    Handle<PathSeeker> m_Seeker;
    Handle<Transform> m_Body;
};

} // namespace Engine
