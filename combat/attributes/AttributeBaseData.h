#pragma once

#include "combat/attributes/AttributeValues.h"
#include "engine/core/Object.h"
#include "framework/util/GameConst.h"

#include <initializer_list>
#include <utility>

class AttrItemData;

/// Any container of pairs of an attribute id and a value.
template <class T>
concept AttributeList = requires(const T& list) { list.begin()->second; };

/// An entity's battle attributes. It is a plain value: a cast or a bullet copies it to keep the caster's strength of
/// that moment. Totals are worked out at each call, in single precision.
struct AttributeBaseData : AttributeValues {
    static void Describe(Engine::TypeBuilder<AttributeBaseData>& type);

    AttributeBaseData() = default;
    template <AttributeList List>
    explicit AttributeBaseData(const List& attributes) {
        AddAttributeValue(attributes);
    }
    AttributeBaseData(std::initializer_list<std::pair<int, std::int64_t>> attributes) { AddAttributeValue(attributes); }
    AttributeBaseData(float extraAtkRate, float extraHpRate) : ExtraHpRate(extraHpRate), ExtraAtkRate(extraAtkRate) {}
    AttributeBaseData(const AttrItemData& attrItemData, float extraAtkRate, float extraHpRate);
    /// The team twins come from `teamData`, all else from `attrItemData`.
    AttributeBaseData(const AttrItemData& attrItemData, const AttrItemData& teamData, float extraAtkRate,
                      float extraHpRate);

    /// `attribute` is an id of `AttributeConst`; any other is ignored. Some attributes stop at 0.
    void AddAttributeValue(int attribute, std::int64_t value);
    template <AttributeList List>
    void AddAttributeValue(const List& attributes) {
        for (const auto& [attribute, value] : attributes)
            AddAttributeValue(attribute, value);
    }
    /// The sum keeps the left side's two extra rates.
    AttributeBaseData operator+(const AttributeBaseData& other) const;

    std::int64_t TotalHp() const;
    std::int64_t TotalAtk() const;
    std::int64_t TotalAttackRange() const { return AtkRange; }
    /// 1 + `TotalAtkSpeedRate`, kept above 0: what every time that shrinks with attack speed is divided by.
    float AttackSpeedDivisor() const;
    /// Seconds between two shots.
    float TotalAttackSpeed() const;
    /// Units a second.
    float TotalMoveSpeed() const;
    /// The factor of a critical hit; at least 1.
    float TotalCritDamage() const;
    /// Skill energy a second.
    float TotalRestoreMp() const;

    // The rest are fractions (0.15 for 150 per mille). With the team's share:
    float TotalHpRate() const { return Rate(HpRate + TeamHpRate); }
    float TotalAtkRate() const { return Rate(AtkRate + TeamAtkRate); }
    float TotalAtkSpeedRate() const { return Rate(AtkSpeedRate + TeamAtkSpeedRate); }
    float TotalMoveSpeedRate() const { return Rate(MoveSpeedRate + TeamMoveSpeedRate); }
    float TotalCritRate() const { return Rate(Crit + TeamCrit); }
    float TotalParry() const { return Rate(Parry + TeamParry); }
    float TotalDmgRate() const { return Rate(DmgRate + TeamDmgRate); }
    float TotalDmgReduce() const { return Rate(DmgReduce + TeamDmgReduce); }
    float TotalAirDmgRate() const { return Rate(AirDmgRate + TeamAirDmgRate); }
    float TotalGroundDmgRate() const { return Rate(GroundDmgRate + TeamGroundDmgRate); }
    float TotalLongDmgRate() const { return Rate(LongDmgRate + TeamLongDmgRate); }
    float TotalShortDmgRate() const { return Rate(ShortDmgRate + TeamShortDmgRate); }
    float TotalBossDmgRate() const { return Rate(BossDmgRate + TeamBossDmgRate); }
    float TotalEleFireRate() const { return Rate(EleFireRate + TeamEleFireRate); }
    float TotalEleIceRate() const { return Rate(EleIceRate + TeamEleIceRate); }
    float TotalEleThunderRate() const { return Rate(EleThunderRate + TeamEleThunderRate); }
    float TotalEleCorrodeRate() const { return Rate(EleCorrodeRate + TeamEleCorrodeRate); }
    float TotalCureHpRate() const { return Rate(CureHpRate + TeamCureHpRate); }
    float TotalGeneralDmgRate() const { return Rate(GeneralDmgRate + TeamGeneralDmgRate); }
    float TotalSkillDmgRate() const { return Rate(SkillDmgRate + TeamSkillDmgRate); }
    float TotalMpRate() const { return Rate(MpRate + TeamMpRate); }

    // Those that have no twin:
    float TotalCritResRate() const { return Rate(CritRes); }
    float TotalParryDmg() const { return Rate(ParryDmg); }
    float TotalDodgeRate() const { return Rate(Dodge); }
    float TotalPointRate() const { return Rate(PointRate); }
    float TotalMonsterDmgRate() const { return Rate(MonsterDmgRate); }
    float TotalBurningDmgRate() const { return Rate(BurningDmgRate); }
    float TotalSlowDownDmgRate() const { return Rate(SlowDownDmgRate); }
    float TotalRestoreHp() const { return Rate(RestoreHp); }
    float TotalBattleExpRate() const { return Rate(BattleExpRate); }
    float TotalEleFireRes() const { return Rate(EleFireRes); }
    float TotalEleIceRes() const { return Rate(EleIceRes); }
    float TotalEleThunderRes() const { return Rate(EleThunderRes); }
    float TotalEleCorrodeRes() const { return Rate(EleCorrodeRes); }

    // The team's share alone, as `TotalTeamCrit()`:
#define ATTRIBUTE_TWIN_TOTAL(name, id, hasFloor)                                                                       \
    float TotalTeam##name() const { return Rate(Team##name); }
    TWINNED_ATTRIBUTES(ATTRIBUTE_TWIN_TOTAL)
#undef ATTRIBUTE_TWIN_TOTAL

    /// Plain factors of `TotalHp` and `TotalAtk`, from stars, upgrades and the stage.
    float ExtraHpRate = 1;
    float ExtraAtkRate = 1;

private:
    static float Rate(std::int64_t perMille) {
        return LumoFramework::GameConst::MilliValue * static_cast<float>(perMille);
    }
};
