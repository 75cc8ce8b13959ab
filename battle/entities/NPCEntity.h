#pragma once

#include "battle/entities/Entity.h"

struct NpcData;

/// Somebody who waits at the gate. When the main hero comes near it opens its panel, finishes the level and leaves. It
/// gets `InitNpcData` instead of `Init`, and isn't registered.
class NPCEntity : public Entity {
public:
    static void Describe(Engine::TypeBuilder<NPCEntity>& type);

    /// With null it never opens anything.
    void InitNpcData(const NpcData* data);
    virtual void Tirgger();
    /// Finishes the level, opens the door, and returns to the pool.
    void OnDead() override;

    /// Null before `InitNpcData`.
    const NpcData* excleData = nullptr;
    /// The hero has come near.
    bool isTirgger = false;

protected:
    void OnEnable() override;
    void InitAttributeData() override { ReadBaseAttributes(); }
    void OnInit() override { m_CanBeAttack = false; }
    void OnFixedUpdate() override;
};
