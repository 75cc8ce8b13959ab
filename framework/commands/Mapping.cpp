/*
 * Stores a binding's keys and its values in two lists of the same kind, each with script values in
 * parallel, so that one index reads both. Adding a key only records it, while adding a value also
 * runs the processor, through which a mapper files the binding. A key added after a value is
 * therefore not filed before the next `To`.
 */
#include "framework/commands/Mapping.h"

#include "engine/core/Describe.h"

#include <algorithm>

namespace LumoFramework {

using namespace Engine;

MappingList& MappingList::AddMapping(Value value, Value luaValue) {
    m_ListObjects.push_back(std::move(value));
    m_LuaObjects.push_back(std::move(luaValue));
    return *this;
}

MappingList& MappingList::RemoveMapping(const Value& value) {
    if (const auto at = std::ranges::find(m_ListObjects, value); at != m_ListObjects.end()) {
        // The script list goes first, while `at` is still valid to compute the offset: a match at
        // index 2 erases index 2 of both.
        m_LuaObjects.erase(m_LuaObjects.begin() + (at - m_ListObjects.begin()));
        m_ListObjects.erase(at);
    }
    return *this;
}

std::string MappingList::ToString() const {
    std::string text;
    for (const Value& value : m_ListObjects)
        text += value.ToString() + '\n';
    return text;
}

void Mapping::Describe(TypeBuilder<Mapping>& type) {
    type.Method("Map", [](Mapping& self, const Value& o) { return &self.Map(o); })
        .Method("To", [](Mapping& self, const Value& o, const Value& lua) { return &self.To(o, lua); })
        .Method("RemoveKey", &Mapping::RemoveKey)
        .Method("RemoveValue", &Mapping::RemoveValue)
        .Property("key", &Mapping::key)
        .Property("value", &Mapping::value)
        .Property("luaValue", &Mapping::luaValue);
}

Mapping& Mapping::Map(const Value& o) {
    m_Key.AddMapping(o);
    return *this;
}

Mapping& Mapping::To(const Value& o, const Value& lua) {
    m_Value.AddMapping(o, lua).ApplyProcessor();
    return *this;
}

std::string Mapping::ToString() const {
    return "【key】" + m_Key.ToString() + "\n【value】" + m_Value.ToString() + '\n' + std::string(48, '*') + '\n';
}

} // namespace LumoFramework
