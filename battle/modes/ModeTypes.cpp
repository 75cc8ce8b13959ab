/*
 * Registers the idle mode's two entity types with the engine.
 */
#include "battle/modes/ModeTypes.h"

#include "battle/modes/HookEntities.h"
#include "engine/core/Describe.h"

void RegisterModeTypes() {
    Engine::Register<HookEnemyEntity>();
    Engine::Register<HookHeroEntity>();
}
