/*
 * Registers the chain methods and flags of a command binding for use by name. `InSequence` and
 * `InParallel` set the same flag, so the later call decides.
 */
#include "framework/commands/CommandMapping.h"

#include "engine/core/Describe.h"

namespace LumoFramework {

void CommandMapping::Describe(Engine::TypeBuilder<CommandMapping>& type) {
    type.Base<Mapping>()
        .Method("Once", &CommandMapping::Once)
        .Method("InSequence", &CommandMapping::InSequence)
        .Method("InParallel", &CommandMapping::InParallel)
        .Method("Pooled", &CommandMapping::Pooled)
        .Field("IsOneOff", &CommandMapping::IsOneOff)
        .Field("IsSequence", &CommandMapping::IsSequence)
        .Field("IsPooled", &CommandMapping::IsPooled);
}

} // namespace LumoFramework
