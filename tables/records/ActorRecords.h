#pragma once

#include "tables/format/Record.h"

namespace main {
// clang-format off

/// Anything that stands on the map: tanks, enemies, traps, called units and NPCs.
TABLE_RECORD(Actor,
    (int, ID),
    (std::vector<int>, TankType),
    (std::string, ModelPath), ///< name of its template, which may leave out the "prefab_"
    (std::string, HighModel),
    /// pattern for animation state names, with one "{0}"
    (std::string, AnimatorPath),
    (int, ActorType), ///< 2 ordinary enemy, 3 elite, 4 boss, 8 minion
    (int, OrEnergy),
    (int, BaseStar),
    (int, PosType), ///< 1 paths on the graph "Fly", 2 on "Land"
    (int, AtkType), ///< 1 melee, 2 long range
    (std::vector<int>, CommonAtk), ///< its normal attacks, in `Skill`
    (std::vector<int>, TankSkill), ///< its big skills, in `Skill`
    (std::vector<int>, PassiveSkill1), ///< its first passive skill, in `PassiveSkill`: an id for each talent level
    (std::vector<int>, PassiveSkill2), ///< its second
    (int, IsInteract),
    (int, Radius),
    (float, Repel), ///< divides the knock-back that the actor suffers; -1: immune
    (int, IfCollision), ///< not 0: a trap checks its position every fixed step
    (std::vector<std::string>, BaseAttri), ///< pairs like "1&500": attribute, amount
    (int, ActorUpgradeAttrID), ///< which `ActorAttr` rows it grows by
    (std::string, DeadBoom), ///< death effect, if any
    (std::string, DeadBoomSound), ///< death sound, if any
    (std::string, WheelEffect), ///< what it trails behind it, if anything
    (std::string, ModelSound),
    (int, HangUpActor), ///< 1 admits it to idle waves
    (std::vector<int>, TalentAttr),
    (std::string, PVPBT)); ///< the tree that drives it in the arena

/// How a growth group scales attack and health, one row per level.
TABLE_RECORD(ActorAttr,
    (int, ID),
    (int, ActorUpgradeAttrID), ///< with `Level` the key; actors name it in the column of this name
    (int, Level), ///< of a hero, or a monster's `Lv`
    (std::string, Exp),
    (float, AtkRate), ///< scales attack
    (float, HpRate)); ///< scales health

/// What a tank gains at an in-battle level.
TABLE_RECORD(ActorBattleLv,
    (int, ID),
    (int, TankID),
    (int, Lv),
    (std::vector<std::string>, BattleAttr),
    (int, AttackLv),
    (std::vector<int>, PassiveSkillID),
    (std::vector<int>, RemovePassiveSkillID));

/// An allied unit that a skill calls.
TABLE_RECORD(ActorCall,
    (int, ID), ///< its `Actor` row
    (std::string, Beahvior), ///< the ally's tree, if it has one
    (int, OrBeAttacked), ///< 1: the unit can be attacked
    (int, InheritTankAtk), ///< per mille of the steered tank's attack that it gains
    (int, InheritTankHp)); ///< per mille of the steered tank's health that it gains

/// The player's levels.
TABLE_RECORD(ActorLevelUp,
    (int, Level),
    (int, PlayerExp),
    (int, MaxAP));

/// One star grade of one tank.
TABLE_RECORD(ActorStar,
    (int, ID),
    (int, ActorID), ///< with `Star` the key
    (int, Star),
    (int, EvolutionItemID),
    (int, EvolutionItemNum),
    (int, StarNeedNum),
    (float, StarRate)); ///< scales a hero that has this many stars

/// The name and display of an attribute.
TABLE_RECORD(Attribute,
    (int, ID),
    (std::string, AttrName),
    (int, Type),
    (int, IsTeam),
    (int, Language),
    (int, Description),
    (std::string, Icon),
    (int, Show),
    (int, CE));

/// How many layers a boss's health bar has; written in ascending `HpRange`.
TABLE_RECORD(BossHpNum,
    (int, ID),
    (int, HpRange),
    (int, HpNumber)); ///< layers shown while the health is at least `HpRange`

/// One health stage of a boss in the talent mode.
TABLE_RECORD(BossStage,
    (int, ID),
    (int, BossOrder),
    (int, ActorId), ///< the boss; with `StageId` the key
    (int, Group), ///< number of the health stage, from 1
    (int, BossHp), ///< health threshold of the stage
    (float, AtkRatio), ///< scales its attack
    (int, AwardId),
    (int, StageId),
    (int, BossDes),
    (std::string, SkillName),
    (std::string, SkillDes),
    (std::string, SkillIcon),
    (std::string, headIcon));

/// How an actor fights as an enemy of one chapter.
TABLE_RECORD(Monster,
    (int, ID),
    (int, Chapter), ///< with `ActorId` the key
    (int, ActorId),
    (int, Lv), ///< picks its `ActorAttr` row
    (std::string, Beahvior), ///< its tree
    (int, BossDescription),
    (int, BuffID), ///< it starts with this buff
    (std::vector<int>, BarrierMonsterPer), ///< how likely each of `BarrierMonsterPool` is
    (std::vector<int>, BarrierMonsterPool), ///< who may come when it falls
    (int, MonsterDrop));

/// What touching an NPC opens.
TABLE_RECORD(Npc,
    (int, NpcId), ///< what a gate's NPC list refers to
    (int, ActorId),
    /// its panel is given the first of these
    (std::vector<int>, InteractParam),
    (std::string, PrefabName)); ///< touching it stacks this panel

// clang-format on
} // namespace main
