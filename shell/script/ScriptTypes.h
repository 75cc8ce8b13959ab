#pragma once

/// Registers the script bridge's classes.
void RegisterScriptTypes();
