/*
 * Carries values between C++ and the Lua stack: Push goes by the kind of the Value, Read by the
 * Lua type. Lists and maps are copied into new tables, while a script's own tables and functions
 * are held through registry slots and come back as themselves. Objects and boxes become userdata,
 * looked up in the table at ObjectsSlot first so that the same object is the same Lua value.
 * CallForeign lets scripts call C++ functions, and ReadFunction unwraps them again.
 */
#include "engine/script/Stack.h"

#include "engine/core/Numbers.h"
#include "engine/script/Classes.h"
#include "engine/script/ScriptFunction.h"
#include "engine/script/ScriptTable.h"

#include <cmath>

namespace Engine::Lua {

namespace {

// Up to here a double holds every integer exactly; 2^53 + 1 would already round to 2^53.
constexpr std::int64_t ExactLimit = std::int64_t{1} << 53;
// Its address is the mark, its value means nothing.
const char InstanceMark = 0;

void PushNewInstance(lua_State* lua, const Value& value, const Type* type) {
    void* memory = lua_newuserdata(lua, sizeof(Instance));
    // Comes before the Instance is built, and is attached after it, so no finaliser meets memory
    // without an Instance. A foreign function has no type and takes the metatable of Object.
    PushMetatable(lua, type ? *type : TypeOf<Object>());
    new (memory) Instance{&InstanceMark, type, value};
    lua_setmetatable(lua, -2);
}

/// Replaces the key on top by the one userdata of `value`, so that scripts can compare it and use it as a key.
void PushUniqueInstance(lua_State* lua, const Value& value) {
    lua_rawgeti(lua, LUA_REGISTRYINDEX, ObjectsSlot);
    lua_pushvalue(lua, -2);
    lua_rawget(lua, -2);
    const auto* known = static_cast<const Instance*>(lua_touserdata(lua, -1));
    const Type* type = value.Class();
    // A slot or an address can be used again by another object, so a found userdata counts only if
    // class and content match too; otherwise a new one takes its place under the key.
    if (!known || known->Class != type || known->Content != value) {
        lua_pop(lua, 1);
        PushNewInstance(lua, value, type);
        lua_pushvalue(lua, -3);
        lua_pushvalue(lua, -2);
        lua_rawset(lua, -4);
    }
    lua_replace(lua, -3);
    lua_pop(lua, 1);
}

int CallForeign(lua_State* lua) {
    const Arguments arguments(lua);
    // The upvalue is the userdata that Pusher put into the closure.
    Push(lua, ReadInstance(lua, lua_upvalueindex(1))->Content.AsForeign()->Invoke(arguments.All()));
    return 1;
}

struct Pusher {
    lua_State* lua;
    const Value& value;

    void operator()(std::monostate) const { lua_pushnil(lua); }
    void operator()(bool flag) const { lua_pushboolean(lua, flag); }
    void operator()(std::int64_t number) const { PushInteger(lua, number); }
    void operator()(double number) const { lua_pushnumber(lua, number); }
    void operator()(const std::string& text) const { PushText(lua, text); }
    void operator()(const Type* type) const { PushClass(lua, *type); }
    /// Vectors, rotations and colours.
    void operator()(const auto&) const { PushNewInstance(lua, value, value.Class()); }

    void operator()(const Value::ObjectRef& reference) const {
        if (!reference.Target)
            return lua_pushnil(lua);
        lua_pushnumber(lua, static_cast<std::uint32_t>(reference.Target.Id())); // the handle's slot: a dense index
        PushUniqueInstance(lua, value);
    }

    void operator()(const Value::Box& box) const {
        // A light userdata key can't clash with the number keys of object references.
        lua_pushlightuserdata(lua, box.Instance.get());
        PushUniqueInstance(lua, value);
    }

    void operator()(const std::shared_ptr<const ValueList>& list) const {
        // Each level of nesting leaves its table on the stack while its items are pushed.
        luaL_checkstack(lua, LUA_MINSTACK, "lists in lists");
        lua_createtable(lua, static_cast<int>(list->size()), 0);
        int index = 0;
        for (const Value& item : *list) {
            Push(lua, item);
            // An item that is none leaves a gap, and the later items keep their index.
            lua_rawseti(lua, -2, ++index);
        }
    }

    void operator()(const std::shared_ptr<const ValueMap>& map) const {
        luaL_checkstack(lua, LUA_MINSTACK, "maps in maps");
        lua_createtable(lua, 0, static_cast<int>(map->size()));
        for (const auto& [key, item] : *map) {
            // Lua raises an error for a nil key.
            if (key.IsNone())
                continue;
            Push(lua, key);
            Push(lua, item);
            lua_rawset(lua, -3);
        }
    }

