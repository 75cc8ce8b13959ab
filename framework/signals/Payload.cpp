/*
 * Reads a payload in whichever form it holds, and builds a list from the pack only where no value
 * is there yet.
 */
#include "framework/signals/Payload.h"

namespace LumoFramework {

std::size_t Payload::Count() const {
    if (const Engine::ValueList* list = m_Value.AsList())
        return list->size();
    return m_Pack ? m_Pack->Count() : 0;
}

Engine::Value Payload::AsValue() const {
    return m_Pack && m_Value.IsNone() ? Engine::Value(m_Pack->Values()) : m_Value;
}

} // namespace LumoFramework

bool Engine::Convert<LumoFramework::Payload>::From(const Value& value, LumoFramework::Payload& result) {
    // A foreign table is unpacked into its items; a foreign function stays one value.
    const Foreign* foreign = value.AsForeign();
    result = foreign && !foreign->IsFunction() ? Value(foreign->Items()) : value;
    return true;
}
