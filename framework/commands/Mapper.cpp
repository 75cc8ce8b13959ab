/*
 * Keeps a table from keys to shared bindings and decides when a binding enters and leaves it. A
 * new binding waits in `m_Unresolved` until its first value runs the processor, which files it
 * under its keys and takes it off the waiting list. From then on the table's entries share its
 * ownership, one entry for each key, so unmapping one key leaves the binding reachable through the
 * others.
 */
#include "framework/commands/Mapper.h"

#include "engine/core/Describe.h"

#include <algorithm>

namespace LumoFramework {

using namespace Engine;

void Mapper::Describe(TypeBuilder<Mapper>& type) {
    // The lambdas pick one overload by its parameter, since the address of a name that also has
    // template overloads would be ambiguous.
    type.Method("Map", [](Mapper& self, const Value& key) { return &self.Map(key); })
        .Method("GetMapping", [](Mapper& self, const Value& key) { return self.GetMapping(key); })
        .Method("UnMap", [](Mapper& self, const Mapping& mapping) { self.UnMap(&mapping); })
        .Method("UnMap", [](Mapper& self, const Value& key) { self.UnMap(key); })
        .Method("GetAllMapping", &Mapper::GetAllMapping)
        .Method("AddMappingProcessor", &Mapper::AddMappingProcessor)
        .Method("GetRawMapping", &Mapper::GetRawMapping)
        .Method("OnRemove", &Mapper::OnRemove)
        .Method("RemoveKey", &Mapper::RemoveKey)
        .Method("RemoveValue", &Mapper::RemoveValue)
        .Method("ResolveMapping", &Mapper::ResolveMapping);
}

Mapping* Mapper::GetMapping(const Value& key) const {
    const auto entry = m_Mappings.find(key);
    return entry == m_Mappings.end() ? nullptr : entry->second.Binding.get();
}

std::shared_ptr<Mapping> Mapper::HoldMapping(const Value& key) const {
    const auto entry = m_Mappings.find(key);
    return entry == m_Mappings.end() ? nullptr : entry->second.Binding;
}

void Mapper::UnMap(const Value& key) {
    if (const auto entry = m_Mappings.find(key); entry != m_Mappings.end())
        m_Mappings.erase(entry);
}

void Mapper::UnMap(const Mapping* mapping) {
    if (!mapping)
        return;
    for (const Value& key : ValueList(mapping->key())) // a copy: the binding goes with its last key
        UnMap(key);
}

Mapping& Mapper::GetRawMapping() {
    return NewMapping<Mapping>();
}

ValueMap Mapper::GetAllMapping() const {
    ValueMap table;
    for (const auto& [key, entry] : m_Mappings)
        table.emplace_back(key, entry.Binding);
    // The unordered map yields its entries in no set order, so the serials restore the order in
    // which the keys came in.
    std::ranges::sort(table, {}, [this](const auto& pair) { return m_Mappings.at(pair.first).Serial; });
    return table;
}

void Mapper::Resolver(Mapping& mapping) {
    // Runs after each `To`, so a binding whose key has meanwhile passed to another takes that key
    // back with its next value.
    for (const Value& key : mapping.key())
        ResolveMapping(mapping, key);
}

void Mapper::ResolveMapping(Mapping& mapping, const Value& key) {
    // A key that is present keeps its entry and serial, and the new number goes unused: A gets 1,
    // B gets 2, mapping A again uses up 3, and C gets 4.
    Entry& entry = m_Mappings.try_emplace(key, Entry{nullptr, ++m_Serial}).first->second;
    entry.Binding = std::static_pointer_cast<Mapping>(mapping.shared_from_this());
    // The entry has its share by now, so the binding survives leaving the waiting list. For a
    // second key there is nothing left to erase.
    std::erase(m_Unresolved, entry.Binding);
}

void Mapper::RemoveKey(const Value& key) {
    // Takes the whole entry out, which keeps key and binding alive for the next line even if the
    // table held the last share.
    if (const auto entry = m_Mappings.extract(key))
        entry.mapped().Binding->RemoveKey(entry.key());
}

void Mapper::RemoveValue(const Mapping* mapping, const Value& value) {
    if (!mapping || value.IsNone() || mapping->key().empty())
        return;
    const auto entry = m_Mappings.find(mapping->key().front());
    if (entry == m_Mappings.end())
        return;
    const Value removed = value; // goes last: a callback may own something whose destructor uses this table
    entry->second.Binding->RemoveValue(removed);
    if (entry->second.Binding->value().empty())
        m_Mappings.erase(entry);
}

void Mapper::AddMappingProcessor(const Processor& handler) {
    if (std::ranges::find(m_Processors, handler) == m_Processors.end())
        m_Processors.push_back(handler);
}

std::string Mapper::ToString() const {
    std::string text;
    for (const auto& [key, mapping] : GetAllMapping())
        text += key.ToString() + "\n\n" + mapping.ToString();
    return text;
}

} // namespace LumoFramework
