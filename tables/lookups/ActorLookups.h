#pragma once

#include "tables/lookups/Lookup.h"
#include "tables/records/ActorRecords.h"

TABLE_ROW(ActorBusinessData, main::Actor, ID, ModelPath, HighModel, AnimatorPath, ActorType, BaseStar, PosType, AtkType,
          TankSkill, CommonAtk, PassiveSkill1, PassiveSkill2, IsInteract, Radius, Repel, IfCollision, BaseAttri,
          ActorUpgradeAttrID, DeadBoom, DeadBoomSound, WheelEffect, HangUpActor, TalentAttr, PVPBT);
TABLE_LOOKUP(ActorBusinessDataList, ActorBusinessData);
/// The asset name of the template that the actor is made from.
std::string ModelOf(const ActorBusinessData& actor);

TABLE_ROW(ActorStarBusinessData, main::ActorStar, ID, ActorID, Star, EvolutionItemID, EvolutionItemNum, StarNeedNum,
          StarRate);

class ActorStarBusinessDataList : public Lookup<ActorStarBusinessData> {
public:
    explicit ActorStarBusinessDataList(const tabtoy::RecordList<main::ActorStar>& records);

    /// The first such row, or null.
    const ActorStarBusinessData* GetByStar(int actorId, int star) const {
        return m_ByStar.Find(PairKey(actorId, star));
    }

private:
    FirstRowBy<std::uint64_t, ActorStarBusinessData> m_ByStar;
};

TABLE_ROW(ActorAttrBusinessData, main::ActorAttr, ID, ActorUpgradeAttrID, Level, Exp, AtkRate, HpRate);

class ActorAttrBusinessDataList : public Lookup<ActorAttrBusinessData> {
public:
    explicit ActorAttrBusinessDataList(const tabtoy::RecordList<main::ActorAttr>& records);

    /// The first such row, or null.
    const ActorAttrBusinessData* GetByUpgradeIdAndLevel(int upgradeId, int level) const {
        return m_ByLevel.Find(PairKey(upgradeId, level));
    }

private:
    FirstRowBy<std::uint64_t, ActorAttrBusinessData> m_ByLevel;
};

TABLE_ROW(ActorLevelUpBusinessData, main::ActorLevelUp, Level);
TABLE_LOOKUP(ActorLevelUpBusinessDataList, ActorLevelUpBusinessData, &ActorLevelUpBusinessData::Level);

TABLE_ROW(AttributeBusinessData, main::Attribute, ID, AttrName, Type);
TABLE_LOOKUP(AttributeBusinessDataList, AttributeBusinessData);

TABLE_ROW(ActorBattleLvBusinessData, main::ActorBattleLv, ID, TankID, Lv, BattleAttr, AttackLv, PassiveSkillID,
          RemovePassiveSkillID);
TABLE_LOOKUP(ActorBattleLvBusinessDataList, ActorBattleLvBusinessData);

TABLE_ROW(ActorCallBusinessData, main::ActorCall, ID, Beahvior, OrBeAttacked, InheritTankAtk, InheritTankHp);
TABLE_LOOKUP(ActorCallBusinessDataList, ActorCallBusinessData);

TABLE_ROW(NpcData, main::Npc, NpcId, ActorId, InteractParam, PrefabName);

/// The look-up of the NPCs, whatever its name suggests.
class NPCBusinessData : public LumoFramework::BaseBusinessObject {
public:
    explicit NPCBusinessData(const tabtoy::RecordList<main::Npc>& records) : NpcDatas(records) {}

    /// Null when there is none.
    const NpcData* GetNpcData(int npcId) const { return NpcDatas.Find(npcId); }

    const KeyedRows<NpcData, &NpcData::NpcId> NpcDatas;
};

TABLE_SCRIPT_ROW(MonsterBusinessData, main::Monster, ID, Chapter, ActorId, Lv, Beahvior, BossDescription, BuffID,
                 MonsterDrop, BarrierMonsterPer, BarrierMonsterPool);
TABLE_ROW(BossStageData, main::BossStage, ID, BossOrder, ActorId, Group, BossHp, AtkRatio, AwardId, StageId);

/// The monsters of every chapter, and the health stages of the talent mode's bosses. Scripts may change a monster row,
/// so the queries by chapter read the rows instead of an index.
class MonsterBusinessDataList : public Lookup<MonsterBusinessData> {
public:
    using Lookup::Lookup;

    /// The first such row, or null.
    const MonsterBusinessData* GetByActorId(int chapter, int actorId) const;
    /// In file order.
    std::vector<const MonsterBusinessData*> GetByChapter(int chapter) const;

    /// Appends to the boss stages.
    void SetBossStageDatas(const tabtoy::RecordList<main::BossStage>& records);
    /// The stages of that boss whose `StageId` is `chapter`, in file order.
    std::vector<const BossStageData*> GetBossStageData(int chapter, int actorId) const;

private:
    std::deque<BossStageData> m_BossStageDatas;
};

TABLE_ROW(BossHPNumberBusinessData, main::BossHpNum, ID, HpRange, HpNumber);

class BossHPNumberBusinessDataList : public Lookup<BossHPNumberBusinessData> {
public:
    using Lookup::Lookup;

    /// In file order.
    const std::deque<BossHPNumberBusinessData>& datas = m_DataList.InFileOrder();
};
