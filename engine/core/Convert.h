#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Type.h"

#include <optional>
#include <utility>

// Conversions between `Value` and C++ types.
//
//   bool, integers, floats   an integer takes only a whole number in its range; a 64-bit one also its decimal text
//   enumerations             the number, or a name that the description lists
//   std::string              a text; none is the empty text
//   Vec2, Vec3, Vec4, Quat,  themselves, a list of their numbers, or a map of their fields; a Quat also three Euler
//   Color, Rect              angles, a Color also "#RRGGBB" or "#RRGGBBAA"
//   T*, Handle, shared_ptr   an object of that class (or its part of that class), a boxed T, or none
//   const Type*              a type, a full type name, or none
//   std::vector, maps        a list, a map or a script table; none is empty
//   std::optional            none, or the above
//   Callback                 a script function, or none
//   any other class          a box of it, or a map of its described fields
//
// A class that needs another form specialises `Convert`.
namespace Engine {

template <class T>
struct Convert;

template <class T>
Value ToValue(const T& value) {
    if constexpr (std::is_convertible_v<const T&, std::string_view>)
        return std::string_view(value);
    else if constexpr (std::derived_from<T, Object>)
        return &value;
    else if constexpr (std::same_as<T, Type> || std::same_as<T, std::nullptr_t>)
        return value;
    else
        return Convert<T>::To(value);
}

/// False, with `result` unspecified, when the value doesn't fit.
template <class T>
bool TryValueAs(const Value& value, T& result) {
    return Convert<T>::From(value, result);
}

[[noreturn]] void ThrowBadCast(const Value& value, const std::type_info& wanted);

/// Throws `BadCast` when the value doesn't fit.
template <class T>
T ValueAs(const Value& value) {
    T result{};
    if (!Convert<T>::From(value, result))
        ThrowBadCast(value, typeid(T));
    return result;
}

namespace Detail {

/// True, so that it can end a conversion that works.
template <class T, class From>
bool Fill(T& result, From&& value) {
    result = std::forward<From>(value);
    return true;
}

bool ToInteger(const Value& value, bool acceptText, std::int64_t& result);
bool ToNumber(const Value& value, double& result);
/// The value's own list or map, or its conversion kept in `storage`; null when it is neither.
const ValueList* ToList(const Value& value, ValueList& storage);
const ValueMap* ToMap(const Value& value, ValueMap& storage);
/// The object, or its part of that type; null when there is none.
Object* ToObject(const Value& value, const Type& type);
/// The box that holds a `type`, or null.
const Value::Box* ToBox(const Value& value, const Type& type);
/// Fills a described record from a list of its fields' values in their order, or from a map.
bool ToRecord(const Value& value, const Type& type, void* record);

template <class T>
Value Boxed(std::shared_ptr<T> instance) {
    return Value::Box{&TypeOf<T>(), std::const_pointer_cast<std::remove_const_t<T>>(std::move(instance))};
}

template <class T>
concept MapLike = requires { typename T::mapped_type; };

/// A `Callback` on its way to a script.
template <class R, class... Args>
class ForeignCallback final : public Foreign {
public:
    explicit ForeignCallback(Callback<R(Args...)> callback) : Function(std::move(callback)) {}

    const void* Identity() const override { return this; }
    bool IsFunction() const override { return true; }
    Value Invoke(std::span<const Value> arguments) const override {
        return Invoke(arguments, std::index_sequence_for<Args...>{});
    }

    const Callback<R(Args...)> Function;

private:
    template <class A>
    static decltype(auto) Argument(std::span<const Value> arguments, std::size_t index) {
        static const Value none;
        const Value& value = index < arguments.size() ? arguments[index] : none;
        using Plain = std::remove_cvref_t<A>;
        if constexpr (std::is_lvalue_reference_v<A> &&
                      (std::is_polymorphic_v<Plain> || !std::is_const_v<std::remove_reference_t<A>>)) {
            Plain* pointer = ValueAs<Plain*>(value);
            if (!pointer)
                ThrowGone();
            return *pointer;
        } else {
            return ValueAs<Plain>(value);
        }
    }

    template <std::size_t... I>
    Value Invoke([[maybe_unused]] std::span<const Value> arguments, std::index_sequence<I...>) const {
        if constexpr (std::is_void_v<R>) {
            Function(Argument<Args>(arguments, I)...);
            return {};
        } else {
            return ToValue(Function(Argument<Args>(arguments, I)...));
        }
    }
};

} // namespace Detail

/// Classes without a form of their own, and the vectors.
template <class T>
struct Convert {
    static_assert(std::is_class_v<T>, "This type has no conversion to and from Value");
    static constexpr bool IsInline =
        std::same_as<T, Vec2> || std::same_as<T, Vec3> || std::same_as<T, Quat> || std::same_as<T, Color>;

