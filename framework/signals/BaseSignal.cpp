/*
 * Keeps and calls the untyped listeners of a signal, lasting ones before one-shot ones, and
 * registers these members with the engine's type description.
 */
#include "framework/signals/BaseSignal.h"

#include "engine/core/Describe.h"

namespace LumoFramework {

void BaseSignal::Describe(Engine::TypeBuilder<BaseSignal>& type) {
    type.Method("Dispatch", &BaseSignal::Dispatch)
        .Method("AddListener", &BaseSignal::AddListener)
        .Method("AddOnce", &BaseSignal::AddOnce)
        .Method("RemoveListener", &BaseSignal::RemoveListener)
        .Method("GetTypes", &BaseSignal::GetTypes)
        .Property("BaseListener", [](const BaseSignal& self) { return self.BaseListener.Listeners(); })
        .Property("OnceBaseListener", [](const BaseSignal& self) { return self.OnceBaseListener.Listeners(); });
}

void BaseSignal::Dispatch(const Payload& args) {
    BaseListener(*this, args);
    // Not reached when a lasting listener throws, so the one-shot listeners then wait for the next
    // dispatch.
    Detail::CallOnce(OnceBaseListener, *this, args);
}

void BaseSignal::AddListener(const BaseHandler& callback) {
    if (!BaseListener.Contains(callback))
        BaseListener.Add(callback);
}

// Looks only at the one-shot list: a callback that is in both lists runs twice in the next
// dispatch.
void BaseSignal::AddOnce(const BaseHandler& callback) {
    if (!OnceBaseListener.Contains(callback))
        OnceBaseListener.Add(callback);
}

} // namespace LumoFramework
