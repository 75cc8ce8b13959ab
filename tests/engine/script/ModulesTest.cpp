/*
 * Checks the protobuf, socket, MIME and JSON modules from the script side. The fixture opens the
 * protobuf modules and loads a small shop schema, and the tests then encode, decode and compare
 * bytes or messages. Modules that only one test needs are opened there, before the script requires
 * them.
 */
#include "engine/script/Modules.h"
#include "tests/engine/script/ScriptFixture.h"
#include "tests/support/TempFolder.h"

using namespace Engine::ScriptModules;

namespace {

struct Modules : ScriptFixture {
    Modules() {
        m_State->OpenModule("pb", OpenPb);
        m_State->OpenModule("pb.buffer", OpenPbBuffer);
        // Both modules must be open by now because this text requires them. `Hex` shows bytes as
        // text, and `Again` sends a table through encode and decode, once with a leading dot in
        // the type name and once without. The last argument of load supplies imports by name. The
        // item text ends in a comment without a line break, which the parser has to accept.
        Run(R"(pb = require "pb"
            function Hex(bytes) return require("pb.buffer").new(bytes):tohex() end
            function Again(order) return pb.decode("shop.Order", pb.encode(".shop.Order", order)) end
            local item = 'syntax = "proto3"; package shop; message Item { int32 id = 1; } // an item'
            pb.load([[syntax = "proto3"; package shop; import "Item.proto";
                enum Kind { PLAIN = 0; GIFT = 1; }
                message Order {
                    int32 count = 1; string note = 2; repeated Item items = 3; Item best = 4; int64 account = 5;
                    float price = 6; bool paid = 7; Kind kind = 8; map<string, Item> byName = 9; Order next = 10;
                    repeated int32 ids = 11; uint64 mask = 12;
                }]], "Order.proto", function(name) return name == "Item.proto" and item end))");
    }
};

// Absent plain fields decode to defaults, so an empty order gives "0", "", 0 items and "PLAIN". An
// absent message stays nil, while an empty one survives with id 0. Large 64-bit values stay text
// and small ones become numbers. Enum value 9 has no name and stays a number.
TEST_F(Modules, PbEncodesAndDecodesTables) {
    // In the first case 08 is field 1 and 96 01 is 150 (22 + 128). 1A is field 3 with 2 bytes, the
    // nested item, and 5A is field 11 with both ids packed into 2 bytes. The unknown key "other"
    // is left out. Further down, the lone byte 229 is no valid UTF-8 and becomes U+FFFD.
    ExpectValues(
        {{"Hex(pb.encode('shop.Order', { count = 150, items = { { id = 1 } }, ids = { 1, 2 }, other = 1 }))",
          "08 96 01 1A 02 08 01 5A 02 01 02"},
         {"Again({}).count .. Again({}).note .. #Again({}).items .. Again({}).kind", "00PLAIN"},
         {"Again({}).best", "nil"},
         {"Again({ best = {} }).best.id", "0"},
         {"Again({ account = '-9007199254740993' }).account", "-9007199254740993"},
         {"Again({ mask = '18446744073709551615' }).mask", "18446744073709551615"},
         {"Again({ account = '12' }).account == 12", "true"},
         {"Again({ price = 1.5, paid = true }).price", "1.5"},
         {"Again({ kind = 1 }).kind .. Again({ kind = 'GIFT' }).kind .. Again({ kind = 9 }).kind", "GIFTGIFT9"},
         {"Again({ byName = { a = { id = 4 }, b = { id = 5 } } }).byName.b.id", "5"},
         {"pb.decode('shop.Order', '\\18\\2a\\229').note", "a\uFFFD"},
         {"pb.type('shop.Item')", ".shop.Item"},
         {"pb.type('shop.None')", "nil"}});
}

TEST_F(Modules, PbLoadsTheSameTextAgainUnderAnyName) {
    // Loading the same text again is accepted under its old name, under none and under a new one.
    // The new name then has to work for an import, though no loader is passed.
    Run(R"(local item = 'syntax = "proto3"; package shop; message Item { int32 id = 1; } // an item'
        pb.load(item, "Item.proto"); pb.load(item); pb.load(item); pb.load(item, "Thing.proto")
        pb.load('syntax = "proto3"; import "Thing.proto"; message Bag { shop.Item item = 1; }'))");
    ExpectValues({{"Hex(pb.encode('Bag', { item = { id = 1 } }))", "0A 02 08 01"}});
    // A different text under a name already loaded is refused.
    ExpectErrors({{R"(pb.load('syntax = "proto3"; message Other {}', "Item.proto"))", "already"}});
}

TEST_F(Modules, PbRefusesWhatDoesNotFit) {
    // 2^31 is one more than an int32 holds. `Next` answers each import with a text that imports a
    // longer name, so only a depth limit ends it. The bytes '\26\5x' announce 5 bytes for field 3
    // but bring one. In "Bad.proto:2:9" the ninth column of the second line is the brace where a
    // name should be.
    ExpectErrors({{"Again({ count = 2^31 })", "doesn't fit shop.Order.count (int32)"},
                  {"Again({ count = 0.5 })", "shop.Order.count"},
                  {"Again({ items = { 1 } })", "shop.Order.items"},
                  {"Again({ kind = 'ODD' })", "shop.Order.kind"},
                  {"local order = {}; order.next = order; Again(order)", "nested too deeply"},
                  {R"(local function Next(name) return 'syntax = "proto3"; import "' .. name .. 'a";' end
                      pb.load(Next("a"), "a", Next))",
                   "the imports of a are nested too deeply"},
                  {"pb.decode('shop.Order', '\\26\\5x')", "these 3 bytes are no shop.Order"},
                  {"pb.decode('shop.None', '')", "no loaded schema has the message shop.None"},
                  {R"(pb.load('syntax = "proto3";\nmessage {', "Bad.proto"))", "Bad.proto:2:9"},
                  {R"(pb.load('syntax = "proto3"; message M { Odd a = 1; }'))", "\"Odd\" is not defined"},
                  {R"(pb.load('syntax = "proto3"; import "X.proto";'))", "imports X.proto, which is missing"},
                  {R"(local x = 'syntax = "proto3"; import "X";'; pb.load(x, "X", function() return x end))",
                   "X imports itself"}});
}