    void operator()(const std::shared_ptr<Foreign>& foreign) const {
        if (const auto* own = dynamic_cast<const ScriptReference*>(foreign.get())) {
            // A slot means something only in the registry it came from, so a reference of a closed
            // or different state becomes nil.
            if (!own->IsValid() || &own->Owner() != &Machine::Of(lua))
                return lua_pushnil(lua);
            lua_rawgeti(lua, LUA_REGISTRYINDEX, own->Slot());
        } else if (foreign->IsFunction()) {
            PushNewInstance(lua, value, nullptr);
            lua_pushcclosure(lua, Guarded<CallForeign>, 1);
        } else {
            Push(lua, Value(foreign->Entries()));
        }
    }
};

template <class Reference>
Value Hold(lua_State* lua, int index) {
    // A finaliser that runs while the state closes finds no owner.
    std::shared_ptr<Machine> machine = Machine::Of(lua).weak_from_this().lock();
    if (!machine)
        return {};
    const void* identity = lua_topointer(lua, index);
    // luaL_ref pops what it stores, so it gets a copy and the stack stays as it was.
    lua_pushvalue(lua, index);
    return std::make_shared<Reference>(std::move(machine), luaL_ref(lua, LUA_REGISTRYINDEX), identity);
}

Value ReadNumber(double number) {
    const bool isNegativeZero = number == 0 && std::signbit(number);
    // The range is checked before the cast, which is undefined for a double that doesn't fit. 3.0
    // becomes the integer 3; 3.5, NaN and -0.0, whose sign an integer would lose, stay doubles.
    if (std::abs(number) <= static_cast<double>(ExactLimit) && !isNegativeZero)
        if (const auto whole = static_cast<std::int64_t>(number); static_cast<double>(whole) == number)
            return whole;
    return number;
}

Value ReadFunction(lua_State* lua, int index) {
    // A function that came from C++ is handed back as the callback itself, not as a reference to
    // its Lua wrapper.
    if (lua_tocfunction(lua, index) != Guarded<CallForeign>)
        return Hold<ScriptFunction>(lua, index);
    lua_getupvalue(lua, index, 1);
    Value callback = ReadInstance(lua, -1)->Content;
    lua_pop(lua, 1);
    return callback;
}

template <class Integer>
bool ReadWhole(lua_State* lua, int index, Integer& result) {
    if (lua_type(lua, index) == LUA_TNUMBER) {
        using Limits = std::numeric_limits<Integer>;
        const double number = lua_tonumber(lua, index);
        // The maximum rounds up to a power of two.
        const bool fits = number >= static_cast<double>(Limits::min()) && number < static_cast<double>(Limits::max());
        // NaN fails both comparisons and is refused here as well, as are the infinities and 1.5.
        if (!fits || std::trunc(number) != number)
            return false;
        result = static_cast<Integer>(number);
        return true;
    }
    if (lua_type(lua, index) != LUA_TSTRING)
        return false;
    return TryParseNumber(CheckText(lua, index), result);
}

} // namespace

void Push(lua_State* lua, const Value& value) {
    std::visit(Pusher{lua, value}, value.Content());
}

void PushInteger(lua_State* lua, std::int64_t number) {
    if (number >= -ExactLimit && number <= ExactLimit)
        lua_pushnumber(lua, static_cast<double>(number));
    else
        PushText(lua, std::to_string(number));
}

void PushUnsigned(lua_State* lua, std::uint64_t number) {
    if (number <= ExactLimit)
        lua_pushnumber(lua, static_cast<double>(number));
    else
        PushText(lua, std::to_string(number));
}

Value Read(lua_State* lua, int index) {
    switch (lua_type(lua, index)) {
    case LUA_TNONE:
    case LUA_TNIL: return {};
    case LUA_TBOOLEAN: return lua_toboolean(lua, index) != 0;
    case LUA_TNUMBER: return ReadNumber(lua_tonumber(lua, index));
    case LUA_TSTRING: return CheckText(lua, index);
    case LUA_TFUNCTION: return ReadFunction(lua, index);
    case LUA_TTABLE:
        // A table that stands for a class is read as its type, so this test precedes holding it as
        // a plain table.
        if (const Type* type = ReadClass(lua, index))
            return *type;
        return Hold<ScriptTable>(lua, index);
    default:
        if (const Instance* instance = ReadInstance(lua, index))
            return instance->Content.IsNone() ? Value() : instance->Content;
        return Hold<ScriptReference>(lua, index);
    }
}

bool ReadInteger(lua_State* lua, int index, std::int64_t& result) {
    return ReadWhole(lua, index, result);
}

bool ReadUnsigned(lua_State* lua, int index, std::uint64_t& result) {
    return ReadWhole(lua, index, result);
}

Instance* ReadInstance(lua_State* lua, int index) {
    auto* instance = static_cast<Instance*>(lua_touserdata(lua, index));
    // The size comes first, so Mark is read only from a block large enough to have one. Light
    // userdata has length 0 and its pointer is never followed.
    return instance && lua_objlen(lua, index) == sizeof(Instance) && instance->Mark == &InstanceMark ? instance
                                                                                                     : nullptr;
}

int ReleaseInstance(lua_State* lua) {
    // Emptied, not destroyed: another finaliser may still reach it, and an empty value owns nothing.
    if (Instance* instance = ReadInstance(lua, 1))
        std::exchange(instance->Content, {});
    return 0;
}

// Delegating makes the object complete before the first Read, so its destructor runs even if a
// later one throws.
Arguments::Arguments(lua_State* lua) : Arguments() {
    const int count = lua_gettop(lua);
    for (int index = 1; index <= count; ++index) {
        // All values go to one place, so that they lie side by side: into m_Few if the whole count
        // fits, else into m_Many.
        if (count > std::ssize(m_Few)) {
            m_Many.push_back(Read(lua, index));
        } else {
            new (m_Few + m_FewCount) Value(Read(lua, index));
            // Raised only once the Value is built, so the count never covers raw memory.
            ++m_FewCount;
        }
    }
}

} // namespace Engine::Lua
