#pragma once

/// Makes the idle mode's entities known by name.
void RegisterModeTypes();
