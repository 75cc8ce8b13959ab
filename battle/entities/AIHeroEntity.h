#pragma once

#include "battle/entities/TankEntity.h"
#include "engine/script/ScriptTable.h"

/// A tank of the arena, of type Hero or OppositeHero, which a tree drives. Scripts make it, in the order
/// `InitAttributeData`, `Init`, `InitTalentData`, and start it with `EnableBT`.
class AIHeroEntity : public TankEntity {
public:
    static void Describe(Engine::TypeBuilder<AIHeroEntity>& type);

    /// Takes the team's bonuses from `attrInfo` too.
    void InitAttributeData(const Engine::ScriptTablePtr& attrInfo, float extraAtkRate, float extraHpRate);
    void SetEntityRotation(Engine::Quat rotation) { TurnBodyAndTurret(rotation); }

    /// Reports through `PvpBattleEvent` when it was the last of its side.
    void OnDead() override;

protected:
    using Entity::InitAttributeData;
    void OnAwake() override;
    void OnInit() override;
    void OnDespawn() override;

private:
    void InitBehaviourTree();
};
