#pragma once

#include "engine/core/Event.h"
#include "framework/signals/Payload.h"

namespace LumoFramework {

namespace Detail {

/// Calls the listeners and drops them, with those that were added meanwhile. A dispatch that one of them causes doesn't
/// call them again. An exception keeps them all for the next dispatch.
template <class... Args>
void CallOnce(Engine::Event<Args...>& listeners, std::type_identity_t<Args>... args) {
    Engine::Event<Args...> called = std::exchange(listeners, {});
    try {
        called(args...);
    } catch (...) {
        listeners = std::move(called);
        throw;
    }
    listeners.Clear();
}

} // namespace Detail

/// The untyped side of every signal, through which the command mapper hears it. Game code uses `Signal`.
class BaseSignal : public Engine::Object {
public:
    using BaseHandler = Engine::Callback<void(BaseSignal& signal, const Payload& args)>;

    static void Describe(Engine::TypeBuilder<BaseSignal>& type);

    /// Calls only the untyped listeners.
    void Dispatch(const Payload& args);
    /// An equal callback is kept only once.
    void AddListener(const BaseHandler& callback);
    void AddOnce(const BaseHandler& callback);
    void RemoveListener(const BaseHandler& callback) { BaseListener.Remove(callback); }
    /// The classes of the arguments, in order.
    virtual std::vector<const Engine::Type*> GetTypes() const { return {}; }

    Engine::Event<BaseSignal&, const Payload&> BaseListener;
    Engine::Event<BaseSignal&, const Payload&> OnceBaseListener;
};

} // namespace LumoFramework
