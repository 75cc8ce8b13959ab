#pragma once

namespace LumoFramework {

/// Describes the panel service, the language and guide classes, and the widgets.
void RegisterPanelTypes();

} // namespace LumoFramework
