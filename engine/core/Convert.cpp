/*
 * Turns dynamic values, from content or from scripts, into C++ integers, numbers, lists, maps,
 * objects and records. The conversions answer false or null when a value doesn't fit, so that a
 * caller can try something else, and `ThrowBadCast` words the error. Script tables come as
 * `Foreign` and are read through their items or entries.
 */
#include "engine/core/Convert.h"

#include "engine/core/Numbers.h"

#include <fmt/core.h>

#include <cmath>

namespace Engine {

namespace {

const Foreign* AsTable(const Value& value) {
    const Foreign* foreign = value.AsForeign();
    return foreign && !foreign->IsFunction() ? foreign : nullptr;
}

// Gives the items to the fields in their order, passing over fields without `Copy`. Too few or too
// many items fail: two for three fields set the first two and then answer false, so the record may
// be half filled. A colour of three items succeeds, and its last part keeps its value.
bool FillInOrder(const ValueList& items, const Type& type, void* record) {
    auto item = items.begin();
    for (const FieldInfo& field : type.Fields()) {
        if (!field.Copy)
            continue;
        if (item == items.end()) // only a colour may leave out its last part
            return type == TypeOf<Color>() && items.size() == 3;
        field.Set(record, *item++);
    }
    return item == items.end() && !items.empty();
}

} // namespace

void ThrowBadCast(const Value& value, const std::type_info& wanted) {
    // Quotes tell the text "5" from the number 5 in the message.
    const std::string shown = value.If<std::string>() ? '"' + value.ToString() + '"' : value.ToString();
    throw BadCast(fmt::format("{0} doesn't fit {1}", shown, Type::NameOf(wanted)));
}

bool Detail::ToInteger(const Value& value, bool acceptText, std::int64_t& result) {
    if (const auto* whole = value.If<std::int64_t>())
        return Detail::Fill(result, *whole);
    // 3.0 passes, 3.5 doesn't. NaN fails the first comparison, as it equals nothing, and infinity
    // fails the second. The range is tested before the cast, which is undefined for a number that
    // doesn't fit.
    if (const auto* number = value.If<double>())
        return std::trunc(*number) == *number && std::abs(*number) < 0x1p63 &&
               Detail::Fill(result, static_cast<std::int64_t>(*number));
    const auto* text = value.If<std::string>();
    return acceptText && text && TryParseNumber(*text, result);
}

bool Detail::ToNumber(const Value& value, double& result) {
    if (const auto* whole = value.If<std::int64_t>())
        return Detail::Fill(result, static_cast<double>(*whole));
    return value.If<double>() && Detail::Fill(result, *value.If<double>());
}

// The result points into `value`, or into `storage` for a script table or none, so both must
// outlive it. None counts as an empty list; null means that it is no list.
const ValueList* Detail::ToList(const Value& value, ValueList& storage) {
    const Foreign* table = AsTable(value);
    if (!table && !value.IsNone())
        return value.AsList();
    storage = table ? table->Items() : ValueList();
    return &storage;
}

const ValueMap* Detail::ToMap(const Value& value, ValueMap& storage) {
    const Foreign* table = AsTable(value);
    if (!table && !value.IsNone())
        return value.AsMap();
    storage = table ? table->Entries() : ValueMap();
    return &storage;
}

// An object of another type may still offer a part of the wanted one.
Object* Detail::ToObject(const Value& value, const Type& type) {
    Object* object = value.AsObject();
    if (!object || object->GetType().Is(type, *object))
        return object;
    return object->PartOfType(type);
}

const Value::Box* Detail::ToBox(const Value& value, const Type& type) {
    const auto* box = value.If<Value::Box>();
    return box && box->Class->DerivesFrom(type) ? box : nullptr;
}

bool Detail::ToRecord(const Value& value, const Type& type, void* record) {
    // In content a mistake is worth its exact error; a script's table may be meant for another overload.
    if (const ValueList* list = value.AsList())
        return FillInOrder(*list, type, record);
    if (const ValueMap* map = value.AsMap())
        return type.Fill(record, *map), true;
    const Foreign* table = AsTable(value);
    if (!table)
        return false;
    try {
        // A table with items is read as a list, and its named entries are then ignored.
        if (const ValueList items = table->Items(); !items.empty())
            return FillInOrder(items, type, record);
        return type.Fill(record, table->Entries()), true;
    } catch (const BadCast&) {
        // Only a bad cast becomes false; other exceptions pass through. Fields set before the
        // failure stay set.
        return false;
    }
}

} // namespace Engine
