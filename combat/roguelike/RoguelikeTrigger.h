#pragma once

#include "combat/roguelike/RoguelikeCondition.h"
#include "combat/roguelike/RoguelikeListener.h"

#include <span>

/// Tells its skill when to fire. The skill owns it.
class RoguelikeTrigger : public RoguelikeListener {
public:
    /// `condition` is a code and its parameter; with another length there is none. A direct firing comes in here.
    void Init(RoguelikeSkill& skill, int param, std::span<const int> condition, bool orTriggerDirectly);
    void Release() final;
    void LevelUp() { OnLevelUp(); }

    /// What the kind does when its event has come. Only the named events have a payload.
    virtual void Trigger(const LumoFramework::IEvent* /*payload*/) { OnTrigger(); }
    /// One fixed step, for the kinds that count time.
    virtual void OnUpdate() {}

protected:
    /// Reports to the skill if the condition holds. True only says that it was asked: chance or cool-down may refuse.
    bool OnTrigger();
    /// It stays, for skill and condition, until an event supplies another.
    void SetTarget(Entity* target);
    virtual void OnLevelUp() {}

private:
    std::unique_ptr<RoguelikeCondition> m_Condition;
    Engine::LifeHandle<Entity> m_Target;
};

/// Reports once a period while it counts. Its parameter is that period in milliseconds.
class RoguelikeTimeTrigger : public RoguelikeTrigger {
public:
    void OnUpdate() final;

protected:
    void StartCounting() { m_IsCounting = true; }
    void StopCounting();
    void ResetCounting() { m_TriggerTimer = 0; }

private:
    /// Seconds counted.
    float m_TriggerTimer = 0;
    bool m_IsCounting = false;
};
