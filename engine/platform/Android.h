#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <variant>
#include <vector>

/// The bridge to Android classes, which are found and called by name. Here they are tables of methods: those of the
/// stand-ins for the attribution and ad SDKs, and whatever else is defined.
namespace Engine::Android {

/// What the engine tells SDKs about itself.
inline constexpr char EngineVersion[] = "1.0.0";

/// An unknown class or method, a value of another type, or what a method has raised. Never tells an argument.
struct Error : std::runtime_error {
    using runtime_error::runtime_error;
};

class Instance;
using InstancePtr = std::shared_ptr<const Instance>;

/// An argument or a result; null unless given.
class Datum {
    using Content = std::variant<std::monostate, bool, std::int32_t, std::int64_t, std::string,
                                 std::vector<std::string>, InstancePtr>;

public:
    Datum() = default;
    template <std::convertible_to<Content> T>
    Datum(T content) : m_Content(std::move(content)) {}
    Datum(const std::optional<std::string>& text) : m_Content(text ? Content(*text) : Content()) {}

    bool IsNull() const { return m_Content.index() == 0; }
    /// Null when it is something else.
    template <class T>
    const T* If() const {
        return std::get_if<T>(&m_Content);
    }
    /// Throws when it is something else; null passes as the empty text and as no object.
    template <class T>
    T As() const {
        if (const T* content = If<T>())
            return *content;
        if (!IsNull() || std::is_arithmetic_v<T>)
            throw Error("An Android value has another type than was expected");
        return {};
    }

    /// A text as it is, an object by its "toString".
    std::string ToString() const;
    /// As in source code: `"text"`, `null`, `5`, `5L`, `["a", "b"]`; an object as `<its text>`.
    std::string ToLiteral() const;

private:
    Content m_Content;
};

using Arguments = std::vector<Datum>;
using Method = std::function<Datum(const Arguments& arguments)>;
using MethodTable = std::map<std::string, Method, std::less<>>;

/// A method that does `work` with its arguments, and has no result.
Method Procedure(std::function<void(const Arguments&)> work);

/// An object, or a class with its static methods, or a proxy: an object of the game's that implements an Android
/// interface. It never changes, so any thread may call it.
class Instance {
public:
    Instance(std::string className, MethodTable methods)
        : m_ClassName(std::move(className)), m_Methods(std::move(methods)) {}

    const std::string& ClassName() const { return m_ClassName; }
    bool Has(std::string_view method) const { return m_Methods.contains(method); }

    Datum Invoke(std::string_view method, const Arguments& arguments) const;
    template <class... T>
    Datum Call(std::string_view method, T... arguments) const {
        return Invoke(method, {Datum(std::move(arguments))...});
    }

private:
    std::string m_ClassName;
    MethodTable m_Methods;
};

/// Null when there is no such class.
InstancePtr FindClass(std::string_view name);
/// Throws when there is none.
InstancePtr GetClass(std::string_view name);
/// Adds a class, or replaces the one of that name. Its method "<init>", if any, makes its objects.
void DefineClass(std::string name, MethodTable methods);

/// The activity that the engine runs in.
InstancePtr CurrentActivity();

} // namespace Engine::Android
