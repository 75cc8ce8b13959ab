/*
 * Publishes the attribute ids and the table codes by name through the engine's type description,
 * and tells bosses from other actors. The ids come from the shared field table, while the codes
 * are written out one by one, so a new code needs its own line here.
 */
#include "combat/attributes/AttributeConst.h"

#include "combat/attributes/AttributeField.h"
#include "engine/core/Describe.h"
#include "tables/lookups/ActorLookups.h"

void AttributeConst::Describe(Engine::TypeBuilder<AttributeConst>& type) {
    // The table holds solo attributes and twins alike, so Crit goes in as 6 and TeamCrit as 106.
    for (const AttributeField& field : AttributeFields)
        type.Constant(field.Name, field.Id);
    type.Constant("AirNpc", AirNpc)
        .Constant("GroundNpc", GroundNpc)
        .Constant("MeleeAttackNpc", MeleeAttackNpc)
        .Constant("LongRangeAttackNpc", LongRangeAttackNpc)
        .Constant("NormalNpc", NormalNpc)
        .Constant("EliteNpc", EliteNpc)
        .Constant("BossNpc", BossNpc)
        .Constant("MinionNpc", MinionNpc)
        .Constant("EleTypeFire", EleTypeFire)
        .Constant("EleTypeIce", EleTypeIce)
        .Constant("EleTypeThunder", EleTypeThunder)
        .Constant("EleTypeCorrode", EleTypeCorrode)
        .Constant("DmageFactorType1", DmageFactorType1)
        .Constant("DmageFactorType2", DmageFactorType2)
        .Constant("DmageFactorType3", DmageFactorType3);
}

bool IsBoss(const ActorBusinessData* actor) {
    return actor && actor->ActorType == AttributeConst::BossNpc;
}
