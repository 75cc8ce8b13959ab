/*
 * Sets up one Lua state and runs scripts in it, with every access going through Machine::Run. The
 * constructor swaps the functions that load scripts before one can run, then lets embedded Lua
 * wrap the coroutine functions. Modules, Routine and Ticks come from separate calls; the last two
 * are Lua chunks that get C++ callbacks as arguments. ScriptLooper looks up the functions of
 * Ticks, so Start has to come before its SetState.
 */
#include "engine/script/ScriptState.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/Routine.h"
#include "engine/script/Stack.h"

#include <algorithm>

namespace Engine {

namespace {

using namespace Lua;

/// Each coroutine that resumes another takes native stack, which LuaJIT doesn't watch.
constexpr std::string_view CoroutineSource = R"lua(
local MAX_DEPTH = 200
local create, resume, running = coroutine.create, coroutine.resume, coroutine.running
local depths = setmetatable({}, { __mode = "k" })

local function Resume(routine, ...)
    if type(routine) == "thread" then
        depths[routine] = (depths[running()] or 0) + 1
        if depths[routine] > MAX_DEPTH then return false, "coroutines are nested too deeply" end
    end
    return resume(routine, ...)
end

local function Results(ok, ...)
    if not ok then error((...), 0) end
    return ...
end

coroutine.resume = Resume

function coroutine.wrap(body)
    local routine = create(body)
    return function(...) return Results(Resume(routine, ...)) end
end
)lua";

// listed tells which listeners are still wanted: one that is removed during a tick is skipped even
// though the running list holds it, and one that is added waits for the next tick. Each listener
// runs in its own xpcall, so an error is logged and the others still run. Passing deltaTime
// through xpcall relies on LuaJIT; plain Lua 5.1 would drop it. Run takes no self, since C++ calls
// it with the time alone.
constexpr std::string_view TicksSource = R"lua(
local logError = ...

local function Traceback(problem)
    return debug.traceback(tostring(problem), 2)
end

-- The list is replaced on every change, so a running tick goes on over the one that it began with.
local function NewTick()
    local tick, listeners, listed = {}, {}, {}

