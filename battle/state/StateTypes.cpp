/*
 * Describes the battle's state to scripts: the battle manager, its combat records, the table rows
 * it hands out and the enums for stages and levels. RegisterStateTypes is the entry point. It
 * registers the classes that have a Describe method of their own, then describes the others from
 * outside through lambdas and name lists, and calls RegisterBattleSignalTypes for the signals. The
 * macros keep most script names equal to the C++ ones, so renaming a bound member also renames it
 * for scripts.
 */
#include "battle/state/StateTypes.h"

#include "battle/entities/Entity.h"
#include "battle/state/BattleCommandEvent.h"
#include "battle/state/BattleManager.h"
#include "battle/state/StageGateStoreLuaData.h"
#include "combat/damage/DamageResult.h"
#include "combat/skills/AbilityType.h"
#include "engine/core/Describe.h"
#include "framework/network/RewardInfoList.h"
#include "protocol/Stage.pb.h"
#include "tables/Tables.h"
#include "tables/lookups/ActorLookups.h"
#include "tables/lookups/StageLookups.h"

using namespace Engine;
using namespace LumoFramework;

// Scripts know each member of `Self` by its own name.
#define FIELD(name) Field(#name, &Self::name)
// Like the other macros here, this expands to a call on the builder, so it has to follow a dot.
// All of them need Self to name the described class in the enclosing scope.
#define METHOD(name) Method(#name, &Self::name)
// Pastes Set in front of the name to find the setter: ACCESSORS(CurGold) becomes
// Property("CurGold", &Self::CurGold, &Self::SetCurGold). It doesn't compile if the class has no
// such setter.
#define ACCESSORS(name) Property(#name, &Self::name, &Self::Set##name)
// Passes a getter alone, so the property comes without a way to assign it.
#define READ_ONLY(name) Property(#name, &Self::name)
// Takes the value and not a pointer to member, since a constant belongs to no object.
#define CONSTANT(name) Constant(#name, Self::name)

// The script names differ from those of the Event members behind them, so the bindings are written
// out without the macros. Invoke is the event's call operator, so scripts and C++ fire it the same
// way.
void ScriptIntEvent::Describe(TypeBuilder<ScriptIntEvent>& type) {
    type.Method("AddListener", &Event::Add)
        .Method("RemoveListener", &Event::Remove)
        .Method("RemoveAllListeners", &Event::Clear)
        .Method("Invoke", &Event::operator());
}

// LuaMaxDamage goes in without a setter, while MaxDamage and the other figures are bound straight
// as data members.
void CombatData::Describe(TypeBuilder<CombatData>& type) {
    using Self = CombatData;
    type.METHOD(AddData)
        .READ_ONLY(LuaMaxDamage)
        .FIELD(NormalDamage)
        .FIELD(SkillDamage)
        .FIELD(CureHealth)
        .FIELD(BeCureHealth)
        .FIELD(TakeDamage)
        .FIELD(MaxDamage)
        .FIELD(MaxSkillDamageId)
        .FIELD(AttackTimes)
        .FIELD(InitiativeTimes)
        .FIELD(BeTouchTimes)
        .FIELD(BeHitTimes);
}

void StageStoreItemLuaData::Describe(TypeBuilder<StageStoreItemLuaData>& type) {
    using Self = StageStoreItemLuaData;
    type.FIELD(needMoneyType).FIELD(needMoney).FIELD(targetItemId).FIELD(targetItemNum);
    type.Static("New", [](int moneyType, int money, int itemId, int itemNum) {
        return std::make_shared<Self>(moneyType, money, itemId, itemNum);
    });
}

void StageGateStoreLuaData::Describe(TypeBuilder<StageGateStoreLuaData>& type) {
    using Self = StageGateStoreLuaData;
    type.FIELD(npcId).FIELD(interactId).FIELD(storeType).FIELD(itemList).FIELD(index);
    type.Static("New", [] { return std::make_shared<Self>(); });
}

// Scripts hold copies of these rows: what they assign stands for the table's own row.
static void SetLevelRow(BattleManager& battle, const SceneLevelData* row) {
    // Only Chapter and Level of the script's copy are used, to look up the row in the table.
    // Keeping the copy's address would leave the battle with a pointer that dies with the copy,
    // and changes a script made to other columns are dropped. Null clears the current row.
    battle.SceneLevelData = row ? Tables::Get<WorldBusinesssData>().GetSceneLevel(row->Chapter, row->Level) : nullptr;
}

// Works as SetLevelRow does, with ID as the only key; null clears the boss.
static void SetBossRow(BattleManager& battle, const ActorBusinessData* row) {
    battle.bossData = row ? Tables::Get<ActorBusinessDataList>().Get(row->ID) : nullptr;
}

