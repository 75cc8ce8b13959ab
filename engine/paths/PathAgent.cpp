/*
 * Walks an object along the corners of its seeker's path, one fixed step at a time. `OnFixedStep`
 * first has `KeepPathFresh` answer a due request, then drops passed corners, derives a wanted
 * velocity, lets `LocalAvoidance` bend it and writes the new position. The path itself stays in
 * the seeker; the agent keeps only `m_NextCorner`, an index into it, which has to restart with
 * each answer.
 */
#include "engine/paths/PathAgent.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "engine/paths/GridGraph.h"
#include "engine/paths/Ground.h"
#include "engine/paths/LocalAvoidance.h"

namespace Engine {

void PathAgent::Describe(TypeBuilder<PathAgent>& type) {
    type.Base<Component>()
        .Field("MaxSpeed", &PathAgent::MaxSpeed)
        .Field("RepathInterval", &PathAgent::RepathInterval)
        .Field("Searching", &PathAgent::m_Searching, &PathAgent::SetSearching)
        .Field("Moving", &PathAgent::Moving)
        .Field("EndReachedDistance", &PathAgent::EndReachedDistance)
        .Field("SlowdownDistance", &PathAgent::SlowdownDistance)
        .Field("NextWaypointDistance", &PathAgent::NextWaypointDistance)
        .Field("Radius", &PathAgent::Radius)
        .Field("Height", &PathAgent::Height)
        .Field("Gravity", &PathAgent::Gravity)
        .Field("ConstrainInsideGraph", &PathAgent::ConstrainInsideGraph)
        .Field("Rotates", &PathAgent::Rotates)
        .Field("RotationSpeed", &PathAgent::RotationSpeed)
        .Property("Destination", &PathAgent::Destination, &PathAgent::SetDestination)
        .Property("ReachedDestination", &PathAgent::ReachedDestination);
}

// Only a change from off to on while awake asks at once. Before that nothing is lost:
// `m_UntilRepath` starts at 0, so the first step with a destination asks anyway.
void PathAgent::SetSearching(bool searching) {
    if (std::exchange(m_Searching, searching) == searching || !searching || !IsAwake())
        return;
    Seeker().RequestPath();
    m_UntilRepath = RepathInterval;
}

// The old path is still followed until the next answer; only the claims made about it are dropped.
// A first destination always differs from the unset one.
void PathAgent::SetDestination(Vec3 destination) {
    if (std::exchange(m_Destination, destination) != destination)
        m_PathIsCurrent = m_IsAnswered = false;
}

bool PathAgent::IsCutOff() const {
    if (!m_IsAnswered || !m_Seeker || m_Seeker->HasRequest() || IsAtDestination())
        return false;
    // `PassCorners` never drops the last corner, so a single one left means the path's end.
    // Nothing left means that the answer held no path.
    const std::span<const Vec3> ahead = RemainingPath();
    return ahead.empty() || (ahead.size() == 1 && GroundDistance(ahead[0], Destination()) > EndReachedDistance &&
                             GroundDistance(GetTransform().Position(), ahead[0]) <= NextWaypointDistance);
}

std::span<const Vec3> PathAgent::RemainingPath() const {
    const std::span<const Vec3> path = m_Seeker ? m_Seeker->Path() : std::span<const Vec3>();
    // `OnDisable` empties the path but leaves `m_NextCorner`, so without the clamp `subspan` could
    // start beyond the end.
    return path.subspan(std::min(m_NextCorner, path.size()));
}

void PathAgent::OnDisable() {
    if (m_Seeker) {
        m_Seeker->CancelCurrentPathRequest();
        m_Seeker->ForgetPath();
    }
    m_PathIsCurrent = m_IsAnswered = false;
    // Makes the first step after enabling ask for a new path. The destination is kept, so the
    // agent then resumes its way.
    m_UntilRepath = 0;
    m_Velocity = {};
}

PathSeeker& PathAgent::Seeker() {
    if (!m_Seeker)
        m_Seeker = &GetObject().GetOrAddComponent<PathSeeker>();
    return *m_Seeker;
}

bool PathAgent::IsAtDestination() const {
    return GroundDistance(GetTransform().Position(), Destination()) <= EndReachedDistance;
}

void PathAgent::OnFixedStep(float deltaTime) {
    KeepPathFresh(deltaTime);
    // Cleared up front, so that every early return below reports a standstill.
    m_Velocity = {};
    if (!Moving || !(MaxSpeed > 0) || RemainingPath().empty())
        return;

    const Vec3 position = GetTransform().Position();
    const GridGraph* graph = Seeker().Graph();
    PassCorners(position, ConstrainInsideGraph ? graph : nullptr);
    const Vec3 wanted = WantedVelocity(position, deltaTime);
    Vec3 velocity = wanted;
    if (const auto* avoidance = GetComponent<LocalAvoidance>(); avoidance && avoidance->IsActiveAndEnabled())
        velocity = avoidance->Steer(*this, wanted, graph);
    if (velocity == Vec3())
        return;

    Vec3 next = position + velocity * deltaTime;
    if (ConstrainInsideGraph && graph)
        next = graph->Constrain(position, next, RemainingPath().front());
    if (next == position)
        return;
    // Checked before the transform is written, so a bad number stops here instead of spreading
    // through the scene.
    TARN_ASSERT(IsFinite(next), next, this);
    GetTransform().SetPosition(next);
    // Taken from the distance really covered: a step of 0.02 s that `Constrain` cuts from 0.1 to
    // 0.04 units gives 2, not 5.
    m_Velocity = (next - position) / deltaTime;
    if (Rotates && wanted != Vec3()) // being jostled doesn't turn it
        Turn(velocity, deltaTime);
    OnMove();
}

void PathAgent::KeepPathFresh(float deltaTime) {
    if (!m_Destination)
        return;
    PathSeeker& seeker = Seeker();
    // Half a step of tolerance picks the nearest step and absorbs rounding: with 0.2 s and steps
    // of 0.02 s, about 0.02 is left after nine steps, which is too much, and about 0 after ten.
    if (m_Searching && (m_UntilRepath -= deltaTime) < deltaTime / 2)
        seeker.RequestPath();
    if (!m_Searching || !seeker.HasRequest())
        return;

    seeker.AnswerRequest(GetTransform().Position(), *m_Destination);
    m_UntilRepath = RepathInterval;
    m_IsAnswered = true;
    m_PathIsCurrent = !seeker.Path().empty();
    m_NextCorner = 0;
    if (!m_Body)
        m_Body = GetTransform().FindDescendant("Body");
}

void PathAgent::PassCorners(Vec3 position, const GridGraph* confines) {
    // Keeps at least one corner, which `OnFixedStep` relies on when it takes the front. A corner
    // within `NextWaypointDistance` is cut only if the straight way to the next is clear; one that
    // is practically reached goes regardless, or the agent would be stuck on it.
    for (; RemainingPath().size() > 1; ++m_NextCorner) {
        const float distance = GroundDistance(position, RemainingPath()[0]);
        const bool mayCut =
            distance <= NextWaypointDistance && (!confines || confines->IsClear(position, RemainingPath()[1]));
        if (distance > 1e-3f && !mayCut)
            return;
    }
}

Vec3 PathAgent::WantedVelocity(Vec3 position, float deltaTime) const {
    if (IsAtDestination())
        return {};
    const std::span<const Vec3> ahead = RemainingPath();
    const float toCorner = GroundDistance(position, ahead.front());
    // The stretch from the path's end to a destination off the graph counts too, or it would never get to that end.
    float left = toCorner + GroundDistance(ahead.back(), *m_Destination);
    for (std::size_t i = 1; i < ahead.size(); ++i)
        left += GroundDistance(ahead[i - 1], ahead[i]);

    // With a `MaxSpeed` of 1 and a `SlowdownDistance` of 0.6, 0.3 left gives 0.5. A
    // `SlowdownDistance` of 0 never gets to the division.
    const float speed = left < SlowdownDistance ? MaxSpeed * left / SlowdownDistance : MaxSpeed;
    // The second limit keeps a step from overshooting the corner: 0.01 away with a step of 0.02 s
    // allows 0.5 at most.
    return Normalized(OnGround(ahead.front() - position)) * std::min(speed, toCorner / deltaTime);
}

void PathAgent::Turn(Vec3 heading, float deltaTime) {
    Transform& turned = m_Body ? *m_Body : GetTransform();
    const Vec3 forward = turned.Forward();
    const float yaw = glm::degrees(std::atan2(forward.x, forward.z));
    const float wanted = glm::degrees(std::atan2(heading.x, heading.z));
    const float most = std::abs(RotationSpeed) * deltaTime;
    // `remainder` picks the shorter way round: from 170 to -170 degrees is -340, which becomes 20.
    // At 540 degrees a second a step of 0.02 s then turns 10.8 of them.
    const float turn = std::clamp(std::remainder(wanted - yaw, 360.0f), -most, most);
    turned.SetRotation(glm::normalize(AngleAxis(turn, AxisUp) * turned.Rotation()));
}

} // namespace Engine
