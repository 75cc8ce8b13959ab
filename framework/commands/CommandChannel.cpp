/*
 * Joins the parts of a channel and posts signals whose type is known only at run time. The
 * constructor connects the event mapper to the dispatcher, so that one dispatch serves both mapped
 * commands and callbacks. The tables of registered command groups are merged into one table that
 * belongs to no single channel.
 */
#include "framework/commands/CommandChannel.h"

#include "engine/core/Describe.h"
#include "engine/core/Immortal.h"
#include "framework/commands/BaseCommandGroup.h"

namespace LumoFramework {

using namespace Engine;

namespace {

struct MergedCommands : BaseCommandChannel::CommandTable {};

} // namespace

void BaseCommandChannel::Describe(TypeBuilder<BaseCommandChannel>& type) {
    type.Method("RegCommandGroup", &BaseCommandChannel::RegCommandGroup)
        .Method("PostCommand", [](BaseCommandChannel& self, const Type& signal) { self.PostCommand(signal); })
        .Method("PostEventCommand", &BaseCommandChannel::PostEventCommand<Engine::Value>)
        .Property("SignalMapper", &BaseCommandChannel::SignalMapper)
        .Property("EventMapper", &BaseCommandChannel::EventMapper)
        .Property("EventDispatcher", &BaseCommandChannel::GetEventDispatcher);
}

BaseCommandChannel::BaseCommandChannel() {
    // The dispatcher tells its triggerables first, so commands mapped to an event start before its
    // callbacks are called.
    m_EventDispatcher.AddTriggerable(m_EventCommandMap);
}

void BaseCommandChannel::PostCommand(const Type& type) {
    // A null instance fails this cast as well, and so ends in the same `BadCast`.
    const auto signal = std::dynamic_pointer_cast<Signal<>>(InjectorFactory::GetInstance(type));
    if (!signal)
        throw BadCast(fmt::format("{0} is no signal without arguments", type.FullName()));
    signal->Dispatch();
}

void BaseCommandChannel::RegCommandGroup(const BaseCommandGroup& commandGroup) {
    // For a key that is in the table already, the group registered last wins.
    for (const auto& [key, command] : commandGroup.GetCommands())
        Immortal<MergedCommands>()[key] = command;
}

const BaseCommandChannel::CommandTable& BaseCommandChannel::Commands() {
    return Immortal<MergedCommands>();
}

void CommandChannel::Describe(TypeBuilder<CommandChannel>& type) {
    type.Base<BaseCommandChannel>().Static("GetInstance", &GetInstance);
}

CommandChannel& CommandChannel::GetInstance() {
    return Immortal<CommandChannel>();
}

} // namespace LumoFramework
