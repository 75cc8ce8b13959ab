#pragma once

#include "engine/core/Type.h"
#include "presentation/field/AnimatorConst.h"

namespace Engine {
class Animator;
}
class Entity;

/// How an entity drives its model's animator. Without an animator every call does nothing, or answers false or 0.
class AnimatorControl : public Engine::Object {
public:
    static void Describe(Engine::TypeBuilder<AnimatorControl>& type);

    /// Takes the first animator on or below the owner.
    explicit AnimatorControl(Entity& owner);
    /// Without an owner: it takes every trigger, and knows no clip names.
    explicit AnimatorControl(Engine::Animator* animator);

    Entity* Owner() const;

    void SetBool(std::string_view name, bool value);
    bool GetBool(std::string_view name) const;
    /// A dead owner takes only "die", so that a late hit or attack can't cut its death short.
    void SetTrigger(std::string_view name);
    /// Takes back a trigger that no transition has used yet.
    void RestTrigger(std::string_view name);
    /// On a frozen model it counts from the thaw on.
    void SetSpeed(float speed);
    void SetFrozen(bool frozen);

    bool IsPlaying(std::string_view stateName) const;
    /// How often the present state has played through.
    float GetCurAnimatorRatio() const;
    /// The present state's length in seconds.
    float GetCurAnimatorLength() const;
    /// The clip that plays an action: "attack1" gives "Boss_1002_Attack1_Ani".
    std::string GetAnimatorName(std::string_view action) const;
    /// The length in seconds of that clip; 0 when the model has none.
    float GetAnimatorLength(std::string_view action) const;

private:
    Engine::Handle<Engine::Animator> m_Animator;
    Engine::Handle<Entity> m_Owner;
    float m_Speed = 1;
    bool m_IsFrozen = false;
};
