#pragma once

/// Makes the map's classes known to content, and the battle's statics to scripts.
void RegisterWorldTypes();
