/*
 * Turns C++ members and functions into the type-erased closures that a type description stores.
 * `Describe` and `DescribeEnum` open a builder on a registered type, while `Detail::Members` wraps
 * each field, property, constant or function so that it works on a `void*` instance and `Value`s.
 * When such a function is called, `TryCall` converts the arguments into `Argument` slots, invokes
 * it only if they all fit, and converts the answer back. The `Relink` overloads serve copying
 * instead: `Members::Field` stores one only for types that have it.
 */
#pragma once

// For the sources that define a `Describe`: see `TypeBuilder` in Type.h.

#include "engine/core/Convert.h"

#include <tuple>

namespace Engine {

/// Registers and describes an enumeration, or a class that can't have a `Describe` of its own. Only the first
/// description of a type counts, so a registration function may run twice.
template <class T>
void Describe(void (*describe)(TypeBuilder<T>& type)) {
    // One flag per `T`. It is set before `describe` runs, so a nested call for the same type
    // returns at once.
    static bool described = false;
    if (std::exchange(described, true))
        return;
    Register<T>();
    TypeBuilder<T> builder(const_cast<Type&>(TypeOf<T>()));
    describe(builder);
}

/// Registers an enumeration with its names: `DescribeEnum<Side>({{"Left", Side::Left}, {"Right", Side::Right}})`.
template <class T>
void DescribeEnum(std::initializer_list<std::pair<const char*, T>> names) {
    Register<T>();
    // The constants themselves show that the names are in place, so the first list stays.
    // Conversion from text looks its names up among these fields.
    if (!TypeOf<T>().Fields().empty())
        return;
    TypeBuilder<T> builder(const_cast<Type&>(TypeOf<T>()));
    for (const auto& [name, value] : names)
        builder.Constant(name, value);
}

/// As the last parameter of a described method: all further arguments.
struct MoreArguments {
    // Views the caller's arguments, so it must not be kept beyond the call.
    std::span<const Value> Values;
};

// A stored field that refers to scene objects follows them into a copy. A record with handles in it takes part by
// having a method `void Relink(const Relinker&)`.
template <class T>
void Relink(Handle<T>& handle, const Relinker& copies) {
    // The cast is unchecked: it relies on the copy being of the same class as the original.
    handle = static_cast<T*>(copies.CopyOf(handle.Get()));
}
// The return type drops this overload for a record without a fitting `Relink` method.
template <class T>
auto Relink(T& record, const Relinker& copies) -> decltype(record.Relink(copies)) {
    record.Relink(copies);
}
template <class T>
    requires requires(T& item, const Relinker& copies) { Relink(item, copies); }
void Relink(std::vector<T>& items, const Relinker& copies) {
    for (T& item : items)
        Relink(item, copies);
}

namespace Detail {

template <class... T>
struct TypeList {};

/// The parameters of a function, or of a method without its instance.
template <class F>
struct Signature : Signature<decltype(&F::operator())> {};
template <class R, class... A, bool NoThrow>
struct Signature<R (*)(A...) noexcept(NoThrow)> {
    using Parameters = TypeList<A...>;
};
template <class R, class C, class... A, bool NoThrow>
struct Signature<R (C::*)(A...) noexcept(NoThrow)> : Signature<R (*)(A...)> {};
// A lambda that isn't mutable ends up here through its `operator()`.
template <class R, class C, class... A, bool NoThrow>
struct Signature<R (C::*)(A...) const noexcept(NoThrow)> : Signature<R (*)(A...)> {};

// Used only inside `decltype`, so it needs no body.
template <class First, class... Others>
TypeList<Others...> WithoutFirst(TypeList<First, Others...>);

/// The parameters after the instance.
template <class F>
auto ParametersAfterSelf() {
    // A method's signature already lacks the instance; a free function or lambda takes it as its
    // first parameter. `[](const V& v)` thus leaves an empty list.
    if constexpr (std::is_member_function_pointer_v<F>)
        return typename Signature<F>::Parameters{};
    else
        return decltype(WithoutFirst(typename Signature<F>::Parameters{})){};
}

// A missing argument reads as none, which an optional parameter accepts.
inline const Value& ArgumentAt(std::span<const Value> arguments, std::size_t index) {
    static const Value none;
    return index < arguments.size() ? arguments[index] : none;
}

/// Holds one converted argument during a call.
template <class P>
struct Argument {
    using Plain = std::remove_cvref_t<P>;
    /// Objects, types and what the callee may change are passed as themselves, and none doesn't fit them.
    static constexpr bool IsReference =
        std::is_lvalue_reference_v<P> && (std::derived_from<Plain, Object> || std::is_abstract_v<Plain> ||
                                          std::same_as<Plain, Type> || !std::is_const_v<std::remove_reference_t<P>>);

