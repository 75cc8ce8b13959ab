#pragma once

#include "battle/entities/EnemyEntity.h"

/// An enemy of the idle mode. Its death counts for the next wave and for no level, and drops the mode's own loot.
class HookEnemyEntity : public EnemyEntity {
public:
    static void Describe(Engine::TypeBuilder<HookEnemyEntity>& type);

    void OnDead() override;

protected:
    void OnAwake() override;

private:
    void OnDeadToDo();
    void OnCreateItem();
    /// False when the draw gives nothing.
    bool DropOrdinaryLoot();
    void DropBossLoot();
    void Drop(int itemId, int count);
};

/// A tank of the idle team. Its tree drives it; it has no health bar, because nothing hurts it.
class HookHeroEntity : public WalkingEntity {
public:
    static void Describe(Engine::TypeBuilder<HookHeroEntity>& type);

    void InitTalentData(int normalSkillLevel, int initiativeSkillLevel);

protected:
    void OnAwake() override;
    void InitAttributeData() override;
    void OnInit() override;
    void OnDespawn() override;
};
