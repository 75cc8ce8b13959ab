/*
 * Registers the resource module's manager, its sprite finder and its scene loader with the engine
 * together.
 */
#include "framework/resources/ResourceTypes.h"

#include "framework/resources/AtlasManager.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/resources/SceneLoadManager.h"

namespace LumoFramework {

void RegisterResourceTypes() {
    Engine::Register<ResourcesManager, AtlasManager, SceneLoadManager>();
}

} // namespace LumoFramework
