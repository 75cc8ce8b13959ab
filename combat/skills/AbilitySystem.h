#pragma once

#include "combat/skills/AbilityType.h"
#include "engine/core/Object.h"

#include <vector>

class Ability;
class Entity;

/// The abilities of one entity, of which at most one is current. Levels count from 1, and a target may be null.
class AbilitySystem : public Engine::Object {
public:
    /// In the order of addition; a skill id comes once.
    using Abilities = std::vector<std::shared_ptr<Ability>>;

    /// Makes the abilities that the owner's actor row lists.
    explicit AbilitySystem(Entity& owner);
    AbilitySystem(const AbilitySystem&) = delete;

    /// Null after `Release`.
    Entity* Owner() const { return m_Owner; }
    Ability* CurAbility() const { return m_CurAbility.get(); }
    const Abilities& AllAbility() const { return m_AllAbility; }
    const Abilities& NormalAbility() const { return m_NormalAbility; }
    const Abilities& InitiativeAbility() const { return m_InitiativeAbility; }
    const Abilities& SkillAbility() const { return m_SkillAbility; }

    // Only a greater `Weight` replaces the current ability. When that one is open-ended, a lesser or equal one hands it
    // the target instead, which counts as success.
    bool ExecuteNormalAbility(Entity* target, int normalSkillLevel);
    bool ExecuteInitiativeAbility(Entity* target, int initiativeSkillLevel);
    bool ExecuteAbility(int id, Entity* target);

    Ability* GetNormalAbility(int normalSkillLevel) const;
    Ability* GetInitiativeAbility(int initiativeSkillLevel) const;
    Ability* GetAbility(int id) const;
    /// The first of that kind.
    Ability* GetAbility(AbilityType kind) const;
    /// Seconds, whatever the attack speed; 0 for a level that doesn't exist.
    float GetInitiativeSkillCD(int initiativeSkillLevel) const;

    // A stopped ability stays current until the next `Update`.
    void StopNormalAbility(int normalSkillLevel);
    void InterruptAbility();

    /// One fixed step.
    void Update();

    /// Does nothing for an id without a row, or one that is there already.
    void AddAbility(int skillDataId);
    /// A cast of it that is under way runs to its end.
    void RemoveAbility(int skillDataId);
    /// Stops the current ability and drops them all. Harmless inside a cast, and a second time.
    void Release();

private:
    /// Null when nothing was added.
    std::shared_ptr<Ability> Create(int skillDataId);
    bool Execute(Ability* ability, Entity* target);
    void EndReplaced();

    Abilities m_AllAbility;
    Abilities m_NormalAbility;
    Abilities m_InitiativeAbility;
    Abilities m_SkillAbility;
    std::shared_ptr<Ability> m_CurAbility;
    /// Stopped and no longer current: these end at the next `Update`.
    Abilities m_Replaced;
    /// The one whose end is being announced.
    const Ability* m_Ending = nullptr;
    Entity* m_Owner;
};
