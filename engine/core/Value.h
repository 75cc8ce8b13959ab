#pragma once

#include "engine/core/Math.h"
#include "engine/core/Object.h"

#include <span>
#include <stdexcept>
#include <string>
#include <variant>
#include <vector>

namespace Engine {

class Value;
using ValueList = std::vector<Value>;
/// Keys and values in order; keys are mostly texts.
using ValueMap = std::vector<std::pair<Value, Value>>;

/// A value was taken as something that it isn't.
struct BadCast : std::runtime_error {
    using runtime_error::runtime_error;
};

/// A function or table that lives elsewhere: in the script state, or in a `Callback` on its way to a script.
class Foreign {
public:
    virtual ~Foreign() = default;

    /// Equal for all references to one function or table.
    virtual const void* Identity() const = 0;
    virtual bool IsFunction() const = 0;
    /// Calls a function and answers its first result.
    virtual Value Invoke(std::span<const Value> arguments) const = 0;
    /// The array part of a table.
    virtual ValueList Items() const;
    /// All keys and values of a table.
    virtual ValueMap Entries() const;
};

/// Any value: what templates, scripts and untyped event data are made of. Copies share lists, maps and boxes.
/// `ToValue` and `ValueAs` (Convert.h) convert from and to everything else.
class Value {
public:
    /// An object by checked handle, kept alive when it is a shared one.
    struct ObjectRef {
        Handle<Object> Target;
        std::shared_ptr<Object> Keep;
        friend bool operator==(const ObjectRef& a, const ObjectRef& b) { return a.Target.Id() == b.Target.Id(); }
    };
    /// An instance of a class that isn't an `Object`: a record, a message, a `Rect`.
    struct Box {
        const Type* Class;
        std::shared_ptr<void> Instance;
        friend bool operator==(const Box&, const Box&) = default;
    };
    using Data = std::variant<std::monostate, bool, std::int64_t, double, std::string, Vec2, Vec3, Quat, Color,
                              ObjectRef, const Type*, std::shared_ptr<const ValueList>, std::shared_ptr<const ValueMap>,
                              std::shared_ptr<Foreign>, Box>;

    Value() = default;
    Value(std::nullptr_t) {}
    template <std::same_as<bool> T>
    Value(T flag) : m_Data(flag) {}
    template <class T>
        requires(std::integral<T> && !std::same_as<T, bool>) || std::is_enum_v<T>
    Value(T number) : m_Data(static_cast<std::int64_t>(number)) {}
    template <std::floating_point T>
    Value(T number) : m_Data(static_cast<double>(number)) {}
    Value(const char* text) : m_Data(std::string(text)) {}
    Value(std::string_view text) : m_Data(std::string(text)) {}
    Value(std::string text) : m_Data(std::move(text)) {}
    Value(Vec2 v) : m_Data(v) {}
    Value(Vec3 v) : m_Data(v) {}
    Value(Quat q) : m_Data(q) {}
    Value(Color color) : m_Data(color) {}
    Value(const Object* object);
    template <class T>
    Value(const Handle<T>& handle) : Value(handle.Get()) {}
    template <std::derived_from<Object> T>
    Value(const std::shared_ptr<T>& object) : Value(object.get()) {}
    Value(const Type& type) : m_Data(&type) {}
    /// Explicit, because braces round one list would otherwise copy it instead of making a list of it.
    explicit Value(ValueList list);
    explicit Value(ValueMap map);
    template <std::derived_from<Foreign> T>
    Value(std::shared_ptr<T> foreign) {
        if (foreign)
            m_Data = std::shared_ptr<Foreign>(std::move(foreign));
    }
    Value(Box box) : m_Data(std::move(box)) {}

    /// Nothing, or an object that is gone.
    bool IsNone() const;

    /// The content when it is exactly that alternative of `Data`, else null.
    template <class T>
    const T* If() const {
        return std::get_if<T>(&m_Data);
    }
    /// Leaves none, and answers the text that it held, if any, with its room.
    std::string TakeText();
    const Data& Content() const { return m_Data; }
    /// Null when the value is something else.
    Object* AsObject() const;
    const Type* AsType() const;
    const ValueList* AsList() const;
    const ValueMap* AsMap() const;
    Foreign* AsForeign() const;

    /// The class of an object, box, vector, rotation or colour; else null.
    const Type* Class() const;
    /// The `self` that the fields and methods of `Class()` take; null when there is none.
    void* Self();

    /// For logs and error texts.
    std::string ToString() const;
    std::size_t Hash() const;
    /// Numbers, texts and vectors by content, everything else by identity.
    friend bool operator==(const Value& a, const Value& b);

private:
    Data m_Data;
};

/// The value under a text key, or null.
const Value* FindEntry(const ValueMap& map, std::string_view key);

} // namespace Engine

template <>
struct std::hash<Engine::Value> {
    std::size_t operator()(const Engine::Value& value) const { return value.Hash(); }
};
