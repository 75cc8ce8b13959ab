#pragma once

#include "engine/core/Event.h"
#include "engine/scene/MethodBinding.h"

namespace Engine {

/// An event of a control: the methods that a template has bound to it run first, then the listeners that code and
/// scripts have added. `Clear` leaves the bindings.
template <class... Args>
class ControlEvent : public Event<Args...> {
public:
    void operator()(Args... args) const {
        for (std::size_t i = 0; i < Bindings.size(); ++i)
            Bindings[i].Invoke(ToValue(args)...);
        Event<Args...>::operator()(args...);
    }

    std::vector<MethodBinding> Bindings;
};

/// Describes the event as the field `name`, which takes a template's bindings, and as the methods
/// "Add<kind>Listener", "Remove<kind>Listener" and "RemoveAll<kind>Listeners" for scripts.
template <class T, class E>
void DescribeEvent(TypeBuilder<T>& type, std::string name, E T::* event, const std::string& kind = "") {
    using Listener = typename E::Listener;
    type.Field(std::move(name), [event](T& self) -> auto& { return (self.*event).Bindings; })
        .Method("Add" + kind + "Listener",
                [event](T& self, Listener listener) { (self.*event).Add(std::move(listener)); })
        .Method("Remove" + kind + "Listener", [event](T& self, Listener listener) { (self.*event).Remove(listener); })
        .Method("RemoveAll" + kind + "Listeners", [event](T& self) { (self.*event).Clear(); });
}

} // namespace Engine