    local function Without(listener)
        local others = {}
        for _, other in ipairs(listeners) do
            if other ~= listener then others[#others + 1] = other end
        end
        return others
    end

    function tick:Add(listener)
        if type(listener) ~= "function" then error('Add takes a function; call it with ":"', 2) end
        if listed[listener] then return end
        listed[listener] = true
        listeners = Without(listener)
        listeners[#listeners + 1] = listener
    end

    function tick:Remove(listener)
        listed[listener] = nil
        listeners = Without(listener)
    end

    function tick.Run(deltaTime)
        for _, listener in ipairs(listeners) do
            if listed[listener] then
                local ok, message = xpcall(listener, Traceback, deltaTime)
                if not ok then logError(tostring(message)) end
            end
        end
    end

    return tick
end

Ticks = { Frame = NewTick(), Late = NewTick(), Fixed = NewTick() }
)lua";

// The step answers true while the coroutine lives, which keeps RunEachFrame going. select counts
// the arguments so that nil ones survive: Start(f, nil, 2) still passes two. Stop only sets a
// mark, which the next step sees. Wait yields before it subtracts, so it takes at least one frame;
// Wait(0.05) with frames of 0.02 leaves 0.03, 0.01, then -0.01, and returns after the third.
constexpr std::string_view RoutineSource = R"lua(
local runEachFrame, frameTime = ...
local stopped = setmetatable({}, { __mode = "k" })

Routine = { NextFrame = coroutine.yield }

function Routine.Start(body, ...)
    if type(body) ~= "function" then error('Start takes a function; call it with "."', 2) end
    local arguments, count = { ... }, select("#", ...)
    local routine = coroutine.create(function() body(unpack(arguments, 1, count)) end)
    runEachFrame(function()
        if stopped[routine] then return false end
        local ok, message = coroutine.resume(routine)
        if not ok then error(debug.traceback(routine, tostring(message)), 0) end
        return coroutine.status(routine) ~= "dead"
    end)
    return routine
end

function Routine.Stop(routine)
    stopped[routine] = true
end

function Routine.Wait(seconds, unscaled)
    repeat
        coroutine.yield()
        seconds = seconds - frameTime(unscaled == true)
    until seconds <= 0
end
)lua";

// step is taken by value so that the coroutine's frame owns it across the waits. Any answer but
// true, none included, ends the loop.
Routine RunEachFrame(Callback<Value()> step) {
    while (step() == Value(true))
        co_await NextFrame{};
}

/// Pushes the script as a function; false, with nothing pushed, when the reader has none.
bool TryPushFile(lua_State* lua, std::string_view fileName) {
    const std::optional<std::string> source = Machine::Of(lua).Reader().ReadFile(fileName);
    if (source)
        PushChunk(lua, *source, std::string(fileName) + (fileName.ends_with(".lua") ? "" : ".lua"));
    return source.has_value();
}

void PushFile(lua_State* lua, std::string_view fileName) {
    if (!TryPushFile(lua, fileName))
        throw ScriptError("cannot open " + std::string(fileName) + ": no such script");
}

/// The searcher of `require`, for which "A.B" and "A/B" name the same file.
int SearchScript(lua_State* lua) {
    std::string path(CheckText(lua, 1));
    // Leaves the dot of the ending alone: "A.B" becomes "A/B" and "A.B.lua" becomes "A/B.lua".
    std::replace(path.begin(), path.end() - (path.ends_with(".lua") ? 4 : 0), '.', '/');
    // A searcher that finds nothing answers a text, which require adds to its error message.
    if (!TryPushFile(lua, path))
        lua_pushfstring(lua, "\n\tno script '%s'", path.c_str());
    return 1;
}

int LoadScript(lua_State* lua) {
    try {
        PushFile(lua, CheckText(lua, 1));
        return 1;
    } catch (const ScriptError& error) {
        // Like the standard loadfile, answers nil and a message for a missing script instead of
        // raising an error.
        lua_pushnil(lua);
        lua_pushstring(lua, error.what());
        return 2;
    }
}

int RunScript(lua_State* lua) {
    // With just the name at index 1, all that lies above it after the call is the script's
    // results: two of them make the top 3, and 2 is returned.
    lua_settop(lua, 1);
    PushFile(lua, CheckText(lua, 1));
    lua_call(lua, 0, LUA_MULTRET);
    return lua_gettop(lua) - 1;
}

int Print(lua_State* lua) {
    std::string line;
    for (int index = 1, count = lua_gettop(lua); index <= count; ++index) {
        // Looked up on each call, so a script that replaces tostring changes what is printed.
        lua_getglobal(lua, "tostring");
        lua_pushvalue(lua, index);
        lua_call(lua, 1, 1);
        line.append(index > 1 ? "\t" : "").append(CheckText(lua, -1));
        lua_pop(lua, 1);
    }
    Log::Info(line);
    return 0;
}

int IsNull(lua_State* lua) {
    const Instance* instance = ReadInstance(lua, 1);
    // An object that is gone leaves its userdata behind with empty content. Of other values only
    // nil or a missing argument counts; false does not.
    lua_pushboolean(lua, instance ? instance->Content.IsNone() : lua_isnoneornil(lua, 1));
    return 1;
}

/// After this `require` knows the preloaded modules and the reader's scripts, and nothing else on the machine.
void ReplaceSearchers(lua_State* lua) {
    lua_getglobal(lua, "package");
    lua_getfield(lua, -1, "loaders");
    lua_pushcfunction(lua, Guarded<SearchScript>);
    // Loader 1 serves package.preload and stays; loader 2, which looked for Lua files on the disk,
    // gives way to SearchScript. The rest are cleared from the end down to 3, so the list never
    // has a gap.
    lua_rawseti(lua, -2, 2);
    for (auto index = static_cast<int>(lua_objlen(lua, -1)); index > 2; --index) {
        lua_pushnil(lua);
        lua_rawseti(lua, -2, index);
    }
}

void RunBaseScript(Machine& machine, std::string_view source, std::string_view name,
                   std::initializer_list<Value> arguments) {
    machine.Run([&](lua_State* lua) {
        PushChunk(lua, source, name);
        for (const Value& argument : arguments)
            Push(lua, argument);
        lua_call(lua, static_cast<int>(arguments.size()), 0);
    });
}

template <class Reference>
std::shared_ptr<Reference> AsReference(const Value& value) {
    std::shared_ptr<Reference> reference;
    TryValueAs(value, reference);
    return reference;
}

} // namespace

ScriptState::ScriptState(std::shared_ptr<ScriptFileReader> reader)
    : m_Machine(std::make_shared<Machine>(std::move(reader))) {
    m_Machine->Run([](lua_State* lua) {
        ReplaceSearchers(lua);
        lua_register(lua, "loadfile", Guarded<LoadScript>);
        lua_register(lua, "dofile", Guarded<RunScript>);
        lua_register(lua, "print", Guarded<Print>);
        lua_register(lua, "IsNull", IsNull);
    });
    // A coroutine resumed from the main thread has depth 1, one resumed inside it 2, and at 201
    // resume answers false. It runs here so that later chunks, Routine among them, pick up the
    // wrapped functions.
    RunBaseScript(*m_Machine, CoroutineSource, "coroutine", {});
}

