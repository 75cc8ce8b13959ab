#pragma once

// Private to this room: protobuf messages as Lua tables.

#include "engine/script/Machine.h"

namespace google::protobuf {
class Message;
}

namespace Engine::Lua {

void PushMessage(lua_State* lua, const google::protobuf::Message& message);
/// Fills `message` from the table on top. Throws `ScriptError`, naming the field whose value doesn't fit.
void ReadMessage(lua_State* lua, google::protobuf::Message& message);

} // namespace Engine::Lua
