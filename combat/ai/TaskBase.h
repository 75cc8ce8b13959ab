#pragma once

#include "battle/entities/Entity.h"
#include "engine/core/Describe.h"
#include "engine/paths/Ground.h"
#include "engine/physics/Physics.h"
#include "engine/trees/Task.h"

#include <fmt/format.h>

class Ability;

/// The blackboard variables through which the tasks talk to each other.
struct TreeVariables {
    /// The root transform of an entity.
    static inline const Engine::BlackboardKey Target{"Target"};
    static inline const Engine::BlackboardKey SkillId{"SkillId"};
    /// A point in the world.
    static inline const Engine::BlackboardKey Destination{"Destination"};
};

/// What the game's actions and conditions share. A task lives as long as its tree owner's object, and keeps its fields
/// through the pool: what it remembers of other entities is a `LifeHandle`.
template <class TaskKind>
class EntityTask : public TaskKind {
public:
    /// A caption for tools; the game doesn't read it.
    virtual std::string info() const { return std::string(this->GetType().Name()); }

protected:
    /// An override calls this one.
    void OnInit() override { m_Entity = this->Agent().template GetComponent<Entity>(); }

    /// Null when there is none, or it has been despawned.
    Engine::Transform* Target() const { return this->Board().template Get<Engine::Transform*>(TreeVariables::Target); }
    Entity* TargetEntity() const {
        const Engine::Transform* target = Target();
        return target ? target->GetComponent<Entity>() : nullptr;
    }
    Engine::Vec3 Destination() const { return this->Board().template Get<Engine::Vec3>(TreeVariables::Destination); }

    // These three need an owner.
    Engine::Transform& Root() const { return m_Entity->GetTransform(); }
    Engine::Vec3 Position() const { return Root().Position(); }
    /// On the ground.
    float DistanceTo(Engine::Vec3 point) const { return Engine::GroundDistance(Position(), point); }

    /// For captions: the constant, or the variable's name.
    template <class T>
    static std::string TextOf(const Engine::TaskParameter<T>& parameter) {
        return parameter.Variable ? parameter.Variable.Name() : fmt::format("{}", parameter.Constant);
    }

    /// The owner; none when the tree's object is no entity.
    Engine::Handle<Entity> m_Entity;
};

class ActionBase : public EntityTask<Engine::ActionTask> {
public:
    static void Describe(Engine::TypeBuilder<ActionBase>& type);

protected:
    void Succeed() { EndAction(true); }
    void Fail() { EndAction(false); }

    // Null without an owner, or while that isn't in play.
    AnimatorControl* Animator() const { return m_Entity ? m_Entity->GetAnimatorControl() : nullptr; }
    AbilitySystem* Abilities() const { return m_Entity ? m_Entity->GetAbilitySystem() : nullptr; }
    /// The owner's ability of the id in "SkillId", or null.
    Ability* ChosenAbility() const;
    void SetTrigger(std::string_view name) const;

    /// Through everything.
    void MoveBy(Engine::Vec3 step) const;
    /// `wanted` when that is above 0, else the owner's own speed. In units a second.
    float SpeedOr(float wanted = 0) const;
    /// Sets the animator's flag "move", which this task then holds.
    void HoldMoveFlag();
    /// Clears the flag, unless another running task holds it.
    void ReleaseMoveFlag();
    /// A branch that takes over starts before the one below it stops, so a stop must ask this of what it switches off.
    bool IsHeldByAnother(const Engine::Handle<Engine::ActionTask>& holder) const;
};

/// An action that does one thing to its owner and succeeds; without an owner it fails.
class OwnerAction : public ActionBase {
    virtual void Act(Entity& owner) = 0;

    void OnExecute() final {
        if (!m_Entity)
            return Fail();
        Act(*m_Entity);
        Succeed();
    }
};

class ConditionBase : public EntityTask<Engine::ConditionTask> {
public:
    static void Describe(Engine::TypeBuilder<ConditionBase>& type);
};

/// An entity's capsule as the tasks cast it: the ends of its axis lie at the collider's tips, and nothing is scaled.
/// Without a collider it is the entity's position.
struct BodyCapsule {
    explicit BodyCapsule(const Entity& entity);

    /// Everything that it meets on that way, in no order. Valid until the next cast.
    std::span<const Engine::RaycastHit> Cast(Engine::Vec3 direction, float length, Engine::LayerMask layers) const;

    Engine::Vec3 Lower;
    Engine::Vec3 Upper;
    float Radius = 0;
};

/// Level and of length 1: 0 degrees is +z, 90 is +x.
inline Engine::Vec3 DirectionOfYaw(float degrees) {
    return {std::sin(glm::radians(degrees)), 0, std::cos(glm::radians(degrees))};
}
