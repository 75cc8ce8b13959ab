#pragma once

#include "engine/scene/Transform.h"
#include "engine/tilemap/TileMapAsset.h"

namespace Engine {

/// Makes the objects of a build layer under `holder`: one mesh for all that is seen of it, and a collider for each
/// rectangle of cells.
void BuildObjects(const TileMapAsset& map, const BuildLayer& layer, Transform& holder);

/// Marks the cells of the blueprint layer at that place in the map's list.
void BuildPreview(const TileMapAsset& map, std::size_t blueprint, Transform& holder);

} // namespace Engine
