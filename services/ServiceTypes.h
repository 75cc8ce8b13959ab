#pragma once

/// Makes the services' classes known to scripts, scenes and settings.
void RegisterServiceTypes();
