#pragma once

#include "tables/format/Record.h"

namespace main {
// clang-format off

/// A bullet that a time line or a parent bullet makes. The table of its kind needs a row with the same `ID`.
TABLE_RECORD(SkillBulletCommon,
    (int, ID),
    (std::string, BulletRes), ///< asset name of the bullet's scene object template, spawned from the object pool
    (std::string, WallHitRes), ///< effect asset shown where the bullet hits a wall
    (std::string, BulletSound), ///< sound played when the bullet starts
    (int, Duration), ///< life time in milliseconds, counted down in fixed steps; 0 = no time limit
    (int, OrBreak), ///< 1: the bullet is removed when its owner's skill is interrupted
    (int, OrBeRemoved), ///< 1: hostile bullets of the kinds that remove bullets can remove this one
    (int, OrRemoved), ///< 1: the bullet is removed when the battle enters the next level
    (int, Type), ///< kind, 0 to 10: selects the behaviour and the table `SkillBulletType<kind>`
    (int, CreateTarget), ///< placement, 0 to 11: at the owner, the target or the parent bullet; else unplaced
    (std::string, CreateBone), ///< the child of that object at which it is placed; empty for none
    (std::vector<float>, PosOffset), ///< x, y, z, else ignored; random placements take the first as their radius
    (std::vector<float>, RotOffset), ///< degrees: one number is the width of a random yaw, three are Euler angles
    /// when the children are made: 1 on each hit; 2 (aimed) and 5 (not aimed) when the bullet ends uninterrupted; 3 at
    /// once and then at every interval; 4 at every interval
    (int, NewBulletType),
    (int, NewBulletInterval), ///< interval of timed child bullets, milliseconds
    (int, NewBulletRate), ///< chance of the children of types 1, 2 and 5, per mille
    (std::vector<std::string>, NewBullet), ///< children, each a bullet id and a delay in milliseconds joined by "&"
    (int, ShakeType), ///< 0: no camera shake; 1 shakes it when the bullet starts, 2 when it hits
    (float, ShakePower), ///< camera shake strength
    (int, ShakeTime)); ///< camera shake time, milliseconds

// The kinds, keyed by the id of the `SkillBulletCommon` row. In all of them `MoveID` (the bullet's) and `HitMoveID`
// (the victim's) name `SkillMove` rows and `DmgID` a `SkillDamage` row; names that end in `Res` are effects;
// `HitWallResult` and `HitBarrierResult` (1 or 0) tell whether walls and barriers stop the bullet; `ClearHitTimes` is
// the most hits it deals (0: no limit); `TrackingNum` is turn speed, turn acceleration, top turn speed and tracking
// time (any other count: no tracking).

TABLE_RECORD(SkillBulletType0,
    (int, ID),
    (int, MoveID),
    (int, OrLink)); ///< 1 draws a line to the target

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
    (int, OrDetectTarget),
    (int, ClearHitTimes),
    (int, HitTargetKind),
    (int, HitTargetOrder),
    (int, HitActorCount),
    (int, DmgID),
    (int, HitMoveID));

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

TABLE_RECORD(SkillBulletType3,
    (int, ID),
    (int, MoveID),
    (int, FindTarget), ///< 1 strikes at the target, within `TargetOffset` of it
    (float, TargetOffset),
    (std::string, AlertResource),
    (float, AlertScale));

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

TABLE_RECORD(SkillBulletType5,
    (int, ID),
    (std::string, HitRes),
    (std::string, CenterHitRes),
    (std::string, HitSound),
    (int, HitEnemyResult),
    (int, HitWallResult),
    (int, HitBarrierResult),
    (int, ReboundNum),
    (std::vector<float>, CatapultNum), ///< jumps, search radius, milliseconds per jump; any other count: no jumps
    (int, DmgID),
    (int, HitMoveID),
    (int, MaxLength),
    (float, Width),
    (float, OrChange)); ///< above 0: seconds in which the width shrinks to 0

TABLE_RECORD(SkillBulletType6,
    (int, ID),
    (std::string, HitRes),
    (std::string, CenterHitRes),
    (int, LinkTarget), ///< 1 links the beam to the target
    (int, HitBarrierResult),
    (std::string, BarrierHitRes),
    (std::string, HitSound),
    (std::vector<float>, CatapultNum), ///< jumps, search radius; any other count: no jumps
    (int, HitTargetKind),
    (int, DmgID),
    (int, HitMoveID),
    (float, Width),
    (float, Length));

TABLE_RECORD(SkillBulletType7,
    (int, ID),
    (std::string, HitRes),
    (std::string, HitSound),
    (int, MoveID),
    (int, ReboundTime), ///< milliseconds until the bullet turns back
    (int, HitWallResult),
    (int, HitBarrierResult),
    (int, ReboundNum),
    (int, DmgID),
    (int, HitMoveID));

TABLE_RECORD(SkillBulletType8,
    (int, ID),
    (int, HitEnemyResult),
    (int, HitWallResult),
    (int, HitBarrierResult),
    (int, ReboundNum),
    (int, MaxLength),
    (float, Width));

TABLE_RECORD(SkillBulletType9,
    (int, ID),
    (std::string, CenterHitRes),
    (std::string, HitSound),
    (int, HitInterval), ///< milliseconds
    (int, ClearHitTimes),
    (int, DmgID),
    (int, HitMoveID));

TABLE_RECORD(SkillBulletType10,
    (int, ID),
    (std::string, HitRes),
    (std::string, HitSound),
    (int, ClearHitTimes));

// clang-format on
} // namespace main
