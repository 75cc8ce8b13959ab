#include "battle/entities/RuneEntity.h"

#include "battle/entities/EntityManager.h"

void RuneEntity::OnDespawn() {
    EntityMgr().RemoveEntity(this);
}
