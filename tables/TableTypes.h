#pragma once

/// Describes to the scripts what they see of the config tables.
void RegisterTableTypes();