    static Value To(const T& value) {
        if constexpr (IsInline)
            return value;
        else if constexpr (std::is_abstract_v<T>)
            return dynamic_cast<const Object*>(&value);
        else
            return Detail::Boxed(std::make_shared<T>(value));
    }

    static bool From(const Value& value, T& result) {
        if constexpr (IsInline) {
            if (const T* same = value.If<T>())
                return Detail::Fill(result, *same);
        } else if (const Value::Box* box = Detail::ToBox(value, TypeOf<T>())) {
            return Detail::Fill(result, *static_cast<const T*>(box->Instance.get()));
        }
        if constexpr (std::same_as<T, Color>) {
            if (const auto* text = value.If<std::string>()) {
                const std::optional<Color> color = Color::Parse(*text);
                return color && Detail::Fill(result, *color);
            }
        } else if constexpr (std::same_as<T, Quat>) {
            if (Vec3 angles; value.AsList() && value.AsList()->size() == 3 && TryValueAs(value, angles))
                return Detail::Fill(result, FromEuler(angles));
        } else if constexpr (std::same_as<T, Vec2>) {
            if (const Vec3* wider = value.If<Vec3>())
                return Detail::Fill(result, Vec2(*wider));
        }
        return Detail::ToRecord(value, TypeOf<T>(), &result);
    }
};

template <>
struct Convert<Value> {
    static Value To(const Value& value) { return value; }
    static bool From(const Value& value, Value& result) { return Detail::Fill(result, value); }
};

template <>
struct Convert<bool> {
    static Value To(bool value) { return value; }
    static bool From(const Value& value, bool& result) {
        return value.If<bool>() && Detail::Fill(result, *value.If<bool>());
    }
};

template <std::integral T>
struct Convert<T> {
    static Value To(T value) { return value; }
    static bool From(const Value& value, T& result) {
        std::int64_t number = 0;
        if (!Detail::ToInteger(value, sizeof(T) == 8, number))
            return false;
        result = static_cast<T>(number);
        return static_cast<std::int64_t>(result) == number && (std::is_signed_v<T> || number >= 0);
    }
};

template <std::floating_point T>
struct Convert<T> {
    static Value To(T value) { return value; }
    static bool From(const Value& value, T& result) {
        double number = 0;
        return Detail::ToNumber(value, number) && Detail::Fill(result, static_cast<T>(number));
    }
};

template <class T>
    requires std::is_enum_v<T>
struct Convert<T> {
    static Value To(T value) { return value; }
    static bool From(const Value& value, T& result) {
        if (const auto* name = value.If<std::string>()) {
            const FieldInfo* constant = TypeOf<T>().FindField(*name);
            return constant && From(constant->Get(nullptr), result);
        }
        std::underlying_type_t<T> number{};
        return TryValueAs(value, number) && Detail::Fill(result, static_cast<T>(number));
    }
};

/// A view looks into the value, and must not outlive it.
template <class T>
    requires std::same_as<T, std::string> || std::same_as<T, std::string_view>
struct Convert<T> {
    static Value To(std::string_view value) { return value; }
    static bool From(const Value& value, T& result) {
        const auto* text = value.If<std::string>();
        result = text ? std::string_view(*text) : std::string_view();
        return text || value.IsNone();
    }
};

template <>
struct Convert<const Type*> {
    static Value To(const Type* type) { return type ? Value(*type) : Value(); }
    static bool From(const Value& value, const Type*& result) {
        result = value.If<std::string>() ? Type::FindByName(*value.If<std::string>()) : value.AsType();
        return result || value.IsNone();
    }
};

/// A pointer to something that is neither an object nor boxed is handed over as a boxed copy.
template <class T>
struct Convert<T*> {
    using Plain = std::remove_const_t<T>;

    static Value To(const T* pointer) {
        if constexpr (std::derived_from<Plain, Object>) {
            return pointer;
        } else {
            if constexpr (std::is_polymorphic_v<Plain>)
                if (const auto* object = dynamic_cast<const Object*>(pointer))
                    return object;
            if constexpr (std::is_copy_constructible_v<Plain>)
                if (pointer)
                    return ToValue(*pointer);
            return {};
        }
    }

