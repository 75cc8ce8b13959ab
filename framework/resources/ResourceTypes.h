#pragma once

namespace LumoFramework {

void RegisterResourceTypes();

} // namespace LumoFramework
