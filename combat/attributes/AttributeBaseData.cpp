/*
 * Keeps attributes as integers, changes them by id and works out battle totals from them.
 * `AttributeFields` drives the lookup by id, the fields that scripts see and the choice of what
 * the team supplies. A total first adds the owner's rate to its team twin and then applies the sum
 * to the base value, so the two shares add up rather than multiply. The extra rates of health and
 * attack multiply on top of that.
 */
#include "combat/attributes/AttributeBaseData.h"

#include "combat/attributes/AttrItemData.h"
#include "combat/attributes/AttributeField.h"
#include "engine/core/Describe.h"

#include <algorithm>
#include <map>

using namespace Engine;
using namespace LumoFramework;

namespace {

/// Null for the ids that are no attributes.
constexpr auto FieldsById = [] {
    // `TeamMpRate` must be the highest id. A field beyond it makes `at` throw, which stops the
    // build, as this table is computed at compile time.
    std::array<const AttributeField*, AttributeConst::TeamMpRate + 1> fields{};
    for (const AttributeField& field : AttributeFields)
        fields.at(field.Id) = &field;
    return fields;
}();

void DescribeTotals(TypeBuilder<AttributeBaseData>& type) {
    // These three return integers, so they can't join the table of float getters below.
    type.Property("TotalHp", &AttributeBaseData::TotalHp)
        .Property("TotalAtk", &AttributeBaseData::TotalAtk)
        .Property("TotalAttackRange", &AttributeBaseData::TotalAttackRange);

// Each entry pairs a name with its getter: `TOTAL(Parry)` gives "TotalParry" and `TotalParry()`.
// The twins' entries come from their own list, so a new twin appears here by itself.
#define TOTAL(name) {"Total" #name, &AttributeBaseData::Total##name},
#define TWIN_TOTAL(name, id, hasFloor) TOTAL(Team##name)
    // clang-format off
    const std::pair<const char*, float (AttributeBaseData::*)() const> totals[] = {
        TOTAL(AttackSpeed) TOTAL(MoveSpeed) TOTAL(CritDamage) TOTAL(RestoreMp) TOTAL(HpRate) TOTAL(AtkRate)
        TOTAL(AtkSpeedRate) TOTAL(MoveSpeedRate) TOTAL(CritRate) TOTAL(Parry) TOTAL(DmgRate) TOTAL(DmgReduce)
        TOTAL(AirDmgRate) TOTAL(GroundDmgRate) TOTAL(LongDmgRate) TOTAL(ShortDmgRate) TOTAL(BossDmgRate)
        TOTAL(EleFireRate) TOTAL(EleIceRate) TOTAL(EleThunderRate) TOTAL(EleCorrodeRate) TOTAL(CureHpRate)
        TOTAL(GeneralDmgRate) TOTAL(SkillDmgRate) TOTAL(MpRate) TOTAL(CritResRate) TOTAL(ParryDmg) TOTAL(DodgeRate)
        TOTAL(PointRate) TOTAL(MonsterDmgRate) TOTAL(BurningDmgRate) TOTAL(SlowDownDmgRate) TOTAL(RestoreHp)
        TOTAL(BattleExpRate) TOTAL(EleFireRes) TOTAL(EleIceRes) TOTAL(EleThunderRes) TOTAL(EleCorrodeRes)
        TWINNED_ATTRIBUTES(TWIN_TOTAL)
    };
    // clang-format on
    for (const auto& [name, total] : totals)
        type.Property(name, total);
}

} // namespace

void AttributeBaseData::Describe(TypeBuilder<AttributeBaseData>& type) {
    using Self = AttributeBaseData;
    using Values = std::map<int, std::int64_t>;
    for (const AttributeField& field : AttributeFields)
        type.Field(field.Name, field.Member);
    DescribeTotals(type);
    // `Add` returns a new sum, while `AddAttributeValue` changes the object it is called on.
    type.Field("ExtraHpRate", &Self::ExtraHpRate)
        .Field("ExtraAtkRate", &Self::ExtraAtkRate)
        .Static("New", [](const Values& attributes) { return Self(attributes); })
        .Static("New", [](float atkRate, float hpRate) { return Self(atkRate, hpRate); })
        .Static("New", [](const AttrItemData& own, float atkRate, float hpRate) { return Self(own, atkRate, hpRate); })
        .Static("New", [](const AttrItemData& own, const AttrItemData& team, float atkRate,
                          float hpRate) { return Self(own, team, atkRate, hpRate); })
        .Method("AddAttributeValue", [](Self& self, int id, std::int64_t value) { self.AddAttributeValue(id, value); })
        .Method("AddAttributeValue", [](Self& self, const Values& attributes) { self.AddAttributeValue(attributes); })
        .Method("Add", &Self::operator+);
}

