#pragma once

#include "engine/render/Mesh.h"

namespace Engine {

/// Adds the triangles of a shape of that size to a mesh.
void BuildPrimitive(Mesh& mesh, Primitive shape, Vec3 size);

} // namespace Engine
