#pragma once

#include "combat/skills/SkillMoveView.h"

/// Runs the one skill move of an entity or a bullet. It allocates nothing, so a bullet may hold one by value.
class SkillMoveSystem : public Engine::Object {
public:
    /// The knock-back divisor of what can't be moved.
    static constexpr float Immune = -1;

    SkillMoveSystem(Engine::Transform& owner, SkillMoveOwnerType ownerType);

    /// Null when there is none.
    SkillMoveView* CurSkillMove() { return m_CurSkillMove.Data ? &m_CurSkillMove : nullptr; }

    /// Starts row `id`; but a running move of a lower `Weight` keeps its place. With a `targetDis` other than 0 a move
    /// that rises comes down that far away. The start speed is divided by the root of `amend`.
    void TriggerSkillMove(int id, Engine::Transform* passer = nullptr, float targetDis = 0, float amend = 1);
    /// One fixed step.
    void Update();
    // These two act only when the current move is row `id`. The direction is taken as it is, with its length.
    void UpdateMoveDirection(int id, Engine::Vec3 direction);
    void StopSkillMove(int id);
    /// Ends the current move; none starts afterwards.
    void Release();

private:
    bool IsCurrent(int id) const;

    SkillMoveView m_CurSkillMove;
    Engine::Handle<Engine::Transform> m_Owner;
    SkillMoveOwnerType m_OwnerType;
};
