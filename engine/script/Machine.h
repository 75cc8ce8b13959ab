#pragma once

// Private to this room: the only way into Lua, and the only way out of it.

#include "engine/script/ScriptFileReader.h"
#include "engine/script/ScriptReference.h"

#include <lua.hpp>

#include <utility>

namespace Engine::Lua {

/// The fixed entries of the registry.
enum RegistrySlot : int {
    MachineSlot = 1,
    TracebackSlot,
    RunWorkSlot,
    ObjectsSlot,    ///< handle slot or box address → its userdata, weak
    MetatablesSlot, ///< type → metatable of its instances
    ClassesSlot,    ///< type → class table, and back
    EqualitySlot,   ///< the `__eq` of all instances: Lua asks it only when both operands have the very same one
};

/// Owns the Lua state. Shared by the `ScriptState` and all references, so that these can tell that it was closed.
class Machine : public std::enable_shared_from_this<Machine> {
public:
    explicit Machine(std::shared_ptr<ScriptFileReader> reader);
    Machine(const Machine&) = delete;
    ~Machine() { Close(); }

    static Machine& Of(lua_State* lua);

    bool IsOpen() const { return m_Open; }
    /// The state is freed as soon as no call is running.
    void Close();

    /// Runs `work(lua)` on an empty stack, in a protected call; does nothing once closed. Throws `ScriptError`. The
    /// work may destroy whatever called this.
    template <class Work>
    void Run(const Work& work) {
        Run(Job{&work, [](const void* closure, lua_State* lua) { (*static_cast<const Work*>(closure))(lua); }});
    }

    void Release(int slot);
    ScriptFileReader& Reader() const { return *m_Reader; }

    /// From now on scripts see every registered class.
    void StartPublishing() { m_Publishing = true; }
    void PublishNewClasses(lua_State* lua);

private:
    struct Job {
        const void* Closure;
        void (*Call)(const void* closure, lua_State* lua);
    };

    void Run(Job job);
    static int RunJob(lua_State* lua);

    lua_State* m_Lua;
    std::shared_ptr<ScriptFileReader> m_Reader;
    /// The one that is about to start.
    Job m_Job{};
    /// How many calls are running.
    int m_Depth = 0;
    bool m_Open = true;
    bool m_Publishing = false;
    /// How many of the registered types scripts see.
    std::size_t m_Published = 0;
};

/// `Function` as scripts may call it: its exceptions become Lua errors, raised after its locals are gone. Errors that
/// Lua itself raises in it unwind like exceptions, which LuaJIT guarantees on our platforms.
template <lua_CFunction Function>
int Guarded(lua_State* lua) {
    try {
        return Function(lua);
    } catch (const std::exception& error) {
        luaL_where(lua, 1);
        lua_pushstring(lua, error.what());
    }
    lua_concat(lua, 2);
    return lua_error(lua);
}

inline void PushText(lua_State* lua, std::string_view text) {
    lua_pushlstring(lua, text.data(), text.size());
}

/// The text at `index`, or a number as text; anything else is a Lua error. Valid while it is on the stack.
inline std::string_view CheckText(lua_State* lua, int index) {
    std::size_t size = 0;
    const char* text = luaL_checklstring(lua, index, &size);
    return {text, size};
}

/// Pushes the compiled source as a function. Throws `ScriptError`.
void PushChunk(lua_State* lua, std::string_view source, std::string_view name);

} // namespace Engine::Lua
