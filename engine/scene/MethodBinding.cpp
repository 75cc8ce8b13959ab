/*
 * Ties an event to a component's method by name. `From` resolves the name once, when the value is
 * read, and `Invoke` then calls through the stored `MethodInfo`. `To` writes the same three
 * members back.
 */
#include "engine/scene/MethodBinding.h"

#include "engine/core/Describe.h"
#include "engine/scene/SceneObject.h"

#include <fmt/core.h>

namespace Engine {

// `Method` isn't checked, because `From` succeeds only with both target and method set.
void MethodBinding::Invoke(const Value& eventArgument) const {
    Object* target = Target.Get();
    if (!target)
        return;
    if (!Argument.If<std::monostate>())
        Method->Call(target, {&Argument, 1});
    else if (Value ignored; eventArgument.IsNone() || !Method->TryCall(target, {&eventArgument, 1}, ignored))
        Method->Call(target, {});
}

void MethodBinding::Relink(const Relinker& copies) {
    // Qualified, since the member function of the same name hides the free one.
    Engine::Relink(Target, copies);
    // Plain values such as numbers need no copy and stay as they are.
    if (Object* object = Argument.AsObject())
        Argument = copies.CopyOf(object);
}

Value Convert<MethodBinding>::To(const MethodBinding& binding) {
    return Value(ValueMap{{"target", binding.Target},
                          {"method", binding.Method ? binding.Method->Name : ""},
                          {"argument", binding.Argument}});
}

// Returns false only for a value that isn't a map; a map with faulty content throws.
bool Convert<MethodBinding>::From(const Value& value, MethodBinding& result) {
    ValueMap members;
    if (!TryValueAs(value, members))
        return false;
    const SceneObject* object = nullptr;
    std::string name;
    for (const auto& [key, member] : members) {
        if (key == Value("target"))
            object = ValueAs<SceneObject*>(member);
        else if (key == Value("method"))
            name = ValueAs<std::string>(member);
        else if (key == Value("argument"))
            result.Argument = member;
        else
            throw BadCast(fmt::format("a binding has no member \"{0}\"", key.ToString()));
    }
    // Checked after the loop, as the members may come in any order.
    if (!object)
        throw BadCast(fmt::format("the binding of \"{0}\" has no target", name));
    for (const auto& component : object->Components()) {
        // Written while still searching, so after a throw `result` holds a component without the
        // method.
        result.Target = component.get();
        if ((result.Method = component->GetType().FindMethod(name)))
            return true;
    }
    throw BadCast(fmt::format("no component of \"{0}\" has a method \"{1}\"", object->Path(), name));
}

} // namespace Engine
