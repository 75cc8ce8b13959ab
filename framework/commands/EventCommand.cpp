/*
 * Finds the mapper of an event command, with the shared channel's event mapper as fallback while
 * none is set.
 */
#include "framework/commands/EventCommand.h"

#include "framework/commands/CommandChannel.h"

namespace LumoFramework {

CommandMapper* EventCommand::CMapper() {
    return m_CommandMapper ? m_CommandMapper : &CommandChannel::GetInstance().EventMapper();
}

} // namespace LumoFramework
