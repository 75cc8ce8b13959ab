/*
 * Gives scripts modules that read and write files, pack values into protobuf wire bytes, unpack
 * them again, and convert numbers to and from their wire form. The buffer and the slice are Lua
 * classes in embedded source, which OpenScripted runs with Pack or Unpack as its argument. Both
 * work through a format string, one letter for each value, so PackOne and UnpackOne have to agree
 * on the letters. Integers beyond 2^53 reach scripts as decimal text, since a Lua number can't
 * hold them all exactly.
 */
#include "engine/script/Modules.h"
#include "engine/script/Stack.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/wire_format_lite.h>

// The parts of "pb" below whole messages: files, single numbers, and the wire format by hand.
namespace Engine::ScriptModules {

namespace {

using namespace Lua;
using google::protobuf::io::CodedInputStream;
using google::protobuf::io::CodedOutputStream;
using Wire = google::protobuf::internal::WireFormatLite;

// A file that can't be opened gives nil and a message instead of an error. dump also looks at the
// result of close, because buffered bytes may fail to reach the disk only then.
constexpr std::string_view IoSource = R"lua(
local M = { write = io.write }

function M.read(path)
    local file, message = io.open(path, "rb")
    if not file then return nil, message end
    local bytes, problem = file:read("*a")
    file:close()
    return bytes, problem
end

function M.dump(path, ...)
    local file, message = io.open(path, "wb")
    if not file then return nil, message end
    local written, problem = file:write(...)
    local closed, lateProblem = file:close()
    return written and closed, problem or lateProblem
end

return M
)lua";

// Pack arrives as the chunk's argument. The parts are joined only in result, so len joins them all
// on each call. tohex puts a blank before each byte and cuts the first one: "ab" becomes " 61 62",
// then "61 62".
constexpr std::string_view BufferSource = R"lua(
local pack = ...
local Buffer = {}
Buffer.__index = Buffer

function Buffer.new(...) return setmetatable({ parts = { ... } }, Buffer) end
function Buffer:result() return table.concat(self.parts) end
function Buffer:len() return #self:result() end

function Buffer:reset(...)
    self.parts = { ... }
    return self
end

function Buffer:pack(format, ...)
    table.insert(self.parts, pack(format, ...))
    return self
end

function Buffer:tohex()
    return self:result():gsub(".", function(byte) return (" %02X"):format(byte:byte()) end):sub(2)
end

return Buffer
)lua";

// read counts the bytes already taken. Unpack answers the new count ahead of the values; Advance
// stores it and passes on the others. When Unpack raises an error, Advance isn't reached and read
// stays as it was. reset without bytes cuts the present ones again.
constexpr std::string_view SliceSource = R"lua(
local unpackAt = ...
local Slice = {}
Slice.__index = Slice

function Slice.new(...) return setmetatable({}, Slice):reset(...) end
function Slice:result() return self.bytes:sub(self.read + 1) end
function Slice:len() return #self.bytes - self.read end

function Slice:reset(bytes, first, last)
    self.bytes, self.read = (bytes or self.bytes or ""):sub(first or 1, last or -1), 0
    return self
end

local function Advance(self, read, ...)
    self.read = read
    return ...
end

function Slice:unpack(format) return Advance(self, unpackAt(self.bytes, self.read, format)) end

return Slice
)lua";

/// An integer of either sign as its 64 bits.
std::uint64_t CheckBits(lua_State* lua, int index) {
    // Signed goes first, so that -1 gives 64 set bits; the unsigned reading is there for 2^63 up
    // to 2^64 - 1. A fraction such as 1.5 fails both and raises an argument error.
    if (std::int64_t number = 0; ReadInteger(lua, index, number))
        return static_cast<std::uint64_t>(number);
    std::uint64_t bits = 0;
    luaL_argcheck(lua, ReadUnsigned(lua, index, bits), index, "a 64-bit integer expected");
    return bits;
}

std::uint32_t FloatBits(lua_State* lua, int index) {
    return Wire::EncodeFloat(static_cast<float>(luaL_checknumber(lua, index)));
}

[[noreturn]] void FailFormat(char letter) {
    throw ScriptError(std::string("unknown format letter ") + letter);
}

void PackOne(lua_State* lua, int index, char letter, CodedOutputStream& out) {
    switch (letter) {
    case 'v': return out.WriteVarint64(CheckBits(lua, index));
    // Keeps the low 32 bits, so -1 and 4294967295 both write FF FF FF FF.
    case 'd': return out.WriteLittleEndian32(static_cast<std::uint32_t>(CheckBits(lua, index)));
    case 'q': return out.WriteLittleEndian64(CheckBits(lua, index));
    case 'f': return out.WriteLittleEndian32(FloatBits(lua, index));
    case 'F': return out.WriteLittleEndian64(Wire::EncodeDouble(luaL_checknumber(lua, index)));
    case 's': {
        const std::string_view bytes = CheckText(lua, index);
        out.WriteVarint64(bytes.size());
        return out.WriteRaw(bytes.data(), static_cast<int>(bytes.size()));
    }
    default: FailFormat(letter);
    }
}

/// (format, ...) → bytes
int Pack(lua_State* lua) {
    std::string bytes;
    {
        // The streams reserve more of the string than they fill and give the rest back in their
        // destructors, so both must be gone before bytes is pushed.
        google::protobuf::io::StringOutputStream stream(&bytes);
        CodedOutputStream out(&stream);
        int index = 1;
        // The first letter takes argument 2: "vs" with 5 and "ab" gives 05 02 61 62, where 02 is
        // the text's length.
        for (const char letter : CheckText(lua, 1))
            PackOne(lua, ++index, letter, out);
    }
    PushText(lua, bytes);
    return 1;
}

