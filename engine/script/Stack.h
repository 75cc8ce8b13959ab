#pragma once

// Private to this room: values on their way to and from the Lua stack.

#include "engine/script/Machine.h"

namespace Engine::Lua {

/// The content of a userdata that stands for an object, a box, a vector or a C++ callback.
struct Instance {
    /// Tells it from the userdata of other libraries.
    const void* Mark;
    /// Remembered, because an object that is gone can't be asked. Null for a callback.
    const Type* Class;
    Value Content;
};

void Push(lua_State* lua, const Value& value);
/// As a number, or as decimal text when a number couldn't hold it exactly.
void PushInteger(lua_State* lua, std::int64_t number);
void PushUnsigned(lua_State* lua, std::uint64_t number);

/// Whole numbers arrive as integers; functions and tables by reference; an object that is gone as none.
Value Read(lua_State* lua, int index);
/// A whole number or its decimal text; false for anything else, and when it is out of range.
bool ReadInteger(lua_State* lua, int index, std::int64_t& result);
bool ReadUnsigned(lua_State* lua, int index, std::uint64_t& result);
/// Null when the value at `index` is something else.
Instance* ReadInstance(lua_State* lua, int index);

/// The `__gc` of an `Instance`.
int ReleaseInstance(lua_State* lua);

/// Everything on the stack, read. Allocates nothing for short lists of plain values.
class Arguments {
public:
    explicit Arguments(lua_State* lua);
    Arguments(const Arguments&) = delete;
    ~Arguments() { std::destroy_n(m_Few, m_FewCount); }

    std::span<const Value> All() const { return m_Many.empty() ? std::span(m_Few, m_FewCount) : std::span(m_Many); }

private:
    Arguments() {}

    /// Only the first `m_FewCount` exist: making and ending the others would be a good part of a call's cost.
    union {
        Value m_Few[8];
    };
    std::size_t m_FewCount = 0;
    ValueList m_Many;
};

} // namespace Engine::Lua
