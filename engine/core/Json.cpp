/*
 * Converts between JSON text and `Value` trees, with the JSON library's ordered document as the
 * step between. `ParseJson` builds the document while limiting its depth, then `FromJson` copies
 * it recursively; `ToJson` goes the other way through `AsJson`. The ordered document type is what
 * keeps members in their sequence in both directions.
 */
#include "engine/core/Json.h"

#include "engine/core/Asset.h"

#include <nlohmann/json.hpp>

#include <utility>

namespace Engine {

namespace {

using Json = nlohmann::ordered_json;

/// Values are walked by recursion, so damaged input must not nest without end.
constexpr int MaxDepth = 200;

Value FromJson(const Json& json) {
    if (json.is_object()) {
        ValueMap map;
        for (const auto& [key, item] : json.items())
            map.emplace_back(key, FromJson(item));
        return Value(std::move(map));
    }
    if (json.is_array()) {
        ValueList list;
        for (const Json& item : json)
            list.push_back(FromJson(item));
        return Value(std::move(list));
    }
    if (json.is_string())
        return json.get<std::string>();
    if (json.is_boolean())
        return json.get<bool>();
    // Whole numbers above the signed 64-bit range become doubles instead of wrapping to negative
    // ones: 9223372036854775808 is one too many. Unsigned numbers also count as integers below, so
    // this has to be known first.
    const bool isHuge = json.is_number_unsigned() && !std::in_range<std::int64_t>(json.get<std::uint64_t>());
    if (json.is_number_integer() && !isHuge)
        return json.get<std::int64_t>();
    // What is left is a fraction, a huge number or null; null becomes the empty `Value`.
    return json.is_number() ? Value(json.get<double>()) : Value();
}

Json AsJson(const Value& value) {
    if (const ValueMap* map = value.AsMap()) {
        Json object = Json::object();
        // Keys become text, so two keys with the same text share one member, which keeps the later
        // value.
        for (const auto& [key, item] : *map)
            object[key.ToString()] = AsJson(item);
        return object;
    }
    if (const ValueList* list = value.AsList()) {
        // Made as an array explicitly, since a default `Json` is null and an empty list must give
        // "[]".
        Json array = Json::array();
        for (const Value& item : *list)
            array.push_back(AsJson(item));
        return array;
    }
    if (const bool* flag = value.If<bool>())
        return *flag;
    if (const std::int64_t* whole = value.If<std::int64_t>())
        return *whole;
    if (const double* number = value.If<double>())
        return *number;
    return value.IsNone() ? Json() : Json(value.ToString());
}

} // namespace

Value ParseJson(std::string_view text) {
    // Called by the parser as it goes, so text that nests too deeply is refused before `FromJson`
    // recurses into it.
    const auto checkDepth = [](int depth, Json::parse_event_t, Json&) {
        if (depth > MaxDepth)
            throw ContentError("JSON is nested too deeply");
        return true;
    };
    try {
        return FromJson(Json::parse(text, checkDepth, true, true));
    } catch (const Json::exception& error) {
        throw ContentError(error.what());
    }
}

std::string ToJson(const Value& value) {
    // -1 puts everything on one line; `false` leaves characters beyond ASCII as UTF-8 instead of
    // escaping them.
    return AsJson(value).dump(-1, ' ', false, Json::error_handler_t::replace);
}

} // namespace Engine
