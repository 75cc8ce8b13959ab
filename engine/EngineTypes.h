#pragma once

namespace Engine {

/// Makes every class of the engine known by name, for templates and scripts. A program calls it once, first.
void RegisterEngineTypes();

} // namespace Engine