TEST_F(Modules, PbPartsWorkOnTheWireByHand) {
    const TempFolder folder;
    m_State->SetGlobal("file", (folder / "dump").string());
    m_State->OpenModule("pb.io", OpenPbIo);
    m_State->OpenModule("pb.conv", OpenPbConv);
    m_State->OpenModule("pb.slice", OpenPbSlice);
    // "vs" writes 300 as AC 02 and "hi" behind its length, 5 bytes in all. "dqfF" adds 24 bytes,
    // beginning with 1 as 01 00 00 00.
    Run(R"(conv, slice, pbio = require "pb.conv", require "pb.slice", require "pb.io"
        bytes = require("pb.buffer").new():pack("vs", 300, "hi"):pack("dqfF", 1, -2, 0.5, 0.25):result()
        reader = slice.new(bytes))");
    // The order matters, since the reader keeps its position: after "vs" it has 24 bytes left, and
    // the next case uses them up. For sint32, zigzag coding maps -2 to 3 and back. 4294967295 has
    // all 32 bits set, which is -1 as an int32.
    ExpectValues({{"Hex(bytes:sub(1, 9))", "AC 02 02 68 69 01 00 00 00"},
                  {"table.concat({ reader:unpack('vs') }, ' ') .. reader:len()", "300 hi24"},
                  {"table.concat({ reader:unpack('dqfF') }, ' ')", "1 -2 0.5 0.25"},
                  {"conv.encode_sint32(-2) .. ' ' .. conv.decode_sint64(3)", "3 -2"},
                  {"conv.decode_int32(4294967295)", "-1"},
                  {"conv.encode_float(1)", "1065353216"},
                  {"conv.decode_double(conv.encode_double(-0.1))", "-0.1"},
                  {"pbio.dump(file, bytes) and pbio.read(file) == bytes", "true"}});
    // The first reader was emptied by the cases above. The second is promised 5 bytes and finds
    // one.
    ExpectErrors({{"reader:unpack('v')", "the bytes end"}, {"slice.new('\\5a'):unpack('s')", "the bytes end"}});
}

TEST_F(Modules, SocketAndMimeLoadWhenRequired) {
    // Preloading only stores the opener; it runs at the first require, so the first case below
    // must come before the other two.
    m_State->PreloadModule("socket.core", OpenSocketCore);
    m_State->PreloadModule("mime.core", OpenMimeCore);
    ExpectValues({{"package.loaded['socket.core']", "nil"},
                  {"require('socket.core').gettime() > 0", "true"},
                  {"require('mime.core').b64('tank')", "dGFuaw=="}});
}

TEST_F(Modules, JsonGoesBothWays) {
    m_State->OpenModule("cjson", OpenJson);
    m_State->OpenModule("cjson.safe", OpenSafeJson);
    Run("json = require 'cjson'");
    // The null has to keep its place in the list, and the key "1" has to stay a string, or the
    // object would come back as a list. The safe variant returns nil where the plain one raises an
    // error.
    ExpectValues({{R"(json.encode(json.decode('{"a":[1,2.5,null,"x"],"b":{"1":true}}')))",
                   R"({"a":[1,2.5,null,"x"],"b":{"1":true}})"},
                  {"require('cjson.safe').decode('{')", "nil"}});
    ExpectErrors({{"json.decode('{')", "parse error"}, {"local t = {}; t.t = t; json.encode(t)", "too deeply"}});
}

} // namespace
