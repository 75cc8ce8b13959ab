/*
 * Brings script functions and C++ callbacks into one comparable listener form, so that a callback
 * can be found again by equality rather than by object identity. Adding wraps the value and
 * appends it; removing and querying wrap what they are given and look for an equal listener in the
 * list.
 */
#include "framework/commands/EventMapping.h"

namespace LumoFramework {

using namespace Engine;

namespace {

/// A script's function as a listener; any other value as it is.
Value AsListener(const Value& value) {
    const Foreign* foreign = value.AsForeign();
    // A ready-made listener passes through unwrapped, or one would end up nested in another.
    if (!foreign || !foreign->IsFunction() || EventListener::In(value))
        return value;
    return std::make_shared<EventListener>(ValueAs<EventCallback>(value));
}

} // namespace

const EventListener* EventListener::In(const Value& value) {
    return dynamic_cast<const EventListener*>(value.AsForeign());
}

Value EventListener::Invoke(std::span<const Value> arguments) const {
    WithoutEvent();
    return WithEvent ? ToValue(WithEvent).AsForeign()->Invoke(arguments) : Value();
}

EventMapping& EventMapping::To(const Value& o, const Value& lua) {
    // Listeners whose owner went without removing them would pile up.
    for (std::size_t i = value().size(); i-- > 0;)
        if (const EventListener* listener = EventListener::In(value()[i]); listener && !listener->IsAlive())
            Mapping::RemoveValue(value()[i]);
    Mapping::To(AsListener(o), lua);
    return *this;
}

void EventMapping::RemoveValue(const Value& o) {
    const Value wanted = AsListener(o);
    const EventListener* listener = EventListener::In(wanted);
    // A fresh wrapper has an identity of its own, so the equal one in the list is passed on
    // instead.
    const Value* held = listener ? Find(*listener) : nullptr;
    Mapping::RemoveValue(held ? *held : wanted);
}

EventCallbackType EventMapping::TypeForCallback(const EventCallback& callback) const {
    return Find(EventListener(callback)) ? EventCallbackType::ONE_ARGUMENT : EventCallbackType::NOT_FOUND;
}

EventCallbackType EventMapping::TypeForCallback(const EmptyCallback& callback) const {
    return Find(EventListener(callback)) ? EventCallbackType::NO_ARGUMENTS : EventCallbackType::NOT_FOUND;
}

const Value* EventMapping::Find(const EventListener& listener) const {
    for (const Value& held : value())
        if (const EventListener* other = EventListener::In(held); other && other->Equals(listener))
            return &held;
    return nullptr;
}

} // namespace LumoFramework
