/*
 * Lets a trap initialise itself from its template's actor id as soon as it is enabled, and drives
 * it by a tree. With id 0 it waits for somebody else to do so. If initialising fails, the first
 * fixed step despawns it, not `OnEnable`. Its box collider is switched off on enabling and again
 * before each start of the tree.
 */
#include "battle/entities/TrapEntity.h"

#include "battle/entities/EntityManager.h"
#include "engine/core/Describe.h"
#include "engine/paths/PathAgent.h"
#include "engine/physics/Collider.h"
#include "framework/timers/Timer.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

// A failure leaves it where it is until its first step, because whoever has spawned it may `Init` it with another id.
void TrapEntity::OnEnable() {
    if (TrapId != 0)
        TryInit(EntityManager::GenerateSerialId(), TrapId, EntityType::Trap);
    DisableBox();
}

void TrapEntity::OnInit() {
    m_CanBeAttack = false;
    // The tree gets unscaled time, so the time scale doesn't slow it.
    InitBehaviourTree(TIME::UNSCALED_DELTA_TIME);
    PrepareAgent();
    // The agent may move the trap but not turn it.
    if (EntityAIPath)
        EntityAIPath->Rotates = false;
    ChooseGraph();
}

void TrapEntity::DisableBox() {
    if (BoxCollider* box = GetComponent<BoxCollider>())
        box->SetEnabled(false);
}

void TrapEntity::EnableBT(bool enable) {
    if (enable)
        DisableBox();
    MonsterEntity::EnableBT(enable);
}

// A trap with id 0 is never despawned here, even out of play. An `IfCollision` of 0 exempts a trap
// from the map's bounds; the others are held by their position alone, without regard to their
// size.
void TrapEntity::OnFixedUpdate() {
    if (!IsInPlay() && TrapId != 0)
        Despawn();
    else if (!ActorData || ActorData->IfCollision != 0)
        ClampToMap(/*margin=*/0);
}

void TrapEntity::OnAutoDespawn() {
    LeaveHeroSearch();
    DespawnHealthBar();
    Despawn();
}

void TrapEntity::OnDespawn() {
    EnableBT(false);
    UnbindAgent();
    DespawnHealthBar();
    EntityMgr().RemoveEntity(this);
}

void TrapEntity::Describe(TypeBuilder<TrapEntity>& type) {
    type.Base<MonsterEntity>().Field("TrapId", &TrapEntity::TrapId);
}
