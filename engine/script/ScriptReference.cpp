/*
 * Works on one registry slot through the machine that it shares with the state, which is how a
 * reference can outlive that state.
 */
#include "engine/script/ScriptReference.h"

#include "engine/script/Stack.h"

namespace Engine {

ScriptReference::~ScriptReference() {
    m_Machine->Release(m_Slot);
}

bool ScriptReference::IsValid() const {
    return m_Machine->IsOpen();
}

Value ScriptReference::Invoke(std::span<const Value> arguments) const {
    Value result;
    m_Machine->Run([&](lua_State* lua) {
        const int count = static_cast<int>(arguments.size());
        // Room for the function and its arguments, and for what pushing a nested list needs above
        // them.
        luaL_checkstack(lua, count + LUA_MINSTACK, "too many arguments");
        lua_rawgeti(lua, LUA_REGISTRYINDEX, m_Slot);
        for (const Value& argument : arguments)
            Lua::Push(lua, argument);
        lua_call(lua, count, 1);
        result = Lua::Read(lua, -1);
    });
    return result;
}

ValueList ScriptReference::Items() const {
    // Functions, coroutines and files end here; ScriptTable overrides it.
    throw BadCast("this script value is no table");
}

ValueMap ScriptReference::Entries() const {
    throw BadCast("this script value is no table");
}

} // namespace Engine
