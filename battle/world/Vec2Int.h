#pragma once

#include "engine/core/Math.h"

/// A cell of the map: x to the east, y to the north.
using Vec2Int = glm::ivec2;
