#pragma once

#include "framework/commands/Mapping.h"

#include <unordered_map>

namespace LumoFramework {

/// The table from keys (signals, event names, types) to bindings under the command mappers and the event dispatcher.
/// It owns its bindings: a reference to one is good until that one has left the table.
class Mapper : public Engine::Object {
public:
    using Processor = MappingList::Processor;

    static void Describe(Engine::TypeBuilder<Mapper>& type);

    /// Starts a new binding, which replaces that of the key once it gets its first value.
    virtual Mapping& Map(const Engine::Value& key) { return GetRawMapping().Map(key); }
    /// Null when the key has none.
    virtual Mapping* GetMapping(const Engine::Value& key) const;
    virtual void UnMap(const Engine::Value& key);
    /// Unmaps every key of the binding.
    void UnMap(const Mapping* mapping);
    template <class T>
    Mapping& Map() {
        return Map(Engine::TypeOf<T>());
    }
    template <class T>
    Mapping* GetMapping() const {
        return GetMapping(Engine::TypeOf<T>());
    }
    template <class T>
    void UnMap() {
        UnMap(Engine::TypeOf<T>());
    }

    /// A new binding without a key.
    virtual Mapping& GetRawMapping();
    /// Keys with their bindings, in the order in which the keys entered the table.
    Engine::ValueMap GetAllMapping() const;
    /// From now on `key` finds this binding.
    virtual void ResolveMapping(Mapping& mapping, const Engine::Value& key);
    /// Removes the key from the table and from its binding.
    void RemoveKey(const Engine::Value& key);
    /// Removes the value from what the table holds under the binding's first key; with the last value that key goes.
    void RemoveValue(const Mapping* mapping, const Engine::Value& value);
    virtual void OnRemove() {}
    /// Keeps each once; they take no part in mapping or firing.
    void AddMappingProcessor(const Processor& handler);

    std::string ToString() const override;

protected:
    /// For `GetRawMapping`: a new binding of that class, kept until it enters the table.
    template <class T>
    T& NewMapping() {
        return static_cast<T&>(*m_Unresolved.emplace_back(std::make_shared<T>(Processor(this, &Mapper::Resolver))));
    }
    /// The key's binding, or null, for a caller that runs code which may unmap it.
    std::shared_ptr<Mapping> HoldMapping(const Engine::Value& key) const;

private:
    struct Entry {
        std::shared_ptr<Mapping> Binding;
        /// Tells the order of the table.
        std::uint64_t Serial = 0;
    };

    void Resolver(Mapping& mapping);

    std::unordered_map<Engine::Value, Entry> m_Mappings;
    std::uint64_t m_Serial = 0;
    std::vector<std::shared_ptr<Mapping>> m_Unresolved;
    std::vector<Processor> m_Processors;
};

} // namespace LumoFramework
