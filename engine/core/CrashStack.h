#pragma once

namespace Engine {

/// From now on a crash writes the calls that led to it to the standard error stream, and then ends the program as ever.
/// Where a sanitizer reports crashes, it goes on doing so.
void PrintStackOnCrash();

} // namespace Engine
