#pragma once

#include "engine/core/Math.h"
#include "engine/core/Object.h"

namespace Engine {
class BoxCollider;
class CapsuleCollider;
class Transform;
} // namespace Engine
struct SkillMoveBusinessData;

enum class SkillMoveOwnerType {
    /// Is stopped by colliders.
    Entity,
    /// Passes through everything, and points where it flies.
    Bullet,
};

/// Column `Direction` of a move. The passer is what caused it, such as the bullet of a knock-back.
enum class SkillMoveDirection { OwnerForward = 1, OwnerBack, PasserForward, PasserToOwner, OwnerToPasser };

/// One running row of table `SkillMove`: a dash, a knock-back or the flight of a bullet. It lies inside its
/// `SkillMoveSystem`, which uses it again for the next move.
class SkillMoveView {
public:
    Engine::Handle<Engine::Transform> Owner;
    Engine::LifeHandle<Engine::Transform> Passer;
    const SkillMoveBusinessData* Data = nullptr;
    bool Completed = false;

    /// See `SkillMoveSystem::TriggerSkillMove`.
    void InitData(Engine::Transform& owner, SkillMoveOwnerType type, Engine::Transform* passer,
                  const SkillMoveBusinessData& data, float targetDis, float amend);
    /// One fixed step.
    void Update();
    /// What is left of `displacement` when the owner stops short of the first thing that blocks it.
    Engine::Vec3 GetMovePosition(Engine::Vec3 displacement) const;
    void UpdateMoveDirection(Engine::Vec3 direction) { m_MoveDirection = direction; }
    void Stop() { Completed = true; }
    void Clear() { *this = {}; }

private:
    void SolveLanding(float targetDis);
    Engine::Vec3 StartDirection() const;

    SkillMoveOwnerType m_OwnerType = SkillMoveOwnerType::Entity;
    Engine::Handle<Engine::CapsuleCollider> m_CapsuleCollider;
    Engine::Handle<Engine::BoxCollider> m_BoxCollider;
    // The capsule as it was at the start.
    Engine::Vec3 m_CollierCenter;
    float m_ColliderRadius = 0;
    float m_ColliderHeight = 0;
    /// Units per second along the direction.
    float m_Speed = 0;
    /// Units per second upwards, and its change per second.
    float m_FallSpeed = 0;
    float m_YASpeed = 0;
    Engine::Vec3 m_MoveDirection;
    /// Seconds.
    float m_Timer = 0;
    /// The layers that block an entity.
    int m_HitMask = 0;
};
