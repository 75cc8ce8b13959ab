#pragma once

namespace Engine {

void RegisterTileMapTypes();

} // namespace Engine
