#pragma once

#include "framework/commands/EventMapping.h"
#include "framework/commands/ITriggerable.h"
#include "framework/commands/Mapper.h"

namespace LumoFramework {

/// Named events with at most one data value. The one that everybody shares is the channel's `GetEventDispatcher()`:
///
///     dispatcher.AddListener("MoneyChange", {this, &Purse::OnMoneyChange}); // takes `IEvent&`, or nothing
///     dispatcher.Dispatch("MoneyChange", 25);
class EventDispatcher : public Mapper, public ITriggerable {
public:
    static void Describe(Engine::TypeBuilder<EventDispatcher>& type);

    using Mapper::GetMapping;
    using Mapper::Map;
    EventMapping& Map(const Engine::Value& key) override { return GetRawMapping().Map(key); }
    EventMapping* GetMapping(const Engine::Value& key) const override {
        return static_cast<EventMapping*>(Mapper::GetMapping(key));
    }
    EventMapping& GetRawMapping() override { return NewMapping<EventMapping>(); }
    /// Throws `BadCast` for a binding that is no `EventMapping`.
    void ResolveMapping(Mapping& mapping, const Engine::Value& key) override;

    /// A callback that is added twice is called twice; a running dispatch doesn't call it yet.
    void AddListener(const Engine::Value& evt, const EventCallback& callback) { Add(evt, EventListener(callback)); }
    void AddListener(const Engine::Value& evt, const EmptyCallback& callback) { Add(evt, EventListener(callback)); }
    /// Removes the first equal callback; a running dispatch no longer calls it.
    void RemoveListener(const Engine::Value& evt, const EventCallback& callback) {
        Remove(evt, EventListener(callback));
    }
    void RemoveListener(const Engine::Value& evt, const EmptyCallback& callback) {
        Remove(evt, EventListener(callback));
    }
    bool HasListener(const Engine::Value& evt, const EventCallback& callback) const {
        return Find(evt, EventListener(callback));
    }
    bool HasListener(const Engine::Value& evt, const EmptyCallback& callback) const {
        return Find(evt, EventListener(callback));
    }
    void UpdateListener(bool toAdd, const Engine::Value& evt, const EventCallback& callback) {
        toAdd ? AddListener(evt, callback) : RemoveListener(evt, callback);
    }
    void UpdateListener(bool toAdd, const Engine::Value& evt, const EmptyCallback& callback) {
        toAdd ? AddListener(evt, callback) : RemoveListener(evt, callback);
    }

    /// Tells the triggerables (and so the mapped commands), then the callbacks. When the name or the data is an event
    /// already, that one is sent, under its own name.
    void Dispatch(const Engine::Value& eventType, const Engine::Value& data = {});
    /// For a name that is a text: allocates nothing once warm.
    template <std::convertible_to<std::string_view> Name>
    void Dispatch(const Name& name, const Engine::Value& data = {}) {
        DispatchNamed(name, data);
    }
    /// Empties and recycles an event that nobody retains.
    void ReleaseEvent(IEvent& evt);

    /// The target must be removed before it goes, unless it is an `Engine::Object`.
    void AddTriggerable(ITriggerable& target);
    /// While the triggerables are being told, takes effect when that is over.
    void RemoveTriggerable(ITriggerable& target);
    int Triggerables() const { return static_cast<int>(m_TriggerClients.size()); }
    using ITriggerable::Trigger;
    /// Dispatches again an event that another dispatcher made.
    bool Trigger(const Engine::Value& key, const Engine::Value& data) override;

private:
    void DispatchNamed(std::string_view name, const Engine::Value& data);
    /// `isMade`: this dispatch has made the event, and gives it back.
    void Send(IEvent& evt, bool isMade);
    struct TriggerClient {
        ITriggerable* Target;
        /// Set when the target is an object.
        Engine::Handle<Engine::Object> Owner;
        bool IsRemoved = false;

        bool IsGone() const { return Owner.WasSet() && !Owner; }
    };

    void Add(const Engine::Value& evt, const EventListener& listener);
    void Remove(const Engine::Value& evt, const EventListener& listener);
    const Engine::Value* Find(const Engine::Value& evt, const EventListener& listener) const;
    bool TriggerClients(IEvent& evt);
    void ApplyRemovals();
    void CallListeners(IEvent& evt);
    static void InvokeEventCallback(IEvent& evt, const EventCallback& callback);

    std::vector<TriggerClient> m_TriggerClients;
    /// How many dispatches, one inside the other, are telling the triggerables.
    int m_TriggerDepth = 0;
    /// A stack of the callback lists of the running dispatches, each as it was when its turn came.
    Engine::ValueList m_Calling;
};

} // namespace LumoFramework
