/*
 * Sends named events, first to triggerables and then to callbacks. Both forms of dispatch pass on
 * an event they are given, or else fill a pooled `TmEvent`, and hand it to `Send`, which retains
 * it for as long as it is under way. A triggerable that returns false ends the dispatch before the
 * callbacks. Listeners and triggerables may be added or removed, and further events dispatched,
 * from inside a dispatch: removals of triggerables are put off, and callbacks are called from a
 * copy of their list.
 */
#include "framework/commands/EventDispatcher.h"

#include "engine/core/Assert.h"
#include "engine/core/Describe.h"
#include "framework/core/RefPool.h"
#include "framework/util/LoggerHelper.h"
#include "framework/util/ScopeExit.h"

#include <algorithm>

namespace LumoFramework {

using namespace Engine;

namespace {

IEvent* EventIn(const Value& value) {
    return dynamic_cast<IEvent*>(value.AsObject());
}

} // namespace

void EventDispatcher::Describe(TypeBuilder<EventDispatcher>& type) {
    using Self = EventDispatcher;
    type.Base<Mapper>()
        .Method("Dispatch",
                [](Self& self, const Value& eventType, const Value& data) { self.Dispatch(eventType, data); })
        .Method("AddListener", [](Self& self, const Value& evt, EventCallback to) { self.AddListener(evt, to); })
        .Method("RemoveListener", [](Self& self, const Value& evt, EventCallback to) { self.RemoveListener(evt, to); })
        .Method("HasListener", [](Self& self, const Value& evt, EventCallback to) { return self.HasListener(evt, to); })
        .Method("UpdateListener",
                [](Self& self, bool toAdd, const Value& evt, EventCallback to) { self.UpdateListener(toAdd, evt, to); })
        .Method("AddTriggerable", &Self::AddTriggerable)
        .Method("RemoveTriggerable", &Self::RemoveTriggerable)
        .Method("Trigger", [](Self& self, const Value& key, const Value& data) { return self.Trigger(key, data); })
        .Method("ReleaseEvent", &Self::ReleaseEvent)
        .Property("Triggerables", &Self::Triggerables);
}

void EventDispatcher::ResolveMapping(Mapping& mapping, const Value& key) {
    if (!dynamic_cast<EventMapping*>(&mapping))
        throw BadCast("An event dispatcher takes only event mappings");
    Mapper::ResolveMapping(mapping, key);
}

void EventDispatcher::Add(const Value& evt, const EventListener& listener) {
    if (!listener.IsAlive())
        return;
    // Listeners of one event share a binding, which is created for the first of them.
    EventMapping* mapping = GetMapping(evt);
    (mapping ? *mapping : Map(evt)).To(std::make_shared<EventListener>(listener));
}

void EventDispatcher::Remove(const Value& evt, const EventListener& listener) {
    // An equal listener is enough to find the stored value, so a caller may pass a freshly built
    // callback. Without a match nothing happens.
    if (const Value* held = Find(evt, listener))
        RemoveValue(GetMapping(evt), *held);
}

const Value* EventDispatcher::Find(const Value& evt, const EventListener& listener) const {
    const EventMapping* mapping = GetMapping(evt);
    return mapping ? mapping->Find(listener) : nullptr;
}

void EventDispatcher::Dispatch(const Value& eventType, const Value& data) {
    // An event in the name comes before one in the data. Either is sent as it is, so its type and
    // target stay unchanged.
    if (IEvent* given = EventIn(eventType) ? EventIn(eventType) : EventIn(data))
        return Send(*given, /*isMade=*/false);
    const std::shared_ptr<TmEvent> made = RefPool::Acquire<TmEvent>();
    made->type = eventType;
    made->target = this;
    made->data = data;
    Send(*made, /*isMade=*/true);
}

void EventDispatcher::DispatchNamed(std::string_view name, const Value& data) {
    if (IEvent* given = EventIn(data))
        return Send(*given, /*isMade=*/false);
    const std::shared_ptr<TmEvent> made = RefPool::Acquire<TmEvent>();
    made->SetName(name);
    made->target = this;
    made->data = data;
    Send(*made, /*isMade=*/true);
}

void EventDispatcher::Send(IEvent& evt, bool isMade) {
    // While the count is above zero, `ReleaseEvent` returns at once, so a listener can't recycle
    // the event under the ones that follow.
    evt.Retain();
    const ScopeExit release([&] {
        // A given event just loses the count added above. The check on `retain()` keeps the count
        // from falling below zero when a listener has taken it down already.
        if (isMade)
            evt.Release();
        else if (evt.retain()) // only the dispatch that made an event gives it back
            --evt.retainCount;
    });

    if (TriggerClients(evt))
        CallListeners(evt);
}

bool EventDispatcher::TriggerClients(IEvent& evt) {
    ++m_TriggerDepth;
    const ScopeExit done([this] {
        // In a dispatch inside another, the depth falls from 2 to 1 and nothing is erased. The
        // outer one brings it to 0 and erases, so no loop has its indexes shifted.
        --m_TriggerDepth;
        ApplyRemovals();
    });
    // The count is fixed at the start, so a triggerable added meanwhile waits for the next
    // dispatch. Access is by index because such an addition may reallocate the vector.
    for (std::size_t i = 0, count = m_TriggerClients.size(); i < count; ++i)
        if (!m_TriggerClients[i].IsGone() && !m_TriggerClients[i].Target->Trigger(evt.type, &evt))
            return false;
    return true;
}

void EventDispatcher::CallListeners(IEvent& evt) {
    // Held, because a callback may unmap the event while its list is still being read.
    const auto mapping = std::static_pointer_cast<EventMapping>(HoldMapping(evt.type));
    if (!mapping)
        return;
    // Where this dispatch's part of the stack begins. If an outer one has copied 3 listeners, an
    // inner one with 2 uses places 3 and 4, and then cuts the stack back to 3.
    const std::size_t first = m_Calling.size();
    m_Calling.insert(m_Calling.end(), mapping->value().begin(), mapping->value().end());
    const std::size_t end = m_Calling.size();
    const ScopeExit done([&] {
        TARN_ASSERT(m_Calling.size() == end, evt.type); // each dispatch inside this one has taken its listeners off
        m_Calling.resize(first);
    });

    for (std::size_t i = first; i < m_Calling.size(); ++i) {
        const EventListener* listener = EventListener::In(m_Calling[i]);
        const ValueList& now = mapping->value();
        // Compares the copy with the current list. If A removes itself from A, B, C, the list is
        // B, C: B at place 1 now meets C, so the search has to confirm it, and B is still called.
        // A listener that was removed is found by neither test and is skipped.
        const bool isInPlace = i - first < now.size() && now[i - first].AsForeign() == listener; // spares the search
        if (!listener || !(isInPlace || mapping->Find(*listener)))
            continue;
        if (listener->WithEvent)
            InvokeEventCallback(evt, listener->WithEvent);
        else
            listener->WithoutEvent();
    }
}

void EventDispatcher::InvokeEventCallback(IEvent& evt, const EventCallback& callback) {
    try {
        callback(evt);
    } catch (const BadCast&) {
        // A method's name isn't known at run time; the event that it hears finds it as well.
        LoggerHelper::ErrorFormat(
            "An EventCallback is attempting an illegal cast. One possible reason is not typing the "
            "payload to IEvent in your callback. Another is illegal casting of the data.\n"
            "Target class: {0} method: its listener of {1}",
            Value(callback.Owner()).ToString(), evt.type.ToString());
    }
}

void EventDispatcher::ReleaseEvent(IEvent& evt) {
    if (evt.retain())
        return;
    // Emptied before it enters the pool, so that the next user doesn't meet old data.
    evt.Restore();
    RefPool::Release(&evt);
}

void EventDispatcher::AddTriggerable(ITriggerable& target) {
    // A client that is gone doesn't count, since a new target may have been created at the same
    // address.
    const auto isTarget = [&](const TriggerClient& client) { return client.Target == &target && !client.IsGone(); };
    // For a target that is no `Object` the cast gives null, so its end can't be noticed through
    // `Owner`.
    if (std::ranges::none_of(m_TriggerClients, isTarget))
        m_TriggerClients.push_back({&target, dynamic_cast<Object*>(&target)});
}

void EventDispatcher::RemoveTriggerable(ITriggerable& target) {
    for (TriggerClient& client : m_TriggerClients)
        client.IsRemoved |= client.Target == &target;
    ApplyRemovals();
}

void EventDispatcher::ApplyRemovals() {
    // While triggerables are being told, entries stay where they are; the outermost dispatch calls
    // this again at its end.
    if (m_TriggerDepth == 0)
        std::erase_if(m_TriggerClients,
                      [](const TriggerClient& client) { return client.IsRemoved || client.IsGone(); });
}

bool EventDispatcher::Trigger(const Value& key, const Value& data) {
    // The target check stops circles. If A and B are triggerables of each other, an event made by
    // A goes to B, comes back to A and is not sent again. Data that is no event is ignored.
    if (const IEvent* evt = EventIn(data); evt && evt->target.Get() != this)
        Dispatch(key, data);
    return true;
}

} // namespace LumoFramework
