/*
 * Makes the map asset and its generator known to the type system.
 */
#include "engine/tilemap/TileMapTypes.h"

#include "engine/tilemap/TileMapGenerator.h"

namespace Engine {

void RegisterTileMapTypes() {
    Register<TileMapAsset, TileMapGenerator>();
}

} // namespace Engine
