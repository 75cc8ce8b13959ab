/*
 * Fills, reads, compares and hashes a variant that holds nothing, a plain value or a reference to
 * shared content. The constructors and TakeText set it, the As methods answer null unless it holds
 * their alternative, and Class, Self, ToString and Hash go through the alternatives with
 * std::visit. Hash and operator== must change together, since equal values need equal hashes.
 */
#include "engine/core/Value.h"

#include "engine/core/Type.h"

#include <fmt/core.h>

namespace Engine {

namespace {

// Merges lambdas into one overload set. A lambda for the exact type wins over a generic one, which
// so catches what the others leave.
template <class... Cases>
struct Visitor : Cases... {
    using Cases::operator()...;
};
template <class... Cases>
Visitor(Cases...) -> Visitor<Cases...>;

template <class T>
concept Geometric = std::same_as<T, Vec2> || std::same_as<T, Vec3> || std::same_as<T, Quat> || std::same_as<T, Color>;

template <class T>
T* Pointee(const std::shared_ptr<T>* shared) {
    return shared ? shared->get() : nullptr;
}

} // namespace

ValueList Foreign::Items() const {
    return {};
}

ValueMap Foreign::Entries() const {
    return {};
}

Value::Value(const Object* object) {
    // A null object leaves the variant at std::monostate, so it reads as none.
    if (auto* target = const_cast<Object*>(object))
        m_Data = ObjectRef{target, target->KeepAlive()};
}

Value::Value(ValueList list) : m_Data(std::make_shared<const ValueList>(std::move(list))) {}

Value::Value(ValueMap map) : m_Data(std::make_shared<const ValueMap>(std::move(map))) {}

std::string Value::TakeText() {
    auto* held = std::get_if<std::string>(&m_Data);
    std::string text = held ? std::move(*held) : std::string();
    // Content of another kind is dropped here as well, not only a text.
    m_Data = {};
    return text;
}

bool Value::IsNone() const {
    // An object that is gone stays an ObjectRef in the variant, so both forms of none are checked;
    // operator== still tells them apart.
    const auto* reference = If<ObjectRef>();
    return reference ? !reference->Target : If<std::monostate>() != nullptr;
}

Object* Value::AsObject() const {
    const auto* reference = If<ObjectRef>();
    return reference ? reference->Target.Get() : nullptr;
}

const Type* Value::AsType() const {
    const auto* type = If<const Type*>();
    return type ? *type : nullptr;
}

const ValueList* Value::AsList() const {
    return Pointee(If<std::shared_ptr<const ValueList>>());
}

const ValueMap* Value::AsMap() const {
    return Pointee(If<std::shared_ptr<const ValueMap>>());
}

Foreign* Value::AsForeign() const {
    return Pointee(If<std::shared_ptr<Foreign>>());
}

const Type* Value::Class() const {
    return std::visit(Visitor{[](const ObjectRef& ref) { return ref.Target ? &ref.Target->GetType() : nullptr; },
                              [](const Box& box) { return box.Class; },
                              []<Geometric T>(const T&) { return &TypeOf<T>(); },
                              [](const auto&) -> const Type* { return nullptr; }},
                      m_Data);
}

// A vector, rotation or colour lies inside this Value, so a write through the pointer changes this
// copy alone. The instance of a box is shared, so a write to it shows in the copies too.
void* Value::Self() {
    return std::visit(Visitor{[](ObjectRef& reference) -> void* { return reference.Target.Get(); },
                              [](Box& box) { return box.Instance.get(); },
                              []<Geometric T>(T& content) -> void* { return &content; },
                              [](auto&) -> void* { return nullptr; }},
                      m_Data);
}

std::string Value::ToString() const {
    using Text = std::string;
    return std::visit(
        Visitor{[](std::monostate) { return Text("none"); }, [](const Text& text) { return text; },
                [](Vec2 v) { return fmt::format("({0}, {1})", v.x, v.y); },
                [](Vec3 v) { return fmt::format("({0}, {1}, {2})", v.x, v.y, v.z); },
                [](Quat q) { return fmt::format("({0}, {1}, {2}, {3})", q.x, q.y, q.z, q.w); },
                [](Color c) { return fmt::format("({0}, {1}, {2}, {3})", c.r, c.g, c.b, c.a); },
                [](const ObjectRef& ref) { return ref.Target ? ref.Target->ToString() : Text("none"); },
                [](const Type* type) { return type->FullName(); },
                [](const std::shared_ptr<const ValueList>& list) { return fmt::format("a list of {0}", list->size()); },
                [](const std::shared_ptr<const ValueMap>& map) { return fmt::format("a map of {0}", map->size()); },
                [](const std::shared_ptr<Foreign>& foreign) {
                    return Text(foreign->IsFunction() ? "a function" : "a table");
                },
                [](const Box& box) { return box.Class->FullName(); },
                [](auto number) { return fmt::format("{0}", number); }},
        m_Data);
}

// Whole numbers hash as doubles because operator== takes 2 and 2.0 as equal. Alternatives without
// a case of their own, such as flags, vectors and lists, hash to their index: coarse, but equal
// values still agree.
std::size_t Value::Hash() const {
    using Address = std::hash<const void*>;
    return std::visit(Visitor{[](std::int64_t number) { return std::hash<double>{}(static_cast<double>(number)); },
                              [](double number) { return std::hash<double>{}(number); },
                              [](const std::string& text) { return std::hash<std::string>{}(text); },
                              [](const ObjectRef& reference) -> std::size_t { return reference.Target.Id(); },
                              [](const Type* type) { return Address{}(type); },
                              [](const std::shared_ptr<Foreign>& foreign) { return Address{}(foreign->Identity()); },
                              [this](const auto&) { return m_Data.index(); }},
                      m_Data);
}

bool operator==(const Value& a, const Value& b) {
    // Two Foreign objects may stand for one function, so comparing the shared pointers would not
    // do.
    if (a.AsForeign() && b.AsForeign())
        return a.AsForeign()->Identity() == b.AsForeign()->Identity();
    if (a.If<std::int64_t>() && b.If<double>())
        return static_cast<double>(*a.If<std::int64_t>()) == *b.If<double>();
    if (a.If<double>() && b.If<std::int64_t>())
        return b == a;
    // Different alternatives are unequal here, so true is not 1. Two lists with the same items are
    // equal only if they share one ValueList.
    return a.m_Data == b.m_Data;
}

// Searches from the front, so the first of duplicate keys wins. The answer points into the map and
// must not be used once the map has changed or gone.
const Value* FindEntry(const ValueMap& map, std::string_view key) {
    for (const auto& [name, value] : map)
        if (const auto* text = name.If<std::string>(); text && *text == key)
            return &value;
    return nullptr;
}

} // namespace Engine
