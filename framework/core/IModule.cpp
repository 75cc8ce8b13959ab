/*
 * Describes the module calls under their C++ names; as they are virtual, a call through the base
 * reaches the module's own override.
 */
#include "framework/core/IModule.h"

#include "engine/core/Describe.h"

namespace LumoFramework {

void IModule::Describe(Engine::TypeBuilder<IModule>& type) {
    type.Method("Init", &IModule::Init)
        .Method("Execute", &IModule::Execute)
        .Method("FixedUpdate", &IModule::FixedUpdate)
        .Method("Shut", &IModule::Shut)
        .Method("Pause", &IModule::Pause);
}

} // namespace LumoFramework
