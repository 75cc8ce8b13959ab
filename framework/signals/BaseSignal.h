#pragma once

#include "engine/core/Event.h"
#include "framework/signals/Payload.h"

namespace LumoFramework {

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
