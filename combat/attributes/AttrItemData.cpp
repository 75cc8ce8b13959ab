/*
 * Fills attributes from a script table and lets scripts create and add them. Describing and
 * reading both walk `AttributeFields`, so the name a script sees on the object is also the key
 * looked up in its table.
 */
#include "combat/attributes/AttrItemData.h"

#include "combat/attributes/AttributeField.h"
#include "engine/core/Describe.h"
#include "engine/script/ScriptTable.h"

using namespace Engine;

namespace {

bool IsReadFromScripts(const AttributeField& field) {
    return field.Id != AttributeConst::MonsterDmgRate && field.Id != AttributeConst::BurningDmgRate &&
           field.Id != AttributeConst::SlowDownDmgRate;
}

/// Scripts count in fractions, which are rounded.
std::int64_t WholeNumber(const Value& value) {
    // A missing entry gives 0. Whole numbers are tried first, because a double can't hold each
    // integer above 2^53; a value such as 2.6 fails here and is rounded to 3 below.
    if (std::int64_t whole = 0; value.IsNone() || TryValueAs(value, whole))
        return whole;
    return RoundToInt64(ValueAs<double>(value));
}

} // namespace

void AttrItemData::Describe(TypeBuilder<AttrItemData>& type) {
    for (const AttributeField& field : AttributeFields)
        type.Field(field.Name, field.Member);
    type.Static("New", [](const ScriptTablePtr& attrInfo) { return std::make_shared<AttrItemData>(attrInfo.get()); })
        .Method("Add",
                [](const AttrItemData& a, const AttrItemData& b) { return std::make_shared<AttrItemData>(a + b); });
}

AttrItemData::AttrItemData(const ScriptTable* attrInfo) {
    if (!attrInfo)
        return;
    for (const AttributeField& field : AttributeFields)
        if (IsReadFromScripts(field))
            this->*field.Member = WholeNumber(attrInfo->Get(field.Name));
}

AttrItemData AttrItemData::operator+(const AttrItemData& other) const {
    // Adds to a copy, so neither operand changes.
    AttrItemData sum = *this;
    sum.Add(other);
    return sum;
}
