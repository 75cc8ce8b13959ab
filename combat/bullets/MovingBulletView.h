#pragma once

#include "combat/bullets/BulletPhysics.h"
#include "combat/bullets/SkillBulletBaseView.h"
#include "combat/skills/SkillMoveSystem.h"

struct SkillMoveBusinessData;

/// The base of the kinds that fly by a skill move: it moves them, turns them towards their target, sweeps their way and
/// takes them off walls. Each kind says which of these it uses, and in which order.
class MovingBulletView : public SkillBulletBaseView {
protected:
    /// Begins a use, at rest. False when there is no such move row.
    bool PrepareMove(int moveId);
    /// Starts that move, if there is one, with its landing that far away.
    void StartMove(float targetDistance);
    /// Over the ground; 0 without a target.
    float DistanceToTarget() const;
    void AdvanceMove() { m_SkillMoveSystem->Update(); }
    /// Turns the bullet, and its move with it; a zero direction turns nothing.
    void TurnTo(Engine::Vec3 direction);

    /// Takes a row's `TrackingNum`.
    void StartTracking(const std::vector<float>& tracking);
    void TrackingTarget(float deltaTime);

    /// The nearest thing within two steps' way, other than the bullet itself and the `excluded` colliders.
    template <class Excluded>
    std::optional<Engine::RaycastHit> SweepAhead(float deltaTime, Excluded excluded) {
        return BulletPhysics::Nearest(CastAhead(deltaTime), [&](const Engine::Collider& other) {
            return &other.GetObject() == &GetObject() || excluded(other);
        });
    }
    /// Rebounds while `reboundNum` allows, and else ends the bullet.
    void OnWallContact(const Engine::RaycastHit& hit, int reboundNum);
    /// False when it doesn't rebound any more, or off that terrain.
    bool ReboundOff(Engine::Collider& terrain, int reboundNum);

    /// Null for a bullet that stays where it is.
    const SkillMoveBusinessData* m_MoveData = nullptr;
    Engine::LayerMask m_HitMask = 0;
    int m_WallBounceIndex = 0;
    /// The wall and the victim that it touched last, which sweeps pass through.
    Engine::LifeHandle<Engine::Collider> m_LastWallColliders, m_LastEnemyColliders;

private:
    void ExcuteReboundWall(const Engine::Collider& wall);
    std::span<const Engine::RaycastHit> CastAhead(float deltaTime);
    void FollowForward();

    std::optional<SkillMoveSystem> m_SkillMoveSystem;
    /// Seconds left.
    float m_TrackTime = 0;
    /// Degrees a second, its growth in a second, and its limit.
    float m_TrackRotateSpeed = 0, m_TrackRotateASpeed = 0, m_TrackRotateMaxSpeed = 0;
};
