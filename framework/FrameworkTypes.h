#pragma once

namespace LumoFramework {

/// Makes the framework's classes known by name to templates and scripts.
void RegisterFrameworkTypes();

} // namespace LumoFramework
