#pragma once

#include "tables/format/Record.h"

namespace main {
// clang-format off

/// A castable skill.
TABLE_RECORD(Skill,
    (int, ID),
    (int, Kind), ///< 1 automatic attack, 2 cast by a tree, 3 on revival, 4 by the skill button
    (int, Weight), ///< only a greater one replaces a running cast; trees choose the greatest that is ready
    (int, Distance), ///< units on top of the attribute `AtkRange`; at a sum of 0 or less no target is needed
    (int, OrInterrupted), ///< 1: being replaced stops its time line; otherwise that plays on
    (int, AnimationOrInterrupted), ///< 1: an enemy still flinches at hits while it casts this
    (int, OrAffectedBySpeed), ///< 1: attack speed hastens `ActDuration`, `CD` and the animation
    (std::string, CastActID), ///< trigger for the animator; may be empty
    (int, ActDuration), ///< ms in which the caster is busy; negative: until it is stopped or out of range
    (int, TimeLineID), ///< what the cast does: a `SkillTimeLineID`
    (int, CD), ///< ms from the start of one cast to the next
    (std::string, Icon), ///< sprite name
    (int, Title), ///< text id
    (int, Description), ///< text id
    (int, InternalDescription), ///< text id
    (std::vector<int>, SpecialDescription), ///< text ids
    (std::string, UIEffect)); ///< template laid over the screen for 5 s; may be empty

/// One step of a skill's time line.
TABLE_RECORD(SkillTimeLine,
    (int, ID), ///< not read
    (int, SkillTimeLineID), ///< shared by all steps that start together; they run in file order
    (int, Time), ///< ms from the start until the step acts
    (int, Duration), ///< ms from the start until it is dropped, acted or not; 0 or less: until it is stopped
    (int, Type), ///< a `SkillTimeLineTriggerType`
    (int, Num), ///< by kind: a bullet, pattern, move, buff or call id, a time in ms, or a turn rate in thousandths
    (int, OrAffectedBySpeed), ///< 1: attack speed shortens `Time` and `Duration`
    (int, Rate)); ///< per mille that a cast has this step; 1000 for always

/// A movement that a skill gives to an entity or a bullet.
TABLE_RECORD(SkillMove,
    (int, ID),
    (int, Direction), ///< a `SkillMoveDirection`; any other value: straight ahead
    (int, OrHorizontal), ///< 1: drop the vertical share of the direction, and with it some speed
    (int, EndType), ///< 0 after `Duration`, 1 at a standstill; otherwise only when stopped
    (float, StartSpeed), ///< units a second
    (float, Aspeed), ///< change of the speed in a second
    (float, MinSpeed), ///< 0 or less for no limit
    (float, MaxSpeed), ///< 0 or less for no limit
    (float, StartYspeed), ///< units a second upwards
    (float, AYspeed), ///< its change in a second; a bullet that aims at a landing point works out its own
    (float, YSpeedLimit), ///< floor of the vertical speed: it must be negative for anything to fall
    (int, Duration), ///< ms
    (int, Weight), ///< a greater one gives way to the running move, unlike with skills
    (int, ChargeBarrierResult)); ///< what stops an entity: 0 all terrain, 1 only rim and unseen walls, 2 entities too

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
    (int, Type), ///< 1 enemies after a warning of 0.5 s, 2 enemies that split off the caster, otherwise allies
    (int, Duration), ///< ms that an ally stays; 0 for ever
    (int, OrRemoved), ///< 1: they don't follow into the next level
    (std::vector<int>, Monster), ///< one `Actor` id for each who comes
    (int, PositionType), ///< 1 round the caster, 2 at a part of it, 3 round the target, 4 at a part of that
    (std::string, Parameter), ///< the ring's radius in cells, or the part's name
    (std::string, BornRes)); ///< template played on each newcomer; may be empty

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
