/*
 * Declares the row types of the bullet tables and, for each, a look-up by `ID`. A look-up is
 * constructed from the records of its table, makes one row from each and then answers `Get` with a
 * pointer to the row or null. The tables are independent: an `ID` has to be unique within its own
 * table, and nothing here compares it with the IDs of another.
 */
#pragma once

#include "tables/lookups/Lookup.h"
#include "tables/records/BulletRecords.h"

/* Each name listed must be a member of the record, because the field takes its type from there and
   is copied by that name. A column that is not listed is lost once the records are gone. */
TABLE_ROW(SkillBulletCommonBusinessData, main::SkillBulletCommon, ID, BulletRes, WallHitRes, BulletSound, Duration,
          OrBreak, OrBeRemoved, OrRemoved, Type, CreateTarget, CreateBone, PosOffset, RotOffset, NewBulletType,
          NewBulletInterval, NewBulletRate, NewBullet, ShakeType, ShakePower, ShakeTime);
/* With no key argument the look-up indexes by `&Row::ID`, so `ID` can't be dropped from the row's
   list. */
TABLE_LOOKUP(SkillBulletCommonBusinessDataList, SkillBulletCommonBusinessData);

/* This row has no `DmgID` or `HitMoveID`, and neither have those of types 3, 8 and 10; code that
   is generic over the bullet rows can't count on them. */
TABLE_ROW(SkillBulletType0BusinessData, main::SkillBulletType0, ID, MoveID, OrLink);
TABLE_LOOKUP(SkillBulletType0BusinessDataList, SkillBulletType0BusinessData);

/* Has `CenterHitRes` but no `HitRes`, as does type 9. */
TABLE_ROW(SkillBulletType1BusinessData, main::SkillBulletType1, ID, CenterHitRes, HitSound, MoveID, HitWallResult,
          HitBarrierResult, ReboundNum, OrDetectTarget, TrackingNum, RangeType, SectorNum, HitInterval, ClearHitTimes,
          HitTargetKind, HitTargetOrder, HitActorCount, DmgID, HitMoveID);
TABLE_LOOKUP(SkillBulletType1BusinessDataList, SkillBulletType1BusinessData);

TABLE_ROW(SkillBulletType2BusinessData, main::SkillBulletType2, ID, HitRes, CenterHitRes, HitSound, MoveID,
          OrRemoveBullet, HitWallResult, HitBarrierResult, ReboundNum, CatapultNum, TrackingNum, ClearHitTimes, DmgID,
          HitMoveID);
TABLE_LOOKUP(SkillBulletType2BusinessDataList, SkillBulletType2BusinessData);

TABLE_ROW(SkillBulletType3BusinessData, main::SkillBulletType3, ID, MoveID, FindTarget, TargetOffset, AlertResource,
          AlertScale);
TABLE_LOOKUP(SkillBulletType3BusinessDataList, SkillBulletType3BusinessData);

TABLE_ROW(SkillBulletType4BusinessData, main::SkillBulletType4, ID, HitRes, HitSound, OrRemoveBullet, ClearHitTimes,
          ZSpeed, DmgID, HitMoveID, Rad, Radius);
TABLE_LOOKUP(SkillBulletType4BusinessDataList, SkillBulletType4BusinessData);

TABLE_ROW(SkillBulletType5BusinessData, main::SkillBulletType5, ID, HitRes, CenterHitRes, HitSound, HitEnemyResult,
          HitWallResult, HitBarrierResult, ReboundNum, CatapultNum, DmgID, HitMoveID, MaxLength, Width, OrChange);
TABLE_LOOKUP(SkillBulletType5BusinessDataList, SkillBulletType5BusinessData);

TABLE_ROW(SkillBulletType6BusinessData, main::SkillBulletType6, ID, HitRes, CenterHitRes, LinkTarget, HitBarrierResult,
          BarrierHitRes, HitSound, CatapultNum, HitTargetKind, DmgID, HitMoveID, Width, Length);
TABLE_LOOKUP(SkillBulletType6BusinessDataList, SkillBulletType6BusinessData);

TABLE_ROW(SkillBulletType7BusinessData, main::SkillBulletType7, ID, HitRes, HitSound, MoveID, ReboundTime,
          HitWallResult, HitBarrierResult, ReboundNum, DmgID, HitMoveID);
TABLE_LOOKUP(SkillBulletType7BusinessDataList, SkillBulletType7BusinessData);

/* Keeps the three hit results and the rebound count, but no resource, sound or `MoveID`. */
TABLE_ROW(SkillBulletType8BusinessData, main::SkillBulletType8, ID, HitEnemyResult, HitWallResult, HitBarrierResult,
          ReboundNum, MaxLength, Width);
TABLE_LOOKUP(SkillBulletType8BusinessDataList, SkillBulletType8BusinessData);

TABLE_ROW(SkillBulletType9BusinessData, main::SkillBulletType9, ID, CenterHitRes, HitSound, HitInterval, ClearHitTimes,
          DmgID, HitMoveID);
TABLE_LOOKUP(SkillBulletType9BusinessDataList, SkillBulletType9BusinessData);

TABLE_ROW(SkillBulletType10BusinessData, main::SkillBulletType10, ID, HitRes, HitSound, ClearHitTimes);
TABLE_LOOKUP(SkillBulletType10BusinessDataList, SkillBulletType10BusinessData);
