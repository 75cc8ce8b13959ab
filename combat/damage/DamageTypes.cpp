/*
 * Makes the health of entities, and the record of one hit, known to the engine's type
 * descriptions. The quoted names stand apart from the C++ members, so a renamed member keeps its
 * old name there until the string is changed too.
 */
#include "combat/damage/DamageTypes.h"

#include "combat/damage/EntityHealth.h"
#include "engine/core/Describe.h"

using namespace Engine;

void RegisterDamageTypes() {
    Register<EntityHealth>();
    // What the operations of the health take from scripts, and the formula hands them.
    Describe<DamageResult>([](TypeBuilder<DamageResult>& type) {
        type.Field("SkillDamageId", &DamageResult::SkillDamageId)
            .Field("Damage", &DamageResult::Damage)
            .Field("Miss", &DamageResult::Miss)
            .Field("Crit", &DamageResult::Crit)
            .Field("Parry", &DamageResult::Parry)
            .Field("PlayHitAni", &DamageResult::PlayHitAni)
            .Field("FromBuff", &DamageResult::FromBuff)
            .Field("DamageType", &DamageResult::DamageType)
            .Field("EleType", &DamageResult::EleType);
    });
}
