/*
 * Takes a dropped pickup out of the entity registry as it despawns.
 */
#include "battle/entities/RuneEntity.h"

#include "battle/entities/EntityManager.h"
#include "engine/core/Describe.h"

void RuneEntity::OnDespawn() {
    EntityMgr().RemoveEntity(this);
}

void RuneEntity::Describe(Engine::TypeBuilder<RuneEntity>& type) {
    type.Base<Entity>();
}
