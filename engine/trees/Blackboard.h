#pragma once

#include "engine/scene/Transform.h"

namespace Engine {

/// The name of a blackboard variable, turned into a number. Making one looks the text up, so code that runs in every
/// step keeps it: `static const BlackboardKey Target("Target");`
class BlackboardKey {
public:
    BlackboardKey() = default;
    BlackboardKey(std::string_view name);
    BlackboardKey(const char* name) : BlackboardKey(std::string_view(name)) {}

    std::string Name() const;
    explicit operator bool() const { return m_Id != 0; }
    friend bool operator==(BlackboardKey, BlackboardKey) = default;

private:
    std::uint32_t m_Id = 0;
};

/// Named values that the tasks of an object's tree and the game share. A variable is an `int`, `float`, `bool`,
/// `std::string`, `Vec3`, `glm::ivec2` (a cell), `Transform*` (none once destroyed or back in its pool) or an
/// enumeration.
class Blackboard : public Component {
public:
    struct Variable {
        BlackboardKey Key;
        /// Null unless it is of an enumeration, whose number is then its content.
        const Type* Enumeration = nullptr;
        std::variant<int, float, bool, std::string, Vec3, glm::ivec2, LifeHandle<Transform>> Content;
    };

    /// The empty value when the variable is missing or of another type.
    template <class T>
    T Get(BlackboardKey key) const {
        const Variable* variable = Find(key);
        const auto* content = variable && variable->Enumeration == EnumerationOf<T>()
                                  ? std::get_if<Stored<T>>(&variable->Content)
                                  : nullptr;
        if constexpr (std::same_as<T, Transform*>)
            return content ? content->Get() : nullptr;
        else
            return content ? static_cast<T>(*content) : T{};
    }

    /// `Get` of a text without the copy. Valid until a variable is set.
    std::string_view GetText(BlackboardKey key) const {
        const Variable* variable = Find(key);
        const auto* text = variable ? std::get_if<std::string>(&variable->Content) : nullptr;
        return text ? std::string_view(*text) : std::string_view();
    }

    /// Creates the variable when it is missing, and gives it this type when it had another.
    template <class T>
    void Set(BlackboardKey key, const T& value) {
        Variable& variable = Obtain(key);
        variable.Enumeration = EnumerationOf<T>();
        variable.Content = static_cast<Stored<T>>(value);
    }

    /// Makes the variable, or empties it.
    template <class T>
    void Add(BlackboardKey key) {
        Set(key, T{});
    }

    bool Has(BlackboardKey key) const { return Find(key) != nullptr; }
    /// Takes those that it doesn't have yet.
    void Merge(std::span<const Variable> variables);

private:
    template <class T>
    using Stored = std::conditional_t<std::is_enum_v<T>, int,
                                      std::conditional_t<std::same_as<T, Transform*>, LifeHandle<Transform>, T>>;

    template <class T>
    static const Type* EnumerationOf() {
        if constexpr (std::is_enum_v<T>)
            return &TypeOf<T>();
        return nullptr;
    }

    /// A board holds a handful of variables, so walking them beats hashing.
    const Variable* Find(BlackboardKey key) const {
        for (const Variable& variable : m_Variables)
            if (variable.Key == key)
                return &variable;
        return nullptr;
    }
    Variable& Obtain(BlackboardKey key);

    std::vector<Variable> m_Variables;
};

} // namespace Engine