ScriptState::~ScriptState() {
    // References share the machine, so it is closed here and not left to the last of them.
    m_Machine->Close();
}

void ScriptState::OpenModule(const char* name, ModuleOpener open) {
    m_Machine->Run([&](lua_State* lua) {
        // The registry's name for package.loaded, where require looks first.
        lua_getfield(lua, LUA_REGISTRYINDEX, "_LOADED");
        lua_pushcfunction(lua, open);
        lua_call(lua, 0, 1);
        lua_setfield(lua, -2, name);
    });
}

void ScriptState::PreloadModule(const char* name, ModuleOpener open) {
    m_Machine->Run([&](lua_State* lua) {
        lua_getglobal(lua, "package");
        // Read by the one standard searcher that ReplaceSearchers keeps.
        lua_getfield(lua, -1, "preload");
        lua_pushcfunction(lua, open);
        lua_setfield(lua, -2, name);
    });
}

void ScriptState::PublishClasses() {
    m_Machine->StartPublishing();
}

void ScriptState::EnableRoutines(Component& owner) {
    // The script state keeps this callback and may do so longer than the owner lives, hence a
    // handle and no plain pointer.
    const Callback<void(Callback<Value()>)> runEachFrame = [host = Handle<Component>(&owner)](Callback<Value()> step) {
        StartRoutine(*host, RunEachFrame(std::move(step)));
    };
    const Callback<float(bool)> frameTime = [](bool unscaled) {
        return unscaled ? Time::UnscaledDeltaTime() : Time::DeltaTime();
    };
    RunBaseScript(*m_Machine, RoutineSource, "Routine", {ToValue(runEachFrame), ToValue(frameTime)});
}

void ScriptState::Start() {
    const Callback<void(std::string)> logError = [](const std::string& text) { Log::Error(text); };
    // A second call makes a new Ticks, while a ScriptLooper goes on with the functions of the old
    // one until its next SetState.
    RunBaseScript(*m_Machine, TicksSource, "Ticks", {ToValue(logError)});
}

Value ScriptState::DoFile(std::string_view fileName) {
    Value result;
    m_Machine->Run([&](lua_State* lua) {
        PushFile(lua, fileName);
        // Asking for exactly one result gives nil, and so none, when the script returns nothing.
        lua_call(lua, 0, 1);
        result = Read(lua, -1);
    });
    return result;
}

Value ScriptState::DoString(std::string_view source, std::string_view chunkName) {
    Value result;
    m_Machine->Run([&](lua_State* lua) {
        PushChunk(lua, source, chunkName);
        lua_call(lua, 0, 1);
        result = Read(lua, -1);
    });
    return result;
}

Value ScriptState::GetGlobal(std::string_view dottedName) const {
    Value result;
    m_Machine->Run([&](lua_State* lua) {
        std::size_t dot = dottedName.find('.');
        PushText(lua, dottedName.substr(0, dot));
        lua_rawget(lua, LUA_GLOBALSINDEX); // scripts may forbid reading undeclared globals
        while (dot != dottedName.npos) {
            // Something other than a table midway ends the search with none instead of an error.
            if (!lua_istable(lua, -1))
                return;
            dottedName.remove_prefix(dot + 1);
            dot = dottedName.find('.');
            PushText(lua, dottedName.substr(0, dot));
            lua_gettable(lua, -2);
            // Puts the entry in its table's place, so one value stays on the stack:
            // "Ticks.Frame.Run" goes from Ticks to Frame to Run.
            lua_replace(lua, -2);
        }
        result = Read(lua, -1);
    });
    return result;
}

ScriptFunctionPtr ScriptState::GetFunction(std::string_view dottedName) const {
    return AsReference<ScriptFunction>(GetGlobal(dottedName));
}

ScriptTablePtr ScriptState::GetTable(std::string_view dottedName) const {
    return AsReference<ScriptTable>(GetGlobal(dottedName));
}

void ScriptState::SetGlobal(std::string_view name, const Value& value) {
    m_Machine->Run([&](lua_State* lua) {
        PushText(lua, name);
        Push(lua, value);
        // Raw, so that a guard against undeclared globals isn't asked. Dots in the name are not
        // split, unlike in GetGlobal.
        lua_rawset(lua, LUA_GLOBALSINDEX);
    });
}

void ScriptState::Collect() {
    m_Machine->Run([](lua_State* lua) { lua_gc(lua, LUA_GCCOLLECT, 0); });
}

} // namespace Engine