    // Converting to a pointer accepts none and yields null, so a reference parameter needs the
    // extra test of `Content` before `Get` may dereference it.
    bool Take(std::span<const Value> arguments, std::size_t index) {
        // The clamp keeps `subspan` within bounds: with one argument and index 2 it starts at 1
        // and is empty.
        if constexpr (std::same_as<Plain, MoreArguments>)
            return Fill(Content.Values, arguments.subspan(std::min(index, arguments.size())));
        else if constexpr (IsReference)
            return TryValueAs(ArgumentAt(arguments, index), Content) && Content;
        else
            return TryValueAs(ArgumentAt(arguments, index), Content);
    }

    // Call it once, after `Take` has succeeded: a value is moved out of the slot, while a
    // reference leads to the caller's own object.
    decltype(auto) Get() {
        if constexpr (IsReference)
            return *Content;
        else
            return std::move(Content);
    }

    std::conditional_t<IsReference, std::remove_reference_t<P>*, Plain> Content{};
};

// Arguments are converted from left to right up to the first that doesn't fit. Then the function
// isn't called, `result` stays as it was, and false tells the caller so. Surplus arguments aren't
// noticed here; `MaxArguments` gives the limit.
template <class... P, std::size_t... I, class F, class... Self>
bool TryCall(TypeList<P...>, std::index_sequence<I...>, const F& function,
             [[maybe_unused]] std::span<const Value> given, Value& result, Self&... self) {
    // The slots outlive the call and the conversion of its answer, so references into them hold
    // that long.
    std::tuple<Argument<P>...> arguments;
    if (!(std::get<I>(arguments).Take(given, I) && ...))
        return false;
    if constexpr (std::is_void_v<decltype(std::invoke(function, self..., std::get<I>(arguments).Get()...))>)
        std::invoke(function, self..., std::get<I>(arguments).Get()...);
    else
        result = ToValue(std::invoke(function, self..., std::get<I>(arguments).Get()...));
    return true;
}

template <class... P>
constexpr std::size_t MaxArguments(TypeList<P...>) {
    // `MoreArguments` lifts the limit by giving the largest `size_t`; otherwise four parameters
    // give 4.
    return (std::same_as<std::remove_cvref_t<P>, MoreArguments> || ...) ? ~std::size_t{0} : sizeof...(P);
}

template <class... P>
constexpr auto Indices(TypeList<P...>) {
    return std::index_sequence_for<P...>{};
}

/// Calls a setter with the value converted to its one parameter.
template <class P, class F, class... Self>
void CallSetter(TypeList<P>, const F& setter, const Value& value, Self&... self) {
    Argument<P> argument;
    // The value is passed as a list of one, so setters follow the same rules as calls, but a
    // misfit throws.
    if (!argument.Take({&value, 1}, 0))
        ThrowBadCast(value, typeid(P));
    std::invoke(setter, self..., argument.Get());
}

template <class T>
struct Members {
    // For an object, `self` must have been made from an `Object*`. Casting by way of `Object`
    // matters because that base may lie at another address than the `T`.
    static T& Self(void* self) {
        if constexpr (std::derived_from<T, Object>)
            return *static_cast<T*>(static_cast<Object*>(self));
        else
            return *static_cast<T*>(self);
    }