// The arguments take attack before health, the fields stand the other way round. Both are floats,
// so a swap would compile.
AttributeBaseData::AttributeBaseData(const AttrItemData& attrItemData, float extraAtkRate, float extraHpRate)
    : AttributeValues(attrItemData), ExtraHpRate(extraHpRate), ExtraAtkRate(extraAtkRate) {}

AttributeBaseData::AttributeBaseData(const AttrItemData& attrItemData, const AttrItemData& teamData, float extraAtkRate,
                                     float extraHpRate)
    : AttributeBaseData(attrItemData, extraAtkRate, extraHpRate) {
    // Replaces rather than adds: with an own `TeamCrit` of 50 and a team value of 80 the result is
    // 80.
    for (const AttributeField& field : AttributeFields)
        if (field.IsTeamTwin())
            this->*field.Member = teamData.*field.Member;
}

void AttributeBaseData::AddAttributeValue(int attribute, std::int64_t value) {
    // The table has gaps, so an id within its bounds can still be no attribute.
    if (attribute < 0 || attribute >= std::ssize(FieldsById) || !FieldsById[attribute])
        return;
    const AttributeField& field = *FieldsById[attribute];
    std::int64_t& stored = this->*field.Member;
    stored += value;
    // The cut-off part is forgotten: 100, then -150, then +150 ends at 150. The order of changes
    // therefore matters for fields with a floor.
    if (field.HasFloor && stored < 0)
        stored = 0;
}

AttributeBaseData AttributeBaseData::operator+(const AttributeBaseData& other) const {
    // Because the extra rates come from the left side, `a + b` and `b + a` can differ in their
    // totals.
    AttributeBaseData sum = *this;
    sum.Add(other);
    return sum;
}

std::int64_t AttributeBaseData::TotalHp() const {
    // `Hp` 1000 with 150 per mille and an extra rate of 1.2 gives 1.2 * 1.15 * 1000 = 1380. Single
    // precision can't hold each integer above 16,777,216, so larger results may be slightly off
    // before the rounding.
    return RoundToInt64(ExtraHpRate * ((1 + TotalHpRate()) * static_cast<float>(Hp)));
}

std::int64_t AttributeBaseData::TotalAtk() const {
    return RoundToInt64(ExtraAtkRate * ((1 + TotalAtkRate()) * static_cast<float>(Atk)));
}

float AttributeBaseData::AttackSpeedDivisor() const {
    const float divisor = 1 + TotalAtkSpeedRate();
    // At -1000 per mille or less the divisor would be 0 or negative, and so would give infinite or
    // negative times. With 0.01 they become a hundred times as long instead.
    return divisor > 0 ? divisor : 0.01f;
}

float AttributeBaseData::TotalAttackSpeed() const {
    // The base is in milliseconds: 1500 at +500 per mille gives 1500 / 1.5 = 1000, thus 1 second.
    return static_cast<float>(AtkSpeed) / AttackSpeedDivisor() * GameConst::MilliValue;
}

float AttributeBaseData::TotalMoveSpeed() const {
    // A `MoveSpeed` of 30 at +200 per mille becomes 36 before `TenthValue` scales it.
    return (1 + TotalMoveSpeedRate()) * static_cast<float>(MoveSpeed) * GameConst::TenthValue;
}

float AttributeBaseData::TotalCritDamage() const {
    // 1500 and a team share of 200 give 1.7; a sum of 800 is raised to 1, so a critical hit
    // doesn't weaken the blow.
    return std::max(1.0f, Rate(CritDmg + TeamCritDmg));
}

float AttributeBaseData::TotalRestoreMp() const {
    // Only the rate is per mille: `RestoreMp` 5 at +200 gives 6.
    return (1 + TotalMpRate()) * static_cast<float>(RestoreMp);
}
