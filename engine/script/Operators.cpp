/*
 * Gives vectors, rotations and colours their arithmetic in scripts. Each binary operator is an
 * `Apply` with a list of operand pairs: it reads both operands, tries the pairs in order and
 * pushes the result of the first that fits, or throws an error that shows both values.
 */
#include "engine/script/Operators.h"

#include "engine/core/Convert.h"
#include "engine/script/Stack.h"

#include <fmt/core.h>

namespace Engine::Lua {

namespace {

/// Pushes `operation(a, b)` when the two operands are exactly an `A` and a `B`.
template <class A, class B, class Operation>
bool Try(lua_State* lua, const Value& left, const Value& right, Operation operation) {
    const auto take = []<class T>(const Value& value, T& result) {
        // Only a float goes through `TryValueAs`; an operand of another type has to be held as
        // exactly that type.
        if constexpr (std::same_as<T, float>)
            return TryValueAs(value, result);
        else
            return value.If<T>() && Detail::Fill(result, *value.If<T>());
    };
    A a{};
    B b{};
    // Nothing is pushed on a mismatch, so the next pair starts with the same stack.
    if (!take(left, a) || !take(right, b))
        return false;
    Push(lua, operation(a, b));
    return true;
}

template <class A, class B>
struct Operands {
    using Left = A;
    using Right = B;
};

template <char Sign, class Operation, class... Cases>
int Apply(lua_State* lua) {
    const Value left = Read(lua, 1);
    const Value right = Read(lua, 2);
    if (!(Try<typename Cases::Left, typename Cases::Right>(lua, left, right, Operation{}) || ...))
        throw ScriptError(fmt::format("can't compute {0} {1} {2}", left.ToString(), Sign, right.ToString()));
    return 1;
}

template <char Sign, class Operation>
constexpr lua_CFunction OnVectors = Guarded<Apply<Sign, Operation, Operands<Vec3, Vec3>, Operands<Vec2, Vec2>>>;

// The order of operands counts: `2 * v` fails as Vec3 and float and fits the next pair, whereas a
// Vec3 times a Quat has no pair and is an error.
constexpr lua_CFunction Multiply =
    Guarded<Apply<'*', std::multiplies<>, Operands<Vec3, float>, Operands<float, Vec3>, Operands<Vec2, float>,
                  Operands<float, Vec2>, Operands<Quat, Quat>, Operands<Quat, Vec3>, Operands<Color, Color>>>;

constexpr lua_CFunction Divide = Guarded<Apply<'/', std::divides<>, Operands<Vec3, float>, Operands<Vec2, float>>>;

int Negate(lua_State* lua) {
    // Lua passes the operand of a negation twice. The second one makes way for -1, so the result
    // is `v * -1`; a Quat or Color has no pair with a number and fails.
    lua_settop(lua, 1);
    lua_pushnumber(lua, -1);
    return Multiply(lua);
}

} // namespace

bool IsGeometric(const Type& type) {
    return type == TypeOf<Vec2>() || type == TypeOf<Vec3>() || type == TypeOf<Quat>() || type == TypeOf<Color>();
}

void AddOperators(lua_State* lua) {
    const luaL_Reg operators[] = {{"__add", OnVectors<'+', std::plus<>>},
                                  {"__sub", OnVectors<'-', std::minus<>>},
                                  {"__mul", Multiply},
                                  {"__div", Divide},
                                  {"__unm", Negate},
                                  {}};
    luaL_setfuncs(lua, operators, 0);
}

} // namespace Engine::Lua
