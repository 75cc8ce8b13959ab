#pragma once

/// Makes the classes of the shell, and of every room before it, known to templates and scripts.
void RegisterShellTypes();
