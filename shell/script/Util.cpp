/*
 * Converts loosely typed script values to numbers, and offers scripts time, random numbers,
 * logging, child lookup and garbage collection as static functions. Int, Long and Float share
 * ToNumber, which picks the conversion by the type that the value holds and leaves text to Parse.
 */
#include "shell/script/Util.h"

#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "framework/core/InjectorFactory.h"
#include "shell/script/LuaManager.h"

#include <cmath>

using Engine::Value;
using Engine::ValueAs;

namespace {

template <class Number>
Number Parse(const Value& value) {
    const std::optional<Number> number = Engine::ParsePaddedNumber<Number>(value.ToString());
    // Text that isn't a number of the wanted type throws instead of turning into 0.
    if (!number)
        Engine::ThrowBadCast(value, typeid(Number));
    return *number;
}

template <class Number>
Number ToNumber(const Value& value) {
    if (value.IsNone())
        return 0;
    if (const bool* flag = value.If<bool>())
        return *flag;
    if (value.If<std::string>())
        return Parse<Number>(value);
    // Only integral targets round here: 2.5 becomes 2 and 3.5 becomes 4. For Float the fraction
    // goes on unrounded.
    if (const double* fraction = value.If<double>(); fraction && std::integral<Number>)
        return ValueAs<Number>(std::nearbyint(*fraction));
    return ValueAs<Number>(value);
}

} // namespace

void Util::Describe(Engine::TypeBuilder<Util>& type) {
    type.Static("Int", &Int)
        .Static("Float", &Float)
        .Static("Long", &Long)
        .Static("Random", static_cast<int (*)(int, int)>(&Random))
        .Static("Random", static_cast<float (*)(float, float)>(&Random))
        .Static("Uid", &Uid)
        .Static("GetTime", &GetTime)
        .Static("Child", &Child)
        .Static("Peer", &Peer)
        .Static("ClearMemory", &ClearMemory)
        .Static("Log", [](const Value& str) { Log(str.ToString()); })
        .Static("LogWarning", [](const Value& str) { LogWarning(str.ToString()); })
        .Static("LogError", [](const Value& str) { LogError(str.ToString()); });
}

std::int32_t Util::Int(const Value& o) {
    return ToNumber<std::int32_t>(o);
}

std::int64_t Util::Long(const Value& o) {
    return ToNumber<std::int64_t>(o);
}

double Util::Float(const Value& o) {
    // The scaling is done in double: 0.125 gives 12.5, which rounds to 12 and comes back as 0.12.
    return std::nearbyint(static_cast<double>(ToNumber<float>(o)) * 100) / 100;
}

int Util::Random(int min, int max) {
    return Engine::Random::Range(min, max);
}

float Util::Random(float min, float max) {
    return Engine::Random::Range(min, max);
}

std::string Util::Uid(std::string_view uid) {
    // Without an underscore rfind gives npos, and npos + 1 wraps to 0, so the whole text is kept.
    // "a_b_12" gives "12", and "a_" gives empty text.
    return std::string(uid.substr(uid.rfind('_') + 1));
}

std::int64_t Util::GetTime() {
    return Engine::Time::UtcNow().count();
}

Engine::SceneObject* Util::Child(Engine::Transform& go, std::string_view subnode) {
    const Engine::Transform* child = go.Find(subnode);
    return child ? &child->GetObject() : nullptr;
}

Engine::SceneObject* Util::Peer(Engine::Transform& go, std::string_view subnode) {
    // An object at the top of the hierarchy has no parent to search, so the answer is null.
    return go.Parent() ? Child(*go.Parent(), subnode) : nullptr;
}

void Util::ClearMemory() {
    if (auto* scripts = LumoFramework::InjectorFactory::Find<LuaManager>())
        scripts->LuaGC();
}

void Util::Log(std::string_view str) {
    Engine::Log::Info(str);
}

void Util::LogWarning(std::string_view str) {
    Engine::Log::Warning(str);
}

void Util::LogError(std::string_view str) {
    Engine::Log::Error(str);
}
