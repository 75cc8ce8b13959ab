/*
 * Bends an agent's velocity away from others that it would come too close to. Enabled components
 * stand in one shared list of plain pointers, so each must leave it before it is destroyed.
 * `Steer` adds up what `PushFrom` gives for the avoided others, limits the sum and blends it into
 * the wanted velocity. It moves nothing itself.
 */
#include "engine/paths/LocalAvoidance.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "engine/paths/GridGraph.h"
#include "engine/paths/Ground.h"
#include "engine/paths/PathAgent.h"

namespace Engine {

namespace {

/// In order of enabling.
struct Crowd : std::vector<const LocalAvoidance*> {};

Vec3 AtMost(Vec3 v, float length) {
    const float actual = glm::length(v);
    return actual > length ? v * (length / actual) : v;
}

} // namespace

void LocalAvoidance::Describe(TypeBuilder<LocalAvoidance>& type) {
    type.Base<Component>()
        .Field("Layer", &LocalAvoidance::Layer)
        .Field("AvoidedLayers", &LocalAvoidance::AvoidedLayers)
        .Field("AgentTimeHorizon", &LocalAvoidance::AgentTimeHorizon)
        .Field("ObstacleTimeHorizon", &LocalAvoidance::ObstacleTimeHorizon);
}

void LocalAvoidance::OnEnable() {
    Immortal<Crowd>().push_back(this);
}

void LocalAvoidance::OnDisable() {
    std::erase(Immortal<Crowd>(), this);
}

const PathAgent* LocalAvoidance::Agent() const {
    if (!m_Agent)
        m_Agent = GetComponent<PathAgent>();
    return m_Agent.Get();
}

Vec3 LocalAvoidance::Steer(const PathAgent& agent, Vec3 wanted, const GridGraph* graph) const {
    Vec3 push;
    bool isOlder = true;
    // Whoever comes before this one in the list was enabled earlier. Two agents thus get opposite
    // answers about each other.
    for (const LocalAvoidance* other : Immortal<Crowd>()) {
        if (other == this)
            isOlder = false;
        else if (const PathAgent* otherAgent = other->Layer & AvoidedLayers ? other->Agent() : nullptr)
            push += PushFrom(agent, wanted, *otherAgent, isOlder);
    }
    if (push == Vec3())
        return wanted;

    // Weaker than its own drive, so that nobody can hold it back for good.
    constexpr float Strength = 0.7f;
    // An agent that wants to stand still is pushed at a pace taken from its top speed, so that it
    // can make way.
    const float pace = wanted == Vec3() ? agent.MaxSpeed : glm::length(wanted);
    // The summed push is cut to length 1, however many add to it. Wanting speed 3, an agent loses
    // at most 2.1 to a push from straight ahead.
    const Vec3 swerved = AtMost(wanted + AtMost(push, 1) * (Strength * pace), agent.MaxSpeed);
    const Vec3 soon = GetTransform().Position() + swerved * ObstacleTimeHorizon;
    return !graph || graph->IsWalkable(soon) ? swerved : wanted;
}

Vec3 LocalAvoidance::PushFrom(const PathAgent& agent, Vec3 wanted, const PathAgent& other, bool otherIsOlder) const {
    const Vec3 offset = OnGround(GetTransform().Position() - other.GetTransform().Position());
    const Vec3 approach = wanted - other.Velocity();
    const float squaredSpeed = glm::dot(approach, approach);
    // The time at which the offset is shortest if both keep their velocities. An offset of -2 with
    // an approach of 4 along the same axis gives 0.5 seconds; below 0 they are already parting.
    const float untilNearest = squaredSpeed > 0 ? -glm::dot(offset, approach) / squaredSpeed : 0;
    const Vec3 atNearest = offset + approach * std::max(std::min(untilNearest, AgentTimeHorizon), 0.0f);
    const float clearance = agent.Radius + other.Radius, distance = glm::length(atNearest);
    if (!(distance < clearance)) // or not a number, which would spoil the pushes of all others
        return {};

    // Before they meet the push goes sideways, since braking solves nothing. Head on, both keep right.
    Vec3 away = Normalized(offset + approach * std::max(untilNearest, 0.0f));
    // No direction is left when they would meet exactly or share one spot. The other agent sees
    // the opposite approach or age, so the two part to opposite sides.
    if (away == Vec3())
        away = untilNearest > 0 ? Normalized(glm::cross(AxisUp, approach)) : otherIsOlder ? AxisRight : -AxisRight;
    // Full strength within two thirds of the clearance, then fading: at 0.8 of it the push is 0.6.
    return away * std::min(3 * (1 - distance / clearance), 1.0f);
}

} // namespace Engine
