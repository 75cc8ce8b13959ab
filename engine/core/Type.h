#pragma once

#include "engine/core/Value.h"

#include <functional>
#include <typeinfo>

namespace Engine {

class Asset;
struct AssetSource;

/// Tells, while objects are copied, which copy belongs to an original.
class Relinker {
public:
    /// The copy of `original`, or `original` itself when it wasn't copied.
    virtual Object* CopyOf(Object* original) const = 0;

protected:
    ~Relinker() = default;
};

/// A field, property or constant of a class. `self` is what `Value::Self` answers (an `Object*` for every object), and
/// is ignored by static ones.
struct FieldInfo {
    std::string Name;
    bool IsStatic = false;
    std::function<Value(void* self)> Get;
    /// Empty when read-only. Throws `BadCast` when the value doesn't fit.
    std::function<void(void* self, const Value& value)> Set;
    /// Set for stored fields, which templates fill and instances copy; empty for properties.
    std::function<void(void* from, void* to)> Copy;
    /// Set for stored fields that can hold handles: points those at the copies.
    std::function<void(void* self, const Relinker& copies)> Relink;
};

/// A method with all its overloads.
struct MethodInfo {
    struct Overload {
        bool IsStatic = false;
        /// Arguments that aren't given count as none.
        std::size_t MaxArguments = 0;
        /// Calls it and answers true when the arguments fit its parameters; else does nothing.
        std::function<bool(void* self, std::span<const Value> arguments, Value& result)> TryCall;
    };

    /// Calls the first overload that fits; with a null `self`, the first static one. False when none fits.
    bool TryCall(void* self, std::span<const Value> arguments, Value& result) const;
    /// Like `TryCall`, but throws `BadCast` when none fits.
    Value Call(void* self, std::span<const Value> arguments) const;

    std::string Name;
    std::vector<Overload> Overloads;
};

template <class T>
const Type& TypeOf();

/// The one record of a class or enumeration: its name, how to create and recognise it, and the members that its
/// description lists (`TypeBuilder`). Records live as long as the process and are compared by address. Main thread
/// only.
class Type {
public:
    /// The C++ name with "." for "::", unless the description gave another.
    const std::string& FullName() const { return m_FullName; }
    /// The full name without its namespace.
    std::string_view Name() const;
    /// The nearest described base class, or null.
    const Type* Base() const { return m_Base; }

    /// Whether `object` is of this class, derives from it or implements it.
    bool IsInstance(const Object* object) const { return object && m_IsInstance && m_IsInstance(object); }
    /// Whether `base` is this class or one of its described bases.
    bool DerivesFrom(const Type& base) const;
    /// `other.IsInstance(&instance)` for an instance of exactly this class, remembered from the first time.
    bool Is(const Type& other, const Object& instance) const {
        if (other.m_Index < m_Kinship.size() && m_Kinship[other.m_Index] != Kinship::Unknown)
            return m_Kinship[other.m_Index] == Kinship::Is;
        return LearnKinship(other, instance);
    }

    /// Throws when it can't be created.
    std::unique_ptr<Object> Create() const;
    /// Makes an asset of this class from its stored form (Asset.h).
    std::shared_ptr<Asset> Decode(const AssetSource& source) const;

    /// The class's own members, without those of its bases.
    const std::vector<FieldInfo>& Fields() const { return m_Fields; }
    const std::vector<MethodInfo>& Methods() const { return m_Methods; }
    /// Looks at the bases too; null when there is none.
    const FieldInfo* FindField(std::string_view name) const;
    const MethodInfo* FindMethod(std::string_view name) const;
    /// Sets stored fields by name. Throws `BadCast`, naming the field, for one that is unknown or doesn't fit.
    void Fill(void* self, const ValueMap& fields) const;

    /// The class of that full name, or null. Only those that were registered or already used are known.
    static const Type* Find(std::string_view fullName);
    /// Like `Find`, but a unique name without its namespace does too: how content names classes.
    static const Type* FindByName(std::string_view name);
    /// The record of the most derived class of `object`.
    static const Type& Of(const Object& object);
    /// The C++ name of any type, with "." for "::".
    static std::string NameOf(const std::type_info& info);
    /// The types given to `Register`, in that order: what scripts see.
    static const std::vector<const Type*>& Registered();

    friend bool operator==(const Type& a, const Type& b) { return &a == &b; }

    Type(const Type&) = delete;

private:
    template <class T>
    friend class TypeBuilder;
    template <class T>
    friend const Type& TypeOf();
    template <class... T>
    friend void Register();

    enum class Kinship : std::uint8_t { Unknown, Is, IsNot };

    explicit Type(const std::type_info& info);
    static Type& Obtain(const std::type_info& info);
    template <class T>
    static Type& Make();
    void Rename(std::string fullName);
    void AddField(FieldInfo field);
    void AddOverload(std::string_view name, MethodInfo::Overload overload);
    void MarkRegistered() const;
    bool LearnKinship(const Type& other, const Object& instance) const;

