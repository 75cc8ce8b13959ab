#pragma once

namespace Engine {

void RegisterPlatformTypes();

} // namespace Engine
