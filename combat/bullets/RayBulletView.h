#pragma once

#include "combat/bullets/SkillBulletBaseView.h"
#include "engine/physics/Physics.h"

/// The base of the kinds that are lines, and chain from victim to victim: lightning and the beam.
class RayBulletView : public SkillBulletBaseView {
protected:
    /// A ray begins this far behind its segment, because it wouldn't find what it starts in.
    static constexpr float BackDistance = 3;

    /// Takes a row's jumps and radius; `CatapultNum` counts only when it holds `expectedSize` numbers.
    void ReadChain(const std::vector<float>& catapultNum, std::size_t expectedSize);
    /// Fills `m_RaycastHit`, nearest first, with the walls and foes on a segment. `length` counts from the ray's begin.
    void CastWithBackStep(Engine::Vec3 start, Engine::Vec3 direction, float length, bool isFirstSegment);
    bool WasHit(const Entity* entity) const;
    /// The candidate within the chain's radius of `point` that is nearest to the bullet and wasn't hit yet, or null.
    Entity* FindNextEnemy(Engine::Vec3 point, int hitTargetKind, bool wallsHide);
    /// Where a line that meets nothing ends.
    Engine::Vec3 PointAhead(float length) const;
    /// Takes views and colliders off a copy of the bullet's object, and hangs it below the bullet.
    void StripToLooks(Engine::SceneObject& copy) const;

    struct Victim {
        Remembered<Entity> Who;
        /// Where the line met it.
        Engine::Vec3 Point;
        /// The victim's centre when the line met it.
        Engine::Vec3 Center;
    };

    Engine::LayerMask m_HitMask = 0;
    std::vector<Engine::RaycastHit> m_RaycastHit;
    std::vector<Engine::Vec3> m_LinePosition;
    /// In the order of the chain.
    std::vector<Victim> m_HitEntitys;
    /// The jumps allowed, and those made.
    int m_CatapultCount = 0, m_CatapultIndex = 0;

private:
    /// Whether the line that begins at `start` has left the hit behind it.
    static bool IsBehind(const Engine::RaycastHit& hit, Engine::Vec3 start, Engine::Vec3 direction);
    bool IsHiddenFromLastVictim(const Entity& entity) const;

    float m_CatapultRadius = 0;
    std::vector<Entity*> m_Candidates;
};
