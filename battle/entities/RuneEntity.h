#pragma once

#include "battle/entities/Entity.h"

/// A rune or blood bag that an enemy has dropped. What it does is up to its template's tree and its actor's skills.
class RuneEntity : public Entity {
public:
    /// The actor id of the blood bag.
    static constexpr int BloodBagId = 7007;

    static void Describe(Engine::TypeBuilder<RuneEntity>& type);

protected:
    void InitAttributeData() override { ReadBaseAttributes(); }
    void OnInit() override { m_CanBeAttack = false; }
    void OnDespawn() override;
};
