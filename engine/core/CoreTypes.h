#pragma once

namespace Engine {

/// Describes the vectors, colours, clocks and other basics.
void RegisterCoreTypes();

} // namespace Engine
