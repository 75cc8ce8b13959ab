/*
 * Describes the battle's entity classes, their manager and three enums to the engine's type
 * system, so that their members can be reached by name, scripts included. Each Describe names its
 * base and adds only what is new to its class, and RegisterEntitiesTypes hands the enums and then
 * the classes over. The names are plain strings: renaming a C++ member leaves them as they are,
 * while changing a string cuts off whoever uses it. Lambdas stand where a member can't be bound
 * directly, as with overloads, templates, references and script tables.
 */
#include "battle/entities/EntitiesTypes.h"

#include "battle/entities/AIHeroEntity.h"
#include "battle/entities/BoxEntity.h"
#include "battle/entities/EnemyEntity.h"
#include "battle/entities/EntityManager.h"
#include "battle/entities/HeroEntity.h"
#include "battle/entities/NPCEntity.h"
#include "battle/entities/RuneEntity.h"
#include "battle/entities/SubHeroEntity.h"
#include "battle/entities/Teleport.h"
#include "battle/entities/TrapEntity.h"
#include "battle/flow/ScriptIds.h"
#include "battle/state/BattleManager.h"
#include "combat/buffs/BuffSystem.h"
#include "combat/bullets/SkillBulletType4View.h"
#include "combat/damage/EntityHealth.h"
#include "combat/patterns/ZorShotCtrl.h"
#include "combat/roguelike/RoguelikeSkillSystem.h"
#include "combat/skills/AbilitySystem.h"
#include "combat/skills/SkillMoveSystem.h"
#include "combat/skills/SkillTimeLineSystem.h"
#include "engine/core/Describe.h"
#include "engine/paths/PathAgent.h"
#include "engine/physics/Collider.h"
#include "presentation/field/AnimatorControl.h"
#include "presentation/field/HealthViewBase.h"
#include "tables/lookups/ActorLookups.h"

using namespace Engine;
using namespace LumoFramework;

