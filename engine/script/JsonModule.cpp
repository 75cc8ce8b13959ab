/*
 * Translates between the Lua value on top of the stack and nlohmann JSON, and packs both
 * directions into a module table. Encoding and decoding recurse with a depth that counts up from
 * 0, under one shared limit. The two openers differ in how a failure reaches the script: as a
 * raised error, or as nil and the message.
 */
#include "engine/script/Modules.h"
#include "engine/script/Stack.h"

#include <nlohmann/json.hpp>

namespace Engine::ScriptModules {

namespace {

using namespace Lua;
using Json = nlohmann::json;

void CheckDepth(lua_State* lua, int depth) {
    constexpr int MaxDepth = 200;
    // The depth starts at 0, so 201 levels pass. The limit also ends a table that contains itself.
    if (depth > MaxDepth)
        throw ScriptError("nested too deeply for JSON");
    luaL_checkstack(lua, 4, "JSON");
}

/// Of the value on top. A table whose keys are exactly 1 to n is an array.
Json ToJson(lua_State* lua, int depth) {
    CheckDepth(lua, depth);
    std::int64_t whole = 0;
    switch (lua_type(lua, -1)) {
    case LUA_TNIL:
    case LUA_TLIGHTUSERDATA: return nullptr;
    case LUA_TBOOLEAN: return lua_toboolean(lua, -1) != 0;
    case LUA_TNUMBER: return ReadInteger(lua, -1, whole) ? Json(whole) : Json(lua_tonumber(lua, -1));
    case LUA_TSTRING: return CheckText(lua, -1);
    case LUA_TTABLE: break;
    default: throw ScriptError(std::string("JSON has no form for a ") + luaL_typename(lua, -1));
    }

    // All entries first go in under their keys as text, because only then is it known whether the
    // keys are 1 to n.
    Json object = Json::object();
    for (lua_pushnil(lua); lua_next(lua, -2); lua_pop(lua, 1))
        object[Read(lua, -2).ToString()] = ToJson(lua, depth + 1);
    for (std::size_t index = 1; index <= object.size(); ++index)
        if (!object.contains(std::to_string(index)))
            return object;
    // Keys that are the texts "1" and "2" pass the loop above too, but such a table has length 0
    // in Lua and stays an object, as an empty one does.
    if (lua_objlen(lua, -1) == 0)
        return object;
    Json array;
    for (std::size_t index = 1; index <= object.size(); ++index)
        array.push_back(std::move(object[std::to_string(index)]));
    return array;
}

void PushJson(lua_State* lua, const Json& json, int depth) {
    CheckDepth(lua, depth);
    // A null light userdata stands for null, since storing nil would drop the member from its
    // table.
    if (json.is_null())
        return lua_pushlightuserdata(lua, nullptr);
    if (json.is_boolean())
        return lua_pushboolean(lua, json.get<bool>());
    // Has to precede the signed test, which is true for unsigned numbers too and would turn 2^63
    // negative.
    if (json.is_number_unsigned())
        return PushUnsigned(lua, json.get<std::uint64_t>());
    if (json.is_number_integer())
        return PushInteger(lua, json.get<std::int64_t>());
    if (json.is_number())
        return lua_pushnumber(lua, json.get<double>());
    if (json.is_string())
        return PushText(lua, json.get_ref<const std::string&>());

    lua_newtable(lua);
    int index = 0;
    for (auto member = json.begin(); member != json.end(); ++member) {
        json.is_array() ? lua_pushinteger(lua, ++index) : PushText(lua, member.key());
        PushJson(lua, *member, depth + 1);
        lua_rawset(lua, -3);
    }
}

int EncodeJson(lua_State* lua) {
    // A missing argument becomes nil and is encoded as null.
    lua_settop(lua, 1);
    PushText(lua, ToJson(lua, 0).dump());
    return 1;
}

int DecodeJson(lua_State* lua) {
    PushJson(lua, Json::parse(CheckText(lua, 1)), 0);
    return 1;
}

template <lua_CFunction Function>
int Safe(lua_State* lua) {
    lua_pushcfunction(lua, Guarded<Function>);
    lua_insert(lua, 1);
    if (lua_pcall(lua, lua_gettop(lua) - 1, 1, 0) == 0)
        return 1;
    // The message is on top; nil goes below it, so that the script gets nil first.
    lua_pushnil(lua);
    lua_insert(lua, -2);
    return 2;
}

int PushModule(lua_State* lua, lua_CFunction encode, lua_CFunction decode) {
    const luaL_Reg functions[] = {{"encode", encode}, {"decode", decode}, {}};
    luaL_newlib(lua, functions);
    lua_pushlightuserdata(lua, nullptr);
    lua_setfield(lua, -2, "null");
    return 1;
}

} // namespace

int OpenJson(lua_State* lua) {
    return PushModule(lua, Guarded<EncodeJson>, Guarded<DecodeJson>);
}

int OpenSafeJson(lua_State* lua) {
    return PushModule(lua, Safe<EncodeJson>, Safe<DecodeJson>);
}

} // namespace Engine::ScriptModules
