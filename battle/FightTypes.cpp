/*
 * Registers the battle's classes with the engine's type system, group by group: state and world,
 * entities and signals, combat, tree tasks, then the views of the field. Most types go through
 * Register, while signals and tasks have functions of their own that are called from here. It has
 * to run before anything looks one of these types up by name, such as a template being loaded.
 */
#include "battle/FightTypes.h"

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
#include "battle/modes/HookEntities.h"
#include "battle/state/BattleManager.h"
#include "battle/state/SignalTypes.h"
#include "battle/state/StageGateStoreLuaData.h"
#include "battle/world/CommonUtility.h"
#include "battle/world/GameLogic.h"
#include "battle/world/GameNode.h"
#include "battle/world/LayerManager.h"
#include "battle/world/QMChapterData.h"
#include "battle/world/Quiltmap.h"
#include "combat/ai/TaskTypes.h"
#include "combat/attributes/AttrItemData.h"
#include "combat/attributes/AttributeBaseData.h"
#include "combat/attributes/AttributeConst.h"
#include "combat/bullets/BulletManager.h"
#include "combat/bullets/SkillBulletBaseView.h"
#include "combat/damage/EntityHealth.h"
#include "combat/effects/AutoDespawnView.h"
#include "combat/effects/BulletLookAtCamera.h"
#include "combat/effects/EffectManager.h"
#include "combat/patterns/EntityBullet.h"
#include "combat/patterns/ZorShotCtrl.h"
#include "combat/patterns/ZorShots.h"
#include "combat/roguelike/SkillManager.h"
#include "combat/roguelike/SkillSignals.h"
#include "engine/core/Describe.h"
#include "presentation/field/AnimatorControl.h"
#include "presentation/field/BleedCritiView.h"
#include "presentation/field/CameraFollow.h"
#include "presentation/field/HealthViewBase.h"
#include "presentation/field/JoystickEventPassObj.h"
#include "presentation/field/UIDropItems.h"
#include "presentation/field/UIIphoneXAdjust.h"
#include "presentation/field/VariableJoystick.h"

using namespace Engine;

void RegisterFightTypes() {
    Register<BattleManager, CombatData, ScriptIntEvent, StageGateStoreLuaData, StageStoreItemLuaData>();
    Register<GameLogic, GameNode, LayerManager, CommonUtility, Quiltmap, QMChapterData>();
    // Base classes stand before those derived from them, as TankEntity before AIHeroEntity, whose
    // description names it as its base. A new entity class belongs in this list too, after its
    // base.
    Register<EntityManager, Entity, WalkingEntity, TankEntity, HeroEntity, AIHeroEntity, SubHeroEntity, MonsterEntity,
             EnemyEntity, TrapEntity, RuneEntity, BoxEntity, NPCEntity, HookEnemyEntity, HookHeroEntity, Teleport>();
    RegisterBattleSignalTypes();

    // LearnSkillSignal is registered here beside the skill manager, apart from the battle signals
    // above.
    Register<AttrItemData, AttributeBaseData, AttributeConst, EntityHealth, SkillManager, LearnSkillSignal>();
    Register<AutoDespawnView, BulletLookAtCamera, EffectManager, BulletManager>();
    // Templates may name the views, which are known by name from the first look at their table.
    SkillBulletBaseView::BulletTypeCS(0);
    Register<ZorShotCtrl, EntityBullet, ZorLinearShot, ZorHoleCircleShot, ZorNwayShot, ZorRandomShot,
             ZorSinWaveBulletNwayShot, ZorSpiralShot, ZorParabolaNwaysShot, ZorSpiralMultiNwayShot>();
    // Each family of tree tasks registers itself, so a new task is added in its family's function.
    // A new family needs its call here.
    RegisterTargetingTasks();
    RegisterCastTasks();
    RegisterPathTasks();
    RegisterMovementTasks();
    RegisterFacingTasks();
    RegisterEffectTasks();
    RegisterLifeTasks();
    RegisterEventTasks();
    RegisterTutorialTasks();
    RegisterConditionTasks();

    // The shared health view precedes the hero's and the enemy's, as UIDropItemBase precedes the
    // drops below.
    Register<AnimatorControl, CameraFollow, HealthViewBase, HealthView, EnemyHealthView, BleedCritiView>();
    Register<UIDropItemBase, UIDropGold, UIDropInGameGold, UIDropExperience, UIDropEquipItem>();
    Register<Joystick, FixedJoystick, VariableJoystick, JoystickEventPassObj>();
    // This type is described on the spot by a lambda, which names its base and a single field. The
    // string "sizeDelta" is the name under which data finds the field, so renaming the member is
    // harmless while renaming the string is not.
    Describe<UIIphoneXAdjust>([](TypeBuilder<UIIphoneXAdjust>& type) {
        type.Base<Component>().Field("sizeDelta", &UIIphoneXAdjust::sizeDelta);
    });
}
