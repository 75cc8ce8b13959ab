/*
 * Helpers for services: a script table lookup that copes without a LuaManager, and checks and
 * conversions of text.
 */
#include "services/ServiceSupport.h"

#include "engine/core/Json.h"
#include "shell/script/LuaManager.h"

using namespace Engine;
using namespace LumoFramework;

namespace Services {

ScriptTablePtr FindScriptModel(std::string_view name) {
    const LuaManager* scripts = InjectorFactory::Find<LuaManager>();
    return scripts ? scripts->GetLuaModelTable(name) : nullptr;
}

bool IsUsableCredential(const std::optional<std::string>& text) {
    if (!text)
        return false;
    constexpr std::string_view WhiteSpace = " \t\n\v\f\r";
    // Starting at the first visible character skips leading blanks, and a blank after the last
    // visible one is trailing. In " ab " the blank found is 3, past 2, and passes; in "a b" it is
    // 1, before 2, and fails.
    const std::size_t innerBlank = text->find(' ', text->find_first_not_of(WhiteSpace));
    return innerBlank == std::string::npos || innerBlank > text->find_last_not_of(WhiteSpace);
}

std::string InLowerCase(std::string text) {
    for (char& letter : text)
        if (letter >= 'A' && letter <= 'Z')
            letter += 'a' - 'A';
    return text;
}

std::string TextOfJsonValue(const Value& value) {
    if (value.IsNone())
        return {};
    return value.AsMap() || value.AsList() ? ToJson(value) : value.ToString();
}

} // namespace Services
