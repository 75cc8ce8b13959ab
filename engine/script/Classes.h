#pragma once

// Private to this room: class descriptions as scripts see them.

#include "engine/script/Machine.h"

namespace Engine::Lua {

/// Pushes the one table that stands for the class and holds its statics.
void PushClass(lua_State* lua, const Type& type);
/// The class that the table at `index` stands for, or null.
const Type* ReadClass(lua_State* lua, int index);
/// Puts the class table among the globals, under its full name.
void PublishClass(lua_State* lua, const Type& type);

/// Pushes the metatable of the instances of exactly that class.
void PushMetatable(lua_State* lua, const Type& type);

} // namespace Engine::Lua
