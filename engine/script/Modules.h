#pragma once

struct lua_State;

/// The native modules for scripts, for `ScriptState::OpenModule` and `PreloadModule`. In all of them integers beyond
/// 2^53 are decimal texts, and both forms are taken.
namespace Engine::ScriptModules {

/// "pb": protocol buffers from schema texts.
///
///     pb.load(text [, fileName [, import]])   import(fileName) answers the text of an import that isn't loaded yet
///     pb.encode(typeName, table)              the bytes; keys that name no field are passed over
///     pb.decode(typeName, bytes)              a table: scalars with their defaults, lists and maps at least empty,
///                                             enumerations by name, absent messages nil
///     pb.type(typeName)                       the full name, or nil when no loaded schema has that message
///
/// A bad schema, value or body is an error that names the place.
int OpenPb(lua_State* lua);
/// "pb.io": read(path), dump(path, ...) and write(...), all binary.
int OpenPbIo(lua_State* lua);
/// "pb.conv": encode_X and decode_X, between a value and its number on the wire, for X of int32, uint32, sint32,
/// sint64, float and double.
int OpenPbConv(lua_State* lua);
/// "pb.buffer": new(...) makes a buffer with pack(format, ...), result(), len(), reset() and tohex(). A format has one
/// letter for each value: v varint, d 32 bits, q 64 bits, f float, F double, s bytes after their length.
int OpenPbBuffer(lua_State* lua);
/// "pb.slice": new(bytes [, first [, last]]) makes a reader with unpack(format), result(), len() and reset().
int OpenPbSlice(lua_State* lua);

/// "socket.core" and "mime.core" of LuaSocket.
int OpenSocketCore(lua_State* lua);
int OpenMimeCore(lua_State* lua);

/// "cjson": encode(value) and decode(text). "cjson.safe" answers nil and the message in place of an error.
int OpenJson(lua_State* lua);
int OpenSafeJson(lua_State* lua);

} // namespace Engine::ScriptModules
