/*
 * Runs an ally's life from its row in the call table. The row is looked up along with the
 * attributes, and set-up then reads it to decide whether the ally gets a collider and which tree
 * it runs. Each fixed step counts down an optional lifetime and keeps the body on the map. Death
 * only reports the loss; despawning is what stops the tree and resets the object for its next use.
 */
#include "battle/entities/SubHeroEntity.h"

#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/flow/Outcome.h"
#include "battle/state/BattleManager.h"
#include "battle/world/BattleVisit.h"
#include "battle/world/GameNode.h"
#include "combat/attributes/AttributeConst.h"
#include "engine/core/Describe.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "framework/util/ViewConst.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

/// The language text that warns of a hit on the guarded ally.
constexpr int UnderAttackText = 51007;
constexpr float CapsuleHeight = 3;

// Multiplies in 64 bits, then converts to float, which holds whole numbers exactly only up to
// 16777216. A value of 100000 at 300 gives a product of 30000000, so large results may lose their
// last digits.
std::int64_t PerMilleOf(std::int64_t value, int perMille) {
    return RoundToInt64(GameConst::MilliValue * static_cast<float>(value * perMille));
}

} // namespace

// Adds the hero's shares on top of the ally's own base values. They are worked out once from the
// hero's present attributes, so later changes to the hero don't carry over.
void SubHeroEntity::InitAttributeData() {
    m_ActorCallData = Tables::Row<ActorCallBusinessDataList>(ActorData->ID);
    ReadBaseAttributes();
    const HeroEntity* hero = GameNode::HeroEntityScript();
    if (!m_ActorCallData || !hero)
        return;
    const AttributeBaseData& tank = hero->AttributeData;
    AttributeData.AddAttributeValue(AttributeConst::Hp, PerMilleOf(tank.Hp, m_ActorCallData->InheritTankHp));
    AttributeData.AddAttributeValue(AttributeConst::Atk, PerMilleOf(tank.Atk, m_ActorCallData->InheritTankAtk));
}

void SubHeroEntity::OnInit() {
    UseHeroHealth();
    // Needs the row that `InitAttributeData` has looked up.
    m_CanBeAttack = m_ActorCallData && m_ActorCallData->OrBeAttacked == 1;
    if (m_CanBeAttack) {
        CapsuleCollider& capsule = GetObject().GetOrAddComponent<CapsuleCollider>();
        capsule.SetRadius(TankRadius);
        capsule.SetHeight(CapsuleHeight);
        // Half the height puts the centre at 1.5, so the capsule stands on the object's origin
        // instead of sinking through the ground.
        capsule.SetCenter({0, CapsuleHeight / 2, 0});
        ClaimColliders();
    }
    // The object may have lived before, and the old count would cut the new life short.
    m_LifeTimer = 0;
    // A tree kept from an earlier life counts as well as a fresh one; only a missing tree, or an
    // ally already dead, prevents the start.
    if (m_ActorCallData && !m_ActorCallData->Beahvior.empty() &&
        GiveTree(m_ActorCallData->Beahvior) != TreeLoad::Missing && !Dead)
        EnableBT(true);
    PrepareAgent();
    ChooseGraph();
}

void SubHeroEntity::OnFixedUpdate() {
    if (!IsInPlay())
        return;
    if (LifeTime > 0) {
        // Compares the time that is left, before this step is counted. Returning at once spares a
        // despawned ally the clamping below.
        if (IsTimeUp(LifeTime - m_LifeTimer))
            return Despawn();
        m_LifeTimer += Time::FixedDeltaTime;
    }
    ClampToMap(CapsuleRadius());
}

void SubHeroEntity::OnBeHit(float /*hittedAngle*/, bool /*playHitAni*/) {
    if (Battle().CurrentStageType() == StageType::DungeonDefense)
        BattleVisit::ShowUI(ViewConst::prefab_UIGameTipsTextDialog, {UnderAttackText});
}

void SubHeroEntity::OnDead() {
    Outcome::OfMode().AllyLost();
}

void SubHeroEntity::OnDespawn() {
    EnableBT(false);
    UnbindAgent();
    EntityMgr().RemoveEntity(this);
    DespawnHealthBar();
    // Bubbles left showing would still be there when the object is used again.
    for (const char* name :
         {"TalkBubbles_01", "TalkBubbles_02", "TalkBubbles_03", "TalkBubbles_04", "TalkBubbles_Stop"})
        if (Transform* bubble = GetTransform().FindDescendant(name))
            bubble->GetObject().SetActive(false);
    LifeTime = 0; // a level may place it next
}

void SubHeroEntity::Describe(TypeBuilder<SubHeroEntity>& type) {
    type.Base<WalkingEntity>().Property("LifeTime", &SubHeroEntity::LifeTime, &SubHeroEntity::LifeTime);
}