// What is listed here also serves the types that name Entity as their base, directly or through
// others, so a member belongs here only if all of them share it. The methods are bound as member
// pointers, and for virtual ones C++ picks the override by the object's real type: OnDead called
// by name on an enemy runs EnemyEntity::OnDead.
void Entity::Describe(TypeBuilder<Entity>& type) {
    using Self = Entity;
    // A property with one accessor can be read but not set, as with ActorData, FullEnergy and the
    // systems. Where the same member stands twice, a write goes straight into it: setting Dead
    // changes the flag without running Die. AttackingEnemy is the exception, since its writes go
    // through SetAttackingEnemy. EntityMgr and CachedTransform answer references, which their
    // lambdas turn into pointers.
    type.Base<View>()
        .Field("EntityName", &Self::EntityName)
        .Field("EntityAIPath", &Self::EntityAIPath)
        .Field("EntitySeeker", &Self::EntitySeeker)
        .Field("SimpleModifier", &Self::SimpleModifier)
        .Property("EntityId", &Self::EntityId, &Self::EntityId)
        .Property("EntityType", &Self::GetEntityType)
        .Property("ActorData", [](const Self& self) { return self.ActorData; })
        .Property("AttributeData", &Self::AttributeData, &Self::AttributeData)
        .Property("Dead", &Self::Dead, &Self::Dead)
        .Property("IsStunning", &Self::IsStunning, &Self::IsStunning)
        .Property("IsJumpping", &Self::IsJumpping, &Self::IsJumpping)
        .Property("IsHoldOnNormalSkill", &Self::IsHoldOnNormalSkill, &Self::IsHoldOnNormalSkill)
        .Property("RemoveEnterNextLevel", &Self::RemoveEnterNextLevel, &Self::RemoveEnterNextLevel)
        .Property("BeHitCount", &Self::BeHitCount, &Self::BeHitCount)
        .Property("CanBeAttack", &Self::CanBeAttack)
        .Property("AttackInterval", &Self::AttackInterval, &Self::AttackInterval)
        .Property("AttackingEnemy", &Self::AttackingEnemy, &Self::SetAttackingEnemy)
        .Property("FullEnergy", &Self::FullEnergy)
        .Property("CurEnergy", &Self::CurEnergy, &Self::CurEnergy)
        .Property("EnergyRate", &Self::EnergyRate)
        .Property("NormalSkillLevel", &Self::NormalSkillLevel, &Self::NormalSkillLevel)
        .Property("InitiativeSkillLevel", &Self::InitiativeSkillLevel, &Self::InitiativeSkillLevel)
        .Property("PassiveSkill1Level", &Self::PassiveSkill1Level, &Self::PassiveSkill1Level)
        .Property("PassiveSkill2Level", &Self::PassiveSkill2Level, &Self::PassiveSkill2Level)
        .Property("healthView", &Self::healthView, &Self::healthView)
        .Property("BuffSystem", &Self::GetBuffSystem)
        .Property("SkillTimeLineSystem", &Self::GetSkillTimeLineSystem)
        .Property("AbilitySystem", &Self::GetAbilitySystem)
        .Property("SkillMoveSystem", &Self::GetSkillMoveSystem)
        .Property("EntityHealth", &Self::GetEntityHealth)
        .Property("AnimatorControl", &Self::GetAnimatorControl)
        .Property("EntityMgr", [](const Self& self) { return &self.EntityMgr(); })
        .Property("CapsuleCollider", &Self::GetCapsuleCollider)
        .Property("CachedTransform", [](const Self& self) { return &self.CachedTransform(); })
        .Property("TopTransform", &Self::TopTransform)
        .Property("CenterTransform", &Self::CenterTransform)
        .Property("BottomTransform", &Self::BottomTransform)
        .Property("BodyTransform", &Self::BodyTransform)
        .Property("RotateTransform", &Self::RotateTransform)
        .Property("BaseRTrans", &Self::BaseRTrans, &Self::BaseRTrans)
        .Property("BaseRScale", &Self::BaseRScale, &Self::BaseRScale)
        .Method("Init", &Self::Init)
        .Method("Die", &Self::Die)
        .Method("OnDead", &Self::OnDead)
        .Method("Despawn", &Self::Despawn)
        .Method("AutoDespawn", &Self::AutoDespawn)
        .Method("AddSkillEnergy", &Self::AddSkillEnergy)
        .Method("EnterStun", &Self::EnterStun)
        .Method("ExitStun", &Self::ExitStun)
        .Method("BeHit", &Self::BeHit)
        .Method("StartHittedScale", &Self::StartHittedScale)
        .Method("SetMeshPower", &Self::SetMeshPower)
        .Method("SetBeHitMeshPower", &Self::SetBeHitMeshPower)
        .Method("ResetMeshPower", &Self::ResetMeshPower)
        .Method("SetMeshColor", &Self::SetMeshColor)
        .Method("ResetMeshColor", &Self::ResetMeshColor)
        .Method("SetShieldMeshMaterials", &Self::SetShieldMeshMaterials)
        .Method("ResetMeshMaterials", &Self::ResetMeshMaterials)
        .Method("SetRotateSpeed", &Self::SetRotateSpeed)
        .Method("ResetRotateSpeed", &Self::ResetRotateSpeed)
        .Method("SetTailEffectActive", &Self::SetTailEffectActive)
        .Method("AddShotCtrl", &Self::AddShotCtrl)
        .Method("ShotCtrlIsContainId", &Self::ShotCtrlIsContainId)
        .Method("ShotCtrlFire", &Self::ShotCtrlFire)
        .Method("ShotCtrlStop", &Self::ShotCtrlStop)
        .Method("AddEncircleBullet", &Self::AddEncircleBullet)
        .Method("RemoveEncircleBullet", &Self::RemoveEncircleBullet)
        .Method("AddEncircleBulletSpeed", &Self::AddEncircleBulletSpeed)
        .Method("ClearEncircleBullet", &Self::ClearEncircleBullet)
        .Method("AttachHeroHealthBar", &Self::AttachHeroHealthBar)
        .Method("AttachAllyHealthBar", &Self::AttachAllyHealthBar)
        .Method("EnableBT", &Self::EnableBT);
}

