#pragma once

#include "tables/lookups/Lookup.h"
#include "tables/records/SkillRecords.h"

TABLE_ROW(SkillBusinessData, main::Skill, ID, Kind, Weight, Distance, OrInterrupted, AnimationOrInterrupted,
          OrAffectedBySpeed, CastActID, ActDuration, TimeLineID, CD, Icon, Title, Description, InternalDescription,
          SpecialDescription, UIEffect);
TABLE_LOOKUP(SkillBusinessDataList, SkillBusinessData);

TABLE_ROW(SkillTimeLineBusinessData, main::SkillTimeLine, ID, SkillTimeLineID, Time, Duration, Type, Num,
          OrAffectedBySpeed, Rate);

/// The steps of every time line. The rows' own ids need not be unique.
class SkillTimeLineBusinessDataList : public LumoFramework::BaseBusinessObject {
public:
    explicit SkillTimeLineBusinessDataList(const tabtoy::RecordList<main::SkillTimeLine>& records);

    /// The steps in file order; null when the time line has none.
    const std::vector<SkillTimeLineBusinessData>* Get(int timeLineId) const;

private:
    std::unordered_map<int, std::vector<SkillTimeLineBusinessData>> m_DataList;
};

TABLE_ROW(SkillMoveBusinessData, main::SkillMove, ID, Direction, EndType, OrHorizontal, StartSpeed, Aspeed, MinSpeed,
          MaxSpeed, StartYspeed, AYspeed, YSpeedLimit, Duration, Weight, ChargeBarrierResult);
TABLE_LOOKUP(SkillMoveBusinessDataList, SkillMoveBusinessData);

TABLE_ROW(BuffBusinessData, main::Buff, ID, Icon, EffectRes, ColorChange, OrWorkForBoss, Bone, Offset, KindID, KindLv,
          AddMethod, AddMaxLayer, OrAddSameKindBuff, AttriID, AttriNum, Duration, Language, StatusMark);
TABLE_LOOKUP(BuffBusinessDataList, BuffBusinessData);

TABLE_ROW(SkillDamageBusinessData, main::SkillDamage, ID, DmgType, EleType, Dmg, DmgAddPer, FixedDmg, DmgBoss, DmgRate,
          DmgHP, DmgMaxHP, DmgLostHP, DmgOwnHP, DmgOwnMaxHP, DmgOwnLostHP, CritAdd, DmgByDistance, isMustHit, BuffRate,
          Buff, OrHitAction);
TABLE_LOOKUP(SkillDamageBusinessDataList, SkillDamageBusinessData);

TABLE_ROW(SkillCallBusinessData, main::SkillCall, CallID, Type, Duration, OrRemoved, Monster, PositionType, Parameter,
          BornRes);
TABLE_LOOKUP(SkillCallBusinessDataList, SkillCallBusinessData, &SkillCallBusinessData::CallID);

TABLE_ROW(PassiveSkillBusinessData, main::PassiveSkill, ID, OrRLSkill, KindID, KindLv, Name, Des, Icon, Quality, Method,
          OrTriggerDirectly, Condition, Rate, CD, Times, Result, Target, ResultNum, RemoveCondition, RemoveBulletID,
          MaxNum, UnlockChapter, UnlockSkill, UnlockRole, TankSkillLevel);
TABLE_LOOKUP(PassiveSkillBusinessDataList, PassiveSkillBusinessData);

TABLE_SCRIPT_ROW(PassiveSkillPoolBusinessData, main::PassiveSkillPool, ID, PoolID, Lv, PassiveSkillID, Weight, Cost);

/// What every pool offers at every level. The rows' own ids need not be unique.
class PassiveSkillPoolBusinessDataList : public LumoFramework::BaseBusinessObject {
public:
    explicit PassiveSkillPoolBusinessDataList(const tabtoy::RecordList<main::PassiveSkillPool>& records);

    /// The entries in file order; null when the pool has none at that level.
    const std::vector<PassiveSkillPoolBusinessData>* Get(int poolId, int level) const;

private:
    /// By the `PairKey` of pool and level.
    std::unordered_map<std::uint64_t, std::vector<PassiveSkillPoolBusinessData>> m_SkillPoolDataList;
};

TABLE_ROW(StoreBusinessData, main::Store, ID, StoreType, PassiveSkillPool, StoreItemPool, AutoRefresh);
TABLE_LOOKUP(StoreBusinessDataList, StoreBusinessData);
