#include "battle/state/CombatData.h"

#include "combat/damage/DamageResult.h"

void CombatData::AddData(const DamageResult& result, bool isAttacker) {
    if (!isAttacker) {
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
    if (result.Damage > MaxDamage) {
        MaxDamage = result.Damage;
        MaxSkillDamageId = result.SkillDamageId;
    }
}
