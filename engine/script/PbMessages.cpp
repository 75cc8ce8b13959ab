/*
 * Copies protobuf messages to Lua tables and back through descriptors and reflection, so it needs
 * no generated classes. Both directions recurse: `PushMessage` hands each field to `PushRepeated`
 * or `PushElement`, which calls `PushMessage` again for a nested message, while
 * `FieldReader::ReadAll` makes one reader for each field that the table has, and that calls
 * `ReadAll` again. The readers expect their value on top of the Lua stack and leave it there.
 */
#include "engine/script/PbMessages.h"

#include "engine/script/Stack.h"

#include <fmt/core.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <utility>

namespace Engine::Lua {

namespace {

using Field = google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

/// In place of an index, for a field that isn't repeated.
constexpr int Single = -1;
/// Ends a table that contains itself.
constexpr int MaxDepth = 100;

void PushElement(lua_State* lua, const Message& message, const Field& field, int index) {
    const Reflection& access = *message.GetReflection();
    // Picks the getter for a lone field or for the element at `index`, so that one line serves
    // both.
    const auto get = [&](auto single, auto repeated) {
        return index == Single ? (access.*single)(message, &field) : (access.*repeated)(message, &field, index);
    };
    using R = Reflection;
    switch (field.cpp_type()) {
    case Field::CPPTYPE_INT32: return lua_pushnumber(lua, get(&R::GetInt32, &R::GetRepeatedInt32));
    case Field::CPPTYPE_UINT32: return lua_pushnumber(lua, get(&R::GetUInt32, &R::GetRepeatedUInt32));
    case Field::CPPTYPE_INT64: return PushInteger(lua, get(&R::GetInt64, &R::GetRepeatedInt64));
    case Field::CPPTYPE_UINT64: return PushUnsigned(lua, get(&R::GetUInt64, &R::GetRepeatedUInt64));
    case Field::CPPTYPE_FLOAT: return lua_pushnumber(lua, get(&R::GetFloat, &R::GetRepeatedFloat));
    case Field::CPPTYPE_DOUBLE: return lua_pushnumber(lua, get(&R::GetDouble, &R::GetRepeatedDouble));
    case Field::CPPTYPE_BOOL: return lua_pushboolean(lua, get(&R::GetBool, &R::GetRepeatedBool));
    case Field::CPPTYPE_STRING: return PushText(lua, get(&R::GetString, &R::GetRepeatedString));
    case Field::CPPTYPE_ENUM: {
        const int number = get(&R::GetEnumValue, &R::GetRepeatedEnumValue);
        // A number that the schema doesn't name is passed on as it is.
        const auto* known = field.enum_type()->FindValueByNumber(number);
        return known ? PushText(lua, known->name()) : lua_pushnumber(lua, number);
    }
    case Field::CPPTYPE_MESSAGE:
        return PushMessage(lua, index == Single ? access.GetMessage(message, &field)
                                                : access.GetRepeatedMessage(message, &field, index));
    }
}

void PushRepeated(lua_State* lua, const Message& message, const Field& field) {
    const int count = message.GetReflection()->FieldSize(message, &field);
    lua_createtable(lua, field.is_map() ? 0 : count, 0);
    for (int index = 0; index < count; ++index) {
        if (field.is_map()) {
            const Message& entry = message.GetReflection()->GetRepeatedMessage(message, &field, index);
            // To reflection a map is a list of entry messages, each with one key and one value,
            // and either is read like a lone field.
            PushElement(lua, entry, *field.message_type()->map_key(), Single);
            PushElement(lua, entry, *field.message_type()->map_value(), Single);
            lua_rawset(lua, -3);
        } else {
            PushElement(lua, message, field, index);
            lua_rawseti(lua, -2, index + 1);
        }
    }
}

/// Fills one field from the value on top.
class FieldReader {
public:
    FieldReader(lua_State* lua, Message& message, const Field& field, int depth)
        : m_Lua(lua), m_Message(message), m_Field(field), m_Depth(depth) {}

    static void ReadAll(lua_State* lua, Message& message, int depth) {
        // The outermost message has depth 0, so 101 levels pass before the error.
        if (depth > MaxDepth)
            throw ScriptError(message.GetTypeName() + " is nested too deeply");
        luaL_checkstack(lua, LUA_MINSTACK, "messages in messages");
        const auto& type = *message.GetDescriptor();
        // Goes by the schema's fields, so table keys that name none are never looked at. The pop
        // belongs to the loop head, so it also follows a nil.
        for (int index = 0; index < type.field_count(); ++index, lua_pop(lua, 1)) {
            lua_getfield(lua, -1, type.field(index)->name().c_str());
            // Only nil leaves the field unset; false and 0 are written.
            if (!lua_isnil(lua, -1))
                FieldReader(lua, message, *type.field(index), depth).ReadField();
        }
    }

private:
    void ReadField() {
        if (!m_Field.is_repeated())
            return ReadElement();
        Expect(lua_istable(m_Lua, -1));
        if (m_Field.is_map())
            return ReadMap();
        for (int index = 1, count = static_cast<int>(lua_objlen(m_Lua, -1)); index <= count; ++index) {
            lua_rawgeti(m_Lua, -1, index);
            ReadElement();
            lua_pop(m_Lua, 1);
        }
    }

