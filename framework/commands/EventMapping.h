#pragma once

#include "framework/commands/Mapping.h"
#include "framework/commands/TmEvent.h"

namespace LumoFramework {

enum class EventCallbackType { NO_ARGUMENTS, ONE_ARGUMENT, NOT_FOUND };

/// A callback of either kind, in the form in which a binding holds it.
class EventListener final : public Engine::Foreign {
public:
    explicit EventListener(EventCallback callback) : WithEvent(std::move(callback)) {}
    explicit EventListener(EmptyCallback callback) : WithoutEvent(std::move(callback)) {}

    /// Null when the value is something else.
    static const EventListener* In(const Engine::Value& value);

    bool IsAlive() const { return WithEvent.IsAlive() || WithoutEvent.IsAlive(); }
    bool Equals(const EventListener& other) const {
        return WithEvent == other.WithEvent && WithoutEvent == other.WithoutEvent;
    }

    const void* Identity() const override { return this; }
    bool IsFunction() const override { return true; }
    Engine::Value Invoke(std::span<const Engine::Value> arguments) const override;

    /// Set, or else the next is.
    const EventCallback WithEvent;
    const EmptyCallback WithoutEvent;
};

/// An event name with its callbacks, oldest first. A script's function counts as an `EventCallback`.
class EventMapping : public Mapping {
public:
    using Mapping::Mapping;

    EventMapping& Map(const Engine::Value& key) override { return static_cast<EventMapping&>(Mapping::Map(key)); }
    EventMapping& To(const Engine::Value& o, const Engine::Value& lua = {}) override;
    EventMapping& To(EventCallback callback) { return To(std::make_shared<EventListener>(std::move(callback))); }
    EventMapping& To(EmptyCallback callback) { return To(std::make_shared<EventListener>(std::move(callback))); }
    void RemoveValue(const Engine::Value& o) override;

    EventCallbackType TypeForCallback(const EventCallback& callback) const;
    EventCallbackType TypeForCallback(const EmptyCallback& callback) const;
    /// The first value that holds an equal callback, or null.
    const Engine::Value* Find(const EventListener& listener) const;
};

} // namespace LumoFramework
