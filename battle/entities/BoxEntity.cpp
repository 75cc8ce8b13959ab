/*
 * Watches each frame for a hero's touch, then pauses the game and opens the skill dialog once. The
 * flag isFinsh guards against a second opening and is cleared when the object is enabled, so a
 * reused box works again.
 */
#include "battle/entities/BoxEntity.h"

#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameLogic.h"
#include "engine/core/Describe.h"
#include "framework/util/ViewConst.h"

using namespace Engine;
using namespace LumoFramework;

void BoxEntity::OnInit() {
    m_CanBeAttack = false;
    isFinsh = false;
}

void BoxEntity::OnFrame(float /*deltaTime*/) {
    if (isFinsh || !CheckCollide())
        return;
    // Set before the dialog is asked for, since the hero still touches the box in the next frames.
    isFinsh = true;
    GameLogic::SetPause(true); // a team that fell while the pick loads would learn nothing
    // Handed over twice, so the pause ends by either of the dialog's two callbacks.
    const auto resume = [] { GameLogic::SetPause(false); };
    BattleVisit::ShowUI(ViewConst::prefab_UIInGameRandomSkillDialog, {}, resume, /*whenLeft=*/resume);
}

bool BoxEntity::CheckCollide() const {
    return HeroEntity::AnyTouches(GetTransform().Position());
}

void BoxEntity::OnDespawn() {
    EntityMgr().RemoveEntity(this);
}

void BoxEntity::Describe(TypeBuilder<BoxEntity>& type) {
    type.Base<Entity>();
}
