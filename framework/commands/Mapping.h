#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Type.h"

namespace LumoFramework {

class Mapping;

/// The keys or the values of a binding, each with an optional script value beside it.
class MappingList {
public:
    using Processor = Engine::Callback<void(Mapping&)>;

    MappingList(Mapping& mapping, Processor handler) : m_HandlerMapping(std::move(handler)), m_Mapping(mapping) {}

    MappingList& AddMapping(Engine::Value value, Engine::Value luaValue = {});
    /// Removes the first equal value and its script value.
    MappingList& RemoveMapping(const Engine::Value& value);
    /// Calls the processor, if there is one, with the binding that owns this list.
    void ApplyProcessor() const { m_HandlerMapping(m_Mapping); }

    const Engine::ValueList& value() const { return m_ListObjects; }
    const Engine::ValueList& luaValue() const { return m_LuaObjects; }
    std::string ToString() const;

private:
    Engine::ValueList m_ListObjects;
    Engine::ValueList m_LuaObjects;
    Processor m_HandlerMapping;
    Mapping& m_Mapping;
};

/// A binding of keys to an ordered list of values. A `Mapper` makes it; it enters that mapper's table with its first
/// value.
class Mapping : public Engine::Object {
public:
    static void Describe(Engine::TypeBuilder<Mapping>& type);

    /// `handler` runs after each `To`.
    explicit Mapping(const MappingList::Processor& handler) : m_Key(*this, handler), m_Value(*this, handler) {}
    Mapping(const Mapping&) = delete;

    /// Adds a key.
    virtual Mapping& Map(const Engine::Value& o);
    /// Adds a value; every key of the binding finds it from now on.
    virtual Mapping& To(const Engine::Value& o, const Engine::Value& lua = {});
    template <class T>
    Mapping& Map() {
        return Map(Engine::TypeOf<T>());
    }
    template <class T>
    Mapping& To() {
        return To(Engine::TypeOf<T>());
    }
    /// The table stays as it is, unlike in the mapper's operations of the same names.
    void RemoveKey(const Engine::Value& o) { m_Key.RemoveMapping(o); }
    virtual void RemoveValue(const Engine::Value& o) { m_Value.RemoveMapping(o); }

    const Engine::ValueList& key() const { return m_Key.value(); }
    const Engine::ValueList& value() const { return m_Value.value(); }
    const Engine::ValueList& luaValue() const { return m_Value.luaValue(); }
    std::string ToString() const override;

private:
    MappingList m_Key;
    MappingList m_Value;
};

} // namespace LumoFramework
