#pragma once

#include "engine/core/Object.h"

class Entity;
class RoguelikeSkill;

/// What must hold for a trigger's report to reach its skill. The trigger owns it.
class RoguelikeCondition {
public:
    virtual ~RoguelikeCondition() = default;

    void Init(RoguelikeSkill& skill, int param);
    void SetTarget(Entity* target);
    virtual bool Check() const = 0;
    void Release();

protected:
    /// Null once released.
    Entity* Owner() const;
    /// The last one that the trigger has supplied, while it is in play.
    Entity* Target() const;

    /// The second number of the row's `Condition`.
    int m_Param = 0;

private:
    RoguelikeSkill* m_Skill = nullptr;
    Engine::LifeHandle<Entity> m_Target;
};
