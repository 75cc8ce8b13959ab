/*
 * Keeps the process-wide records of classes and finds types, fields and methods in them by name.
 * `Obtain` makes an empty record, which `TypeOf` then completes through `Make`; `Of` starts from
 * an object instead and also copes with classes that `TypeOf` never saw. Content goes through
 * `Decode`, which creates an object and lets `Fill` set its fields, while `CallMethod` finds a
 * method and tries its overloads. Lookups walk from a class to its bases, so the nearest member
 * wins.
 */
#include "engine/core/Type.h"

#include "engine/core/Assert.h"
#include "engine/core/Asset.h"
#include "engine/core/Convert.h"
#include "engine/core/Immortal.h"
#include "engine/core/Json.h"
#include "engine/core/System.h"

#include <fmt/core.h>

#include <algorithm>
#include <cxxabi.h>
#include <map>
#include <typeindex>
#include <unordered_map>

namespace Engine {

namespace {

struct Records {
    // Owns the records. They sit behind pointers because their addresses are their identity and
    // must outlast the map's growth.
    std::unordered_map<std::type_index, std::unique_ptr<Type>> ByClass;
    /// The quick way to the same: hashing a `type_index` reads the whole name.
    std::unordered_map<const std::type_info*, const Type*> ByAddress;
    // `std::less<>` allows a search by `string_view` without building a string.
    std::map<std::string, const Type*, std::less<>> ByName;
    std::vector<const Type*> Registered;
};

void ReplaceAll(std::string& text, std::string_view from, std::string_view to) {
    for (std::size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
        text.replace(at, from.size(), to);
}

// A method found in a derived class hides all overloads of that name in its bases. The pointer
// leads into the type's vector, so adding another member to that type may invalidate it.
template <class Member>
const Member* FindMember(const Type* type, const std::vector<Member>& (Type::*members)() const, std::string_view name) {
    for (; type; type = type->Base())
        for (const Member& member : (type->*members)())
            if (member.Name == name)
                return &member;
    return nullptr;
}

} // namespace

// With `Open(delay)` described before `Open()`, a call without arguments still reaches `Open()`,
// as its count fits exactly in the first round. The second round only takes overloads with more
// parameters than arguments. More arguments than any overload has always give false.
bool MethodInfo::TryCall(void* self, std::span<const Value> arguments, Value& result) const {
    // Overloads that take exactly these arguments come before those that would have some filled in.
    for (const bool exact : {true, false}) {
        for (const Overload& overload : Overloads) {
            const bool countFits =
                exact ? overload.MaxArguments == arguments.size() : overload.MaxArguments > arguments.size();
            if (countFits && (self || overload.IsStatic) && overload.TryCall(self, arguments, result))
                return true;
        }
    }
    return false;
}

Value MethodInfo::Call(void* self, std::span<const Value> arguments) const {
    Value result;
    if (TryCall(self, arguments, result))
        return result;
    std::string given;
    for (const Value& argument : arguments)
        given += (given.empty() ? "" : ", ") + argument.ToString();
    throw BadCast(fmt::format("No form of {0} takes ({1})", Name, given));
}

std::string Type::NameOf(const std::type_info& info) {
    // The demangler allocates with `malloc`, hence `free`. It answers null for a name it can't
    // read, and then the raw one is used.
    const std::unique_ptr<char, decltype(&std::free)> plain(abi::__cxa_demangle(info.name(), nullptr, nullptr, nullptr),
                                                            &std::free);
    std::string name = plain ? plain.get() : info.name();
    // Has to go before the "::" are replaced, since the pattern contains them: "Engine::(anonymous
    // namespace)::Door" becomes "Engine.Door".
    ReplaceAll(name, "(anonymous namespace)::", "");
    ReplaceAll(name, "::", ".");
    return name;
}

// `Obtain` has already put the empty slot into the map, so the first type gets index 1. Slots are
// never removed, which keeps the indices unique.
Type::Type(const std::type_info& info) : m_Index(Immortal<Records>().ByClass.size()) {
    Rename(NameOf(info));
}

Type& Type::Obtain(const std::type_info& info) {
    TARN_ASSERT(System::IsMainThread());
    Records& records = Immortal<Records>();
    std::unique_ptr<Type>& type = records.ByClass[info];
    if (!type)
        type.reset(new Type(info));
    return *type;
}

const Type& Type::Of(const Object& object) {
    Records& records = Immortal<Records>();
    const std::type_info& info = typeid(object);
    if (const auto known = records.ByAddress.find(&info); known != records.ByAddress.end())
        return *known->second;

    const Type* base = &TypeOf<Object>();
    Type& type = Obtain(info);
    if (!type.m_IsInstance) { // `TypeOf` has never seen this class: its base is the deepest one that it has seen
        // Each match must derive from the best one so far, so the base only moves deeper: from
        // `Object` to a component class to a door class, in whatever order the map lists them. The
        // new record can't match itself, as it has no `m_IsInstance` yet.
        for (const auto& [key, other] : records.ByClass)
            if (other->IsInstance(&object) && other->DerivesFrom(*base))
                base = other.get();
        type.m_Base = base;
    }
    records.ByAddress.emplace(&info, &type);
    return type;
}

// Also serves the constructor, where the old name is still empty and there is nothing to erase.
// When two classes share a name, the later one takes the entry.
void Type::Rename(std::string fullName) {
    auto& byName = Immortal<Records>().ByName;
    byName.erase(m_FullName);
    m_FullName = std::move(fullName);
    byName[m_FullName] = this;
}

std::string_view Type::Name() const {
    const std::string_view name = m_FullName;
    // Searches backwards from the first "<", so that dots in template arguments don't count:
    // "Engine.List<Engine.Door>" gives "List<Engine.Door>". Without any dot, `npos` + 1 is 0 and
    // the whole name stays.
    return name.substr(name.rfind('.', name.find('<')) + 1);
}

bool Type::DerivesFrom(const Type& base) const {
    for (const Type* type = this; type; type = type->m_Base)
        if (type == &base)
            return true;
    return false;
}

// One instance can answer for all, because they have exactly the same class. New places in the
// vector start as `Unknown`.
bool Type::LearnKinship(const Type& other, const Object& instance) const {
    if (m_Kinship.size() <= other.m_Index)
        m_Kinship.resize(other.m_Index + 1);
    // The comparison is needed for a record made by `Of` alone, whose `IsInstance` is false for
    // every object.
    const bool is = this == &other || other.IsInstance(&instance);
    m_Kinship[other.m_Index] = is ? Kinship::Is : Kinship::IsNot;
    return is;
}

std::unique_ptr<Object> Type::Create() const {
    if (!m_Create)
        throw std::runtime_error(fmt::format("{0} can't be created without arguments", m_FullName));
    return m_Create();
}

// A class with its own `Decode` reads the source itself; the others are created empty and filled
// from JSON. Whatever goes wrong leaves as a `ContentError` that names the class and the asset.
std::shared_ptr<Asset> Type::Decode(const AssetSource& source) const {
    try {
        std::shared_ptr<Asset> asset;
        if (m_Decode) {
            asset = m_Decode(source);
        } else {
            asset = std::dynamic_pointer_cast<Asset>(std::shared_ptr<Object>(Create()));
            if (!asset)
                throw ContentError(fmt::format("{0} is no asset class", m_FullName));
            ValueMap fields = ValueAs<ValueMap>(ResolveAssets(ParseJson(source.Bytes), source));
            // `Fill` throws for a key that is no stored field, so this entry has to go first.
            std::erase_if(fields, [](const auto& field) { return field.first == Value("class"); });
            // `self` must be the `Object*`: once it is a `void*`, no cast can adjust the address
            // any more.
            Fill(static_cast<Object*>(asset.get()), fields);
        }
        asset->SetName(std::string(source.Name));
        return asset;
    } catch (const std::exception& error) {
        throw ContentError(fmt::format("{0} \"{1}\": {2}", Name(), source.Name, error.what()));
    }
}

void Type::AddField(FieldInfo field) {
    // Only the class itself is searched; a field may hide one of its base.
    TARN_ASSERT(std::ranges::count(m_Fields, field.Name, &FieldInfo::Name) == 0, m_FullName, field.Name);
    m_Fields.push_back(std::move(field));
}

void Type::AddOverload(std::string_view name, MethodInfo::Overload overload) {
    auto method = std::ranges::find(m_Methods, name, &MethodInfo::Name);
    if (method == m_Methods.end())
        method = m_Methods.insert(method, {std::string(name), {}});
    method->Overloads.push_back(std::move(overload));
}

const FieldInfo* Type::FindField(std::string_view name) const {
    return FindMember(this, &Type::Fields, name);
}

const MethodInfo* Type::FindMethod(std::string_view name) const {
    return FindMember(this, &Type::Methods, name);
}

void Type::Fill(void* self, const ValueMap& fields) const {
    for (const auto& [key, value] : fields) {
        const std::string name = key.ToString();
        const FieldInfo* field = FindField(name);
        // `Copy` marks the stored fields, so properties are refused here even if they have a
        // setter. Fields set before a failure keep their new values.
        if (!field || !field->Copy)
            throw BadCast(fmt::format("{0} has no field \"{1}\"", Name(), name));
        try {
            field->Set(self, value);
        } catch (const BadCast& error) {
            throw BadCast(fmt::format("{0}.{1}: {2}", Name(), name, error.what()));
        }
    }
}

void Type::MarkRegistered() const {
    TARN_ASSERT(Find(m_FullName) == this, m_FullName); // else a class of the same name has taken its place
    auto& registered = Immortal<Records>().Registered;
    // Registering a type again keeps its first place.
    if (std::ranges::find(registered, this) == registered.end())
        registered.push_back(this);
}

const std::vector<const Type*>& Type::Registered() {
    return Immortal<Records>().Registered;
}

const Type* Type::Find(std::string_view fullName) {
    const auto& byName = Immortal<Records>().ByName;
    const auto found = byName.find(fullName);
    return found == byName.end() ? nullptr : found->second;
}

const Type* Type::FindByName(std::string_view name) {
    const Type* match = Find(name);
    if (match)
        return match;
    for (const Type* type : Registered()) {
        if (type->Name() != name)
            continue;
        // A second class with this short name makes it ambiguous: null, rather than whichever was
        // registered first.
        if (match)
            return nullptr;
        match = type;
    }
    return match;
}

Value CallMethod(Object& target, std::string_view name, std::span<const Value> arguments) {
    const MethodInfo* method = target.GetType().FindMethod(name);
    if (!method)
        throw BadCast(fmt::format("{0} has no method \"{1}\"", target.GetType().FullName(), name));
    return method->Call(&target, arguments);
}

} // namespace Engine
