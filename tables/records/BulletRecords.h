#pragma once

#include "tables/format/Record.h"

namespace main {
// clang-format off

/// A bullet that a time line or a parent bullet makes. The table of its kind needs a row with the same `ID`.
TABLE_RECORD(SkillBulletCommon,
    (int, ID),
    (std::string, BulletRes), ///< its template, and the name of its pool
    (std::string, WallHitRes), ///< effect where a wall stops it, or a projectile or ring shoots it down
    (std::string, BulletSound), ///< heard at its start
    (int, Duration), ///< milliseconds of game time until it ends; 0 or less: no limit
    (int, OrBreak), ///< 1: stopping the time line that made it ends it
    (int, OrBeRemoved), ///< 1: a foe's eraser, or bullet with `OrRemoveBullet`, ends it
    (int, OrRemoved), ///< 1: it doesn't outlast its level
    (int, Type), ///< kind, 0 to 10: selects the behaviour and the table `SkillBulletType<kind>`
    (int, CreateTarget), ///< where it starts: one of the rules 0 to 11 in BulletPlacement.cpp
    (std::string, CreateBone), ///< rules 0 and 1 start it at that descendant; 5, 8 and 11 hang it there
    (std::vector<float>, PosOffset), ///< x, y, z, else ignored; random placements take the first as their radius
    (std::vector<float>, RotOffset), ///< degrees: one number is the width of a random yaw, three are Euler angles
    /// when the children are made: 1 on each hit; 2 (aimed) and 5 (not aimed) when the bullet ends uninterrupted; 3 at
    /// once and then at every interval; 4 at every interval
    (int, NewBulletType),
    (int, NewBulletInterval), ///< interval of timed child bullets, milliseconds
    (int, NewBulletRate), ///< chance of the children of types 1, 2 and 5, per mille
    (std::vector<std::string>, NewBullet), ///< "901&250" makes bullet 901 after 250 ms of real time
    (int, ShakeType), ///< 0: no camera shake; 1 shakes it when the bullet starts, 2 when it hits
    (float, ShakePower), ///< camera shake strength
    (int, ShakeTime)); ///< camera shake time, milliseconds

// The kinds, keyed by the id of the `SkillBulletCommon` row. A column means the same in all that have it; an empty
// effect or sound is none.
//
//   MoveID             the `SkillMove` row that it flies by
//   HitMoveID          the `SkillMove` row that pushes its victim; -1: none
//   DmgID              the `SkillDamage` row of a hit
//   HitSound           heard at each hit
//   HitRes             effect at the place of a hit, for one second
//   CenterHitRes       effect on the victim's centre, for one second
//   HitWallResult      0: the map's rim stops it; 1: it goes through
//   HitBarrierResult   the same for the walls inside the map
//   ReboundNum         how many walls turn it back before one stops it
//   ClearHitTimes      it ends with that many hits; 0: never; below 0: kinds 1, 2 and 9 don't hit at all
//   OrRemoveBullet     1: it ends the hostile bullets that it meets
//   HitTargetKind      whom it may hit, as a `SkillBulletBaseView::TargetKind`; 4 is for kind 1 only
//   TrackingNum        degrees a second at first, their growth in a second, their limit, and for how many seconds it
//                      steers; with any other count of numbers it doesn't
//   Width, MaxLength   of a line, in units

/// A carrier, which hits nothing.
TABLE_RECORD(SkillBulletType0,
    (int, ID),
    (int, MoveID),
    (int, OrLink)); ///< 1 draws a line to the target

/// An area that hits all inside it.
TABLE_RECORD(SkillBulletType1,
    (int, ID),
    (std::string, CenterHitRes),
    (std::string, HitSound),
    (int, MoveID),
    (int, HitWallResult),
    (int, HitBarrierResult),
    (int, ReboundNum),
    (std::vector<float>, TrackingNum),
    (int, RangeType), ///< 1 circle, 2 sector, 3 rectangle
    (std::vector<float>, SectorNum), ///< by `RangeType`: radius; angle, radius; width, length
    (int, HitInterval), ///< milliseconds; below 0: the owner's attack speed
    (int, OrDetectTarget), ///< 0: a volley each `HitInterval`; 1: that interval for each victim; else every step
    (int, ClearHitTimes), ///< counts volleys that found somebody
    (int, HitTargetKind),
    (int, HitTargetOrder), ///< 0 by chance; weakest first: 1 by health, 2 by its share; strongest first: 3, 4
    (int, HitActorCount), ///< the most victims of a volley; less than 1 counts as 1
    (int, DmgID),
    (int, HitMoveID));

/// A projectile.
TABLE_RECORD(SkillBulletType2,
    (int, ID),
    (std::string, HitRes),
    (std::string, CenterHitRes),
    (std::string, HitSound),
    (int, MoveID),
    (int, OrRemoveBullet),
    (int, HitWallResult),
    (int, HitBarrierResult),
    (int, ReboundNum),
    (std::vector<float>, CatapultNum), ///< jumps, search radius; any other count: no jumps
    (std::vector<float>, TrackingNum),
    (int, ClearHitTimes),
    (int, DmgID),
    (int, HitMoveID));

/// A strike that falls on a marked spot.
TABLE_RECORD(SkillBulletType3,
    (int, ID),
    (int, MoveID),
    (int, FindTarget), ///< 1: it comes down as far away as the target is
    (float, TargetOffset), ///< above 0: it turns to a random spot within that many units of the target
    (std::string, AlertResource), ///< the marker of the spot; empty for none
    (float, AlertScale)); ///< the marker's size, as a factor

/// One that circles its caster.
TABLE_RECORD(SkillBulletType4,
    (int, ID),
    (std::string, HitRes),
    (std::string, HitSound),
    (int, ZSpeed), ///< units per second outwards
    (int, OrRemoveBullet),
    (int, ClearHitTimes),
    (int, DmgID),
    (int, HitMoveID),
    (float, Rad), ///< degrees per second around the owner
    (float, Radius)); ///< distance from the owner's centre

/// Lightning.
TABLE_RECORD(SkillBulletType5,
    (int, ID),
    (std::string, HitRes),
    (std::string, CenterHitRes),
    (std::string, HitSound),
    (int, HitEnemyResult), ///< 0: it stops at a foe and may jump on; 1: it goes through; else it just stops
    (int, HitWallResult),
    (int, HitBarrierResult),
    (int, ReboundNum),
    (std::vector<float>, CatapultNum), ///< jumps, search radius, milliseconds per jump; any other count: no jumps
    (int, DmgID),
    (int, HitMoveID),
    (int, MaxLength),
    (float, Width),
    (float, OrChange)); ///< above 0: seconds in which it swells to `Width`, and again in which it fades

/// A beam.
TABLE_RECORD(SkillBulletType6,
    (int, ID),
    (std::string, HitRes),
    (std::string, CenterHitRes),
    (int, LinkTarget), ///< 1: it points at the target, else straight ahead
    (int, HitBarrierResult),
    (std::string, BarrierHitRes), ///< effect that stays where it burns on a wall
    (std::string, HitSound),
    (std::vector<float>, CatapultNum), ///< jumps, search radius; any other count: no jumps
    (int, HitTargetKind),
    (int, DmgID),
    (int, HitMoveID),
    (float, Width),
    (float, Length)); ///< units; it finds victims only up to 3 units less

/// One that returns to its caster.
TABLE_RECORD(SkillBulletType7,
    (int, ID),
    (std::string, HitRes),
    (std::string, HitSound),
    (int, MoveID),
    (int, ReboundTime), ///< milliseconds until it turns home; 0: only a wall turns it
    (int, HitWallResult),
    (int, HitBarrierResult),
    (int, ReboundNum),
    (int, DmgID),
    (int, HitMoveID));

/// A sight line, which does no harm.
TABLE_RECORD(SkillBulletType8,
    (int, ID),
    (int, HitEnemyResult), ///< 1: only walls end the line
    (int, HitWallResult),
    (int, HitBarrierResult),
    (int, ReboundNum),
    (int, MaxLength),
    (float, Width));

/// Damage over time to one target.
TABLE_RECORD(SkillBulletType9,
    (int, ID),
    (std::string, CenterHitRes),
    (std::string, HitSound),
    (int, HitInterval), ///< milliseconds between two hits; the first comes at once
    (int, ClearHitTimes),
    (int, DmgID),
    (int, HitMoveID));

/// An eraser of bullets.
TABLE_RECORD(SkillBulletType10,
    (int, ID),
    (std::string, HitRes),
    (std::string, HitSound),
    (int, ClearHitTimes)); ///< counts the bullets that it erases

// clang-format on
} // namespace main
