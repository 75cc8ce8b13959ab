#pragma once

// Private to this room: arithmetic on vectors, rotations and colours.

#include "engine/script/Machine.h"

namespace Engine::Lua {

bool IsGeometric(const Type& type);
/// Adds +, -, *, / and the negation to the metatable on top.
void AddOperators(lua_State* lua);

} // namespace Engine::Lua
