#include "battle/entities/BoxEntity.h"

#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameNode.h"
#include "combat/patterns/ZorTransformExtention.h"
#include "framework/util/ViewConst.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// From the box's centre to a hero's capsule.
constexpr float TouchReach = 0.3f;

} // namespace

void BoxEntity::OnInit() {
    m_CanBeAttack = false;
    isFinsh = false;
}

void BoxEntity::OnFrame(float /*deltaTime*/) {
    if (isFinsh || !CheckCollide())
        return;
    isFinsh = true;
    BattleVisit::ShowUI(ViewConst::prefab_UIInGameRandomSkillDialog);
}

bool BoxEntity::CheckCollide() const {
    const HeroEntity* mainHero = GameNode::HeroEntityScript();
    if (!mainHero || mainHero->Dead)
        return false;
    const auto touches = [this](const Entity* hero) {
        return ZorTransformExtention::DistanceXZ(GetTransform(), hero->GetTransform()) <=
               hero->CapsuleRadius() + TouchReach;
    };
    return touches(mainHero) || std::ranges::any_of(EntityMgr().GetEntityGroup(EntityType::Hero), touches);
}

void BoxEntity::OnDespawn() {
    EntityMgr().RemoveEntity(this);
}
