/*
 * Picks a heading by trying a fixed set of moves and adding up the harm that each would bring.
 * SafestHeading first gathers the dangers as discs on the ground, some of them moving, then plays
 * each candidate forward in short time steps against those discs. Walls cut a candidate's move
 * short, and straying from the wished heading costs a little, so the wish wins where nothing
 * threatens. The threats are collected afresh on each call.
 */
#include "tests/support/game/Dodging.h"

#include "battle/entities/Entity.h"
#include "battle/entities/EntityManager.h"
#include "battle/world/GameLogic.h"
#include "battle/world/LayerManager.h"
#include "combat/patterns/ZorBullet.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "framework/core/InjectorFactory.h"
#include "framework/util/PhysicsUtil.h"

#include <algorithm>

using namespace Engine;
using namespace LumoFramework;

namespace {

constexpr float TankRadius = 0.4f;
/// It looks ahead this many moments of that many seconds.
constexpr int Moments = 12;
// Twelve moments of 0.06 s reach 0.72 s ahead. The product must stay below 1, since Harm weighs a
// moment by 1 - time, which would otherwise turn negative and reward being hit.
constexpr float Moment = 0.06f;
constexpr int Headings = 16;

/// A disc on the ground that hurts.
struct Threat {
    Vec3 Position;
    Vec3 Velocity;
    float Radius;
    float Weight = 1;
};

// Dropping the height makes Harm measure its distances in the plane alone.
Vec3 OnGround(Vec3 point) {
    return {point.x, 0, point.z};
}

void AddShotsAndMarks(std::vector<Threat>& threats) {
    for (const Transform* thing : Scene::Find("SpawnRoot")->GetTransform().Children()) {
        const SceneObject& object = thing->GetObject();
        if (!object.ActiveSelf())
            continue;
        const auto* shot = object.GetComponent<ZorBullet>();
        // A lobbed shot is high up, and known by its mark.
        if (shot && shot->Side() == EntityType::Enemy && thing->Position().y < 1.2f)
            threats.push_back({OnGround(thing->Position()), OnGround(thing->Forward()) * shot->Speed(), 0.2f});
        else if (object.Name().find("Effect_Warning") != std::string::npos)
            threats.push_back({OnGround(thing->Position()), Vec3(0), thing->LocalScale().x});
    }
}

void AddBodies(std::vector<Threat>& threats) {
    const EntityManager& entities = InjectorFactory::Get<EntityManager>();
    for (const Entity* enemy : entities.GetEntityGroup(EntityType::Enemy)) {
        const Transform& body = enemy->GetTransform();
        if (enemy->Dead)
            continue;
        // A body gets two discs: the inner one at full weight keeps tanks from touching it, the
        // outer one at 0.08 only makes nearness a little dearer, so a tank still passes close by
        // when something worse threatens.
        threats.push_back({OnGround(body.Position()), Vec3(0), enemy->CapsuleRadius() + 0.8f});
        threats.push_back({OnGround(body.Position()), Vec3(0), enemy->CapsuleRadius() + 2.2f, 0.08f});
        // An enemy that shows its line is covered by seven discs, 1 to 7 units ahead of it, at
        // half weight.
        if (const Transform* muzzle = body.FindDescendant("FirePoint"); muzzle && muzzle->FindDescendant("Line"))
            for (float ahead = 1; ahead < 8; ++ahead)
                threats.push_back(
                    {OnGround(body.Position() + ahead * body.Forward()), Vec3(0), enemy->CapsuleRadius() + 0.5f, 0.5f});
    }
    // Boxes and crates are traps too, but have no attack.
    for (const Entity* trap : entities.GetEntityGroup(EntityType::Trap))
        if (trap->AttributeData.TotalAtk() > 0)
            threats.push_back({OnGround(trap->GetTransform().Position()), Vec3(0), 0.6f, 0.6f});
}

/// How far a tank gets, up to `length`.
float FreeWay(Vec3 from, Vec3 heading, float length) {
    // The buffer is shared by all calls, so it must be cleared first, and calls must not overlap.
    static std::vector<RaycastHit> hits;
    hits.clear();
    PhysicsUtil::SphereCastAll(from + Vec3(0, 0.45f, 0), 0.37f, heading, &hits, length, LayerManager::MoveGroundMask);
    for (const RaycastHit& hit : hits)
        length = std::min(length, hit.Distance);
    return length;
}

/// The harm to a tank that sets off from `from` and stops after `seconds`. What comes sooner counts more.
float Harm(const std::vector<Threat>& threats, Vec3 from, Vec3 velocity, float seconds) {
    constexpr float Margin = 0.25f;
    float harm = 0;
    for (int moment = 1; moment <= Moments; ++moment) {
        const float time = Moment * static_cast<float>(moment);
        // After `seconds` the tank stands still while the threats move on, so a short dash into a
        // shot's path is still charged for the later hit.
        const Vec3 tank = from + velocity * std::min(time, seconds);
        for (const Threat& threat : threats) {
            const float gap =
                glm::distance(tank, threat.Position + threat.Velocity * time) - threat.Radius - TankRadius;
            // A gap of 0.25 or more costs nothing, touching edges cost 1, and an overlap of 0.25
            // or more costs the full 2. The cap keeps one deep overlap from outweighing everything
            // else.
            harm += threat.Weight * (1 - time) * std::clamp(1 - gap / Margin, 0.0f, 2.0f);
        }
    }
    return harm;
}

} // namespace

Vec3 SafestHeading(Vec3 wish) {
    const EntityManager::Entities& team = InjectorFactory::Get<EntityManager>().GetEntityGroup(EntityType::Hero);
    if (team.empty())
        return wish;
    std::vector<Threat> threats;
    AddShotsAndMarks(threats);
    AddBodies(threats);

    const Vec3 from = team.front()->GetTransform().Position();
    const float speed = team.front()->AttributeData.TotalMoveSpeed();
    const auto costOf = [&](Vec3 heading, float seconds) {
        const Vec3 velocity = speed * heading * Vec3(1, 0, GameLogic::Hight_Fix);
        // The move ends at the first wall: at a pace of 5, 0.6 s would be 3 units, but a wall
        // after 1 unit leaves 0.2 s. Standing has no pace and must skip the division.
        if (const float pace = glm::length(velocity); pace > 0)
            seconds = FreeWay(from, velocity / pace, pace * seconds) / pace;
        float cost = 0.3f * glm::distance(heading, Normalized(wish));
        // The whole team is taken to move with the first hero's velocity and free way, each tank
        // from its own place.
        for (const Entity* tank : team)
            cost += Harm(threats, OnGround(tank->GetTransform().Position()), velocity, seconds);
        return cost;
    };

    Vec3 best = Normalized(wish);
    float least = costOf(best, 0.3f);
    const auto consider = [&](Vec3 heading, float seconds) {
        // Only a strictly lower cost replaces the best, so on a tie the earlier candidate stays:
        // the wish, then standing, then the circle.
        if (const float cost = costOf(heading, seconds); cost < least) {
            least = cost;
            best = heading;
        }
    };
    consider(Vec3(0), 0);
    // Sixteen headings, 22.5 degrees apart, are each tried as a short dash and as a longer run.
    for (int i = 0; i < Headings; ++i)
        for (const float seconds : {0.2f, 0.6f})
            consider(AngleAxis(360.0f * static_cast<float>(i) / Headings, AxisUp) * AxisForward, seconds);
    return best;
}
