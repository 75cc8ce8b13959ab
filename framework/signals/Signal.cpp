/*
 * Describes the typed members of the signals with no argument and with one string, so that scripts
 * can listen and dispatch with plain arguments.
 */
#include "framework/signals/Signal.h"

#include "engine/core/Describe.h"

namespace LumoFramework {

namespace {

template <class S>
void DescribeTypedSide(Engine::TypeBuilder<S>& type) {
    type.template Base<BaseSignal>()
        .Method("AddListener", &S::AddListener)
        .Method("AddOnce", &S::AddOnce)
        .Method("RemoveListener", &S::RemoveListener)
        .Method("Dispatch", &S::Dispatch)
        .Property("Listener", [](const S& self) { return self.Listener.Listeners(); })
        .Property("OnceListener", [](const S& self) { return self.OnceListener.Listeners(); });
}

} // namespace

// Replaces the generic `Describe`, which registers only the base; another signature that scripts
// should reach needs its own specialisation, declared in the header too.
template <>
void Signal<>::Describe(Engine::TypeBuilder<Signal<>>& type) {
    DescribeTypedSide(type.Name("LumoFramework.Signal"));
}

template <>
void Signal<std::string>::Describe(Engine::TypeBuilder<Signal<std::string>>& type) {
    DescribeTypedSide(type.Name("LumoFramework.Signal_string"));
}

} // namespace LumoFramework
