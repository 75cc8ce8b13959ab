#pragma once

#include "tables/format/Record.h"

namespace main {
// clang-format off

/// A castable skill.
TABLE_RECORD(Skill,
    (int, ID),
    (int, Kind), ///< ability kind, an `AbilityType` value (1 Normal, 2 Skill, 3 Reborn, 4 Initiative)
    (int, Weight), ///< priority among ready skills; the first of equals wins
    (int, Distance), ///< added to the owner's attack range
    (int, OrInterrupted), ///< 1: stopped when another ability takes its place
    (int, AnimationOrInterrupted),
    (int, OrAffectedBySpeed), ///< 1: its times shrink with attack speed
    (std::string, CastActID), ///< animator trigger of the cast; empty for none
    (int, ActDuration), ///< milliseconds
    (int, TimeLineID), ///< `SkillTimeLineID` of the time line that the skill runs
    (int, CD), ///< cool-down in milliseconds
    (std::string, Icon),
    (int, Title),
    (int, Description),
    (int, InternalDescription),
    (std::vector<int>, SpecialDescription),
    (std::string, UIEffect)); ///< screen effect of an initiative skill; empty for none

/// One step of a skill's time line.
TABLE_RECORD(SkillTimeLine,
    (int, ID),
    (int, SkillTimeLineID), ///< time line id; the rows with the same id form one time line, as steps in file order
    (int, Time), ///< milliseconds after the start of the skill
    (int, Duration), ///< length of the step in milliseconds
    (int, Type), ///< kind of step
    (int, Num), ///< parameter of the step, such as a bullet, buff or summons id
    (int, OrAffectedBySpeed), ///< 1: `Time` is divided by one plus the attack-speed rate
    (int, Rate)); ///< chance that the step fires, per mille

/// A movement that a skill gives to an entity or a bullet.
TABLE_RECORD(SkillMove,
    (int, ID),
    (int, Direction),
    (int, OrHorizontal),
    (int, EndType),
    (float, StartSpeed),
    (float, Aspeed),
    (float, MinSpeed),
    (float, MaxSpeed),
    (float, StartYspeed),
    (float, AYspeed),
    (float, YSpeedLimit),
    (int, Duration), ///< length of the move in milliseconds
    (int, Weight),
    (int, ChargeBarrierResult));

/// What one kind of hit does. A row that heals has negative amounts.
TABLE_RECORD(SkillDamage,
    (int, ID),
    (int, DmgType), ///< 1 normal shot, 2 skill, 3 collision, 4 initiative skill, 5 heal
    (int, EleType), ///< picks the bonus and the resistance: 1 flame, 2 frost, 3 thunder, 4 corrosion; 0 neither
    (int, Dmg), ///< per mille of the attacker's attack; for a heal a plain factor, so -1 heals the whole attack
    /// Mode, a, b, both per mille: `Dmg` grows by b while the victim's health is at most a (mode 1) or at least a
    /// (mode 2), or by b for every a that it has lost (mode 3).
    (std::vector<int>, DmgAddPer),
    (int, FixedDmg), ///< points on top of `Dmg`, before all bonuses
    (int, DmgBoss), ///< 1: the six health columns work on bosses too
    (int, DmgRate), ///< chance, per mille, that the first of the next six which is set adds its part
    (int, DmgHP), ///< per mille of the victim's present health
    (int, DmgMaxHP), ///< of its full health
    (int, DmgLostHP), ///< of what it has lost
    (int, DmgOwnHP), ///< per mille of the attacker's present health
    (int, DmgOwnMaxHP), ///< of its full health
    (int, DmgOwnLostHP), ///< of what it has lost
    (int, CritAdd), ///< not per mille: 1 raises the critical chance by 100 %
    (int, DmgByDistance), ///< unused
    (int, isMustHit), ///< 1: can't be dodged
    (int, BuffRate), ///< per mille; one roll for all of `Buff`, dodged or not
    (std::vector<int>, Buff), ///< `Buff` ids for the victim
    (int, OrHitAction)); ///< 1: the victim flinches

/// A summons.
TABLE_RECORD(SkillCall,
    (int, CallID),
    (int, Type),
    (int, Duration),
    (int, OrRemoved), ///< 1: the called unit is removed when the next level is entered
    (std::vector<int>, Monster), ///< `Actor` ids of the called units
    (int, PositionType),
    (std::string, Parameter),
    (std::string, BornRes)); ///< effect spawned where the called unit is placed; empty for none

/// A lasting effect on an entity.
TABLE_RECORD(Buff,
    (int, ID),
    (int, Language), ///< text id that floats up at the start; -1, not 0, for silence
    (int, Icon), ///< for the scripts
    (std::string, EffectRes), ///< template that the bearer wears meanwhile; may be empty
    (std::vector<float>, ColorChange), ///< red, green, blue from 0 to 255 for the bearer; or empty
    (int, OrWorkForBoss), ///< 0: bosses are immune
    (std::string, Bone), ///< the bearer's descendant that carries `EffectRes`; empty: its root
    (std::vector<float>, Offset), ///< x, y, z from that bone; or empty
    (int, KindID), ///< family
    (int, KindLv), ///< rank in the family
    (int, AddMethod), ///< when it comes again: 1 adds a layer, 2 starts afresh, else nothing happens
    (int, AddMaxLayer), ///< with this many layers, a further one neither counts nor prolongs it
    /// 2: it replaces a lower rank of its family that also has 2, and yields to any other such
    (int, OrAddSameKindBuff),
    (int, AttriID), ///< a `BuffEffectKind`
    /// the kind's values, told by its class in combat/buffs; too few or too many read as zeros
    (std::vector<int>, AttriNum),
    (int, Duration), ///< milliseconds; 0 or less: endless
    (int, StatusMark)); ///< the bearer counts as 1 burning, 2 slowed; -1 neither

/// A pick of a run or a talent of a tank. `Method`, `Condition` and `RemoveCondition` are a code and its parameter, or
/// empty; the codes are in the three "Kinds" sources of combat/roguelike.
TABLE_RECORD(PassiveSkill,
    (int, ID),
    (int, OrRLSkill), ///< 1: raises the hero's count of learned skills
    (int, KindID), ///< family
    (int, KindLv), ///< rank in the family; picking a higher one drops a lower
    (int, Name), ///< text id
    (std::vector<int>, Des), ///< text ids, for the scripts
    (std::string, Icon), ///< for the scripts
    (int, Quality), ///< for the scripts
    (std::vector<int>, Method), ///< the trigger; its parameter is a count of events, or milliseconds
    (int, OrTriggerDirectly), ///< 1: also fires when the hero gets it
    (std::vector<int>, Condition), ///< what must hold then; health is per mille
    (int, Rate), ///< chance of a firing, per mille; 0 is never
    (int, CD), ///< milliseconds of rest after a firing
    (int, Times), ///< firings allowed in one level; 0 or less: any number
    (int, Result), ///< what `ResultNum` names: 1 time lines, 2 buffs, 3 rows of `Skill`, 4 further passive skills
    /// 1 the owner, 2 whom it aims at, 6 all heroes, 7 the other heroes, 8 the hero with the fewest points, 9 with
    /// the smallest share of health; else whom the trigger names.
    (int, Target),
    (std::vector<int>, ResultNum), ///< ids
    (std::vector<int>, RemoveCondition), ///< the exit, which takes back results 2 and 4
    (std::vector<int>, RemoveBulletID), ///< `SkillBulletCommon` ids: the exit ends all such bullets, anybody's
    (int, MaxNum), ///< no longer offered after this many picks
    (int, UnlockChapter), ///< the stage id that the player must have reached
    /// passive skills that a hero needs first: all of them, or with `UnlockRole` any one
    (std::vector<int>, UnlockSkill),
    /// the actor id of the tank that it is for; empty: for all. With several, nobody gets it
    (std::vector<int>, UnlockRole),
    (int, TankSkillLevel)); ///< the least level of that tank's initiative skill; -1 for any

/// One passive skill on offer in one pool at one level.
TABLE_RECORD(PassiveSkillPool,
    (int, ID),
    (int, PoolID), ///< by which a `Store` names the pool
    (int, Lv), ///< counts only in runs of this skill-pool level
    (int, PassiveSkillID), ///< a `PassiveSkill` id
    (int, Weight), ///< its share of the draw; 0 is never
    (int, Cost)); ///< a price, for the scripts

/// A set of offers within a run.
TABLE_RECORD(Store,
    (int, ID),
    (int, StoreType), ///< not read by the compiled game
    (std::vector<int>, PassiveSkillPool), ///< `PoolID`s, one for each card; name a pool twice for two cards of it
    (std::vector<int>, StoreItemPool), ///< not read by the compiled game
    (int, AutoRefresh)); ///< not read by the compiled game

// clang-format on
} // namespace main
