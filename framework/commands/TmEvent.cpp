/*
 * Gives an event its hold count and lets it be emptied and used again. Restoring saves the text of
 * the name, so that the next name can be written into the same buffer.
 */
#include "framework/commands/TmEvent.h"

#include "engine/core/Describe.h"
#include "framework/commands/EventDispatcher.h"

namespace LumoFramework {

using namespace Engine;

void TmEvent::Describe(TypeBuilder<TmEvent>& builder) {
    builder
        .Static("New",
                [](const Value& eventType, EventDispatcher* dispatcher, const Value& eventData) {
                    return std::make_shared<TmEvent>(eventType, dispatcher, eventData);
                })
        .Field("type", &TmEvent::type)
        .Field("target", &TmEvent::target)
        .Field("data", &TmEvent::data)
        .Property("retain", &TmEvent::retain)
        .Method("Retain", &TmEvent::Retain)
        .Method("Release", &TmEvent::Release)
        .Method("Clear", &TmEvent::Clear)
        .Method("Restore", &TmEvent::Restore);
}

TmEvent::TmEvent(Value eventType, EventDispatcher* dispatcher, Value eventData)
    : type(std::move(eventType)), target(dispatcher), data(std::move(eventData)) {}

void TmEvent::Release() {
    // Does nothing without a hold, so the count can't fall below zero. With two holds the first
    // call leaves 1, and the second gives the event back.
    if (retainCount > 0 && --retainCount == 0 && target)
        target->ReleaseEvent(*this);
}

void TmEvent::Clear() {
    Release();
}

void TmEvent::SetName(std::string_view name) {
    type = std::move(m_NameRoom.assign(name));
}

void TmEvent::Restore() {
    // Must come before `type` is emptied. A type that isn't text has no buffer to give, and
    // `m_NameRoom` stays as it is.
    if (type.If<std::string>())
        m_NameRoom = type.TakeText();
    type = {};
    target = {};
    data = {};
}

} // namespace LumoFramework
