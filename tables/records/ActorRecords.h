#pragma once

#include "tables/format/Record.h"

namespace main {
// clang-format off

/// Anything that stands on the map: tanks, enemies, traps, called units and NPCs.
TABLE_RECORD(Actor,
    (int, ID),
    (std::vector<int>, TankType),
    (std::string, ModelPath), ///< full name of the template, with its "prefab_"
    (std::string, HighModel),
    /// format text with one placeholder from which the actor's animation state names are made
    (std::string, AnimatorPath),
    (int, ActorType), ///< 2 ordinary enemy, 3 elite, 4 boss, 8 minion
    (int, OrEnergy),
    (int, BaseStar),
    (int, PosType), ///< 1 flying, 2 on the ground (selects the path graph "Fly" or "Land")
    (int, AtkType), ///< 1 melee, 2 long range
    (std::vector<int>, CommonAtk), ///< `Skill` ids of the actor's normal attacks
    (std::vector<int>, TankSkill), ///< `Skill` ids of the actor's tank skills
    (std::vector<int>, PassiveSkill1), ///< `PassiveSkill` ids by talent level: entry n for level n, counted from 1
    (std::vector<int>, PassiveSkill2), ///< as `PassiveSkill1`, for the second passive skill
    (int, IsInteract),
    (int, Radius),
    (float, Repel), ///< divides the knock-back that the actor suffers; -1: immune
    (int, IfCollision), ///< not 0: a trap checks its position every fixed step
    (std::vector<std::string>, BaseAttri), ///< each an attribute id and a value joined by "&"
    (int, ActorUpgradeAttrID), ///< growth group: selects `ActorAttr` rows together with a level
    (std::string, DeadBoom), ///< effect spawned where the actor dies; empty for none
    (std::string, DeadBoomSound), ///< sound played when the actor dies; empty for none
    (std::string, WheelEffect), ///< trail effect attached to the actor; empty for none
    (std::string, ModelSound),
    (int, HangUpActor), ///< 1: the actor may be spawned in the idle mode
    (std::vector<int>, TalentAttr),
    (std::string, PVPBT)); ///< behaviour-tree asset of the actor when it fights as an arena AI hero

/// How a growth group scales attack and health, one row per level.
TABLE_RECORD(ActorAttr,
    (int, ID),
    (int, ActorUpgradeAttrID), ///< growth group (`ActorUpgradeAttrID` of `Actor`); a row is found by group and `Level`
    (int, Level), ///< level within the group (a monster's `Lv`, a hero's level)
    (std::string, Exp),
    (float, AtkRate), ///< multiplier of the attack attribute at this level
    (float, HpRate)); ///< multiplier of the health attribute at this level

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
    (int, ID), ///< `Actor` id of the called unit
    (std::string, Beahvior), ///< behaviour-tree asset of the called unit; empty for none
    (int, OrBeAttacked), ///< 1: the unit can be attacked
    (int, InheritTankAtk), ///< thousandths of the main hero's attack added to the called unit's attack
    (int, InheritTankHp)); ///< thousandths of the main hero's health added to the called unit's health

/// The player's levels.
TABLE_RECORD(ActorLevelUp,
    (int, Level),
    (int, PlayerExp),
    (int, MaxAP));

/// One star grade of one tank.
TABLE_RECORD(ActorStar,
    (int, ID),
    (int, ActorID), ///< `Actor` id; a row is found by actor and `Star`
    (int, Star),
    (int, EvolutionItemID),
    (int, EvolutionItemNum),
    (int, StarNeedNum),
    (float, StarRate)); ///< attribute multiplier of a hero at this star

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
    (int, HpRange), ///< boss health threshold
    (int, HpNumber)); ///< layers shown while the health is at least `HpRange`

/// One health stage of a boss in the talent mode.
TABLE_RECORD(BossStage,
    (int, ID),
    (int, BossOrder),
    (int, ActorId), ///< `Actor` id of the boss; a row is found by `ActorId` and `StageId`
    (int, Group), ///< number of the health stage, from 1
    (int, BossHp), ///< health threshold of the stage
    (float, AtkRatio), ///< attack multiplier of the boss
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
    (int, Chapter), ///< chapter of the row; rows are found by `Chapter` and `ActorId`
    (int, ActorId), ///< `Actor` id
    (int, Lv), ///< level used with the actor's growth group in `ActorAttr`
    (std::string, Beahvior), ///< behaviour-tree asset of the monster
    (int, BossDescription),
    (int, BuffID), ///< `Buff` id attached to the monster when it is born
    (std::vector<int>, BarrierMonsterPer), ///< weights, entry by entry, of the actors in `BarrierMonsterPool`
    (std::vector<int>, BarrierMonsterPool), ///< `Actor` ids of the monsters that this monster can call when it dies
    (int, MonsterDrop));

/// What touching an NPC opens.
TABLE_RECORD(Npc,
    (int, NpcId), ///< npc id named by the NPC entries of the stage run record
    (int, ActorId), ///< `Actor` id of the NPC
    /// interaction parameters; the first entry is the interaction id handed to the panel
    (std::vector<int>, InteractParam),
    (std::string, PrefabName)); ///< name of the panel opened (stacked) when the hero touches the NPC

// clang-format on
} // namespace main