    static bool From(const Value& value, T*& result) {
        result = nullptr;
        if constexpr (std::derived_from<Plain, Object>) {
            result = static_cast<T*>(Detail::ToObject(value, TypeOf<Plain>()));
        } else if (const Value::Box* box = Detail::ToBox(value, TypeOf<Plain>())) {
            result = static_cast<T*>(box->Instance.get());
        } else if constexpr (std::is_polymorphic_v<Plain>) {
            result = dynamic_cast<T*>(Detail::ToObject(value, TypeOf<Plain>()));
        }
        return result || value.IsNone();
    }
};

template <class T>
struct Convert<LifeHandle<T>> {
    static Value To(const LifeHandle<T>& handle) { return handle.Get(); }
    static bool From(const Value& value, LifeHandle<T>& result) {
        T* object = nullptr;
        const bool fits = Convert<T*>::From(value, object);
        result = object;
        return fits;
    }
};

template <class T>
struct Convert<Handle<T>> {
    static Value To(const Handle<T>& handle) { return handle; }
    static bool From(const Value& value, Handle<T>& result) {
        T* object = nullptr;
        return TryValueAs(value, object) && Detail::Fill(result, object);
    }
};

template <class T>
struct Convert<std::shared_ptr<T>> {
    static Value To(const std::shared_ptr<T>& shared) {
        if constexpr (std::derived_from<T, Foreign>) {
            return shared;
        } else if constexpr (std::derived_from<T, Object>) {
            return shared.get();
        } else {
            if constexpr (std::is_polymorphic_v<T>)
                if (const auto* object = dynamic_cast<const Object*>(shared.get()))
                    return object;
            return shared ? Detail::Boxed(shared) : Value();
        }
    }

    static bool From(const Value& value, std::shared_ptr<T>& result) {
        result = nullptr;
        if constexpr (std::derived_from<T, Foreign>) {
            if (const auto* foreign = value.If<std::shared_ptr<Foreign>>())
                result = std::dynamic_pointer_cast<T>(*foreign);
        } else if (const Value::Box* box = Detail::ToBox(value, TypeOf<T>())) {
            result = std::static_pointer_cast<T>(box->Instance);
        } else if (const auto* reference = value.If<Value::ObjectRef>()) {
            result = std::dynamic_pointer_cast<T>(reference->Keep);
        }
        return result || value.IsNone();
    }
};

template <class T>
struct Convert<std::optional<T>> {
    static Value To(const std::optional<T>& value) { return value ? ToValue(*value) : Value(); }
    static bool From(const Value& value, std::optional<T>& result) {
        result.reset();
        return value.IsNone() || TryValueAs(value, result.emplace());
    }
};

template <class T, std::size_t Extent>
struct Convert<std::span<T, Extent>> {
    static Value To(std::span<T, Extent> items) {
        ValueList list;
        list.reserve(items.size());
        for (const auto& item : items)
            list.push_back(ToValue(item));
        return Value(std::move(list));
    }
};

template <class T>
struct Convert<std::vector<T>> {
    static Value To(const std::vector<T>& items) {
        ValueList list;
        list.reserve(items.size());
        for (const T& item : items)
            list.push_back(ToValue(item));
        return Value(std::move(list));
    }

    static bool From(const Value& value, std::vector<T>& result) {
        ValueList storage;
        const ValueList* list = Detail::ToList(value, storage);
        if (!list)
            return false;
        result.clear();
        for (const Value& item : *list) {
            T converted{};
            if (!TryValueAs(item, converted))
                return false;
            result.push_back(std::move(converted));
        }
        return true;
    }
};

template <>
struct Convert<ValueMap> {
    static Value To(const ValueMap& map) { return Value(map); }
    static bool From(const Value& value, ValueMap& result) {
        const ValueMap* map = Detail::ToMap(value, result);
        return map && Detail::Fill(result, *map);
    }
};

template <Detail::MapLike T>
struct Convert<T> {
    static Value To(const T& entries) {
        ValueMap map;
        for (const auto& [key, value] : entries)
            map.emplace_back(ToValue(key), ToValue(value));
        return Value(std::move(map));
    }

    static bool From(const Value& value, T& result) {
        ValueMap storage;
        const ValueMap* map = Detail::ToMap(value, storage);
        if (!map)
            return false;
        result.clear();
        for (const auto& [name, item] : *map)
            if (typename T::key_type key{}; !TryValueAs(name, key) || !TryValueAs(item, result[key]))
                return false;
        return true;
    }
};

template <class R, class... Args>
struct Convert<Callback<R(Args...)>> {
    using Wrapper = Detail::ForeignCallback<R, Args...>;

    static Value To(const Callback<R(Args...)>& callback) {
        return callback ? Value(std::make_shared<Wrapper>(callback)) : Value();
    }

    static bool From(const Value& value, Callback<R(Args...)>& result) {
        result = nullptr;
        const auto* foreign = value.If<std::shared_ptr<Foreign>>();
        if (!foreign || !(*foreign)->IsFunction())
            return value.IsNone();
        if (const auto* own = dynamic_cast<const Wrapper*>(foreign->get()))
            return Detail::Fill(result, own->Function);
        result = Callback<R(Args...)>::Identified((*foreign)->Identity(), [function = *foreign](Args... args) {
            const std::array<Value, sizeof...(Args)> arguments{ToValue(args)...};
            [[maybe_unused]] const Value answer = function->Invoke(arguments);
            if constexpr (!std::is_void_v<R>)
                return ValueAs<R>(answer);
        });
        return true;
    }
};

} // namespace Engine
