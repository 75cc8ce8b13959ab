/*
 * Clears the field at the end of a mode. The base keeps the timing and calls a virtual ClearField
 * between its two waits, so that a mode can widen what is removed and leave the timing alone.
 */
#include "battle/flow/ClearFieldCommands.h"

#include "battle/entities/Entity.h"
#include "battle/flow/Teardown.h"
#include "battle/state/BattleManager.h"
#include "battle/world/GameNode.h"
#include "framework/commands/CommandChannel.h"

using namespace Engine;
using namespace LumoFramework;

void ClearFieldCommand::ClearFieldSoon() {
    Wait(0.5f, [this] {
        ClearField();
        ReleaseAfter(0.5f, TIME::DELTA_TIME);
    });
}

void ClearFieldCommand::ClearField() {
    Teardown::AutoDespawnGroup(EntityType::Enemy);
}

void BattleUpShotFinishCommand::Execute() {
    // The timer goes before the wait begins, so that the round can't run out during it.
    Battle().ClearRoundTimer();
    ClearFieldSoon();
}

void BattleUpShotFinishCommand::ClearField() {
    ClearFieldCommand::ClearField();
    const Transform* root = GameNode::EnemyRoot();
    if (!root)
        return;
    // Gathered first, because a removal may change the children that are being walked. Entities
    // already on their way out are left to finish, and the handles are tested again below, since
    // one removal may end another entity.
    std::vector<LifeHandle<Entity>> others;
    for (const Transform* child : root->Children())
        if (auto* entity = child->GetComponent<Entity>(); entity && !(entity->IsInPlay() && entity->IsLeaving()))
            others.emplace_back(entity);
    for (const LifeHandle<Entity>& entity : others) {
        if (entity && entity->IsInPlay())
            entity->Withdraw();
        else if (entity)
            Post<DespawnToPoolSignal>(&entity->GetTransform());
    }
}
