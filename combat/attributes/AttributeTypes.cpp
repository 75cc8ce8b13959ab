/*
 * Registers both kinds of attribute record, together with the id constants, in a single engine
 * call.
 */
#include "combat/attributes/AttributeTypes.h"

#include "combat/attributes/AttrItemData.h"
#include "combat/attributes/AttributeBaseData.h"
#include "combat/attributes/AttributeConst.h"
#include "engine/core/Type.h"

void RegisterAttributeTypes() {
    Engine::Register<AttrItemData, AttributeBaseData, AttributeConst>();
}
