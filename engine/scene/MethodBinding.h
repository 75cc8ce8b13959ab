#pragma once

#include "engine/core/Convert.h"
#include "engine/scene/Component.h"

namespace Engine {

/// A described method of a component, bound to an event by a template:
///
///     "OnClick": [ { "target": {"ref": ""}, "method": "OnClickEvent", "argument": {"ref": "Ok"} } ]
///
/// The first component of the target that has the method is taken; when none has it the template is refused.
struct MethodBinding {
    /// Calls the method, unless its component is gone: with the bound argument when there is one, else with
    /// `eventArgument` when the method takes that, else with nothing.
    void Invoke(const Value& eventArgument = {}) const;
    void Relink(const Relinker& copies);

    Handle<Component> Target;
    const MethodInfo* Method = nullptr;
    Value Argument;
};

template <>
struct Convert<MethodBinding> {
    static Value To(const MethodBinding& binding);
    static bool From(const Value& value, MethodBinding& result);
};

} // namespace Engine