// Mixes two kinds of entries: properties and methods need the manager's instance, while the static
// ones, such as GetRelation and GenerateSerialId, are called on the type itself.
void EntityManager::Describe(TypeBuilder<EntityManager>& type) {
    using Self = EntityManager;
    // Publishes a static float under a name, readable and writable. The inner lambdas copy the
    // pointer, so they stay valid after this function returns, as the statics they point to live
    // as long as the program. `type` is held by reference, but only the helper itself uses it,
    // while this function still runs.
    const auto timer = [&type](const char* name, float* value) {
        type.StaticProperty(
            name, [value] { return *value; }, [value](float seconds) { *value = seconds; });
    };
    // One pair for each side. Reads and writes go through the address, so a value set from outside
    // is at once the one that the C++ code sees, and the other way round.
    timer("HeroSkillCDTime", &HeroSkillCDTime);
    timer("HeroSkillCDTimer", &HeroSkillCDTimer);
    timer("OppositeHeroSkillCDTime", &OppositeHeroSkillCDTime);
    timer("OppositeHeroSkillCDTimer", &OppositeHeroSkillCDTimer);
    // GetEntityByID is a template and needs its type fixed before it can be bound. Here it is
    // Entity, so callers get the common base whatever the unit is.
    type.Base<IModule>()
        .Property("EntityCount", &Self::EntityCount)
        .Property("MBattleManager", [](const Self& self) { return &self.MBattleManager(); })
        .Method("AddEntity", &Self::AddEntity)
        .Method("RemoveEntity", &Self::RemoveEntity)
        .Method("HasEntity", &Self::HasEntity)
        .Method("GetAllEntity", &Self::GetAllEntity)
        .Method("HasEntityGroup", &Self::HasEntityGroup)
        .Method("GetEntityGroupCount", &Self::GetEntityGroupCount)
        .Method("GetSelfGroupCount", &Self::GetSelfGroupCount)
        .Method("GetEntityIndexInGroup", &Self::GetEntityIndexInGroup)
        .Method("GetEntityGroup",
                [](const Self& self, EntityType entityType, std::optional<RelationType> relation) {
                    // Puts two overloads under one name. A relation that is left out picks the
                    // form without one; passing RelationType::Unknown is not the same, as it still
                    // goes to the form with two arguments.
                    return relation ? self.GetEntityGroup(entityType, *relation) : self.GetEntityGroup(entityType);
                })
        .Method("GetOppositeEntityGroup", &Self::GetOppositeEntityGroup)
        .Method("GetEntityByID", [](const Self& self, int actorId) { return self.GetEntityByID<Entity>(actorId); })
        .Method("ClearEntity", &Self::ClearEntity)
        .Method("OnEnterNextLevel", &Self::OnEnterNextLevel)
        .Method("CheckEnemyType", &Self::CheckEnemyType)
        .Static("GetRelation", &Self::GetRelation)
        .Static("GetEntityCamps",
                [](EntityType entityType, RelationType relation) {
                    // The name inside the lambda means the manager's own static function.
                    const auto camps = GetEntityCamps(entityType, relation);
                    // No camps give an empty value and not an empty list, so a caller has to test
                    // the result before going through it.
                    return camps.empty() ? Value() : ToValue(camps);
                })
        .Static("GenerateSerialId", &Self::GenerateSerialId)
        .Static("SetSkillCDTime", &Self::SetSkillCDTime)
        .Static("GetSkillCDTimer", &Self::GetSkillCDTimer);
}

// Adds what heroes and AI heroes share. Sub-heroes don't come through here.
void TankEntity::Describe(TypeBuilder<TankEntity>& type) {
    type.Base<Entity>()
        .Property("RoguelikeSystem", &TankEntity::RoguelikeSystem, &TankEntity::RoguelikeSystem)
        .Method("InitTalentData", [](TankEntity& self, int normal, int initiative, int passive1, int passive2,
                                     const ScriptTablePtr& passiveSkills, const ScriptTablePtr& equipSkills) {
            // The four levels come first, then the two tables, passive skills before equipment
            // skills. Both tables have the same type, so swapping them would go unnoticed by the
            // compiler. They are turned into native id lists here, and InitTalentData itself never
            // sees a script table.
            self.InitTalentData(normal, initiative, passive1, passive2, ReadScriptIds(passiveSkills),
                                ReadScriptIds(equipSkills));
        });
}

