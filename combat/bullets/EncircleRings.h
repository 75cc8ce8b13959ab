#pragma once

#include "engine/core/Object.h"

#include <vector>

class Entity;
class SkillBulletType4View;

/// The bullets that circle one entity, which owns this. Those of equal radius form a ring, and are spread evenly over
/// it whenever one comes or goes.
class EncircleRings {
public:
    explicit EncircleRings(Entity& owner) : m_Owner(owner) {}

    /// Also gives it the rate of the owner's encircling-speed buff, if that is for its radius.
    void Add(SkillBulletType4View& bullet);
    void Remove(SkillBulletType4View& bullet);
    /// Adds a rate, per mille, to every bullet of one ring.
    void AddSpeed(float radius, int speedRate);
    /// Ends them all, as interrupted.
    void Clear();

private:
    struct Member {
        Engine::LifeHandle<SkillBulletType4View> Bullet;
        float Radius;
    };

    void Spread(float radius);

    Entity& m_Owner;
    /// The bullets of all rings, oldest first.
    std::vector<Member> m_Members;
};
