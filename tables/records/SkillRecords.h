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

/// The inputs of the damage formula for one kind of hit.
TABLE_RECORD(SkillDamage,
    (int, ID),
    (int, DmgType),
    (int, EleType), ///< element of the damage, an `EleType` value (0 None, 1 Flame, 2 Frost, 3 Thunder, 4 Corrosion)
    (int, Dmg),
    (std::vector<int>, DmgAddPer),
    (int, FixedDmg),
    (int, DmgBoss),
    (int, DmgRate),
    (int, DmgHP),
    (int, DmgMaxHP),
    (int, DmgLostHP),
    (int, DmgOwnHP),
    (int, DmgOwnMaxHP),
    (int, DmgOwnLostHP),
    (int, CritAdd),
    (int, DmgByDistance),
    (int, isMustHit),
    (int, BuffRate),
    (std::vector<int>, Buff),
    (int, OrHitAction));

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
    (int, Language), ///< text id of the name shown over the entity when the buff is added; -1 for none
    (int, Icon),
    (std::string, EffectRes), ///< effect shown while the buff lasts; empty for none
    (std::vector<float>, ColorChange),
    (int, OrWorkForBoss), ///< 0: the buff is not attached to an actor whose `ActorType` is 4
    (std::string, Bone), ///< name of the attach point of the effect; empty for the entity itself
    (std::vector<float>, Offset),
    (int, KindID), ///< kind group: a new buff meets an existing buff of the same kind
    (int, KindLv), ///< level within the kind group
    (int, AddMethod),
    (int, AddMaxLayer), ///< highest number of stacked layers
    (int, OrAddSameKindBuff), ///< 2 on both buffs of a kind: `KindLv` decides which stays
    (int, AttriID), ///< effect kind of the buff (selects its behaviour)
    (std::vector<int>, AttriNum), ///< parameters of the effect
    (int, Duration), ///< lifetime in milliseconds
    (int, StatusMark)); ///< status that the buff marks on its owner

/// A roguelike or talent skill: its triggers, conditions, effect and exits.
TABLE_RECORD(PassiveSkill,
    (int, ID),
    (int, OrRLSkill), ///< 1: a roguelike skill
    (int, KindID),
    (int, KindLv),
    (int, Name), ///< text id of the skill's name
    (std::vector<int>, Des),
    (std::string, Icon),
    (int, Quality),
    (std::vector<int>, Method),
    (int, OrTriggerDirectly),
    (std::vector<int>, Condition),
    (int, Rate), ///< per mille
    (int, CD), ///< shortest interval between two triggers, in milliseconds
    (int, Times), ///< highest number of triggers
    (int, Result),
    (int, Target),
    (std::vector<int>, ResultNum),
    (std::vector<int>, RemoveCondition),
    (std::vector<int>, RemoveBulletID),
    (int, MaxNum), ///< how many times the skill can be learned
    (int, UnlockChapter), ///< first chapter in which the skill is offered
    (std::vector<int>, UnlockSkill),
    (std::vector<int>, UnlockRole),
    (int, TankSkillLevel));

/// One passive skill on offer in one pool at one level.
TABLE_RECORD(PassiveSkillPool,
    (int, ID),
    (int, PoolID), ///< pool id named by `Store`
    (int, Lv), ///< pool level
    (int, PassiveSkillID), ///< `PassiveSkill` id offered
    (int, Weight), ///< weight of the row when one skill is drawn from its pool
    (int, Cost));

/// A store within a run.
TABLE_RECORD(Store,
    (int, ID),
    (int, StoreType),
    /// `PoolID`s of `PassiveSkillPool`; one skill is drawn from each pool at the current pool level
    (std::vector<int>, PassiveSkillPool),
    (std::vector<int>, StoreItemPool),
    (int, AutoRefresh));

// clang-format on
} // namespace main
