/*
 * Keeps one tank's running totals by folding in one result at a time, from the giver's or the
 * receiver's side, and shows them to scripts. Healing arrives as negative damage, so both sides
 * subtract it to get positive sums.
 */
#include "battle/state/CombatData.h"

#include "combat/damage/DamageResult.h"
#include "engine/core/Describe.h"

void CombatData::AddData(const DamageResult& result, bool isAttacker) {
    if (!isAttacker) {
        // A cure of 50 comes in as -50 and raises BeCureHealth by 50. A result of 0 takes the same
        // branch and changes nothing.
        if (result.Damage >= 1)
            TakeDamage += result.Damage;
        else
            BeCureHealth -= result.Damage;
        return;
    }

    switch (result.DamageType) {
    case DamageType::Normal: NormalDamage += result.Damage; break;
    case DamageType::Skill:
    case DamageType::Initiative: SkillDamage += result.Damage; break;
    case DamageType::Cure: CureHealth -= result.Damage; break;
    case DamageType::Collision: break;
    }
    // A collision enters no total above, yet it can set the maximum. A tie keeps the earlier hit
    // and its row.
    if (result.Damage > MaxDamage) {
        MaxDamage = result.Damage;
        MaxSkillDamageId = result.SkillDamageId;
    }
}

void CombatData::Describe(Engine::TypeBuilder<CombatData>& type) {
    using Self = CombatData;
    type.Method("AddData", &Self::AddData)
        .Property("LuaMaxDamage", &Self::LuaMaxDamage)
        .Field("NormalDamage", &Self::NormalDamage)
        .Field("SkillDamage", &Self::SkillDamage)
        .Field("CureHealth", &Self::CureHealth)
        .Field("BeCureHealth", &Self::BeCureHealth)
        .Field("TakeDamage", &Self::TakeDamage)
        .Field("MaxDamage", &Self::MaxDamage)
        .Field("MaxSkillDamageId", &Self::MaxSkillDamageId)
        .Field("AttackTimes", &Self::AttackTimes)
        .Field("InitiativeTimes", &Self::InitiativeTimes)
        .Field("BeTouchTimes", &Self::BeTouchTimes)
        .Field("BeHitTimes", &Self::BeHitTimes);
}