    void ReadMap() {
        for (lua_pushnil(m_Lua); lua_next(m_Lua, -2); lua_pop(m_Lua, 2)) {
            Message& entry = *m_Message.GetReflection()->AddMessage(&m_Message, &m_Field);
            // The value is read first because `lua_next` leaves it on top. Key and value of an
            // entry aren't repeated, so `ReadElement` sets them.
            FieldReader(m_Lua, entry, *m_Field.message_type()->map_value(), m_Depth).ReadElement();
            // A copy, since reading a number as a string converts it in place: the key 5 would
            // become "5", and `lua_next` couldn't go on from it. The loop then pops value and
            // copy, and the key itself remains.
            lua_pushvalue(m_Lua, -2);
            FieldReader(m_Lua, entry, *m_Field.message_type()->map_key(), m_Depth).ReadElement();
        }
    }

    void ReadElement() {
        const Reflection& access = *m_Message.GetReflection();
        // List elements are added, lone values set. The value is converted before either call, so
        // one that doesn't fit throws before anything is stored.
        const auto put = [&](auto set, auto add, auto value) {
            (access.*(m_Field.is_repeated() ? add : set))(&m_Message, &m_Field, std::move(value));
        };
        using R = Reflection;
        switch (m_Field.cpp_type()) {
        case Field::CPPTYPE_INT32: return put(&R::SetInt32, &R::AddInt32, Integer<std::int32_t>());
        case Field::CPPTYPE_UINT32: return put(&R::SetUInt32, &R::AddUInt32, Integer<std::uint32_t>());
        case Field::CPPTYPE_INT64: return put(&R::SetInt64, &R::AddInt64, Integer<std::int64_t>());
        case Field::CPPTYPE_UINT64: return put(&R::SetUInt64, &R::AddUInt64, Unsigned());
        case Field::CPPTYPE_FLOAT: return put(&R::SetFloat, &R::AddFloat, static_cast<float>(Number()));
        case Field::CPPTYPE_DOUBLE: return put(&R::SetDouble, &R::AddDouble, Number());
        case Field::CPPTYPE_ENUM: return put(&R::SetEnumValue, &R::AddEnumValue, EnumNumber());
        case Field::CPPTYPE_BOOL:
            // Only true and false pass; 0 and 1 are refused.
            Expect(lua_isboolean(m_Lua, -1));
            return put(&R::SetBool, &R::AddBool, lua_toboolean(m_Lua, -1) != 0);
        case Field::CPPTYPE_STRING:
            // This holds for numbers too, so 5 is stored as the text "5".
            Expect(lua_isstring(m_Lua, -1));
            return put(&R::SetString, &R::AddString, std::string(CheckText(m_Lua, -1)));
        case Field::CPPTYPE_MESSAGE:
            Expect(lua_istable(m_Lua, -1));
            // The nested message is created before it is read, so even an empty table makes it
            // present.
            return ReadAll(m_Lua,
                           m_Field.is_repeated() ? *access.AddMessage(&m_Message, &m_Field)
                                                 : *access.MutableMessage(&m_Message, &m_Field),
                           m_Depth + 1);
        }
    }

    template <class T>
    T Integer() const {
        std::int64_t number = 0;
        // 2147483648 is refused for int32 and taken for uint32; with -1 it is the other way round.
        Expect(ReadInteger(m_Lua, -1, number) && std::in_range<T>(number));
        return static_cast<T>(number);
    }

    // Apart from `Integer`, because values from 2^63 on don't fit the signed number used there.
    std::uint64_t Unsigned() const {
        std::uint64_t number = 0;
        Expect(ReadUnsigned(m_Lua, -1, number));
        return number;
    }

    double Number() const {
        Expect(lua_isnumber(m_Lua, -1));
        return lua_tonumber(m_Lua, -1);
    }

    int EnumNumber() const {
        // Asks for the exact type, because `lua_isstring` is true for numbers too. A text is only
        // looked up as a name, so "1" isn't taken for the number 1.
        if (lua_type(m_Lua, -1) != LUA_TSTRING)
            return Integer<int>();
        const auto* known = m_Field.enum_type()->FindValueByName(lua_tostring(m_Lua, -1));
        Expect(known != nullptr);
        return known->number();
    }

    void Expect(bool fits) const {
        // Shows the value on top, so a check has to come while the value it judges is still there.
        if (!fits)
            throw ScriptError(fmt::format("{0} doesn't fit {1} ({2}{3})", Read(m_Lua, -1).ToString(),
                                          m_Field.full_name(), m_Field.is_repeated() ? "repeated " : "",
                                          m_Field.type_name()));
    }

    lua_State* m_Lua;
    Message& m_Message;
    const Field& m_Field;
    int m_Depth;
};

} // namespace

void PushMessage(lua_State* lua, const Message& message) {
    luaL_checkstack(lua, LUA_MINSTACK, "messages in messages");
    const auto& type = *message.GetDescriptor();
    lua_createtable(lua, 0, type.field_count());
    for (int index = 0; index < type.field_count(); ++index) {
        const Field& field = *type.field(index);
        // Lists and maps are pushed even when empty. A field without presence, such as a plain
        // proto3 scalar, is pushed with its default, one with presence only when it is set.
        // Otherwise nothing was pushed, and the store below has to be skipped.
        if (field.is_repeated())
            PushRepeated(lua, message, field);
        else if (!field.has_presence() || message.GetReflection()->HasField(message, &field))
            PushElement(lua, message, field, Single);
        else
            continue;
        lua_setfield(lua, -2, field.name().c_str());
    }
}

void ReadMessage(lua_State* lua, Message& message) {
    FieldReader::ReadAll(lua, message, 0);
}

} // namespace Engine::Lua
