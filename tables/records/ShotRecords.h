#pragma once

#include "tables/format/Record.h"

namespace main {
// clang-format off

// The shot patterns, keyed by the `Num` of a pattern step of a time line; an id must be unique among all eight tables.
// Angles are degrees from where the fire point looks, positive to the left. A column means the same in all that have
// it:
//
//   Bullet                   the bullets' template
//   HitWall                  effect where one hits, be it a wall or a foe
//   FireSound, HitSound      heard for each bullet, and for each hit on a foe
//   FirePoint                the caster's descendant that the pattern is mounted on
//   FirePointDeviation       x, y, z from there, in whole units
//   Bulletdamage             the `SkillDamage` row of a hit
//   ClearHitTimes            a bullet ends with that many hits; 0, or without the column: it pierces all
//   IsBlocked                1: it goes *through* walls; `IsBlockedEdge` says the same of the map's rim
//   Time                     milliseconds that a bullet lives; 0: no limit
//   EjectionTimes            how many walls turn it back before one stops it
//   BulletSize               its size, as a factor
//   BulletNum                bullets of one firing, all volleys together
//   BulletSpeed              units a second; `AccelerationSpeed` is added in each second
//   UseMaxSpeed              the top speed; 0 or less: none
//   UseMinSpeed              the lowest speed; 0: none
//   TrackingAngle            degrees a second that it steers to the target, for `TrackingTime` seconds
//   WayNum                   bullets of a fan, `BetweenAngle` apart, round `CenterAngle`
//   NextLineDelay            seconds from fan to fan; `BetweenDelay` is from bullet to bullet; 0: all in one frame
//   StartAngle, ShiftAngle   a spiral's first heading, and what each bullet or fan adds

/// A ring with a gap.
TABLE_RECORD(SkillBulletHole,
    (int, ID),
    (std::string, Bullet),
    (std::string, HitWall),
    (std::string, FireSound),
    (std::string, FirePoint),
    (std::vector<int>, FirePointDeviation),
    (int, Bulletdamage),
    (int, IsBlocked),
    (float, Time),
    (int, EjectionTimes),
    (float, BulletSize),
    (int, BulletNum),
    (int, BulletSpeed),
    (float, AccelerationSpeed),
    (float, UseMaxSpeed),
    (float, UseMinSpeed),
    (int, HoleCenterAngle), ///< the middle of the gap
    (int, HoleSize)); ///< its width; the part of it beyond 0 or 360 stays closed

/// Bullets one after the other, straight ahead.
TABLE_RECORD(SkillBulletLinear,
    (int, ID),
    (std::string, Bullet),
    (std::string, HitWall),
    (std::string, FireSound),
    (std::string, HitSound),
    (std::string, FirePoint),
    (std::vector<int>, FirePointDeviation),
    (int, Bulletdamage),
    (int, ClearHitTimes),
    (int, IsBlocked),
    (float, Time),
    (int, EjectionTimes),
    (float, TrackingTime),
    (float, TrackingAngle),
    (float, BulletSize),
    (int, BulletNum),
    (int, BulletSpeed),
    (float, AccelerationSpeed),
    (float, UseMaxSpeed),
    (float, UseMinSpeed),
    (int, WayNum), ///< not used
    (float, BetweenAngle), ///< not used
    (float, CenterAngle), ///< not used
    (float, BetweenDelay),
    (float, Angle), ///< not used
    (float, FallSpeed)); ///< not used

/// A fan.
TABLE_RECORD(SkillBulletNways,
    (int, ID),
    (std::string, Bullet),
    (std::string, HitWall),
    (std::string, FireSound),
    (std::string, HitSound),
    (std::string, FirePoint),
    (std::vector<int>, FirePointDeviation),
    (int, Bulletdamage),
    (int, ClearHitTimes),
    (int, IsBlocked),
    (float, Time),
    (int, EjectionTimes),
    (float, TrackingTime),
    (float, TrackingAngle),
    (float, BulletSize),
    (int, BulletNum),
    (int, BulletSpeed),
    (float, AccelerationSpeed),
    (float, UseMaxSpeed),
    (float, UseMinSpeed),
    (int, WayNum),
    (float, BetweenAngle),
    (float, CenterAngle),
    (float, NextLineDelay));

/// A fan of lobbed bullets.
TABLE_RECORD(SkillBulletParabola,
    (int, ID),
    (std::string, Bullet),
    (std::string, HitWall),
    (std::string, FireSound),
    (std::string, FirePoint),
    (std::vector<int>, FirePointDeviation),
    (int, Bulletdamage),
    (int, IsBlocked),
    (float, Time),
    (int, EjectionTimes),
    (float, BulletSize),
    (int, BulletNum),
    (int, BulletSpeed),
    (float, AccelerationSpeed),
    (float, UseMaxSpeed),
    (float, UseMinSpeed),
    (int, WayNum),
    (float, BetweenAngle),
    (float, CenterAngle),
    (float, NextLineDelay),
    (float, FallSpeed), ///< upwards at the start, in units a second
    (float, AccelYSpeed), ///< its change in a second; with a target it is worked out to land there
    (std::string, AlertResource), ///< the marker of where each lands; shown only with a target
    (float, AlertScale)); ///< the marker's size, as a factor

/// Random angles and delays.
TABLE_RECORD(SkillBulletRandom,
    (int, ID),
    (std::string, Bullet),
    (std::string, HitWall),
    (std::string, FireSound),
    (std::string, HitSound),
    (std::string, FirePoint),
    (std::vector<int>, FirePointDeviation),
    (int, Bulletdamage),
    (int, ClearHitTimes),
    (int, IsBlocked),
    (int, IsBlockedEdge),
    (float, Time),
    (int, EjectionTimes),
    (float, TrackingTime),
    (float, TrackingAngle),
    (float, BulletSize),
    (int, BulletNum),
    (int, BulletSpeed),
    (float, AccelerationSpeed),
    (float, UseMaxSpeed),
    (float, UseMinSpeed),
    (float, RandomCenterAngle), ///< the middle of the spray
    (float, RandomRangeSize), ///< its whole width
    (float, RandomSpeedMin), ///< this and the next must be above 0, but all fly at `BulletSpeed`
    (float, RandomSpeedMax),
    (float, RandomDelayMin), ///< seconds from bullet to bullet are drawn between these two
    (float, RandomDelayMax));

/// A fan that swings like a wave.
TABLE_RECORD(SkillBulletSin,
    (int, ID),
    (std::string, Bullet),
    (std::string, HitWall),
    (std::string, FireSound),
    (std::string, HitSound),
    (std::string, FirePoint),
    (std::vector<int>, FirePointDeviation),
    (int, Bulletdamage),
    (int, ClearHitTimes),
    (int, IsBlocked),
    (float, Time),
    (int, EjectionTimes),
    (float, BulletSize),
    (int, BulletNum),
    (int, BulletSpeed),
    (float, AccelerationSpeed),
    (float, UseMaxSpeed),
    (float, UseMinSpeed),
    (int, WayNum),
    (float, BetweenAngle),
    (float, CenterAngle),
    (float, NextLineDelay),
    (float, WaveRangeSize), ///< degrees from one side of the swing to the other
    (float, WaveSpeed)); ///< 10 makes about one swing a second

/// One spiral arm.
TABLE_RECORD(SkillBulletSpiral,
    (int, ID),
    (std::string, Mark), ///< the designer's note
    (std::string, Bullet),
    (std::string, HitWall),
    (std::string, FireSound),
    (std::string, HitSound),
    (std::string, FirePoint),
    (std::vector<int>, FirePointDeviation),
    (int, BulletDamage),
    (int, ClearHitTimes),
    (int, IsBlocked),
    (float, Time),
    (int, EjectionTimes),
    (float, BulletSize),
    (int, BulletNum),
    (int, BulletSpeed),
    (float, AccelerationSpeed),
    (float, UseMaxSpeed),
    (float, UseMinSpeed),
    (float, BetweenDelay),
    (float, NextLineDelay), ///< not used
    (int, SpiralWayNum), ///< not used
    (float, StartAngle),
    (float, ShiftAngle));

/// Spiral arms, each a fan.
TABLE_RECORD(SkillBulletSpiralNway,
    (int, ID),
    (std::string, Mark), ///< the designer's note
    (std::string, Bullet),
    (std::string, HitWall),
    (std::string, FireSound),
    (std::string, HitSound),
    (std::string, FirePoint),
    (std::vector<int>, FirePointDeviation),
    (int, BulletDamage),
    (int, ClearHitTimes),
    (int, IsBlocked),
    (float, Time),
    (int, EjectionTimes),
    (float, BulletSize),
    (int, BulletNum),
    (int, BulletSpeed),
    (float, AccelerationSpeed),
    (float, UseMaxSpeed),
    (float, UseMinSpeed),
    (int, WayNum),
    (float, BetweenAngle),
    (float, NextLineDelay),
    (int, SpiralWayNum), ///< arms, spread evenly round the circle
    (float, StartAngle),
    (float, ShiftAngle));

// clang-format on
} // namespace main