/// False when the bytes end too early.
bool UnpackOne(lua_State* lua, char letter, CodedInputStream& in) {
    std::uint32_t small = 0;
    std::uint64_t large = 0;
    std::string bytes;
    switch (letter) {
    // Pushes only after a complete read. The 64 bits are taken as signed, so a varint of 2^64 - 1
    // arrives as -1.
    case 'v': return in.ReadVarint64(&large) && (PushInteger(lua, static_cast<std::int64_t>(large)), true);
    case 'd': return in.ReadLittleEndian32(&small) && (PushUnsigned(lua, small), true);
    case 'q': return in.ReadLittleEndian64(&large) && (PushInteger(lua, static_cast<std::int64_t>(large)), true);
    case 'f': return in.ReadLittleEndian32(&small) && (lua_pushnumber(lua, Wire::DecodeFloat(small)), true);
    case 'F': return in.ReadLittleEndian64(&large) && (lua_pushnumber(lua, Wire::DecodeDouble(large)), true);
    case 's': return Wire::ReadBytes(&in, &bytes) && (PushText(lua, bytes), true);
    default: FailFormat(letter);
    }
}

/// (bytes, count already read, format) → count now read, values...
int Unpack(lua_State* lua) {
    const std::string_view bytes = CheckText(lua, 1);
    const std::string_view format = CheckText(lua, 3);
    CodedInputStream in(reinterpret_cast<const std::uint8_t*>(bytes.data()), static_cast<int>(bytes.size()));
    in.Skip(static_cast<int>(luaL_checkinteger(lua, 2)));
    // Without extra arguments the values start at index 4. The first three stay on the stack,
    // which keeps the views into them valid.
    lua_settop(lua, 3);
    luaL_checkstack(lua, static_cast<int>(format.size()) + 1, "too long a format");
    for (const char letter : format)
        if (!UnpackOne(lua, letter, in))
            throw ScriptError(std::string("the bytes end inside the value of format ") + letter);
    // The position includes the skipped bytes. It is moved below the values to come first: 05 02
    // 61 62 with count 0 and format "vs" gives 4, 5, "ab".
    lua_pushinteger(lua, in.CurrentPosition());
    lua_insert(lua, 4);
    return lua_gettop(lua) - 3;
}

template <class Number>
int Answer(lua_State* lua, Number number) {
    // The type picks the push: encode_double of 1 is 4607182418800017408, beyond 2^53, so it
    // arrives as text, which CheckBits takes back.
    if constexpr (std::floating_point<Number>)
        lua_pushnumber(lua, number);
    else if constexpr (std::is_signed_v<Number>)
        PushInteger(lua, number);
    else
        PushUnsigned(lua, number);
    return 1;
}

/// The argument, cut to `From`, through `Conversion`.
template <class From, auto Conversion>
int Converted(lua_State* lua) {
    if constexpr (std::floating_point<From>)
        return Answer(lua, Conversion(static_cast<From>(luaL_checknumber(lua, 1))));
    else
        return Answer(lua, Conversion(static_cast<From>(CheckBits(lua, 1))));
}

template <class To, class From>
To Cast(From number) {
    return static_cast<To>(number);
}

template <const std::string_view& Source, lua_CFunction Helper = nullptr>
int OpenScripted(lua_State* lua) {
    PushChunk(lua, Source, "pb");
    if constexpr (Helper != nullptr)
        lua_pushcfunction(lua, Guarded<Helper>);
    lua_call(lua, Helper != nullptr ? 1 : 0, 1);
    return 1;
}

} // namespace

int OpenPbIo(lua_State* lua) {
    return Guarded<OpenScripted<IoSource>>(lua);
}

int OpenPbBuffer(lua_State* lua) {
    return Guarded<OpenScripted<BufferSource, Pack>>(lua);
}

int OpenPbSlice(lua_State* lua) {
    return Guarded<OpenScripted<SliceSource, Unpack>>(lua);
}

int OpenPbConv(lua_State* lua) {
    using std::int32_t, std::int64_t, std::uint32_t, std::uint64_t;
    // encode_int32 widens with the sign, because a negative int32 fills all 64 bits on the wire:
    // -1 packs with "v" into ten bytes. decode_int32 keeps the low 32 bits. ZigZag turns -1 into 1
    // and 1 into 2, so small negatives stay short.
    const luaL_Reg functions[] = {{"encode_int32", Converted<int32_t, Cast<int64_t, int32_t>>},
                                  {"decode_int32", Converted<uint64_t, Cast<int32_t, uint64_t>>},
                                  {"encode_uint32", Converted<uint64_t, Cast<uint32_t, uint64_t>>},
                                  {"decode_uint32", Converted<uint64_t, Cast<uint32_t, uint64_t>>},
                                  {"encode_sint32", Converted<int32_t, Wire::ZigZagEncode32>},
                                  {"decode_sint32", Converted<uint32_t, Wire::ZigZagDecode32>},
                                  {"encode_sint64", Converted<int64_t, Wire::ZigZagEncode64>},
                                  {"decode_sint64", Converted<uint64_t, Wire::ZigZagDecode64>},
                                  {"encode_float", Converted<float, Wire::EncodeFloat>},
                                  {"decode_float", Converted<uint32_t, Wire::DecodeFloat>},
                                  {"encode_double", Converted<double, Wire::EncodeDouble>},
                                  {"decode_double", Converted<uint64_t, Wire::DecodeDouble>},
                                  {}};
    luaL_newlib(lua, functions);
    return 1;
}

} // namespace Engine::ScriptModules
