#pragma once

/// Makes the fight's classes, signals and tasks known by name to scripts, templates and trees.
void RegisterFightTypes();
