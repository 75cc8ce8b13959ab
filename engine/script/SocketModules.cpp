#include "engine/script/Modules.h"

// LuaSocket's own headers lie beside those of another Lua.
extern "C" {
int luaopen_socket_core(lua_State* lua);
int luaopen_mime_core(lua_State* lua);
}

namespace Engine::ScriptModules {

int OpenSocketCore(lua_State* lua) {
    return luaopen_socket_core(lua);
}

int OpenMimeCore(lua_State* lua) {
    return luaopen_mime_core(lua);
}

} // namespace Engine::ScriptModules
