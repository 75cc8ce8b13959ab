#pragma once

#include "engine/scene/Component.h"

class Ability;

/// Counts the cool-down of one ability in the fixed step. The ability adds it to its owner's object and removes it.
class Cooldown : public Engine::Component {
public:
    /// Set by a cast; clears itself when the time is up.
    bool IsCooldown = false;

    void InitData(Ability* ability);
    /// Seconds, at the attack speed of the ability's latest snapshot; 0 without an ability.
    float CooldownTime() const;

private:
    void OnFixedStep(float deltaTime) override;

    float m_CooldownTimer = 0;
    Engine::Handle<Ability> m_Ability;
};
