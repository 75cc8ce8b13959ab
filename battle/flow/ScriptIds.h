#pragma once

#include "engine/core/Numbers.h"
#include "engine/script/ScriptTable.h"

/// The ids in a script's array, given as numbers or as texts. What is no whole number is left out; without the array
/// there are none.
inline std::vector<int> ReadScriptIds(const Engine::ScriptTablePtr& list) {
    std::vector<int> ids;
    for (int i = 1, length = list ? list->Length() : 0; i <= length; ++i) {
        const Engine::Value item = list->Get(i);
        if (const auto* text = item.If<std::string>()) {
            if (const auto id = Engine::ParsePaddedNumber<int>(*text))
                ids.push_back(*id);
        } else if (int id = 0; !item.IsNone() && Engine::TryValueAs(item, id)) {
            ids.push_back(id);
        }
    }
    return ids;
}

/// The same for the array `field` of a script's table.
inline std::vector<int> ReadScriptIds(const Engine::ScriptTable& table, const char* field) {
    Engine::ScriptTablePtr list;
    return Engine::TryValueAs(table.Get(field), list) ? ReadScriptIds(list) : std::vector<int>();
}