// The bindings come in four chains: properties that need special handling or have no setter,
// getter and setter pairs, data members, and methods. Put a new member in the chain that fits how
// it may be written.
void BattleManager::Describe(TypeBuilder<BattleManager>& type) {
    using Self = BattleManager;
    // The spelled-out properties don't fit the macros' naming pattern. CurStageReocrd, for
    // example, reads the member _CurStageReocrd directly but is written through SetCurStageReocrd.
    // The two row properties use the free functions above as setters, so that an assigned copy is
    // replaced by the table's row.
    type.Base<IModule>()
        .Property("CurStageReocrd", &Self::_CurStageReocrd, &Self::SetCurStageReocrd)
        .Property("StageWorldData", &Self::GetStageWorldData)
        .Property("SceneLevelData", &Self::SceneLevelData, &SetLevelRow)
        .Property("bossData", &Self::bossData, &SetBossRow)
        .READ_ONLY(PvpBattleEvent)
        .READ_ONLY(PvpExitBattleEvent)
        .READ_ONLY(MaxRollFreeTime)
        .READ_ONLY(TrialTimeLeft)
        .READ_ONLY(IsLevelOver)
        .READ_ONLY(IsBattleOver);
    // An assignment from a script runs the Set method, so any work the setter does beyond storing
    // the value happens for scripts too.
    type.ACCESSORS(CurrentChapter)
        .ACCESSORS(CurrentNormalChapter)
        .ACCESSORS(CurrentLevel)
        .ACCESSORS(UnlockChapter)
        .ACCESSORS(UnlockLevel)
        .ACCESSORS(LevelFinish)
        .ACCESSORS(BattleFinish)
        .ACCESSORS(HasRevNormalBattleReport)
        .ACCESSORS(StageMark)
        .ACCESSORS(ExpLevel)
        .ACCESSORS(CurExperience)
        .ACCESSORS(CurGold)
        .ACCESSORS(SkillPoolLevel)
        .ACCESSORS(CurGameWatchAdTime)
        .ACCESSORS(CurMasterWatchAdTime)
        .ACCESSORS(CurRollSkillTime)
        .ACCESSORS(CurRollFreeTime)
        .ACCESSORS(TankRecordString)
        .ACCESSORS(EquipRecordString)
        .ACCESSORS(TankAttrRecordString);
    // These are bound to the data members themselves, with no method in between. A member that
    // needs checks or side effects on assignment belongs in the chain above. _CurStageReocrd is
    // the same member that the property CurStageReocrd reads, but here it is reached without
    // SetCurStageReocrd.
    type.FIELD(_CurStageReocrd)
        .FIELD(m_StageGateRecord)
        .FIELD(m_CurMapResName)
        .FIELD(BattleDurationTime)
        .FIELD(HeroCount)
        .FIELD(KilledEnemyList)
        .FIELD(KilledTrapList)
        .FIELD(BeginBattleHp)
        .FIELD(CurLevelStartTime)
        .FIELD(CurWordStartTime)
        .FIELD(ScanAStarFinished)
        .FIELD(IsPVPCombat)
        .FIELD(CurBossStageAttackHP)
        .FIELD(CurBossStageAttackRatio)
        .FIELD(BattlingChapter)
        .FIELD(orRC)
        .FIELD(TestTankID)
        .FIELD(BattleRound)
        .FIELD(CreateRoundEnemyFinshCont)
        .FIELD(NextRoundCD)
        .FIELD(RoundTime)
        .FIELD(UpShootWinOrFail)
        .FIELD(DropEnemyRate)
        .FIELD(DropRLSkillRate)
        .FIELD(IsReborn)
        .FIELD(HeroRebornPos)
        .FIELD(bossMonsterData)
        .FIELD(BossActorID)
        .FIELD(RuneEnemyDict)
        .FIELD(BloodEnemyList)
        .FIELD(IsTrialTimeOut)
        .FIELD(TrialTimeLeftMs)
        .FIELD(ControlTimes)
        .FIELD(BeHitData)
        .FIELD(DungeonCoins)
        .FIELD(HeroCombatDatas)
        .FIELD(OppositeHeroCombatDatas)
        .FIELD(FPSList)
        .FIELD(UpdateFPSTime)
        .FIELD(FramesCount)
        .FIELD(AccumTime)
        .FIELD(LeftTime);
    // Each name must stand for a single method. If one gets an overload, its address becomes
    // ambiguous, and the binding needs a cast that picks the one meant.
    type.METHOD(Clear)
        .METHOD(ClearLevelBattleData)
        .METHOD(ClearDamageRecord)
        .METHOD(SaveConfig)
        .METHOD(ReadConfig)
        .METHOD(GetCurrentConfigData)
        .METHOD(GetCurrentWorld)
        .METHOD(CalculateExp)
        .METHOD(MakeRoundCDTime)
        .METHOD(RoundTimer)
        .METHOD(ClearRoundTimer)
        .METHOD(MakeGameTimer)
        .METHOD(BattleTimeOut)
        .METHOD(TalentChapterFinfish)
        .METHOD(CalcuDungeonCoins)
        .METHOD(GetVideoRewardCount)
        .METHOD(GetVideoReward)
        .METHOD(GetCurBossStageAttackHP)
        .METHOD(OnAttack)
        .METHOD(OnBeHit)
        .METHOD(AddCombatData)
        .METHOD(HerosCurHealth)
        .METHOD(GetBeHitData)
        .METHOD(GetHeroCombatData)
        .METHOD(GetOppositeHeroCombatData)
        .METHOD(GetAverageFPS)
        .METHOD(GetHeroDamageInfos)
        .METHOD(GetSelfTankList)
        .METHOD(GetOtherTankList)
        .METHOD(GetMaxCombatValue)
        .METHOD(GetDamangeInfo);
}

