/*
 * Registers two of the store's types with the engine.
 */
#include "engine/platform/PlatformTypes.h"

#include "engine/platform/Store.h"

namespace Engine {

void RegisterPlatformTypes() {
    Register<StoreProduct, StoreShelf>();
}

} // namespace Engine
