/*
 * Reads and changes a script's table in place, fetching it from its registry slot for each access.
 * Read and Set honour metamethods such as __index, while Length, Items and Entries see only what
 * the table itself holds.
 */
#include "engine/script/ScriptTable.h"

#include "engine/script/Stack.h"

namespace Engine {

namespace {

/// Runs `work` with the table at index 1.
template <class Work>
void WithTable(const ScriptTable& table, const Work& work) {
    table.Owner().Run([&](lua_State* lua) {
        lua_rawgeti(lua, LUA_REGISTRYINDEX, table.Slot());
        work(lua);
    });
}

} // namespace

Value ScriptTable::Read(const Value& key) const {
    Value entry;
    WithTable(*this, [&](lua_State* lua) {
        Lua::Push(lua, key);
        lua_gettable(lua, 1);
        entry = Lua::Read(lua, -1);
    });
    return entry;
}

void ScriptTable::Set(const Value& key, const Value& value) const {
    WithTable(*this, [&](lua_State* lua) {
        Lua::Push(lua, key);
        Lua::Push(lua, value);
        lua_settable(lua, 1);
    });
}

int ScriptTable::Length() const {
    int length = 0;
    WithTable(*this, [&](lua_State* lua) { length = static_cast<int>(lua_objlen(lua, 1)); });
    return length;
}

ValueList ScriptTable::Items() const {
    ValueList items;
    WithTable(*this, [&](lua_State* lua) {
        // The length is fixed before the entries are read; a nil among them becomes none and keeps
        // its place.
        items.resize(lua_objlen(lua, 1));
        int index = 0;
        for (Value& item : items) {
            lua_rawgeti(lua, 1, ++index);
            item = Lua::Read(lua, -1);
            lua_pop(lua, 1);
        }
    });
    return items;
}

ValueMap ScriptTable::Entries() const {
    ValueMap entries;
    WithTable(*this, [&](lua_State* lua) {
        // Only the value is popped after each round, because lua_next needs the key to find the
        // next entry.
        for (lua_pushnil(lua); lua_next(lua, 1); lua_pop(lua, 1))
            entries.emplace_back(Lua::Read(lua, -2), Lua::Read(lua, -1));
    });
    return entries;
}

} // namespace Engine