    template <class M, class Hook>
    static FieldInfo Field(M member, Hook hook) {
        using V = std::remove_reference_t<std::invoke_result_t<M, T&>>;
        FieldInfo field;
        field.Get = [member](void* self) { return ToValue(std::invoke(member, Self(self))); };
        // Copies the stored member directly, without running the hook.
        field.Copy = [member](void* from, void* to) {
            std::invoke(member, Self(to)) = std::invoke(member, Self(from));
        };
        field.Set = [=](void* self, const Value& value) {
            // A hook that takes the new value replaces the assignment; one that takes only the
            // instance runs after it. Either way a value that doesn't fit throws first and leaves
            // the field alone.
            if constexpr (std::is_invocable_v<Hook, T&, V>) {
                std::invoke(hook, Self(self), ValueAs<V>(value));
            } else {
                std::invoke(member, Self(self)) = ValueAs<V>(value);
                if constexpr (!std::is_null_pointer_v<Hook>)
                    std::invoke(hook, Self(self));
            }
        };
        if constexpr (requires(V& content, const Relinker& copies) { Relink(content, copies); })
            field.Relink = [member](void* self, const Relinker& copies) {
                Relink(std::invoke(member, Self(self)), copies);
            };
        return field;
    }

    template <class Get, class Set>
    static FieldInfo Property(Get get, Set set) {
        FieldInfo field;
        field.Get = [get](void* self) { return ToValue(std::invoke(get, Self(self))); };
        // A member pointer as the setter is written like a plain field without a hook, even though
        // reading goes through `get`. With null, `Set` stays empty.
        if constexpr (std::is_member_object_pointer_v<Set>)
            field.Set = Field(set, nullptr).Set;
        else if constexpr (!std::is_null_pointer_v<Set>)
            field.Set = [set](void* self, const Value& value) {
                CallSetter(ParametersAfterSelf<Set>(), set, value, Self(self));
            };
        return field;
    }

    template <class Get, class Set>
    static FieldInfo StaticProperty(Get get, Set set) {
        FieldInfo field{.IsStatic = true, .Get = [get](void*) { return ToValue(get()); }};
        if constexpr (!std::is_null_pointer_v<Set>)
            field.Set = [set](void*, const Value& value) {
                CallSetter(typename Signature<Set>::Parameters{}, set, value);
            };
        return field;
    }

    template <class V>
    static FieldInfo Constant(const V& value) {
        // Converted once, at description; later reads return copies of that `Value`.
        return ConstantField(ToValue(value));
    }

    template <class F>
    static MethodInfo::Overload Method(F function) {
        using Parameters = decltype(ParametersAfterSelf<F>());
        // The closure keeps its own copy of `function`, and `Self` restores the instance's type
        // before the call.
        return {false, MaxArguments(Parameters{}), [function](void* self, std::span<const Value> given, Value& result) {
                    return TryCall(Parameters{}, Indices(Parameters{}), function, given, result, Self(self));
                }};
    }

    template <class F>
    static MethodInfo::Overload Static(F function) {
        using Parameters = typename Signature<F>::Parameters;
        // The instance pointer is ignored, so every parameter is filled from `given`.
        return {true, MaxArguments(Parameters{}), [function](void*, std::span<const Value> given, Value& result) {
                    return TryCall(Parameters{}, Indices(Parameters{}), function, given, result);
                }};
    }

private:
    static FieldInfo ConstantField(Value value) {
        // Ignoring the pointer is what lets the enumeration conversion call `Get(nullptr)`.
        return {.IsStatic = true, .Get = [value = std::move(value)](void*) { return value; }};
    }
};

} // namespace Detail

} // namespace Engine