// Only LockTarget is new; the talents and the roguelike system come from TankEntity.
void HeroEntity::Describe(TypeBuilder<HeroEntity>& type) {
    type.Base<TankEntity>().Field("LockTarget", &HeroEntity::LockTarget);
}

void AIHeroEntity::Describe(TypeBuilder<AIHeroEntity>& type) {
    type.Base<TankEntity>()
        .Method("InitAttributeData",
                [](AIHeroEntity& self, const ScriptTablePtr& attrInfo, float extraAtkRate, float extraHpRate) {
                    // The lambda settles which InitAttributeData is meant: the one that takes a
                    // table and two rates, and not the form without arguments that EnemyEntity
                    // overrides. Unlike the tables of InitTalentData, this one is passed on as it
                    // is.
                    self.InitAttributeData(attrInfo, extraAtkRate, extraHpRate);
                })
        .Method("SetEntityRotation", &AIHeroEntity::SetEntityRotation);
}

// Based on Entity and not on TankEntity, so RoguelikeSystem and InitTalentData can't be reached on
// a sub-hero.
void SubHeroEntity::Describe(TypeBuilder<SubHeroEntity>& type) {
    type.Base<Entity>().Property("LifeTime", &SubHeroEntity::LifeTime, &SubHeroEntity::LifeTime);
}

// Adds no names, but the link is needed: enemies and traps name this type as their base and reach
// Entity's members through it.
void MonsterEntity::Describe(TypeBuilder<MonsterEntity>& type) {
    type.Base<Entity>();
}

void EnemyEntity::Describe(TypeBuilder<EnemyEntity>& type) {
    type.Base<MonsterEntity>();
}

// A trap counts as a monster here, and shares that base with the enemies.
void TrapEntity::Describe(TypeBuilder<TrapEntity>& type) {
    type.Base<MonsterEntity>().Field("TrapId", &TrapEntity::TrapId);
}

// The base link alone makes Entity's members available; the same holds for boxes and NPCs below.
void RuneEntity::Describe(TypeBuilder<RuneEntity>& type) {
    type.Base<Entity>();
}

void BoxEntity::Describe(TypeBuilder<BoxEntity>& type) {
    type.Base<Entity>();
}

void NPCEntity::Describe(TypeBuilder<NPCEntity>& type) {
    type.Base<Entity>();
}

// Based on View, so a teleport has none of Entity's members, such as an id, health or Despawn.
void Teleport::Describe(TypeBuilder<Teleport>& type) {
    type.Base<View>().Field("Enable", &Teleport::Enable);
}

// Has to run before anything looks these types up by name.
void RegisterEntitiesTypes() {
    // Each value is listed by hand. One that is added to the C++ enum needs its pair here too, or
    // it has no name outside.
    DescribeEnum<EntityType>({{"Unknown", EntityType::Unknown},
                              {"Hero", EntityType::Hero},
                              {"SubHero", EntityType::SubHero},
                              {"Enemy", EntityType::Enemy},
                              {"NPC", EntityType::NPC},
                              {"Trap", EntityType::Trap},
                              {"Rune", EntityType::Rune},
                              {"OppositeHero", EntityType::OppositeHero},
                              {"Box", EntityType::Box}});
    DescribeEnum<RelationType>({{"Unknown", RelationType::Unknown},
                                {"Self", RelationType::Self},
                                {"Friendly", RelationType::Friendly},
                                {"Neutral", RelationType::Neutral},
                                {"Hostile", RelationType::Hostile}});
    DescribeEnum<StunType>({{"Frozen", StunType::Frozen}, {"Dizzy", StunType::Dizzy}});
    // Each base in this list stands before the types derived from it, as Entity before TankEntity
    // before HeroEntity; keep that order when adding one. A new type needs its entry here as well
    // as its own Describe.
    Register<EntityManager, Entity, TankEntity, HeroEntity, AIHeroEntity, SubHeroEntity, MonsterEntity, EnemyEntity,
             TrapEntity, RuneEntity, BoxEntity, NPCEntity, Teleport>();
}