    std::string m_FullName;
    std::size_t m_Index;
    const Type* m_Base = nullptr;
    bool (*m_IsInstance)(const Object*) = nullptr;
    std::unique_ptr<Object> (*m_Create)() = nullptr;
    std::shared_ptr<Asset> (*m_Decode)(const AssetSource&) = nullptr;
    std::vector<FieldInfo> m_Fields;
    std::vector<MethodInfo> m_Methods;
    /// By the other type's index.
    mutable std::vector<Kinship> m_Kinship;
};

/// The record of `T`, made on first use. A class needs no description to have one.
template <class T>
const Type& TypeOf() {
    if constexpr (std::is_const_v<T>) {
        return TypeOf<std::remove_const_t<T>>();
    } else {
        static const Type& type = Type::Make<T>();
        return type;
    }
}

/// Makes the types known by name to templates and scripts.
template <class... T>
void Register() {
    (TypeOf<T>().MarkRegistered(), ...);
}

/// Calls a described method of `target` by name. Throws `BadCast` when there is none that fits.
Value CallMethod(Object& target, std::string_view name, std::span<const Value> arguments = {});

namespace Detail {

/// Turns C++ members into `FieldInfo`s and overloads. In Describe.h, which only the sources with descriptions include.
template <class T>
struct Members;

/// The class that declares the `Describe` which a class has or inherits.
template <class T>
T* DescribedBy(void (*)(TypeBuilder<T>&));

} // namespace Detail

/// Writes the description of a class: what templates, scripts and behaviour trees see of it. The class declares a
/// public `static void Describe(Engine::TypeBuilder<Door>& type)` and defines it in its source, with Describe.h
/// included:
///
///     type.Base<Component>()
///         .Field("Speed", &Door::m_Speed)
///         .Property("IsOpen", &Door::IsOpen)
///         .Method("Open", &Door::Open)
///         .Method("Open", [](Door& door, float delay) { ... }); // a second overload
///
/// Enumerations and classes that can't have such a member are described from a registration function through
/// `Describe<T>` and `DescribeEnum<T>`. Convert.h tells which types members may have.
template <class T>
class TypeBuilder {
public:
    explicit TypeBuilder(Type& type) : m_Type(type) {}

    /// Another full name than the C++ one.
    TypeBuilder& Name(std::string fullName) {
        m_Type.Rename(std::move(fullName));
        return *this;
    }

    /// For a class that isn't an `Object`, the base must be its first one.
    template <class B>
    TypeBuilder& Base() {
        static_assert(std::derived_from<T, B> && std::derived_from<T, Object> == std::derived_from<B, Object>);
        m_Type.m_Base = &TypeOf<B>();
        return *this;
    }

    /// A stored field: templates fill it, instances copy it, scripts read and write it.
    template <class M>
    TypeBuilder& Field(std::string name, M member) {
        return Add(std::move(name), Members::Field(member, nullptr));
    }
    /// A field written through `hook`: a setter that takes the new value, or a method without parameters that runs
    /// after each write. Copying an object runs neither.
    template <class M, class Hook>
    TypeBuilder& Field(std::string name, M member, Hook hook) {
        return Add(std::move(name), Members::Field(member, hook));
    }

    /// What scripts see as a field, but is neither filled nor copied. Getter and setter are methods, data members, or
    /// functions whose first parameter is the instance.
    template <class Get, class Set = std::nullptr_t>
    TypeBuilder& Property(std::string name, Get get, Set set = nullptr) {
        return Add(std::move(name), Members::Property(get, set));
    }
    template <class Get, class Set = std::nullptr_t>
    TypeBuilder& StaticProperty(std::string name, Get get, Set set = nullptr) {
        return Add(std::move(name), Members::StaticProperty(get, set));
    }
    /// A class constant, or one name of an enumeration.
    template <class V>
    TypeBuilder& Constant(std::string name, const V& value) {
        return Add(std::move(name), Members::Constant(value));
    }

    /// A method, or a function whose first parameter is the instance. Overloads are tried in the order given.
    template <class F>
    TypeBuilder& Method(std::string_view name, F function) {
        m_Type.AddOverload(name, Members::Method(function));
        return *this;
    }
    template <class F>
    TypeBuilder& Static(std::string_view name, F function) {
        m_Type.AddOverload(name, Members::Static(function));
        return *this;
    }

private:
    using Members = Detail::Members<T>;

    TypeBuilder& Add(std::string name, FieldInfo field) {
        field.Name = std::move(name);
        m_Type.AddField(std::move(field));
        return *this;
    }

    Type& m_Type;
};

template <class T>
Type& Type::Make() {
    Type& type = Obtain(typeid(T));
    if constexpr (std::is_polymorphic_v<T>)
        type.m_IsInstance = [](const Object* object) { return dynamic_cast<const T*>(object) != nullptr; };
    if constexpr (std::derived_from<T, Object> && std::is_default_constructible_v<T>)
        type.m_Create = []() -> std::unique_ptr<Object> { return std::make_unique<T>(); };
    if constexpr (requires(const AssetSource& source) {
                      { T::Decode(source) } -> std::same_as<std::shared_ptr<T>>;
                  })
        type.m_Decode = [](const AssetSource& source) -> std::shared_ptr<Asset> { return T::Decode(source); };
    if constexpr (std::derived_from<T, Object> && !std::same_as<T, Object>)
        type.m_Base = &TypeOf<Object>();
    if constexpr (requires { Detail::DescribedBy(&T::Describe); }) {
        using Described = std::remove_pointer_t<decltype(Detail::DescribedBy(&T::Describe))>;
        if constexpr (std::same_as<Described, T>) {
            TypeBuilder<T> builder(type);
            T::Describe(builder);
        } else {
            type.m_Base = &TypeOf<Described>();
        }
    }
    return type;
}

} // namespace Engine
