/*
 * Times a call from C++ into Lua that calls back into C++, once through `ScriptState` and once
 * through Lua's own C interface. Both run the same `Source` on a `Counter`, so the difference is
 * the cost of the engine's binding.
 */
#include "engine/core/Describe.h"
#include "engine/script/ScriptState.h"

#include <benchmark/benchmark.h>
#include <lua.hpp>

namespace {

using namespace Engine;

struct Counter : Object {
    static void Describe(TypeBuilder<Counter>& type) { type.Method("Add", &Counter::Add); }
    // The mask keeps the total between 0 and 65,535, where 65,535 + 1 gives 0, so that it can't
    // overflow however many iterations run.
    int Add(int amount) { return Total = (Total + amount) & 0xFFFF; }
    int Total = 0;
};

/// C++ calls a script function, which calls a method of a C++ object and answers its result.
constexpr const char* Source = "function Step(amount) return counter:Add(amount) + 1 end";

void LuaCallOutAndBack(benchmark::State& state) {
    Counter counter;
    Register<Counter>();
    ScriptState lua(std::make_shared<ScriptFileReader>());
    // Lua gets the address of a local object, which is declared before the state and so outlives
    // it.
    lua.SetGlobal("counter", &counter);
    lua.DoString(Source);
    const ScriptFunctionPtr step = lua.GetFunction("Step");
    for (auto _ : state)
        benchmark::DoNotOptimize(step->Call(1));
}
BENCHMARK(LuaCallOutAndBack);

void LuaCallOutAndBack_Bare(benchmark::State& state) {
    Counter counter;
    // Closes the state on each way out, including the early return below.
    const std::unique_ptr<lua_State, decltype(&lua_close)> owner(luaL_newstate(), lua_close);
    lua_State* lua = owner.get();
    luaL_openlibs(lua);
    *static_cast<Counter**>(lua_newuserdata(lua, sizeof(Counter*))) = &counter;
    luaL_newmetatable(lua, "Counter");
    lua_pushvalue(lua, -1);
    // The metatable is its own `__index`, which is how `counter:Add` finds the function stored in
    // it.
    lua_setfield(lua, -2, "__index");
    lua_pushcfunction(lua, [](lua_State* call) {
        // Raises a Lua error if the first argument isn't a userdata with the "Counter" metatable.
        Counter& self = **static_cast<Counter**>(luaL_checkudata(call, 1, "Counter"));
        lua_pushinteger(call, self.Add(static_cast<int>(luaL_checkinteger(call, 2))));
        return 1;
    });
    lua_setfield(lua, -2, "Add");
    lua_setmetatable(lua, -2);
    lua_setglobal(lua, "counter");
    if (luaL_dostring(lua, Source))
        return state.SkipWithError("the script doesn't run");
    lua_getglobal(lua, "Step");
    // Takes the function off the stack and keeps it under a number, so the timed loop needs no
    // lookup by name.
    const int step = luaL_ref(lua, LUA_REGISTRYINDEX);
    for (auto _ : state) {
        lua_rawgeti(lua, LUA_REGISTRYINDEX, step);
        lua_pushinteger(lua, 1);
        lua_pcall(lua, 1, 1, 0);
        benchmark::DoNotOptimize(lua_tointeger(lua, -1));
        // Removes the result, or the stack would grow by one value with each iteration.
        lua_pop(lua, 1);
    }
}
BENCHMARK(LuaCallOutAndBack_Bare);

} // namespace
