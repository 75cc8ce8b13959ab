#pragma once

/// Makes the classes of the HUD, dialogs, widgets and loading screens known by name to scripts and templates.
void RegisterPanelTypes();
