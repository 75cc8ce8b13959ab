#pragma once

#include <string>

namespace Engine {

/// A random GUID like "1b4e28ba-2fa1-41d2-883f-0016d3cca427". It comes from the system's source, so no seed repeats it
/// and it takes nothing from the game's generator. For any thread.
std::string NewGuid();

} // namespace Engine
