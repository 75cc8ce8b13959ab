#pragma once

#include "combat/attributes/AttributeBaseData.h"
#include "combat/skills/AbilityType.h"
#include "engine/core/Object.h"

class Cooldown;
class Entity;
struct SkillBusinessData;

/// A skill that an entity can cast.
class IAbility {
public:
    virtual AbilityType GetAbilityType() const = 0;
    virtual Entity* Owner() const = 0;
    virtual void SetOwner(Entity* owner) = 0;
    virtual Cooldown* GetCooldown() const = 0;
    virtual bool Execute(Entity* target) = 0;
    virtual void StopAbility() = 0;

protected:
    ~IAbility() = default;
};

/// A row of table `Skill`, bound to an entity. A cast checks cool-down and range, animates the owner and starts the
/// skill's time line, which does the work. The owner's `AbilitySystem` holds it; others keep a `Handle`.
class Ability : public Engine::Object, public IAbility {
public:
    Ability(Entity& owner, const SkillBusinessData& skillData);
    Ability(const Ability&) = delete;

    /// Never null.
    const SkillBusinessData* const SkillData;

    AbilityStatus Status() const { return m_Status; }
    AbilityType GetAbilityType() const override { return m_AbilityType; }
    /// Null once the owner has gone back to its pool.
    Entity* Owner() const override;
    void SetOwner(Entity* owner) override;
    /// Null once the ability has been taken from its owner.
    Cooldown* GetCooldown() const override;
    bool IsCoolingDown() const;
    /// The owner's attributes as they were at the cast.
    const AttributeBaseData& AttributeData() const { return m_AttributeData; }
    /// The owner's attack range plus the skill's `Distance`. At 0 or less the skill needs no target.
    int Range() const;

    /// Casts, whatever else the owner is casting. False while it cools down, or without a target in range.
    bool Execute(Entity* target) override;
    // The halves of a cast: what it replaces is stopped between them, because both may run the same time line.
    bool Begin(Entity* target);
    void StartTimeLine();
    /// Gives a running cast and its time line a fresh snapshot and another target.
    void UpdateAbilityData(Entity* target);
    /// One fixed step of a running cast.
    virtual void Update();
    /// Announces the end of the cast, and resets the timer and the animator's speed.
    virtual void OnEnd();
    /// Ends a cast that was replaced: the animator now belongs to the new cast.
    void OnReplacedEnd();
    void StopAbility() override;

    void RemoveCooldown();

private:
    /// Seconds; negative for a cast that lasts until it is stopped.
    float SkillTime() const;
    bool IsTargetInRange() const;
    void PlayCastAnimation(Entity& owner) const;
    void ShowUIEffect() const;

    AbilityStatus m_Status = AbilityStatus::Ready;
    /// Seconds cast so far. Only the end of a cast resets it.
    float m_SkillTimer = 0;
    AbilityType m_AbilityType;
    Engine::LifeHandle<Entity> m_Owner;
    Engine::LifeHandle<Entity> m_Target;
    Engine::Handle<Cooldown> m_Cooldown;
    AttributeBaseData m_AttributeData;
};
