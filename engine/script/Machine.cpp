/*
 * Creates the Lua state, fills the fixed registry slots and runs C++ work inside protected calls.
 * `Run` parks the work in `m_Job`, `RunJob` picks it up inside Lua, and a failure comes back as a
 * `ScriptError`, with a traceback where the handler could add one. Closing in the middle of a call
 * only marks the machine; the outermost `Run` then frees the state.
 */
#include "engine/script/Machine.h"

#include "engine/core/Assert.h"
#include "engine/core/System.h"
#include "engine/core/Type.h"
#include "engine/script/Classes.h"
#include "engine/script/Stack.h"

#include <cstdlib>
#include <cstring>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

namespace Engine::Lua {

namespace {

int AddTraceback(lua_State* lua) {
    if (!lua_isstring(lua, 1) && !(luaL_callmeta(lua, 1, "__tostring") && lua_isstring(lua, -1)))
        lua_pushfstring(lua, "an error that is a %s", luaL_typename(lua, 1));
    const char* message = lua_tostring(lua, -1);
    if (!std::strstr(message, "\nstack traceback:")) // one from a nested call has the whole stack already
        luaL_traceback(lua, lua, message, 1);
    return 1;
}

int AreEqual(lua_State* lua) {
    lua_pushboolean(lua, Read(lua, 1) == Read(lua, 2));
    return 1;
}

/// The address sanitizer can't look into LuaJIT's own heap, and would take all that only scripts hold for leaks.
lua_State* NewState() {
#ifdef __SANITIZE_ADDRESS__
    const auto allocate = [](void*, void* block, std::size_t, std::size_t size) -> void* {
        if (size == 0)
            return std::free(block), nullptr;
        block = std::realloc(block, size);
        __lsan_ignore_object(block); // LuaJIT knows some of its blocks only by pointers that lie outside them
        return block;
    };
    return lua_newstate(allocate, nullptr);
#else
    return luaL_newstate();
#endif
}

void PushWeakTable(lua_State* lua) {
    lua_newtable(lua);
    lua_createtable(lua, 0, 1);
    lua_pushliteral(lua, "v");
    lua_setfield(lua, -2, "__mode");
    lua_setmetatable(lua, -2);
}

} // namespace

Machine::Machine(std::shared_ptr<ScriptFileReader> reader) : m_Lua(NewState()), m_Reader(std::move(reader)) {
    if (!m_Lua)
        throw std::bad_alloc();
    lua_pushlightuserdata(m_Lua, this);
    lua_pushcfunction(m_Lua, AddTraceback);
    // The machine's address, at stack index 1, becomes the upvalue through which `RunJob` finds
    // its job.
    lua_pushvalue(m_Lua, 1);
    lua_pushcclosure(m_Lua, Guarded<RunJob>, 1);
    PushWeakTable(m_Lua);
    lua_newtable(m_Lua);
    lua_newtable(m_Lua);
    lua_pushcfunction(m_Lua, Guarded<AreEqual>);
    // The seven values were pushed in the order of `RegistrySlot`, so the top one goes to slot 7
    // and the bottom one to slot 1.
    for (int slot = EqualitySlot; slot >= MachineSlot; --slot)
        lua_rawseti(m_Lua, LUA_REGISTRYINDEX, slot);
    luaL_openlibs(m_Lua);
}

Machine& Machine::Of(lua_State* lua) {
    lua_rawgeti(lua, LUA_REGISTRYINDEX, MachineSlot);
    auto* machine = static_cast<Machine*>(lua_touserdata(lua, -1));
    lua_pop(lua, 1);
    return *machine;
}

void Machine::Close() {
    m_Open = false;
    if (m_Depth > 0 || !m_Lua)
        return;
    // `m_Lua` is null before the finalizers run, so a `Close` from one of them returns at once.
    lua_close(std::exchange(m_Lua, nullptr));
    m_Reader.reset();
}

int Machine::RunJob(lua_State* lua) {
    Machine& machine = *static_cast<Machine*>(lua_touserdata(lua, lua_upvalueindex(1)));
    // Copied first, because a nested `Run` overwrites `m_Job`.
    const Job job = machine.m_Job;
    machine.PublishNewClasses(lua);
    job.Call(job.Closure, lua);
    return 0;
}

void Machine::Run(Job job) {
    TARN_ASSERT(System::IsMainThread());
    // Scripts and C++ that call each other without end would overflow the native stack, which Lua doesn't watch.
    constexpr int MaxDepth = 100;
    if (!m_Open)
        return;
    if (m_Depth == MaxDepth)
        throw ScriptError("calls between scripts and compiled code are nested too deeply");

    // The work may drop the last other owner, yet the members are still needed after the call.
    const std::shared_ptr<Machine> keep = shared_from_this();
    const int top = lua_gettop(m_Lua);
    // Both functions are fetched ready-made, because creating a closure here could run out of
    // memory outside the protected call. With `top` at 2 the handler sits at 3, the index that
    // `lua_pcall` gets.
    lua_rawgeti(m_Lua, LUA_REGISTRYINDEX, TracebackSlot);
    lua_rawgeti(m_Lua, LUA_REGISTRYINDEX, RunWorkSlot);
    m_Job = job;
    ++m_Depth;
    const bool failed = lua_pcall(m_Lua, 0, 0, top + 1) != 0;
    --m_Depth;

    // Copied before the stack is cut and the state perhaps freed, as Lua owns the text.
    const std::string message = failed && lua_isstring(m_Lua, -1) ? lua_tostring(m_Lua, -1) : std::string();
    lua_settop(m_Lua, top);
    if (!m_Open)
        Close();
    if (failed)
        throw ScriptError(message);
}

void Machine::Release(int slot) {
    TARN_ASSERT(System::IsMainThread());
    if (m_Open)
        luaL_unref(m_Lua, LUA_REGISTRYINDEX, slot);
}

void Machine::PublishNewClasses(lua_State* lua) {
    const std::vector<const Type*>& types = Type::Registered();
    // The count moves on before the call, so a class whose publishing fails isn't tried again.
    while (m_Publishing && m_Published < types.size())
        PublishClass(lua, *types[m_Published++]);
}

void PushChunk(lua_State* lua, std::string_view source, std::string_view name) {
    // The "@" tells Lua that the rest is a file name, so that messages begin with the name and the
    // line.
    const std::string chunkName = "@" + std::string(name);
    if (luaL_loadbuffer(lua, source.data(), source.size(), chunkName.c_str()) != 0)
        throw ScriptError(lua_tostring(lua, -1));
}

} // namespace Engine::Lua
