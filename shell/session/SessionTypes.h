#pragma once

/// Publishes the session's event names to the scripts.
void RegisterSessionTypes();
