#include "engine/script/Classes.h"

#include "engine/scene/Component.h"
#include "engine/script/Operators.h"
#include "engine/script/Stack.h"

#include <fmt/core.h>

namespace Engine::Lua {

namespace {

// The upvalues of every accessor and method. An accessor's members are a table that remembers, for each name that was
// asked for, the method as a function or the address of the `FieldInfo`: no name is searched twice.
constexpr int TypeUpvalue = lua_upvalueindex(1);
constexpr int MembersUpvalue = lua_upvalueindex(2);
constexpr int MethodUpvalue = lua_upvalueindex(2);
constexpr int MachineUpvalue = lua_upvalueindex(3);

/// How a member was reached.
enum class Through { Instance, Class };

template <class T>
T& Pointee(lua_State* lua, int index) {
    return *static_cast<T*>(lua_touserdata(lua, index));
}

void PushAddress(lua_State* lua, const void* address) {
    lua_pushlightuserdata(lua, const_cast<void*>(address));
}

template <class... Parts>
[[noreturn]] void Fail(fmt::format_string<Parts...> format, Parts&&... parts) {
    throw ScriptError(fmt::format(format, std::forward<Parts>(parts)...));
}

/// The value at index 1 when it is an instance of `type`, else null.
Instance* InstanceOf(lua_State* lua, const Type& type) {
    Instance* instance = ReadInstance(lua, 1);
    return instance && instance->Class && (instance->Class == &type || instance->Class->DerivesFrom(type)) ? instance
                                                                                                           : nullptr;
}

void* SelfOf(Instance& instance, std::string_view member) {
    void* self = instance.Content.Self();
    if (!self)
        Fail("the {0} is gone: can't use its {1}", instance.Class->Name(), member);
    return self;
}

template <Through Way>
int CallMethod(lua_State* lua) {
    const Type& type = Pointee<const Type>(lua, TypeUpvalue);
    const MethodInfo& method = Pointee<const MethodInfo>(lua, MethodUpvalue);
    Instance* instance = InstanceOf(lua, type);
    const Arguments arguments(lua);
    const std::span<const Value> all = arguments.All();

    Value result;
    const auto onInstance = [&] {
        return instance && method.TryCall(SelfOf(*instance, method.Name), all.subspan(1), result);
    };
    const auto onClass = [&] { return method.TryCall(nullptr, all, result); };
    if (!(Way == Through::Instance ? onInstance() || onClass() : onClass() || onInstance())) {
        std::string given;
        for (const Value& argument : all.subspan(instance && Way == Through::Instance ? 1 : 0))
            given += (given.empty() ? "" : ", ") + argument.ToString();
        const char* hint = "";
        if (!instance && !method.Overloads.front().IsStatic)
            hint = "; call it on an instance, with \":\"";
        else if (!all.empty() && all.front().AsType() == &type)
            hint = "; call it with \".\"";
        Fail("no form of {0}.{1} takes ({2}){3}", type.Name(), method.Name, given, hint);
    }
    Pointee<Machine>(lua, MachineUpvalue).PublishNewClasses(lua);
    Push(lua, result);
    return 1;
}

int Create(lua_State* lua) {
    const Type& type = Pointee<const Type>(lua, TypeUpvalue);
    if (lua_gettop(lua) > 0)
        Fail("{0}.New takes no arguments", type.Name());
    if (type.DerivesFrom(TypeOf<Component>()))
        Fail("{0} is a component: add it to an object", type.Name());
    Push(lua, std::shared_ptr<Object>(type.Create()));
    return 1;
}

/// The class or base class that declares the method: what its `self` must be.
const Type& DeclarerOf(const Type& type, const MethodInfo& method) {
    const Type* base = type.Base();
    return base && base->FindMethod(method.Name) == &method ? DeclarerOf(*base, method) : type;
}

/// Pushes the member that the key at index 2 names, or nil.
template <Through Way>
void PushMember(lua_State* lua) {
    lua_pushvalue(lua, 2);
    lua_rawget(lua, MembersUpvalue);
    if (!lua_isnil(lua, -1) || lua_type(lua, 2) != LUA_TSTRING)
        return;

    const Type& type = Pointee<const Type>(lua, TypeUpvalue);
    const std::string_view name = CheckText(lua, 2);
    const FieldInfo* field = type.FindField(name);
    const MethodInfo* method = type.FindMethod(name);
    if (field && (Way == Through::Instance || field->IsStatic)) {
        PushAddress(lua, field);
    } else if (method && (name != "New" || &DeclarerOf(type, *method) == &type)) {
        PushAddress(lua, &DeclarerOf(type, *method));
        PushAddress(lua, method);
        PushAddress(lua, &Machine::Of(lua));
        lua_pushcclosure(lua, Guarded<CallMethod<Way>>, 3);
    } else if (Way == Through::Class && name == "New") {
        PushAddress(lua, &type);
        lua_pushcclosure(lua, Guarded<Create>, 1);
    } else {
        return;
    }
    lua_pushvalue(lua, 2);
    lua_pushvalue(lua, -2);
    lua_rawset(lua, MembersUpvalue);
}

void* SelfFor(lua_State* lua, const FieldInfo& field) {
    if (field.IsStatic)
        return nullptr;
    Instance* instance = InstanceOf(lua, Pointee<const Type>(lua, TypeUpvalue));
    if (!instance)
        Fail("{0} needs an instance", field.Name);
    return SelfOf(*instance, field.Name);
}

/// Serves `list[i]` and `list[i] = value` by the class's method of that name, "[]" or "[]=". False when the key is no
/// number or the class has no such method.
bool TryIndexer(lua_State* lua, std::string_view name) {
    if (lua_type(lua, 2) != LUA_TNUMBER)
        return false;
    const Type& type = Pointee<const Type>(lua, TypeUpvalue);
    const MethodInfo* method = type.FindMethod(name);
    Instance* instance = method ? InstanceOf(lua, type) : nullptr;
    if (!instance)
        return false;
    const Arguments arguments(lua);
    Push(lua, method->Call(SelfOf(*instance, name), arguments.All().subspan(1)));
    return true;
}

template <Through Way>
int GetMember(lua_State* lua) {
    if (TryIndexer(lua, "[]"))
        return 1;
    PushMember<Way>(lua);
    if (const auto* field = static_cast<const FieldInfo*>(lua_touserdata(lua, -1)))
        Push(lua, field->Get(SelfFor(lua, *field)));
    return 1;
}

template <Through Way>
int SetMember(lua_State* lua) {
    if (TryIndexer(lua, "[]="))
        return 0;
    const Type& type = Pointee<const Type>(lua, TypeUpvalue);
    PushMember<Way>(lua);
    const auto* field = static_cast<const FieldInfo*>(lua_touserdata(lua, -1));
    if (!field && Way == Through::Class) { // scripts may add their own functions to a class
        lua_settop(lua, 3);
        lua_rawset(lua, 1);
        return 0;
    }
    if (!field)
        Fail("{0} has no field \"{1}\"", type.Name(), Read(lua, 2).ToString());
    if (!field->Set)
        Fail("{0}.{1} is read-only", type.Name(), field->Name);
    try {
        const Value value = Read(lua, 3);
        field->Set(SelfFor(lua, *field), value);
    } catch (const BadCast& error) {
        Fail("{0}.{1}: {2}", type.Name(), field->Name, error.what());
    }
    return 0;
}

/// `Door(...)` is `Door.New(...)`.
int CallClass(lua_State* lua) {
    lua_getfield(lua, 1, "New");
    lua_replace(lua, 1);
    lua_call(lua, lua_gettop(lua) - 1, 1);
    return 1;
}

int ToText(lua_State* lua) {
    Value value = Read(lua, 1);
    // Objects have a text of their own; a boxed class has one when its description says so.
    const MethodInfo* text = value.If<Value::Box>() ? value.Class()->FindMethod("ToString") : nullptr;
    Push(lua, text ? text->Call(value.Self(), {}) : Value(value.ToString()));
    return 1;
}

void SetFunction(lua_State* lua, const char* name, lua_CFunction function) {
    lua_pushcfunction(lua, function);
    lua_setfield(lua, -2, name);
}

/// Pushes a new metatable that reads and writes the members of `type`.
template <Through Way>
void PushAccessors(lua_State* lua, const Type& type) {
    lua_newtable(lua);
    lua_newtable(lua);
    for (const auto& [name, accessor] :
         {std::pair{"__index", &Guarded<GetMember<Way>>}, std::pair{"__newindex", &Guarded<SetMember<Way>>}}) {
        PushAddress(lua, &type);
        lua_pushvalue(lua, -2);
        lua_pushcclosure(lua, accessor, 2);
        lua_setfield(lua, -3, name);
    }
    lua_pop(lua, 1);
    SetFunction(lua, "__tostring", Guarded<ToText>);
    PushText(lua, type.FullName());
    lua_setfield(lua, -2, "__metatable");
}

/// Pushes what that table of the registry holds for `type` and answers true, or pushes nothing.
bool PushKnown(lua_State* lua, RegistrySlot table, const Type& type) {
    lua_rawgeti(lua, LUA_REGISTRYINDEX, table);
    PushAddress(lua, &type);
    lua_rawget(lua, -2);
    lua_replace(lua, -2);
    if (!lua_isnil(lua, -1))
        return true;
    lua_pop(lua, 1);
    return false;
}

/// Stores the value on top, which stays there, under `type` and the other way round.
void Remember(lua_State* lua, RegistrySlot table, const Type& type) {
    lua_rawgeti(lua, LUA_REGISTRYINDEX, table);
    PushAddress(lua, &type);
    lua_pushvalue(lua, -3);
    lua_rawset(lua, -3);
    lua_pushvalue(lua, -2);
    PushAddress(lua, &type);
    lua_rawset(lua, -3);
    lua_pop(lua, 1);
}

/// Replaces the table on top by its table of that name, made when there is none.
void EnterNamespace(lua_State* lua, std::string_view name) {
    PushText(lua, name);
    lua_rawget(lua, -2);
    if (!lua_istable(lua, -1)) {
        lua_pop(lua, 1);
        lua_newtable(lua);
        PushText(lua, name);
        lua_pushvalue(lua, -2);
        lua_rawset(lua, -4);
    }
    lua_replace(lua, -2);
}

void CopyEntries(lua_State* lua, int from, int to) {
    for (lua_pushnil(lua); lua_next(lua, from);) {
        lua_pushvalue(lua, -2);
        lua_insert(lua, -2);
        lua_rawset(lua, to);
    }
}

} // namespace

void PushClass(lua_State* lua, const Type& type) {
    if (PushKnown(lua, ClassesSlot, type))
        return;
    lua_newtable(lua);
    PushAccessors<Through::Class>(lua, type);
    SetFunction(lua, "__call", CallClass);
    lua_setmetatable(lua, -2);
    Remember(lua, ClassesSlot, type);
}

const Type* ReadClass(lua_State* lua, int index) {
    lua_pushvalue(lua, index);
    lua_rawgeti(lua, LUA_REGISTRYINDEX, ClassesSlot);
    lua_insert(lua, -2);
    lua_rawget(lua, -2);
    const auto* type = static_cast<const Type*>(lua_touserdata(lua, -1));
    lua_pop(lua, 2);
    return type;
}

void PublishClass(lua_State* lua, const Type& type) {
    const int top = lua_gettop(lua);
    const int scope = top + 1, table = top + 2, earlier = top + 3;

    const std::string_view name = type.Name();
    std::string_view path = type.FullName();
    path.remove_suffix(name.size());
    lua_pushvalue(lua, LUA_GLOBALSINDEX);
    for (std::size_t dot; (dot = path.find('.')) != path.npos; path.remove_prefix(dot + 1))
        EnterNamespace(lua, path.substr(0, dot));

    PushClass(lua, type);
    PushText(lua, name);
    lua_rawget(lua, scope);
    if (lua_istable(lua, earlier) && !lua_rawequal(lua, earlier, table)) // its nested classes came before it
        CopyEntries(lua, earlier, table);
    PushText(lua, name);
    lua_pushvalue(lua, table);
    lua_rawset(lua, scope);
    lua_settop(lua, top);
}

void PushMetatable(lua_State* lua, const Type& type) {
    if (PushKnown(lua, MetatablesSlot, type))
        return;
    PushAccessors<Through::Instance>(lua, type);
    lua_rawgeti(lua, LUA_REGISTRYINDEX, EqualitySlot);
    lua_setfield(lua, -2, "__eq");
    if (IsGeometric(type))
        AddOperators(lua); // these own nothing, and are collected much faster without a finaliser
    else
        SetFunction(lua, "__gc", ReleaseInstance);
    Remember(lua, MetatablesSlot, type);
}

} // namespace Engine::Lua
