#pragma once

#include "engine/render/Mesh.h"

namespace Engine {

/// Adds the triangles of a shape of that size to a mesh. A round one has that many `sides`; 0 picks them by its size.
void BuildPrimitive(Mesh& mesh, Primitive shape, Vec3 size, int sides = 0);

} // namespace Engine
