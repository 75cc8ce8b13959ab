/*
 * Runs an arena tank through its life: set up, given a behaviour tree that knows friend from foe,
 * and taken out of the fight at its death. OnInit leaves the tree switched off until a script
 * enables it. OnDead removes the tank from the entity manager and reports the result once its side
 * is empty, and OnDespawn releases what is left before the object is used again.
 */
#include "battle/entities/AIHeroEntity.h"

#include "battle/entities/EntityManager.h"
#include "battle/state/BattleManager.h"
#include "battle/state/BattleSignals.h"
#include "combat/attributes/AttrItemData.h"
#include "combat/skills/AbilitySystem.h"
#include "engine/core/Describe.h"
#include "engine/trees/TreeOwner.h"
#include "framework/commands/CommandChannel.h"
#include "presentation/field/AnimatorConst.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

void AIHeroEntity::OnAwake() {
    TankEntity::OnAwake();
    AvoidOthers(/*avoidedLayers=*/1);
}

void AIHeroEntity::InitAttributeData(const ScriptTablePtr& attrInfo, float extraAtkRate, float extraHpRate) {
    AttributeData = AttributeBaseData(AttrItemData(attrInfo.get()), extraAtkRate, extraHpRate);
}

void AIHeroEntity::OnInit() {
    PrepareTank();
    InitBehaviourTree();
    OpenCombatData();
}

void AIHeroEntity::InitBehaviourTree() {
    AddTreeVariables();
    // Without a tree there is no blackboard to fill, so the rest is skipped.
    if (GiveTree(ActorData->PVPBT) == TreeLoad::Missing)
        return;
    // Also for a tree that it has kept: in its last life it may have fought for the other side.
    const bool isOwn = GetEntityType() == EntityType::Hero;
    Blackboard& board = GetTreeOwner()->Board();
    // Both entries are seen from this tank: one of type OppositeHero gets Hero as its target and
    // OppositeHero as its team.
    board.Set("TargetType", isOwn ? EntityType::OppositeHero : EntityType::Hero);
    board.Set("TeamType", isOwn ? EntityType::Hero : EntityType::OppositeHero);
    EnableBT(false);
}

void AIHeroEntity::OnDead() {
    // A tank that has already left play is not taken out twice, so its side's end is not reported
    // twice.
    if (!IsInPlay())
        return;
    RunTree();
    HaltAgent();
    SetAnimatorBool(AnimatorConst::Bool_Move, false);
    DespawnHealthBar();
    // Must come before the count below, which would otherwise include this tank.
    EntityMgr().RemoveEntity(this);
    if (AbilitySystem* abilities = GetAbilitySystem())
        abilities->InterruptAbility();

    const EntityType side = GetEntityType();
    if (side == EntityType::Hero)
        Post<HeroDeadSignal>(EntityId);
    // With two tanks on a side, the first death leaves one and returns here; the second leaves
    // none and goes on to report.
    if (EntityMgr().GetSelfGroupCount(side) > 0)
        return;
    // The event's argument tells the outcome: 1 when the opposite side is wiped out, 0 when the
    // heroes are.
    if (side == EntityType::OppositeHero)
        Battle().PvpBattleEvent(1);
    else if (side == EntityType::Hero)
        Battle().PvpBattleEvent(0);
}

void AIHeroEntity::OnDespawn() {
    // A tank may be despawned without having died, so the tree, the agent and the health bar are
    // dealt with here as well.
    EnableBT(false);
    UnbindAgent();
    DespawnHealthBar();
    ReleaseRoguelikeSystem();
}

void AIHeroEntity::Describe(TypeBuilder<AIHeroEntity>& type) {
    type.Base<TankEntity>()
        .Method("InitAttributeData",
                [](AIHeroEntity& self, const ScriptTablePtr& attrInfo, float extraAtkRate, float extraHpRate) {
                    self.InitAttributeData(attrInfo, extraAtkRate, extraHpRate);
                })
        .Method("SetEntityRotation", &AIHeroEntity::SetEntityRotation);
}
