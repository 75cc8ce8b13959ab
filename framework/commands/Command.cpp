/*
 * Describes `Command` to the type registry and carries out its release, which goes to the mapper
 * that `CMapper` names.
 */
#include "framework/commands/Command.h"

#include "engine/core/Describe.h"
#include "framework/commands/CommandChannel.h"

namespace LumoFramework {

void Command::Describe(Engine::TypeBuilder<Command>& type) {
    type.Method("Retain", &Command::Retain)
        .Method("Release", &Command::Release)
        .Property("Data", &Command::Data)
        .Property("LuaPath", &Command::LuaPath)
        .Property("bRetain", &Command::bRetain, &Command::SetBRetain)
        .Property("sequenceId", &Command::sequenceId);
}

// The flag falls first, so the mapper already finds `bRetain` false. Without a mapper nothing else
// happens.
void Command::Release() {
    m_Retained = false;
    if (CommandMapper* mapper = CMapper())
        mapper->ReleaseCommand(*this);
}

// A command that no mapper created falls back on the shared channel's signal mapper.
CommandMapper* SignalCommand::CMapper() {
    return m_CommandMapper ? m_CommandMapper : &CommandChannel::GetInstance().SignalMapper();
}

} // namespace LumoFramework
