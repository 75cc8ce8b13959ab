#pragma once

#include "engine/core/Numbers.h"
#include "engine/script/ScriptTable.h"

/// The ids in the array `field` of a script's table, given as numbers or as texts. What is no whole number is left out;
/// without the array there are none.
inline std::vector<int> ReadScriptIds(const Engine::ScriptTable& table, const char* field) {
    std::vector<int> ids;
    Engine::ScriptTablePtr list;
    if (!Engine::TryValueAs(table.Get(field), list) || !list)
        return ids;
    for (int i = 1, length = list->Length(); i <= length; ++i) {
        const Engine::Value item = list->Get(i);
        if (const auto* text = item.If<std::string>()) {
            if (const auto id = Engine::ParsePaddedNumber<int>(*text))
                ids.push_back(*id);
        } else if (int id = 0; Engine::TryValueAs(item, id)) {
            ids.push_back(id);
        }
    }
    return ids;
}