namespace {

// The row class lists its own columns: ForEachField calls the inner lambda with a name and a
// member for each, so a column added there reaches scripts with no change here. The member
// parameter is auto because columns can differ in type.
template <class Row>
void DescribeRow() {
    Describe<Row>([](TypeBuilder<Row>& type) {
        Row::ForEachField([&](const char* name, auto member) { type.Property(name, member); });
    });
}

/// What `BattleManager` hands to scripts as copies.
void DescribeRecords() {
    DescribeRow<StageData>();
    DescribeRow<SceneLevelData>();
    DescribeRow<ActorBusinessData>();
    // This type isn't a table row, so its members are listed by hand. Scripts have to use the
    // spelling HitTmes, as the macro takes it from the member.
    Describe<EntityHitData>([](TypeBuilder<EntityHitData>& type) {
        using Self = EntityHitData;
        type.FIELD(EntityId).FIELD(AttackTimes).FIELD(HitTmes).FIELD(TouchTimes);
    });
    // The generated accessors are all lower case, so each is paired by hand with its script name.
    // They go in as getters alone, with no setters beside them.
    Describe<Protocol::BattleDamageInfo>([](TypeBuilder<Protocol::BattleDamageInfo>& type) {
        using Self = Protocol::BattleDamageInfo;
        type.Name("BattleDamageInfo")
            .Property("AttackId", &Self::attackid)
            .Property("AttackTankId", &Self::attacktankid)
            .Property("AttackSkillDamageId", &Self::attackskilldamageid)
            .Property("MaxDamage", &Self::maxdamage);
    });
}

} // namespace

void RegisterStateTypes() {
    // These five have a static Describe of their own; the types further down are described by
    // lambdas or lists.
    Register<BattleManager, CombatData, ScriptIntEvent, StageGateStoreLuaData, StageStoreItemLuaData>();
    DescribeRecords();
    RegisterBattleSignalTypes();
    Describe<BattleCommandEvent>([](TypeBuilder<BattleCommandEvent>& type) {
        using Self = BattleCommandEvent;
        type.CONSTANT(HeroFSMChanged)
            .CONSTANT(HeroAddSearchEntity)
            .CONSTANT(HeroRemoveSearchEntity)
            .CONSTANT(EnterNewLevel)
            .CONSTANT(HeroMoveStart)
            .CONSTANT(HeroMoveStop)
            .CONSTANT(BattleGoldChange)
            .CONSTANT(RoguelikeSkillCountChange)
            .CONSTANT(AddEntity)
            .CONSTANT(RemoveEntity)
            .CONSTANT(ClearEnemy)
            .CONSTANT(AddShield)
            .CONSTANT(RemoveShield)
            .CONSTANT(GetBackBullet)
            .CONSTANT(BattleFinish)
            .CONSTANT(BattleFail)
            .CONSTANT(EnterPickUp)
            .CONSTANT(ExistPickUp)
            .CONSTANT(PickingUp)
            .CONSTANT(Throw)
            .CONSTANT(StartRoundTime);
    });
    // Names and values are paired by hand. An enumerator added to StageType compiles without an
    // entry here, but is then missing from this list of names.
    DescribeEnum<StageType>({{"Guide", StageType::Guide},
                             {"Normal", StageType::Normal},
                             {"DungeonCoin", StageType::DungeonCoin},
                             {"DungeonEquipment", StageType::DungeonEquipment},
                             {"DungeonTank", StageType::DungeonTank},
                             {"DungeonOpenBox", StageType::DungeonOpenBox},
                             {"DungeonJeDiShoots", StageType::DungeonJeDiShoots},
                             {"DungeonDefense", StageType::DungeonDefense},
                             {"DungeonPVP", StageType::DungeonPVP},
                             {"DemoPlay", StageType::DemoPlay},
                             {"TalentChapter", StageType::TalentChapter}});
    // The values have gaps at 5, 7 and 8, so an entry's place says nothing about its value:
    // eXperimentLevel is sixth in the list with value 6, and eSpecialLevel is seventh with value
    // 9.
    DescribeEnum<StageLevelType>({{"eNewbieLevel", StageLevelType::eNewbieLevel},
                                  {"eNormalLevel", StageLevelType::eNormalLevel},
                                  {"eFirstLevel", StageLevelType::eFirstLevel},
                                  {"eNPCLevel", StageLevelType::eNPCLevel},
                                  {"eBossLevel", StageLevelType::eBossLevel},
                                  {"eXperimentLevel", StageLevelType::eXperimentLevel},
                                  {"eSpecialLevel", StageLevelType::eSpecialLevel},
                                  {"eSkillSelectXperimentLevel", StageLevelType::eSkillSelectXperimentLevel}});
}
