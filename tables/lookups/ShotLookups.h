/*
 * Declares the rows of eight shot pattern tables over one shared base, and a look-up by `ID` for
 * each. A row is made from its record in two steps: the base constructor copies the shared fields,
 * then the body that the macro writes copies the pattern's own. The look-ups find their key in the
 * base, so the lists below leave `ID` out. `ForEachField` of a row visits just the names in its
 * own list, not the shared fields.
 */
#pragma once

#include "tables/lookups/Lookup.h"
#include "tables/records/ShotRecords.h"

/// What the rows of all shot patterns share. A field whose column the pattern's table lacks stays empty or 0.
struct SkillBulletBaseBusinessData {
    // These types are written out by hand, while the derived rows take theirs from the record. A
    // shared column whose arithmetic type differs is therefore converted silently.
    int ID = 0;
    std::string Bullet;
    std::string HitWall;
    std::string FirePoint;
    std::string FireSound;
    std::string HitSound;
    std::vector<int> FirePointDeviation;
    int ClearHitTimes = 0;
    int Bulletdamage = 0;
    int IsBlocked = 0;
    int IsBlockedEdge = 0;
    /// Milliseconds.
    float Time = 0;
    int EjectionTimes = 0;
    float BulletSize = 0;
    int BulletNum = 0;
    int BulletSpeed = 0;
    float AccelerationSpeed = 0;
    float UseMaxSpeed = 0;
    float UseMinSpeed = 0;

    // Needed because the macro defaults the constructor of each derived row, which would be
    // deleted if the base had none.
    SkillBulletBaseBusinessData() = default;
    // The columns in the initializer list must exist in the table of every pattern, or its row
    // doesn't compile. Those that a table may lack are handled in the body.
    explicit SkillBulletBaseBusinessData(const tabtoy::ITableSerializable auto& record)
        : ID(record.ID), Bullet(record.Bullet), HitWall(record.HitWall), FirePoint(record.FirePoint),
          FireSound(record.FireSound), FirePointDeviation(record.FirePointDeviation), IsBlocked(record.IsBlocked),
          Time(record.Time), EjectionTimes(record.EjectionTimes), BulletSize(record.BulletSize),
          BulletNum(record.BulletNum), BulletSpeed(record.BulletSpeed), AccelerationSpeed(record.AccelerationSpeed),
          UseMaxSpeed(record.UseMaxSpeed), UseMinSpeed(record.UseMinSpeed) {
        // The test is made per record type at compile time. Where the column is missing, the
        // assignment is discarded and the field keeps its initial value. The damage has no such
        // way out: a record with neither spelling doesn't compile.
        if constexpr (requires { record.HitSound; })
            HitSound = record.HitSound;
        if constexpr (requires { record.ClearHitTimes; })
            ClearHitTimes = record.ClearHitTimes;
        if constexpr (requires { record.IsBlockedEdge; })
            IsBlockedEdge = record.IsBlockedEdge;
        // The two spiral tables spell the column with a capital D.
        if constexpr (requires { record.BulletDamage; })
            Bulletdamage = record.BulletDamage;
        else
            Bulletdamage = record.Bulletdamage;
    }
};

// A shared field must not be listed here again: it would become a second field that hides the one
// in the base, and code that reads through the base would not see it.
TABLE_DERIVED_ROW(SkillBulletHoleBusinessData, SkillBulletBaseBusinessData, main::SkillBulletHole, HoleCenterAngle,
                  HoleSize);
TABLE_LOOKUP(SkillBulletHoleBusinessDataList, SkillBulletHoleBusinessData);

// `WayNum` and `BetweenAngle` recur in several patterns but are not in the base, so they can't be
// read through a base reference.
TABLE_DERIVED_ROW(SkillBulletLinearBusinessData, SkillBulletBaseBusinessData, main::SkillBulletLinear, WayNum,
                  BetweenAngle, CenterAngle, BetweenDelay, Angle, FallSpeed, TrackingTime, TrackingAngle);
TABLE_LOOKUP(SkillBulletLinearBusinessDataList, SkillBulletLinearBusinessData);

TABLE_DERIVED_ROW(SkillBulletNwaysBusinessData, SkillBulletBaseBusinessData, main::SkillBulletNways, WayNum,
                  BetweenAngle, CenterAngle, NextLineDelay, TrackingTime, TrackingAngle);
TABLE_LOOKUP(SkillBulletNwaysBusinessDataList, SkillBulletNwaysBusinessData);

TABLE_DERIVED_ROW(SkillBulletParabolaBusinessData, SkillBulletBaseBusinessData, main::SkillBulletParabola, WayNum,
                  BetweenAngle, CenterAngle, NextLineDelay, FallSpeed, AccelYSpeed, AlertResource, AlertScale);
TABLE_LOOKUP(SkillBulletParabolaBusinessDataList, SkillBulletParabolaBusinessData);

// The lower and upper bounds are copied as they stand; nothing here checks that a minimum is not
// above its maximum.
TABLE_DERIVED_ROW(SkillBulletRandomBusinessData, SkillBulletBaseBusinessData, main::SkillBulletRandom,
                  RandomCenterAngle, RandomRangeSize, RandomSpeedMin, RandomSpeedMax, RandomDelayMin, RandomDelayMax,
                  TrackingTime, TrackingAngle);
TABLE_LOOKUP(SkillBulletRandomBusinessDataList, SkillBulletRandomBusinessData);

TABLE_DERIVED_ROW(SkillBulletSinBusinessData, SkillBulletBaseBusinessData, main::SkillBulletSin, WayNum, BetweenAngle,
                  CenterAngle, NextLineDelay, WaveRangeSize, WaveSpeed);
TABLE_LOOKUP(SkillBulletSinBusinessDataList, SkillBulletSinBusinessData);

TABLE_DERIVED_ROW(SkillBulletSpiralBusinessData, SkillBulletBaseBusinessData, main::SkillBulletSpiral, NextLineDelay,
                  SpiralWayNum, StartAngle, ShiftAngle, BetweenDelay);
TABLE_LOOKUP(SkillBulletSpiralBusinessDataList, SkillBulletSpiralBusinessData);

// Has both `WayNum` and `SpiralWayNum`, where the plain spiral has only the latter.
TABLE_DERIVED_ROW(SkillBulletSpiralNwayBusinessData, SkillBulletBaseBusinessData, main::SkillBulletSpiralNway, WayNum,
                  BetweenAngle, NextLineDelay, SpiralWayNum, StartAngle, ShiftAngle);
TABLE_LOOKUP(SkillBulletSpiralNwayBusinessDataList, SkillBulletSpiralNwayBusinessData);
