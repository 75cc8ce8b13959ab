#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Convert.h"
#include "framework/core/IReference.h"

namespace LumoFramework {

class EventDispatcher;

/// One posting of a named event. It is emptied and recycled when its dispatch ends: copy what you need later, or hold
/// it from `Retain` to `Release`.
class TmEvent : public Engine::Object, public IReference {
public:
    static void Describe(Engine::TypeBuilder<TmEvent>& type);

    TmEvent() = default;
    TmEvent(Engine::Value eventType, EventDispatcher* dispatcher, Engine::Value eventData);

    /// The data as a `T`. A listener that asks for the wrong type is logged, and keeps no other from hearing.
    template <class T>
    T DataAs() const {
        return Engine::ValueAs<T>(data);
    }

    bool retain() const { return retainCount > 0; }
    void Retain() { ++retainCount; }
    /// With the last hold it goes back to its dispatcher.
    void Release();
    void Clear() override;
    /// Empties the three fields.
    void Restore();

    /// Sets `type` in the room of the name that it had before.
    void SetName(std::string_view name);

    /// The event's name.
    Engine::Value type;
    /// The dispatcher that made it.
    Engine::Handle<EventDispatcher> target;
    Engine::Value data;
    int retainCount = 0;

private:
    std::string m_NameRoom;
};

using IEvent = TmEvent;
using EventCallback = Engine::Callback<void(IEvent& payload)>;
using EmptyCallback = Engine::Action;

} // namespace LumoFramework
